/**
 * Measures how a mixture note of 100 pages, or of as many as you name, becomes a PDF, and what memory that takes:
 *
 *   npx node dev/bench/note_prints.ts [20]
 *
 * It tells how far it is, and gives up when no page has come for a minute.
 */
import { mkdtemp, readdir, rm, stat } from 'node:fs/promises'
import { loadavg, tmpdir } from 'node:os'
import { join } from 'node:path'
import { delay } from '../../src/base/async.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { pageMemoryMb } from './page_memory.ts'
import { makeThickNote } from './thick_note.ts'

const PAGES = Number(process.argv[2] ?? 100)
const GOAL_MS = 2000
const LOOK_MS = 200
const TELL_MS = 5000
const STUCK_MS = 60_000

const { cloud, program, userId } = await openBench()
const folder = await mkdtemp(join(tmpdir(), 'prints-'))
const table = new GoalTable()
try {
  program.start()
  await signIn(program, cloud, userId)
  await cloud.close() // an upload would move the note's folder
  const noteId = await makeThickNote(program, userId, PAGES, 2000)
  await table.calibrate()
  const { ms, memory } = await printNote(noteId, join(folder, 'note.pdf'))
  table.add(`${PAGES} pages to PDF`, ms, PAGES * GOAL_MS)
  const half = Math.floor(memory.length / 2)
  const growth = Math.min(...memory.slice(-3)) - Math.min(...memory.slice(half, half + 3))
  table.add('MB of growth in the second half', growth, 30, '')
} finally {
  await program.remove()
  await rm(folder, { recursive: true, force: true })
}
table.print()

async function printNote(noteId: string, filepath: string): Promise<{ ms: number; memory: number[] }> {
  const request = JSON.stringify({ event: 'export_pdf', data: { noteId, filepath, modules: 'page' } })
  await program.evaluate(
    'main',
    `failure = ''
     shell.send('CENTRE_MSG_SUBSCRIBE_R', { event: 'export_progress', on: true })
     shell.on('CENTRE_MSG_DISTRIBUTE_R', (_record, { data }) => data?.what === 'error' && (failure = data.data.msg))
     shell.send('CENTRE_MSG_REQUEST_CLIENT', ${request}); 1`,
  )
  const start = performance.now()
  const memory: number[] = []
  let [pages, pageAt, toldAt] = [0, start, start]
  for (;;) {
    if (await stat(filepath).catch(() => undefined)) return { ms: performance.now() - start, memory }
    const failure = (await program.evaluate('main', 'failure')) as string
    if (failure) throw new Error(`after ${pages} pages: ${failure}`)
    const made = await countMadePages()
    const now = performance.now()
    if (made > pages) [pages, pageAt] = [made, now]
    if (now - pageAt > STUCK_MS) throw new Error(`nothing has come after page ${pages}`)
    if (now - toldAt > TELL_MS) {
      toldAt = now
      memory.push(pageMemoryMb(program))
      const load = loadavg()[0]?.toFixed(0)
      console.error(
        `${pages} pages after ${Math.round((now - start) / 1000)} s, ${memory.at(-1)?.toFixed()} MB, load ${load}`,
      )
    }
    await delay(LOOK_MS)
  }
}

/** Each page is a file of its own until all are joined. */
async function countMadePages(): Promise<number> {
  const made = await readdir(join(program.folders.cacheRoot, 'temp', 'export-note')).catch(() => [])
  return made.filter((name) => name.endsWith('.pdf')).length
}
