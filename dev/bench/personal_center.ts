/**
 * Measures how long the settings take from the click in the user menu to their window. Goal: 300 ms the second time.
 *
 *   npx node dev/bench/personal_center.ts
 */
import { loadavg } from 'node:os'
import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { startCloud } from '../cloud/cloud.ts'
import { until } from '../drive/driver.ts'
import { WAIT_MS } from '../time_limits.ts'

const OPEN = `[...document.querySelectorAll('.user-menu__item')].find((item) => item.textContent.includes('设置')).click()`
const DRAWN = `new Promise((done) => {
  const look = () => (document.querySelector('.setting') ? done(true) : requestAnimationFrame(look))
  requestAnimationFrame(look)
})`

await buildStale()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const waitFor = (window: string) =>
  until(WAIT_MS, `no ${window}`, async () => (await program.windows()).includes(window) || undefined)
try {
  program.start()
  await signIn(program, cloud, cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }).userId)
  await until(WAIT_MS, 'no menu', () => program.evaluate('main', `document.querySelector('.user-menu__item')?.tagName`))
  const times: number[] = []
  while (times.length < 6) {
    const start = performance.now()
    await program.evaluate('main', OPEN)
    await waitFor('personal-center')
    await program.evaluate('personal-center', DRAWN)
    times.push(Math.round(performance.now() - start))
    await program.evaluate('personal-center', 'shell.close()')
    await waitFor('personal-center (hidden)')
  }
  console.log(`first ${times[0]} ms, then ${times.slice(1).join(', ')} ms; load ${loadavg()[0]?.toFixed(0)}`)
} finally {
  await program.remove()
  await cloud.close()
}
