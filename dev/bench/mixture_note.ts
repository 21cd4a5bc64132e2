/**
 * Measures page turns in a mixture note of 200 pages, or of as many as you name, each with 4 tiles of handwriting and
 * 100 KB of text.
 *
 *   npx node dev/bench/mixture_note.ts [20]
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { pageMemoryMb } from './page_memory.ts'
import { median } from './reference.ts'
import { makeThickNote } from './thick_note.ts'

const PAGES = Number(process.argv[2] ?? 200)
const TURNS_A_CALL = 20

const HELPERS = `
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  const shows = (page) =>
    document.querySelector('.text-layer-wrapper iframe')?.contentDocument.querySelector('h1')?.textContent === 'page ' + page &&
    [...document.querySelectorAll('.hw-layer-wrapper img')].every((tile) => tile.src && tile.complete)`

const OPEN = `(async () => {${HELPERS}
  const row = () => [...document.querySelectorAll('.g-list-item')].find((one) => one.textContent.includes('厚本'))
  await until(row)
  row().click()
  await until(() => shows(0))
})()`

const TURN = (from: number, to: number) => `(async () => {${HELPERS}
  const turns = []
  for (let page = ${from}; page < ${to}; page++) {
    const start = performance.now()
    document.querySelector('[aria-label="下一页"]').click()
    await until(() => shows(page))
    turns.push(performance.now() - start)
  }
  return turns
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  program.start()
  await signIn(program, cloud, userId)
  await cloud.close()
  await makeThickNote(program, userId, PAGES, 100_000)
  await program.evaluate('main', OPEN)
  await table.calibrate()
  const turns: number[] = []
  const memory: number[] = []
  for (let page = 1; page < PAGES; page += TURNS_A_CALL) {
    turns.push(...((await program.evaluate('main', TURN(page, Math.min(page + TURNS_A_CALL, PAGES)))) as number[]))
    memory.push(pageMemoryMb(program))
    console.error(`${turns.length} turns, ${median(turns).toFixed(0)} ms each, ${memory.at(-1)?.toFixed(0)} MB`)
  }
  table.add('a page turn', median(turns), 300)
  table.add('9 of 10 page turns', turns.toSorted((a, b) => a - b)[Math.floor(turns.length * 0.9)] ?? 0, 300)
  // the browser's caches fill during the first turns
  if (memory.length > 5)
    table.add('MB of growth after turn 60', Math.min(...memory.slice(-3)) - Math.min(...memory.slice(2, 5)), 30, '')
} finally {
  await program.remove()
}
table.print()
