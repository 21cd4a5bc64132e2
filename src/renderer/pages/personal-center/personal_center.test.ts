import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { App } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import config, { BASE_API_URL5 } from '../../../base/config.ts'
import { ACCOUNT_WEB_APP_ID } from '../../../base/settings.ts'
import type { UploadRequest } from '../../../base/transfer.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { startPage } from '../../shared/start_page.ts'
import { userActions } from '../../shared/store/user_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import Centre from './app.vue'
import { routes } from './routes.ts'

const { URL_COMMON, URL_SETTINGS, URL_USER } = config
const DETAIL = { userId: 'u1', loginMobile: '13800138000', userName: '南枝', userPhoto: '', cbgSession: '会话' }
const OK = () => ({ code: 200 })
const REFUSED = () => ({ code: 500 })
let app: App

beforeEach(async () => {
  fakeBridge.reset()
  userActions.asyncUpdateUser({ detail: DETAIL })
  await page.viewport(642, 522)
  document.body.appendChild(document.createElement('div')).id = 'app'
  app = startPage(Centre, { plugins: [createRouter({ history: createMemoryHistory(), routes })] })
  await vi.waitUntil(() => shown().includes('南枝'))
})
afterEach(() => {
  DoneMessage.close()
  app.unmount()
  document.body.replaceChildren()
})

const shown = () => document.body.innerText
const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const stored = () => storag.getUserInfo()?.detail

test.each([
  ['the cloud refuses', '北窗', '修改失败，请重试'],
  ['is the old one', '南枝', '昵称未修改'],
])('a name that %s leaves the old one', async (_case, name, message) => {
  fakeBridge.onCloud(URL_USER.update_user_info, REFUSED)
  await press('修改昵称')
  await userEvent.keyboard(`${name}{Enter}`)
  await expect.poll(shown).toContain(message)
  expect(shown()).toContain('南枝')
  expect(stored()).toEqual(DETAIL)
})

test('a new name keeps the tokens that were refreshed meanwhile, and a late answer does not undo it', async () => {
  const late = Promise.withResolvers<unknown>()
  fakeBridge.onCloud(URL_USER.getUserDetail, () => late.promise)
  fakeBridge.onCloud(URL_USER.update_user_info, OK)
  const asked = vi.spyOn(api, 'getUserDetail')
  fakeBridge.raise('notify_person', { event: 'refresh-user-info' })
  localStorage.setItem('userInfo', JSON.stringify({ detail: { ...DETAIL, userToken: 'fresh' } }))
  await press('修改昵称')
  await userEvent.keyboard('北窗{Enter}')
  await expect.poll(shown).toContain('修改成功')
  late.resolve({ code: 200, data: { detail: { userName: '南枝', userPhoto: 'old.png' } } })
  await asked.mock.results[0]?.value
  expect(stored()).toMatchObject({ userName: '北窗', userToken: 'fresh' })
})

test.each([
  ['of 10 MB is taken', 0, 'success', OK, '修改成功', 'https://objects.example/a.png'],
  ['of a byte more is refused', 1, undefined, OK, '图片大小不能超过10MB', ''],
  ['that does not arrive says so', 0, 'error', OK, '头像上传失败，请重试', ''],
  ['that the cloud refuses stays out of the record', 0, 'success', REFUSED, '修改失败，请重试', ''],
] as const)('an avatar %s', async (_case, excess, what, answer, message, userPhoto) => {
  fakeBridge.files.set('/me.png', new Uint8Array(10 * 1024 * 1024 + excess))
  fakeBridge.answer('bridge:showOpenDialog', () => ({ canceled: false, filePaths: ['/me.png'] }))
  fakeBridge.answer('bridge:readFileMd5', () => 'abc')
  fakeBridge.onCloud(URL_COMMON.get_upload_url, () => ({
    code: 200,
    data: { url: 'https://objects.example/a.png?sign=1' },
  }))
  fakeBridge.onCloud(URL_COMMON.set_object_public, OK)
  fakeBridge.onCloud(URL_USER.update_user_photo, answer)
  await press('上传头像')
  if (what) {
    const request = (await vi.waitUntil(() => fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT')[0])).data as UploadRequest
    fakeBridge.raiseCore('upload_progress', { what: 'success', data: { ...request, id: '1', dbid: 'another file' } })
    const data = { ...request, id: '2', msg: null }
    fakeBridge.raiseCore('upload_progress', what === 'error' ? { what, data } : { what, data })
  }
  await expect.poll(shown).toContain(message)
  expect(stored()?.userPhoto).toBe(userPhoto)
  expect(document.querySelector('[aria-busy="true"]')).toBeNull()
})

test('what comes from the cloud in place of a phone number is not taken for one', async () => {
  const userName = '北窗'
  fakeBridge.onCloud(URL_USER.getUserDetail, () => ({
    code: 200,
    data: { detail: { userName, userPhoto: '', loginMobile: '138****8000' } },
  }))
  fakeBridge.raise('notify_person', { event: 'refresh-user-info' })
  await expect.poll(stored).toEqual({ ...DETAIL, userName })
})

test('a proxy that was typed but not saved is gone after the window was closed, however that was done', async () => {
  localStorage.setItem('proxy_info', JSON.stringify({ type: 'http', host: 'proxy.example', port: '8080' }))
  await press('代理设置')
  const host = page.getByLabelText('地址')
  await host.fill('10.0.0.1')
  fakeBridge.raise('close-person-window', undefined)
  await expect.element(host).toHaveValue('proxy.example')
})

test('the page for deleting the account gets the session', async () => {
  await page.getByText('注销账户').click()
  const [base, data = ''] = fakeBridge.sentOn('bridge:open-external')[0]?.split('/del?d=') ?? []
  const text = new TextDecoder().decode(Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0)))
  expect([base, text]).toEqual([BASE_API_URL5, `aid=${ACCOUNT_WEB_APP_ID}&sid=会话`])
})

