import { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { windowsLacks } from '../../../dev/testing/windows_lacks.ts'
import { isCliDataAccessAllowed, loadCliNoteQuerySettings, saveCliNoteQuerySettings } from './cli_settings.ts'

const folder = mkdtempSync(join(tmpdir(), 'cli-settings-'))
afterAll(() => rmSync(folder, { recursive: true }))
const ALL = { note: true, schedule: true, office: true }
const NO_NOTES = { ...ALL, note: false }

test.each([
  [{ noteQueryRangeDays: '30', capabilities: NO_NOTES }, 30, NO_NOTES],
  [{ noteQueryRangeDays: null, capabilities: NO_NOTES }, 0, NO_NOTES],
  [{ noteQueryRangeDays: 7 }, 7, ALL],
  [{ noteQueryRangeDays: 45, capabilities: NO_NOTES }, 0, ALL],
  [{ noteQueryRangeDays: 7, capabilities: { ...NO_NOTES, book: true } }, 0, ALL],
  [{ noteQueryRangeDays: 7, capabilities: null }, 0, ALL],
])('%j is read as %i days', (entry, noteQueryRangeDays, capabilities) => {
  const path = join(folder, 'entry.json')
  writeFileSync(path, JSON.stringify({ accounts: { u1: entry } }))
  expect(loadCliNoteQuerySettings(' u1 ', path)).toEqual({ noteQueryRangeDays, capabilities, updatedAt: 0 })
})

test('a save keeps the other accounts, a damaged file, and the file as it was when it is refused', async () => {
  const path = join(folder, 'saved', 'settings.json')
  const save = (userId: string, noteQueryRangeDays: unknown, capabilities: unknown = NO_NOTES) =>
    saveCliNoteQuerySettings(userId, { noteQueryRangeDays, capabilities }, path)
  mkdirSync(join(folder, 'saved'))
  writeFileSync(path, '{"accounts')
  await Promise.all([save('u1', '7'), save('u2', 90, ALL)])
  expect(readdirSync(join(folder, 'saved'))).toHaveLength(2)
  expect(statSync(path).mode & 0o777).toBe(windowsLacks('permissions') ? 0o666 : 0o600)
  const before = readFileSync(path, 'utf8')
  await expect(save(' ', 7)).rejects.toThrow('当前 CLI 账号无效')
  await expect(save('u1', 45)).rejects.toThrow('笔记可查询时间')
  await expect(save('u1', 7, { ...ALL, note: 'true' })).rejects.toThrow('访问能力配置无效')
  expect(readFileSync(path, 'utf8')).toBe(before)
  const load = (userId: string) => loadCliNoteQuerySettings(userId, path)
  expect([load('u1').noteQueryRangeDays, load('u2').noteQueryRangeDays]).toEqual([7, 90])
  const allowed = ['u1', 'u2', ''].map((userId) =>
    isCliDataAccessAllowed('note', { sessionScope: 'cli', userId }, load),
  )
  expect(allowed).toEqual([false, true, false])
})
