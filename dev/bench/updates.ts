/**
 * An installer of 300 MB, fetched once by the core for the user and once by the main process in the background: how
 * long it takes until it is checked, and what it adds to the memory of each. The main process is just starting then.
 *
 *   npx node dev/bench/updates.ts
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { loadavg } from 'node:os'
import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { startCloud } from '../cloud/cloud.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'

const SIZE_MB = 300
const GOAL_MB = 100

await buildStale()
const cloud = await startCloud()
await cloud.control.publishUpdate({ version: '99.0.0.0', remark: '', sizeMb: SIZE_MB })
const program = new ProgramProcess(cloud.url)
program.setVariable('STRIVO_FLAGS', 'isUpdaterOff=0')
const memoryMb = (pid: number | undefined, field: string) =>
  Number(new RegExp(`${field}:\\s*(\\d+)`).exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]) / 1024

/** Until `isDone`; the process's peak counts from here. */
async function measure(who: string, pid: number | undefined, isDone: () => Promise<boolean> | boolean): Promise<void> {
  writeFileSync(`/proc/${pid}/clear_refs`, '5')
  const [before, start] = [memoryMb(pid, 'VmRSS'), performance.now()]
  await until(START_MS, 'no package', async () => (await isDone()) || undefined)
  const seconds = ((performance.now() - start) / 1000).toFixed(1)
  const added = (memoryMb(pid, 'VmHWM') - before).toFixed(0)
  console.log(
    `${who}: ${SIZE_MB} MB in ${seconds} s add ${added} MB (goal: under ${GOAL_MB}); load ${loadavg()[0]?.toFixed(0)}`,
  )
}

try {
  program.start()
  await signIn(program, cloud, cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }).userId)
  const findPid = (part: string) => program.processes().find(({ command }) => command.includes(part))?.pid
  await until(START_MS, 'no offer', async () => (await program.windows()).includes('app-updater') || undefined)
  const inOffer = (code: string) => program.evaluate('app-updater', code)
  await until(START_MS, 'no button', () => inOffer(`document.querySelector('.strivo-button--primary')?.tagName`))
  await inOffer(`document.querySelector('.strivo-button--primary').click()`)
  await measure('core', findPid('core/index'), async () =>
    String(await inOffer('document.body.innerText')).includes('已下载完毕'),
  )
  program.stop()
  await program.exited()

  program.startBuilt()
  const hasLogged = (text: string) => program.readFile('log/app.log').includes(`[SilentUpdater] ${text}`)
  await until(START_MS, 'no check', async () => (hasLogged('download started') && findPid('core/index')) || undefined)
  const mainPid = Number(/PPid:\s*(\d+)/.exec(readFileSync(`/proc/${findPid('core/index')}/status`, 'utf8'))?.[1])
  await measure('main process', mainPid, () => hasLogged('download progress 100 '))
} finally {
  await program.remove()
  await cloud.close()
}
