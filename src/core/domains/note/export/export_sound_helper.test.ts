import { execFile } from 'node:child_process'
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../../../../dev/cloud/cloud.ts'
import type { ExportedPart } from '../../../../base/note_export/export_messages.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { SyncDevice } from '../../../testing/sync_device.ts'

let cloud: RunningCloud
let device: SyncDevice
let notes: StoredNote[]
beforeAll(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await cloud.control.seedSample({ userId })
  device = await SyncDevice.open(cloud, userId)
  await device.sync()
  notes = await device.notes()
})
afterAll(async () => {
  await device.close()
  await cloud.close()
})

/** The id of a note whose files are here. */
async function download(noteName: string): Promise<string> {
  const { noteId = '', type: noteType = '' } = notes.find((note) => note.noteName === noteName) ?? {}
  await device.ask('/sync/downloadNoteAttachments', { noteId, noteType })
  return noteId
}

async function sound(format: 'mp3' | 'opus', noteName: string, folder: string, whileRunning?: () => void) {
  const noteId = await download(noteName)
  const target = join(device.core.folders.appData, folder)
  await mkdir(target, { recursive: true })
  device.core.events.length = 0
  device.core.send(`export_${format}`, { noteId, filepath: join(target, `x.${format}`) })
  whileRunning?.()
  const { what, data } = await device.core.waitFor('export_progress', (one) => one.what !== 'progress')
  const parts = device.core.events.flatMap(({ event, data: one }) =>
    event === 'export_progress' && (one as { what: string }).what === 'progress'
      ? [(one as { data: ExportedPart }).data]
      : [],
  )
  return { what, data, parts, target, files: await readdir(target) }
}

async function lengthOf(path: string): Promise<string> {
  const args = ['-v', 'error', '-show_entries', 'format=format_name,duration', '-of', 'csv=p=0', path]
  const { stdout } = await promisify(execFile)('ffprobe', args)
  return stdout.replace(/\.\d+/, '').trim()
}

test('a recording becomes an MP3 of its whole length, and the page follows it to the end', async () => {
  const { what, parts, target, files } = await sound('mp3', '周三编前会', 'mp3')
  expect([what, files]).toEqual(['success', ['x.mp3']])
  expect(await lengthOf(join(target, 'x.mp3'))).toBe('mp3,58')
  const last = parts.at(-1)
  expect((last?.time ?? 0) / (last?.dur ?? 1)).toBeCloseTo(1, 1)
  expect(last).toMatchObject({ filepath: join(target, 'x.mp3'), current: 1, total: 1 })
})

test('a handwritten note gives a numbered file for each recording, and takes the place of none', async () => {
  await mkdir(join(device.core.folders.appData, 'parts'))
  await writeFile(join(device.core.folders.appData, 'parts', '桥屋的样子-1.opus'), 'mine')
  const { what, data, files, target } = await sound('opus', '桥屋的样子', 'parts')
  expect([what, files.toSorted()]).toEqual(['success', ['桥屋的样子-1(1).opus', '桥屋的样子-1.opus']])
  expect(data).toMatchObject({ filename: join(target, '桥屋的样子-1(1).opus') })
  expect(await readFile(join(target, '桥屋的样子-1.opus'), 'utf8')).toBe('mine')
  expect(await lengthOf(join(target, '桥屋的样子-1(1).opus'))).toMatch(/^ogg,\d\d$/)
})

test('a cancel removes what is unfinished and nothing else', async () => {
  const folder = join(device.core.folders.appData, 'cancel')
  await mkdir(folder)
  await writeFile(join(folder, 'x.mp3'), 'older')
  const cancelled = await sound('mp3', '封面纸样对比', 'cancel', () => device.core.send('export_cancel'))
  expect(cancelled).toMatchObject({ what: 'error', data: { msg: '导出异常' }, files: ['x.mp3'] })
  expect(await readFile(join(folder, 'x.mp3'), 'utf8')).toBe('older')
  expect((await sound('mp3', '封面纸样对比', 'cancel')).what).toBe('success')
  device.core.send('export_cancel')
  expect(await lengthOf(join(folder, 'x.mp3'))).toMatch(/^mp3,/)
})

test.each([
  ['印厂报价单', '文字笔记不支持导出音频'],
  ['三校记录', 'No Audio Content'],
  ['五月想读的书', '该写作中不包含音频'],
])('%s has no sound to export', async (noteName, msg) => {
  expect(await sound('mp3', noteName, 'none')).toMatchObject({ what: 'error', data: { msg }, files: [] })
})

test('a core that ends leaves nothing unfinished behind', async () => {
  const { core } = device
  const noteId = await download('老木匠谈木拱')
  const folder = join(core.folders.appData, 'ended')
  await mkdir(folder)
  core.send('export_mp3', { noteId, filepath: join(folder, 'x.mp3') })
  await expect.poll(() => readdir(folder)).not.toEqual([])
  core.child.kill('SIGTERM')
  await core.exited
  expect((await readdir(folder)).filter((name) => name !== 'x.mp3')).toEqual([])
})
