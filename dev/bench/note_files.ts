/**
 * Measures how the core fetches files: a long recording in parts, and a batch over notes that are complete.
 *
 *   npx node dev/bench/note_files.ts
 */
import { mkdtemp, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { DOWNLOAD_MARK, NOTE_TYPE } from '../../src/base/constants.ts'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { TestDevice } from '../cloud/test_device.ts'
import { makeDataFolder } from './make_data_folder.ts'

const PARTS = 10
const PART_BYTES = 50 << 20
const NOTES = 5000

const appData = await mkdtemp(join(tmpdir(), 'bench-files-'))
const cloud = await startCloud()
try {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const { token, userToken, refreshToken } = cloud.control.logIn({ userId })
  const noteId = await storeRecording(cloud, userId)
  const data = await makeDataFolder({ appData, userId, notes: NOTES })
  const { list } = JSON.parse(await readFile(join(data, 'db.json'), 'utf8')) as { list: { noteId: string }[] }
  for (const note of list) await writeFile(join(data, note.noteId, DOWNLOAD_MARK), '{}')
  const core = await startCore({ appData, userId, cloud: cloud.url, session: { token, userToken, refreshToken } })
  try {
    core.send('sync_all', { event: 'notes', source: 'manual' })
    await core.waitFor('sync_done_all')
    await measureRecording(core, noteId, data)
    // Every note's files are to be fetched after a sync.
    await writeFile(join(appData, 'strivo/autoload_info'), '1')
    await measureBatch(core)
  } finally {
    await core.stop()
  }
} finally {
  await cloud.close()
  await rm(appData, { recursive: true, force: true })
}

async function measureBatch(core: CoreProcess): Promise<void> {
  core.send('sync_all', { event: 'notes', source: 'manual' })
  const timeOf = async (text: string) => {
    const line = (await core.readLog('note')).split('\n').find((one) => one.includes(text))
    return line ? Date.parse(line.slice(1, 24)) : 0
  }
  const finished = (async () => {
    while (!(await timeOf('下载笔记附件完成'))) await delay(100)
  })()
  const { longestWait } = await watch(core, finished)
  const [begun, ended] = [await timeOf('强制下载'), await timeOf('下载笔记附件完成')]
  const seconds = ((ended - begun) / 1000).toFixed(2)
  console.log(`batch over ${NOTES} complete notes: ${seconds} s, others waited up to ${longestWait.toFixed(0)} ms`)
}

async function measureRecording(core: CoreProcess, noteId: string, data: string): Promise<void> {
  const start = performance.now()
  const download = core.call('/sync/downloadNoteAttachments', { noteId, noteType: NOTE_TYPE.RECORD })
  const { extraMemory, longestWait } = await watch(core, download)
  const { size } = await stat(join(data, noteId, 'res/long.opus'))
  console.log(
    `recording of ${size >> 20} MB in ${PARTS} parts: ${((performance.now() - start) / 1000).toFixed(1)} s, ` +
      `${(extraMemory / 1024).toFixed(0)} MB of extra memory, others waited up to ${longestWait.toFixed(0)} ms`,
  )
}

/** How the core fares until the work is done: its growth in kB, and how long small requests take. */
async function watch(core: CoreProcess, work: Promise<unknown>) {
  const before = await memory(core)
  let [most, longestWait, isOver] = [before, 0, false]
  const finished = work.finally(() => {
    isOver = true
  })
  while (!isOver) {
    most = Math.max(most, await memory(core))
    const asked = performance.now()
    await core.call('/note/getRealId', { noteId: 'x' })
    longestWait = Math.max(longestWait, performance.now() - asked)
    await delay(10)
  }
  await finished
  return { extraMemory: most - before, longestWait }
}

/** What the process holds now, in kB. */
async function memory({ child }: CoreProcess): Promise<number> {
  return Number(/VmRSS:\s+(\d+)/.exec(await readFile(`/proc/${child.pid}/status`, 'utf8'))?.[1])
}

async function storeRecording({ control, url }: RunningCloud, userId: string): Promise<string> {
  const notebook = new TestDevice({ control, url } as RunningCloud, userId)
  const part = Buffer.alloc(PART_BYTES, 'sound ')
  for (let count = 0; count < PARTS; count++) {
    const place = { dir: 'shorthand', objectName: 'long.opus', size: PART_BYTES, increment: 1 }
    const { data } = await notebook.call('common/common/getUploadUrl', place)
    await fetch((data as { url: string }).url, { method: 'PUT', body: part })
  }
  const content = { version: 2, text: {}, audio: { audioPath: 'long.opus' }, record: { pageList: [] } }
  return control.createNote({ userId, note: { type: NOTE_TYPE.RECORD }, content: { content: JSON.stringify(content) } })
    .noteId
}
