/** The local pages in a real browser, against a development cloud. */
import { type Page, chromium } from 'playwright'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { START_MS, WAIT_MS } from '../../../../../dev/time_limits.ts'
import { findBrowser } from '../../../../main/shell/browser.ts'
import { startTestCloud } from '../../../testing/test_cloud.ts'

const cloud = await startTestCloud()
afterAll(() => cloud.close())
const browser = await chromium.launch({ executablePath: findBrowser(), timeout: START_MS })
afterAll(() => browser.close())
const { loadCliNoteQuerySettings, saveCliNoteQuerySettings } = await import('../../../../base/node/cli_settings.ts')
const { deleteCliSession, loadCliSession, saveCliSession } = await import('../cli_session.ts')
const { loginWithCode, loginWithPassword, requestLoginCode } = await import('../user_service/user_service.ts')
const { startCliWebLoginServer } = await import('./web_login.ts')
const { startCliWebSettingsServer } = await import('./web_settings.ts')

const MOBILE = '13800000001'
const quiet = () => undefined
const operations = {
  loadSession: loadCliSession,
  saveSession: saveCliSession,
  deleteSession: deleteCliSession,
  login: loginWithPassword,
  loginWithCode,
  requestLoginCode,
  logger: { info: quiet, warn: quiet, error: quiet },
}

async function open(url: string): Promise<Page> {
  const page = await browser.newPage()
  page.setDefaultTimeout(WAIT_MS)
  const faults: string[] = []
  page.on('pageerror', ({ message }) => faults.push(message))
  onTestFinished(async () => {
    await page.close()
    expect(faults).toEqual([])
  })
  await page.goto(url)
  return page
}
const isShown = (page: Page, text: string) => page.getByText(text).filter({ visible: true }).waitFor()

test('a user signs in by code, switches the account by password and finishes', async () => {
  const { url, completed } = await startCliWebLoginServer(operations)
  const page = await open(url)
  await isShown(page, '内完成登录')
  await page.getByLabel('手机号').pressSequentially('138-0000-0001')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await isShown(page, '验证码已发送')
  await page.getByLabel('验证码', { exact: true }).fill(cloud.control.lastSms({ mobile: MOBILE }).code)
  await page.keyboard.press('Enter')
  await isShown(page, '请先阅读并同意')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await isShown(page, '138 **** 0001')
  expect(await loadCliSession()).toMatchObject({ account: MOBILE, userId: cloud.session.userId })

  await page.getByRole('button', { name: '切换账号' }).click()
  await page.getByRole('button', { name: '密码登录' }).click()
  expect(await loadCliSession()).toBeNull()
  await page.getByLabel('手机号').fill(MOBILE)
  await page.getByLabel('密码', { exact: true }).fill('wrong-1')
  await page.getByRole('checkbox').check()
  await page.keyboard.press('Enter')
  await isShown(page, '账号或密码错误')
  await page.getByLabel('密码', { exact: true }).fill('secret1')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '完成' }).click()
  await isShown(page, '登录设置已完成')
  expect(await completed).toBe(true)
})

test('a user who closes the last page after signing in has finished; one that is loaded anew goes on', async () => {
  await saveCliSession({ ...(await loginWithPassword(MOBILE, 'secret1')), account: MOBILE })
  const { url, completed } = await startCliWebLoginServer(operations)
  const [page, second] = [await browser.newPage(), await browser.newPage()]
  await second.goto(url)
  await page.goto(url)
  await page.reload()
  await page.close({ runBeforeUnload: true })
  await second.reload()
  await isShown(second, '138 **** 0001')
  await second.close({ runBeforeUnload: true })
  expect(await completed).toBe(true)
})

test('a user closes notes to tools, restores the defaults and leaves', async () => {
  const { userId } = cloud.session
  await saveCliSession({ ...(await loginWithPassword(MOBILE, 'secret1')), account: MOBILE })
  const server = await startCliWebSettingsServer({
    ...operations,
    loadSettings: loadCliNoteQuerySettings,
    saveSettings: saveCliNoteQuerySettings,
  })
  const page = await open(server.url)
  const range = page.getByLabel('笔记可访问时间范围')
  await range.selectOption('最近30天')
  await page.getByRole('switch', { name: '切换笔记访问权限' }).click()
  expect(await range.isDisabled()).toBe(true)
  expect(loadCliNoteQuerySettings(userId).updatedAt).toBe(0)
  await page.getByRole('button', { name: '确认授权' }).click()
  await isShown(page, '已保存 · 刚刚')
  const capabilities = { note: false, schedule: true, office: true }
  expect(loadCliNoteQuerySettings(userId)).toMatchObject({ noteQueryRangeDays: 30, capabilities })

  await page.getByRole('button', { name: '恢复默认' }).click()
  await isShown(page, '当前范围：全部数据')
  await page.getByRole('button', { name: '确认授权' }).click()
  await isShown(page, '已保存 · 刚刚')
  expect(loadCliNoteQuerySettings(userId)).toMatchObject({ noteQueryRangeDays: 0, capabilities: { note: true } })
  await page.goto('about:blank')
  expect(await server.result).toBe('closed')
})
