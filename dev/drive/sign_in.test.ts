import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { WECHAT_SCAN_PATH } from '../cloud/support/web_pages.ts'
import { connect, type Driver } from './driver.ts'

const PHONE = '13800000001'
const PASSWORD = 'Hidden-Word-77'
/** Where the development cloud's page has its button for a known WeChat. */
const CONFIRM_Y = 77
let cloud: RunningCloud
let program: ProgramProcess
let driver: Driver
let userId: string

beforeEach(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: PHONE, password: PASSWORD }))
  process.env.STRIVO_SELFTEST = '1'
  program = new ProgramProcess(cloud.url)
  program.start()
  driver = await connect(join(program.folders.cacheRoot, '..'))
})

afterEach(async () => {
  driver?.close()
  await program?.remove()
  await cloud?.close()
})

/** Which of these texts lie in the program's files, in either encoding that a browser uses. */
function findOnDisk(texts: readonly string[]): string[] {
  const folder = program.folders.cacheRoot
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => join(folder, name))
    .filter((path) => statSync(path, { throwIfNoEntry: false })?.isFile())
    .map((path) => readFileSync(path))
  return texts.filter((text) =>
    files.some((bytes) => bytes.includes(text, 0, 'latin1') || bytes.includes(text, 0, 'utf16le')),
  )
}

test('a user signs in through the form, with nothing left in clear on the disk', async () => {
  const login = await driver.window('login')
  await login.click('text==密码登录')
  await login.type('placeholder=请输入手机号', PHONE)
  await login.type('placeholder=请输入密码', 'wrong-word')
  await login.press('Enter')
  await login.click('text==同意并登录')
  await login.wait('text=账号或密码错误')
  await login.waitGone('.el-loading-mask') // while it fades out, it takes the click
  await login.type('placeholder=请输入密码', PASSWORD)
  await login.press('Enter')
  await driver.window('main')
  await expect.poll(() => program.windows()).toEqual(['main'])

  await expect.poll(() => cloud.control.requests({ path: 'saveDeviceStatus' })).toHaveLength(1) // nobody waits for it
  const [session] = cloud.accounts.loginsOf(userId)
  if (!session) throw new Error('the cloud knows no login')
  const { userToken, refreshToken, secret } = session
  const stored = () => findOnDisk([PHONE, PASSWORD, userToken, refreshToken, secret])
  await expect.poll(stored).toEqual([PHONE]) // the browser writes some seconds later
})

test("after signing out, WeChat's code leads back to the same notes", async () => {
  await signIn(program, cloud, userId)
  cloud.accounts.change(userId, { unionid: 'demo' })
  await program.evaluate('main', `shell.send('logout')`)
  const login = await driver.window('login')
  await login.click('text==阅读并同意')
  await login.click('text==微信扫码登录')
  const { rect } = await login.wait('iframe')
  // the frame is closed to the driver, but its page asks for the scan once it is seen
  await expect.poll(() => cloud.control.requests({ path: WECHAT_SCAN_PATH })).toHaveLength(1)
  await login.clickAt(rect.x + rect.width / 2, rect.y + CONFIRM_Y)
  await expect.poll(() => program.windows()).toEqual(['main'])
  expect(JSON.parse(program.readFile('offline_info'))).toMatchObject({ userId })
})

test.each([
  ['nobody', `localStorage.removeItem('userInfo')`],
  [
    'the user before',
    `localStorage.userInfo = '{"detail":{"userId":"7","sn":"old"}}'; localStorage.reader_user_info = '{}'`,
  ],
])('the notes open as those of the session when a crash has left %s in page storage', async (_case, leave) => {
  await signIn(program, cloud, userId)
  // as the page goes, so that it cannot write its own user back
  const reload = `onpagehide = () => { ${leave} }; globalThis.api = undefined; location.reload()`
  await program.evaluate('main', reload).catch(() => {}) // the page is gone
  const ask = `api.getUserDetail(JSON.parse(localStorage.userInfo).detail.userId).then(({ data }) =>
    [JSON.parse(localStorage.userInfo).detail.userId, data.code, localStorage.reader_user_info ?? ''])`
  await expect.poll(() => program.evaluate('main', ask)).toEqual([userId, 200, ''])
})
