/**
 * Measures how long the settings take from the click in the user menu to their window. Goal: 300 ms the second time.
 *
 *   npx node dev/bench/personal_center.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { WAIT_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

const OPEN = `[...document.querySelectorAll('.user-menu__item')].find((item) => item.textContent.includes('设置')).click()`
const DRAWN = `new Promise((done) => {
  const look = () => (document.querySelector('.setting') ? done(true) : requestAnimationFrame(look))
  requestAnimationFrame(look)
})`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
const waitFor = (window: string) =>
  until(WAIT_MS, `no ${window}`, async () => (await program.windows()).includes(window) || undefined)
try {
  program.start()
  await signIn(program, cloud, userId)
  await table.calibrate()
  const times: number[] = []
  while (times.length < 6) {
    await program.evaluate('main', `document.querySelector('.header-user').click()`)
    await until(WAIT_MS, 'no menu', () =>
      program.evaluate('main', `document.querySelector('.user-menu__item')?.tagName`),
    )
    const start = performance.now()
    await program.evaluate('main', OPEN)
    await waitFor('personal-center')
    await program.evaluate('personal-center', DRAWN)
    times.push(Math.round(performance.now() - start))
    await program.evaluate('personal-center', 'shell.close()')
    await waitFor('personal-center (hidden)')
  }
  console.log(`first ${times[0]} ms, then ${times.slice(1).join(', ')} ms`)
  table.add('opened the second time', times[1] ?? 0, 300)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
