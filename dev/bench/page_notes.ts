/**
 * Measures a note of 300 pages in an account of 10,000 notes: saving a page, and what others wait for while large
 * pictures are added.
 *
 *   npx node dev/bench/page_notes.ts
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import type { CoreRoute, CoreRoutes } from '../../src/base/core_routes.ts'
import type { MixtureNoteContent } from '../../src/base/model/mixture_note_model.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { makeDataFolder } from './make_data_folder.ts'

const PAGES = 300
const PICTURES = 12

const appData = await mkdtemp(join(tmpdir(), 'bench-pages-'))
await makeDataFolder({ appData, notes: 10_000, folders: 500 })
const core = await startCore({ appData })
try {
  const { noteId, content } = await ask('/note/createMixtureNote', { contentText: '一' })
  const { noteId: other } = await ask('/note/createMixtureNote', {})
  await ask('/note/saveMixtureNote', { noteId, content: JSON.stringify(manyPages(content as MixtureNoteContent)) })
  const text = '一页的文字。'.repeat(500)
  const save = (id: string, index: number) => ask('/note/saveRichMixtureNote', { noteId: id, index, content: text })
  await measure('save one page', 60, (turn) => save(noteId, (turn * 7) % PAGES))
  await measure('hide one page', 30, (pageId) => ask('/note/updateMixturePageState', { noteId, pageId, pageState: 1 }))

  const srcPath = join(appData, 'photo.jpg')
  const noise = { type: 'gaussian', mean: 128, sigma: 40 } as const
  await sharp({ create: { width: 6000, height: 4000, channels: 3, background: '#fff', noise } }).toFile(srcPath)
  let isBusy = true
  const added = Promise.all(
    Array.from({ length: PICTURES }, (_, index) => ask('/note/addMixtureImgFile', { noteId, srcPath, index })),
  ).finally(() => (isBusy = false))
  const whileBusy = () => isBusy
  await measure('any request while pictures are added', whileBusy, () => ask('/note/getRealId', { noteId }))
  await added
  const again = ask('/note/addMixtureImgFile', { noteId, srcPath, index: 0 })
  await measure('save a page of another note meanwhile', 5, () => save(other, 0))
  await again
} finally {
  await core.stop()
  await rm(appData, { recursive: true, force: true })
}

async function ask<R extends CoreRoute>(route: R, params: CoreRoutes[R]['params']): Promise<CoreRoutes[R]['data']> {
  const { code, msg, data } = await core.call(route, params)
  if (code !== 200) throw new Error(`${route}: ${msg}`)
  return data as CoreRoutes[R]['data']
}

async function measure(
  name: string,
  turns: number | (() => boolean),
  work: (turn: number) => Promise<unknown>,
): Promise<void> {
  const times: number[] = []
  for (let turn = 0; typeof turns === 'number' ? turn < turns : turns(); turn++) {
    const start = performance.now()
    await work(turn)
    times.push(performance.now() - start)
  }
  times.sort((a, b) => a - b)
  const at = (part: number) => (times[Math.floor((times.length - 1) * part)] ?? 0).toFixed(0)
  console.log(`${name}: median ${at(0.5)} ms, 9 of 10 within ${at(0.9)} ms, longest ${at(1)} ms`)
}

function manyPages(content: MixtureNoteContent): MixtureNoteContent {
  const [first] = content.pages
  if (!first) throw new Error('no page')
  const recordSignList = Array.from({ length: 10 }, (_, id) => ({ id, content: '录音里的一处', time: id * 1000 }))
  const tiles = Array.from({ length: 4 }, (_, tile) => tile)
  const pages = Array.from({ length: PAGES }, (_, id) => ({
    ...first,
    id,
    index: id,
    recordSignList,
    src: {},
    hwSrc: Object.fromEntries(tiles.map((tile) => [`${tile}_hw.png`, `1700000000000_${id}_${tile}_hw.png`])),
  }))
  return { ...content, pages }
}
