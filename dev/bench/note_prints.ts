/**
 * Measures how a mixture note of 100 pages becomes a PDF, and what memory that takes.
 *
 *   npx node dev/bench/note_prints.ts
 */
import { mkdtemp, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { delay } from '../../src/base/async.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { pageMemoryMb } from './page_memory.ts'
import { makeThickNote } from './thick_note.ts'

const PAGES = 100
const LOOK_MS = 5000

const { cloud, program, userId } = await openBench()
const folder = await mkdtemp(join(tmpdir(), 'prints-'))
const table = new GoalTable()
try {
  program.start()
  await signIn(program, cloud, userId)
  await cloud.close() // an upload would move the note's folder
  const noteId = await makeThickNote(program, userId, PAGES, 2000)
  const filepath = join(folder, 'note.pdf')
  await table.calibrate()
  const start = performance.now()
  const data = JSON.stringify({ noteId, filepath, modules: 'page' })
  await program.evaluate('main', `shell.send('CENTRE_MSG_REQUEST_CLIENT', { event: 'export_pdf', data: ${data} }); 1`)
  const memory: number[] = []
  while (!(await stat(filepath).catch(() => undefined))) {
    await delay(LOOK_MS)
    memory.push(pageMemoryMb(program))
  }
  console.error(`MB every ${LOOK_MS / 1000} s: ${memory.map(Math.round).join(' ')}`)
  table.add(`${PAGES} pages to PDF`, performance.now() - start, 200_000)
  const half = memory.length / 2
  table.add(
    'MB of growth in the second half',
    Math.min(...memory.slice(-3)) - Math.min(...memory.slice(half, half + 3)),
    30,
    '',
  )
} finally {
  await program.remove()
  await rm(folder, { recursive: true, force: true })
}
table.print()