test.each([
  ['12800000000', 200, '请输入正确的手机号'],
  ['13900000000', 700001, '验证码错误'],
  ['13900000000', 700005, '该手机号已被使用'],
  ['13900000000', 500, '修改失败'],
])('the new number %s, answered with %s, keeps the dialog open', async (mobile, code, message) => {
  fakeBridge.onCloud(URL_USER.check_old_mobile, () => ({ code: 200, data: { tempToken: 't' } }))
  fakeBridge.onCloud(URL_USER.updateNewMobile, () => ({ code }))
  await press('更换手机号')
  // an open dialog focuses this field, which would take the keys from the next one
  await expect.element(page.getByPlaceholder('请输入验证码')).toHaveFocus()
  await page.getByPlaceholder('请输入验证码').fill('123456')
  await press('确定')
  await page.getByPlaceholder('请输入手机号').fill(mobile)
  await page.getByPlaceholder('请输入验证码').fill('654321')
  await press('确定')
  await expect.poll(shown).toContain(message)
  expect(shown()).toContain('绑定新手机号')
})

test.each<[string, () => unknown, string]>([
  ['is taken over at once', OK, '13800138000'],
  ['counts although the answer was lost', () => new Response('', { status: 502 }), '13900000000'],
])('a new number %s, also for codes and for the next login', async (_case, answer, held) => {
  localStorage.setItem('loginAccount', JSON.stringify({ username: DETAIL.loginMobile, password: 'p' }))
  fakeBridge.onCloud(URL_USER.check_old_mobile, () => ({ code: 200, data: { tempToken: 't' } }))
  fakeBridge.onCloud(URL_USER.updateNewMobile, answer)
  fakeBridge.onCloud(URL_USER.getUserDetail, () => ({ code: 200, data: { detail: { loginMobile: held } } }))
  fakeBridge.onCloud(URL_COMMON.sms_push_login, OK)
  await press('更换手机号')
  await expect.element(page.getByPlaceholder('请输入验证码')).toHaveFocus()
  await page.getByPlaceholder('请输入验证码').fill('123456')
  await press('确定')
  await page.getByPlaceholder('请输入手机号').fill('13900000000')
  await page.getByPlaceholder('请输入验证码').fill('654321')
  await press('确定')
  await expect.poll(shown).toContain('139****0000')
  expect(JSON.parse(localStorage.getItem('loginAccount') ?? '')).toMatchObject({ username: '13900000000' })
  await press('更换手机号')
  await press('获取验证码')
  await expect.poll(() => fakeBridge.cloudCalls.at(-1)?.fields).toMatchObject({ mobile: '13900000000' })
})

test('the cloud space follows new figures, and warns', async () => {
  let gigabytes = 4
  const used = () => ({ total: `${gigabytes}`, totalVal: gigabytes * 1024 ** 3, bookshelf: '3.5GB' })
  fakeBridge.onCloud(URL_SETTINGS.getUserStorageCapacityV2, () => ({ code: 200, data: used() }))
  fakeBridge.onCloud(URL_SETTINGS.getEffectiveByUserId, () => ({
    code: 200,
    data: { storageVolume: 5, expirationDate: -1 },
  }))
  await press('墨笺云')
  await expect.poll(shown).toMatch(/文档空间\s+容量：4\/5GB\s+有效期：不限制.*书架\s+3.5GB/s)
  gigabytes = 5
  fakeBridge.raise('notify_person', { event: 'get-used-storage' })
  await expect.poll(shown).toContain('空间已满')
})

test('a switch that its owner refuses goes back and says so', async () => {
  await press('更多设置')
  const row = page.getByRole('group', { name: '开机自启动' })
  await row.getByText('否').click()
  await expect.poll(shown).toContain('开机自启动设置失败')
  await expect.element(row.getByText('否')).toBeVisible()
})

test('the look of text notes is changed from the settings, and the open note follows', async () => {
  await press('更多设置')
  await press('设置')
  await page.getByLabelText('正文').click()
  await userEvent.keyboard('{ArrowUp}')
  const data = { style: '2', cmd: 'JmqPFontSize', value: 19 }
  await expect.poll(() => fakeBridge.sentOn('notify_main')).toContainEqual({ event: 'set-mceBase_style', data })
  expect(localStorage.getItem('editorElegantSetting')).toBe('{"JmqPFontSize":19}')
})

test('caches are cleared in the order of the list; one that fails is named, and nothing is deleted on a guess', async () => {
  const cleanDocuments = vi.fn<() => void>()
  fakeBridge.answer('bridge:cleanCacheDocument', cleanDocuments)
  fakeBridge.onCore('/book/cleanCache', (): true => true)
  fakeBridge.onCore('/note/cleanCache', (): true => true)
  fakeBridge.onCloud(config.URL_GT.getFilePortList, REFUSED)
  await press('更多设置')
  await press('清除缓存')
  await press('删除')
  await expect.poll(shown).toContain('请选择需要清除的缓存')
  for (const name of ['文件驿站', '文字笔记', '书架']) await page.getByRole('checkbox', { name }).click()
  await press('删除')
  await expect.poll(shown).toContain('文件驿站的缓存没有清除')
  expect(fakeBridge.coreCalls.map(({ params }) => params['type'])).toEqual(['Book', 'Rich'])
  expect(cleanDocuments).not.toHaveBeenCalled()
  await press('取消')
})
