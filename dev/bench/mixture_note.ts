/**
 * Measures page turns in a mixture note of 200 pages, each with 4 tiles of handwriting and 100 KB of text.
 *
 *   npx node dev/bench/mixture_note.ts
 */
import { buildStale } from '../../scripts/build_stale.ts'
import { delay } from '../../src/base/async.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { startCloud } from '../cloud/cloud.ts'
import { GoalTable } from './goal_table.ts'
import { pageMemoryMb } from './page_memory.ts'
import { makeThickNote } from './thick_note.ts'

const PAGES = 200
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

await buildStale()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const table = new GoalTable()
try {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  program.start()
  await waitFor('login')
  const login = cloud.control.logIn({ userId })
  await program.evaluate(
    'login',
    `loginBridge.saveUserInfo(${JSON.stringify(cloud.accounts.loginAnswer(login))})
     shell.send('login_success', ${JSON.stringify(login)})`,
  )
  await waitFor('main')
  await cloud.close()
  await makeThickNote(program, userId, PAGES, 100_000)
  await program.evaluate('main', OPEN)
  await table.calibrate()
  const turns: number[] = []
  const memory: number[] = []
  for (let page = 1; page < PAGES; page += TURNS_A_CALL) {
    turns.push(...((await program.evaluate('main', TURN(page, Math.min(page + TURNS_A_CALL, PAGES)))) as number[]))
    memory.push(pageMemoryMb(program))
  }
  console.error(`MB after every ${TURNS_A_CALL} turns: ${memory.map(Math.round).join(' ')}`)
  const times = turns.toSorted((a, b) => a - b)
  table.add('a page turn', times[PAGES / 2] ?? 0, 300)
  table.add('9 of 10 page turns', times[PAGES * 0.9] ?? 0, 300)
  // the browser's caches fill during the first turns
  table.add('MB of growth, turn 60 to 200', Math.min(...memory.slice(-3)) - Math.min(...memory.slice(2, 5)), 30, '')
} finally {
  await program.remove()
}
table.print()

async function waitFor(window: string): Promise<void> {
  while (!(await program.windows()).includes(window)) await delay(50)
}
