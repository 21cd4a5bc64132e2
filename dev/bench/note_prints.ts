/**
 * Measures how a mixture note of 100 pages, or of as many as you name, and a note of as many photos become PDF files,
 * what memory that takes, and how long the program's pages wait for the main process meanwhile:
 *
 *   npx node dev/bench/note_prints.ts [20]
 *
 * It tells how far it is, and gives up when no page has come for a minute.
 */
import { execFileSync } from 'node:child_process'
import { mkdir, mkdtemp, readdir, rm, stat, writeFile } from 'node:fs/promises'
import { loadavg, tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { delay } from '../../src/base/async.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { pageMemoryMb } from './page_memory.ts'
import { makeThickNote } from './thick_note.ts'

const PAGES = Number(process.argv[2] ?? 100)
const PAGE_GOAL_MS = 600
const PHOTO_GOAL_MS = 300
const WAIT_GOAL_MS = 100
const LOOK_MS = 200
const TELL_MS = 2000
const STUCK_MS = 60_000

/** In the main window's page: asks the main process for something small all the time. */
const WATCH_WAITS = `longestWait = 0
  setInterval(async () => {
    const asked = performance.now()
    await shell.invoke('font-size-get')
    longestWait = Math.max(longestWait, performance.now() - asked)
  }, 20)
  1`

interface Memory {
  readonly page: number
  readonly main: number
  readonly core: number
}

const { cloud, program, userId } = await openBench()
const folder = await mkdtemp(join(tmpdir(), 'prints-'))
const table = new GoalTable()
try {
  program.start()
  await signIn(program, cloud, userId)
  await cloud.close() // an upload would move the note's folder
  await program.evaluate('main', WATCH_WAITS)
  const pages = await makeThickNote(program, userId, PAGES, 2000)
  const photos = await makePhotoNote()
  await table.calibrate()

  const { ms, memory, wait } = await printNote(pages, 'pages.pdf')
  table.add(`${PAGES} pages to PDF`, ms, PAGES * PAGE_GOAL_MS)
  table.add('longest wait of a page call meanwhile', wait, WAIT_GOAL_MS)
  const half = Math.floor(memory.length / 2)
  const least = (part: readonly Memory[]) => Math.min(...part.map((one) => one.page))
  table.add('MB of growth in the second half', least(memory.slice(-3)) - least(memory.slice(half, half + 3)), 30, '')

  const photoPrint = await printNote(photos, 'photos.pdf')
  table.add(`${PAGES} photos to PDF`, photoPrint.ms, PAGES * PHOTO_GOAL_MS)
  table.add('longest wait of a page call meanwhile, photos', photoPrint.wait, WAIT_GOAL_MS)
  const all = [...memory, ...photoPrint.memory]
  table.add('MB of the main process', Math.max(...all.map((one) => one.main)), 300, '')
  table.add('MB of the core', Math.max(...all.map((one) => one.core)), 400, '')
} finally {
  await program.remove()
  await rm(folder, { recursive: true, force: true })
}
table.print()

/** Each photo has the size at which notes store one. */
async function makePhotoNote(): Promise<string> {
  const names = Array.from({ length: PAGES }, (_none, at) => `photo${at}.jpg`)
  // before the note is there: some seconds later the cloud gives it another id, and its folder that name
  const photos = names.map(async (name, at) => {
    const noise = { type: 'gaussian', mean: 100 + (at % 50), sigma: 30 } as const
    const photo = sharp({ create: { width: 1620, height: 1215, channels: 3, background: '#fff', noise } })
    return { name, jpeg: await photo.jpeg({ quality: 85 }).toBuffer() }
  })
  const made = await Promise.all(photos)
  const html = names.map((name) => `<p><img data-mce-jmq-id="${name}" src="${name}"></p>`).join('')
  const create = `api.createNote({ noteName: '照片', html: ${JSON.stringify(html)} }).then(({ data }) => data.noteId)`
  const noteId = String(await program.evaluate('main', create))
  const res = join(program.folders.cacheRoot, 'data', userId, noteId, 'res')
  await mkdir(res, { recursive: true })
  await Promise.all(made.map(({ name, jpeg }) => writeFile(join(res, name), jpeg)))
  return noteId
}

function memoryMb(): Memory {
  const core = program.processes().find(({ command }) => command.includes('src/core/index.ts'))?.pid ?? 0
  const ps = (field: string, pid: number) =>
    Number(execFileSync('ps', ['-o', `${field}=`, '-p', String(pid)], { encoding: 'utf8' }))
  return { page: pageMemoryMb(program), main: ps('rss', ps('ppid', core)) / 1024, core: ps('rss', core) / 1024 }
}

async function printNote(noteId: string, name: string): Promise<{ ms: number; memory: Memory[]; wait: number }> {
  const filepath = join(folder, name)
  const request = JSON.stringify({ event: 'export_pdf', data: { noteId, filepath, modules: 'page' } })
  await program.evaluate(
    'main',
    `failure = ''
     longestWait = 0
     shell.send('CENTRE_MSG_SUBSCRIBE_R', { event: 'export_progress', on: true })
     shell.on('CENTRE_MSG_DISTRIBUTE_R', (_record, { data }) => data?.what === 'error' && (failure = data.data.msg))
     shell.send('CENTRE_MSG_REQUEST_CLIENT', ${request}); 1`,
  )
  const start = performance.now()
  const memory: Memory[] = []
  let [pages, pageAt, toldAt] = [0, start, start]
  for (;;) {
    if (await stat(filepath).catch(() => undefined))
      return { ms: performance.now() - start, memory, wait: Number(await program.evaluate('main', 'longestWait')) }
    const failure = (await program.evaluate('main', 'failure')) as string
    if (failure) throw new Error(`after ${pages} pages: ${failure}`)
    const made = await countMadePages()
    const now = performance.now()
    if (made > pages) [pages, pageAt] = [made, now]
    if (now - pageAt > STUCK_MS) throw new Error(`nothing has come after page ${pages}`)
    if (now - toldAt > TELL_MS) {
      toldAt = now
      memory.push(memoryMb())
      const load = loadavg()[0]?.toFixed(0)
      const sizes = Object.entries(memory.at(-1) ?? {}).map(([what, mb]) => `${what} ${Number(mb).toFixed()} MB`)
      console.error(`${pages} pages after ${Math.round((now - start) / 1000)} s, ${sizes.join(', ')}, load ${load}`)
    }
    await delay(LOOK_MS)
  }
}

/** Each page is a file of its own until all are joined. */
async function countMadePages(): Promise<number> {
  const made = await readdir(join(program.folders.cacheRoot, 'temp', 'export-note')).catch(() => [])
  return made.filter((name) => name.endsWith('.pdf')).length
}
