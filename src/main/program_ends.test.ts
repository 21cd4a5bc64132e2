import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../dev/cloud/cloud.ts'
import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from './testing/program_process.ts'
import { signIn } from './testing/sign_in.ts'

const soon = { timeout: 30_000, interval: 50 }
let cloud: RunningCloud
let copies: readonly ProgramProcess[] = []

beforeAll(async () => {
  await buildStale()
  cloud = await startCloud()
  copies = [new ProgramProcess(cloud.url), new ProgramProcess(cloud.url)]
})

afterAll(async () => {
  await Promise.all(copies.map((copy) => copy.remove()))
  await cloud?.close()
})

test('two copies open their notes side by side; killing one ends its browser and its core', async () => {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  for (const copy of copies) {
    copy.writeFile('window_info', JSON.stringify({ maxed: false, w: 1300, h: 900 }))
    copy.start()
  }
  const [killed, other] = copies as [ProgramProcess, ProgramProcess]
  await Promise.all(copies.map((copy) => signIn(copy, cloud, userId)))
  expect(await other.evaluate('main', '[outerWidth, outerHeight]')).toEqual([1300, 900])

  killed.kill()
  await expect.poll(() => killed.processes(), soon).toEqual([])
  expect(await other.evaluate('main', 'typeof shell')).toBe('object')
})

test('a saved login that has run out leads to the login window', async () => {
  const [copy] = copies as [ProgramProcess]
  const { userId } = cloud.control.createAccount({ mobile: '13800000002', password: 'secret1' })
  const session = cloud.control.logIn({ userId })
  cloud.control.outdate({ userToken: session.userToken, how: 'login' })
  copy.writeFile('offline_info', JSON.stringify(session))
  copy.start()
  await expect.poll(() => copy.windows().catch(String), soon).toEqual(['login'])
  await expect.poll(() => copy.exists('offline_info'), soon).toBe(false)
  await delay(1000)
  expect(await copy.windows()).toEqual(['login'])
})
