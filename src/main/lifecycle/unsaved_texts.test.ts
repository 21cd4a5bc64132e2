import { EventEmitter } from 'node:events'
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import type { MainContext } from '../main_context.ts'
import { Channels } from '../shell/channels.ts'
import type { ShellWindow } from '../shell/window.ts'
import { UnsavedTexts, unsavedTexts } from './unsaved_texts.ts'

test('whoever starts next finds what pages that are gone have left, and nobody reads it in the file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'unsaved-'))
  onTestFinished(() => removeFolder(folder))
  const file = join(folder, 'data', '7', 'unsaved_texts')
  const before = new UnsavedTexts(file, folder)
  await before.keepDrafts('main', ['hushed'])
  await before.keepDrafts('desktop', ['list'])
  await before.keepDrafts('reader', ['note'])
  await before.keepDrafts('reader', [])
  await before.keepText('question', 'half')
  await before.keepText('sent', '')
  await before.flush()
  expect(await before.claimDrafts('main', (page) => page === 'desktop')).toEqual([])
  expect(readFileSync(file, 'utf8')).not.toContain('hushed')

  const after = new UnsavedTexts(file, folder)
  expect(await after.readTexts()).toEqual({ question: 'half', sent: '' })
  expect(await after.claimDrafts('new', () => false)).toEqual(['hushed', 'list'])
  expect(await after.claimDrafts('new', () => false)).toEqual([])
  await after.keepDrafts('new', ['hushed'])
  expect(await new UnsavedTexts(file, folder).claimDrafts('newer', () => false)).toEqual(['hushed'])
})

test('a page that has died leaves what it kept, although its window goes on', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'unsaved-'))
  onTestFinished(() => removeFolder(folder))
  vi.stubEnv('APPDATA', folder)
  onTestFinished(() => void vi.unstubAllEnvs())
  const channels = new Channels()
  void unsavedTexts.register({ shell: { channels } } as MainContext)
  const [main, note] = [new EventEmitter(), new EventEmitter()] as ShellWindow[]
  const call = (what: string, sender: ShellWindow | undefined, fields: object) =>
    sender && channels.call(`unsaved-drafts-${what}`, { sender }, [{ userId: '7', ...fields }])
  const [line, text] = [{ type: 'todo-lines' }, { type: '10' }]
  await call('keep', note, { page: 'note', drafts: [line, text] })
  expect(await call('claim', main, { page: 'main' })).toEqual([])
  note?.emit('render-process-gone', { reason: 'killed', exitCode: 9 })
  expect(await call('claim', note, { page: 'its next', type: line.type })).toEqual([line])
  expect(await call('claim', main, { page: 'main' })).toEqual([text])
})
