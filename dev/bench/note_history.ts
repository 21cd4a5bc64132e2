/**
 * Measures the history of long notes with 50 versions each: a capture, the list, a version, a restore, and how long
 * they keep others waiting.
 *
 *   npx node dev/bench/note_history.ts
 */
import { join } from 'node:path'
import sharp from 'sharp'
import { NOTE_TYPE } from '../../src/base/constants.ts'
import type { NoteHistoryPayload } from '../../src/base/model/note_history_model.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { HistoryPage } from '../../src/core/testing/history_page.ts'
import { Random } from './random.ts'
import { WaitWatch } from './wait_watch.ts'

const VERSIONS = 50
const NOTE_BYTES = 1 << 20
const RUNS = 15

const random = new Random(5)
const sentence = () => String.fromCodePoint(...Array.from({ length: 20 }, () => 0x4e00 + random.below(3000)))
const core = await startCore()
const watch = new WaitWatch(core.port)
try {
  const { data: text } = await core.call('/note/createNote', {})
  const paragraphs = filled((id) => `<p data-id="${id}"><strong>${id}</strong>${sentence()}</p>`)
  const srcPath = join(core.folders.appData, 'picture.png')
  await sharp({ create: { width: 800, height: 600, channels: 3, background: '#369' } }).toFile(srcPath)
  const { data: added } = await core.call('/note/addImgFile', { noteId: text?.noteId ?? '', srcPath })
  const picture = `<img src="file://${added?.imagePath}" data-mce-jmq-id="${added?.objectName}">`
  await measureNote('text', new HistoryPage(core, text?.noteId ?? '', NOTE_TYPE.RICH), () => {
    paragraphs[random.below(paragraphs.length)] = `<p>${sentence()}</p>`
    return { title: '长文', html: picture + paragraphs.join(''), extContent: '{}' }
  })
  const { data: map } = await core.call('/note/createMindNote', {})
  const children = filled((uid) => ({ data: { text: sentence(), uid, expand: true }, children: [] }))
  await measureNote('map', new HistoryPage(core, map?.noteId ?? '', NOTE_TYPE.MIND), () => ({
    title: '',
    mindData: { data: { text: sentence() }, children },
  }))
} finally {
  await watch.stop()
  await core.stop()
}

/** As many pieces as make a long note. */
function filled<T>(piece: (place: number) => T): T[] {
  const count = Math.ceil(NOTE_BYTES / Buffer.byteLength(JSON.stringify(piece(1000))))
  return Array.from({ length: count }, (_, place) => piece(place))
}

async function measureNote(kind: string, page: HistoryPage, edited: () => NoteHistoryPayload): Promise<void> {
  // In a form, as the pages send it.
  const session = { noteId: page.noteId, noteType: page.noteType, sessionId: 'page', sessionEpoch: 1 }
  const capture = () =>
    core.call('/note-history/capture', { ...session, reason: 'timer', payloadJson: JSON.stringify(edited()) })
  const restore = (versionId: string) =>
    core.call('/note-history/restore', { ...session, versionId, currentPayloadJson: JSON.stringify(edited()) })
  for (let version = 0; version < VERSIONS; version++) await capture()
  await measure(`${kind}: capture`, capture)
  await measure(`${kind}: list`, () => page.list())
  const { data: versions = [] } = await page.list()
  await measure(`${kind}: open`, () => page.read(random.pick(versions).versionId))
  // Each restore adds two versions, and the oldest go.
  await measure(`${kind}: restore`, () => restore(random.pick(versions.slice(0, 10)).versionId))
}

async function measure(name: string, job: () => Promise<{ code: number; msg: string }>): Promise<void> {
  const times: number[] = []
  await watch.longest()
  for (let run = 0; run < RUNS; run++) {
    const start = performance.now()
    const { code, msg } = await job()
    if (code !== 200) throw new Error(`${name}: ${msg}`)
    times.push(performance.now() - start)
  }
  times.sort((a, b) => a - b)
  const ms = (value = 0) => `${value.toFixed(0).padStart(4)} ms`
  const others = `others waited up to ${ms(await watch.longest())}`
  console.log(`${name.padEnd(14)} median ${ms(times[RUNS >> 1])}   worst ${ms(times.at(-1))}   ${others}`)
}
