import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { NOTE_TYPE } from '../../src/base/constants.ts'
import type { SyncDevice } from '../../src/core/testing/sync_device.ts'
import type { GoalTable } from './goal_table.ts'

const WORDS = 10_000
const PHOTOS = 100

/** Measures how long a long recording and a note full of photos take to become Word documents. */
export async function measureWordExport(table: GoalTable, device: SyncDevice): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-word-'))
  const toWord = async (noteId: string) => {
    device.core.events.length = 0
    const start = performance.now()
    device.core.send('export_docx', { noteId, filepath: join(folder, `${noteId}.docx`) })
    const { what, data } = await device.core.waitFor('export_progress')
    if (what !== 'success') throw new Error(`not exported: ${JSON.stringify(data)}`)
    return performance.now() - start
  }
  try {
    table.add(`a recording of ${WORDS} words to Word`, await toWord(await longRecording(device)), 3000)
    table.add(`a note of ${PHOTOS} photos to Word`, await toWord(await photoNote(device)), 10_000)
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}

async function longRecording(device: SyncDevice): Promise<string> {
  const recording = (await device.notes()).find(({ type, appDel }) => type === NOTE_TYPE.RECORD && appDel === 0)
  if (!recording) throw new Error('the account has no recording')
  const items = Array.from({ length: WORDS }, (_, at) => {
    const isSpeaker = at % 80 === 0
    const type = 2 ** 30 + (isSpeaker ? 2 ** 29 : 0) + 1
    const content = isSpeaker ? `说话人${at % 3}` : at % 12 ? '桥屋' : '。'
    return { type, content, beginTimeMills: at * 300, endTimeMills: at * 300 + 300, p: 0 }
  })
  const { noteId } = recording
  await device.ask('/sync/downloadNoteAttachments', { noteId, noteType: NOTE_TYPE.RECORD })
  await device.ask('/note/saveRecordNote', { noteId, content: JSON.stringify(items), summary: '长录音' })
  return noteId
}

/** Each photo has the size at which notes store one. */
async function photoNote(device: SyncDevice): Promise<string> {
  const names = Array.from({ length: PHOTOS }, (_, at) => `photo${at}.jpg`)
  const noise = { type: 'gaussian', mean: 128, sigma: 30 } as const
  const photo = sharp({ create: { width: 1620, height: 1215, channels: 3, background: '#fff', noise } }).jpeg()
  // before the note is there: some seconds later the cloud gives it another id, and its folder that name
  const photos = await Promise.all(names.map(async (name) => ({ name, jpeg: await photo.clone().toBuffer() })))
  const noteId = await device.create(names.map((name) => `<p><img data-mce-jmq-id="${name}"></p>`).join(''), '照片')
  const res = join(device.core.folders.data, noteId, 'res')
  await mkdir(res, { recursive: true })
  await Promise.all(photos.map(({ name, jpeg }) => writeFile(join(res, name), jpeg)))
  return noteId
}
