import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type App, createApp, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import config from '../../../base/config.ts'
import { PROTECTED_PREFIX } from '../../../base/page_storage.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { loginRoutes } from './routes.ts'

const { URL_COMMON, URL_USER, READER_API, AUTH_TOKEN } = config
const PHONE = '13800138000'
const detail = { userId: 'u1', sn: 'sn1', loginMobile: PHONE, secret: 's', userToken: 'ut', refreshToken: 'rt' }
const session = { userId: 'u1', token: 'at', secret: 's', userToken: 'ut', refreshToken: 'rt', sn: 'sn1' }

let app: App

beforeEach(() => {
  fakeBridge.reset()
  for (const url of [URL_USER.jmq_login, URL_USER.code_login, URL_USER.register_user]) answer(url, { detail })
  for (const url of [URL_COMMON.sms_push_login, URL_COMMON.saveDeviceStatus, URL_USER.jmq_find_password]) answer(url)
  fakeBridge.onCloud(AUTH_TOKEN, () => ({ code: 200, data: { access_token: 'at' } }))
  for (const url of [READER_API.getUserId, READER_API.login])
    fakeBridge.onCloud(url, () => ({ returnCode: '0000', data: { userId: 'r1' } }))
})
afterEach(async () => {
  // nobody waits for this call; it must not arrive in the next test
  if (fakeBridge.sentOn('login_success').length)
    await vi.waitUntil(() => fakeBridge.cloudCalls.some(({ url }) => url === URL_COMMON.saveDeviceStatus))
  app.unmount()
  document.body.replaceChildren()
})

const answer = (url: string, data: unknown = null, code = 200, message = '') =>
  fakeBridge.onCloud(url, () => ({ code, data, message }))

async function open(path: string) {
  const router = createRouter({ history: createMemoryHistory(), routes: loginRoutes })
  await router.push(path)
  app = createApp({ render: () => h(RouterView) })
    .use(svgIconPlugin)
    .use(router)
  app.mount(document.body.appendChild(document.createElement('div')))
}

const shown = () => document.body.textContent
const field = (placeholder: string) => document.querySelector<HTMLInputElement>(`[placeholder=${placeholder}]`)

async function click(text: string) {
  const isIt = (one: HTMLElement) => one.textContent?.trim() === text
  const button = await vi.waitUntil(() => [...document.querySelectorAll<HTMLElement>('button, label')].find(isIt))
  button.click()
  await Promise.resolve()
}

async function type(placeholder: string, text: string) {
  const input = await vi.waitUntil(() => field(placeholder))
  input.value = text
  input.dispatchEvent(new Event('input'))
  await Promise.resolve()
}

const pressEnter = () => field('请输入密码')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))

async function fillIn({ phone = PHONE, password = 'secret1' } = {}) {
  await click('密码登录')
  await type('请输入手机号', phone)
  await type('请输入密码', password)
}

test.each([
  ['a number that is no mobile phone', { phone: '12800138000' }, '请输入正确的手机号'],
  ['a short password', { password: '12345' }, '请输入6-16位正确密码'],
])('%s is refused on the spot', async (_case, typed, message) => {
  await open('/login')
  await fillIn(typed)
  await click('登录')
  await expect.poll(shown).toContain(message)
  expect(fakeBridge.cloudCalls).toEqual([])
})

test('nothing is sent before the user agrees; then the whole session goes over, and the password lies protected', async () => {
  await open('/login')
  await fillIn({ phone: '138-0013-8000' })
  await click('登录')
  await click('不同意')
  await click('登录')
  expect(fakeBridge.cloudCalls).toEqual([])
  await click('同意并登录')
  await click('登录')

  await expect.poll(() => fakeBridge.sentOn('login_success')).toEqual([{ ...session, token: '' }])
  await expect
    .poll(() => fakeBridge.cloudCalls.map(({ url }) => url))
    .toEqual([URL_USER.jmq_login, READER_API.getUserId, READER_API.login, URL_COMMON.saveDeviceStatus])
  expect(fakeBridge.cloudCalls[0]?.fields).toMatchObject({ account: PHONE, pwd: 'encrypted(secret1)' })
  expect(JSON.stringify(localStorage)).not.toContain('secret1')
  expect(localStorage.getItem('loginAccount')).toContain(PROTECTED_PREFIX)
})

test('the login opens with its first field focused', async () => {
  await open('/')
  await expect.poll(() => document.activeElement?.getAttribute('placeholder')).toBe('请输入手机号')
})

test('a password that need not be remembered is nowhere to be found', async () => {
  await open('/login')
  await fillIn()
  await click('记住密码')
  await click('阅读并同意')
  await click('登录')
  await expect.poll(() => fakeBridge.sentOn('login_success')).toHaveLength(1)
  expect(JSON.parse(localStorage.getItem('loginAccount') ?? '')).toEqual({ username: PHONE, password: '' })
})

test.each<[string, () => void, string]>([
  ['a refusal', () => answer(URL_USER.jmq_login, null, 500, '账号或密码错误'), '账号或密码错误'],
  ['no cloud', () => void (fakeBridge.isCloudDown = true), '网络连接超时，请稍后重试'],
  ['an answer without a user', () => answer(URL_USER.jmq_login, {}), '登录失败，服务异常'],
  ['an answer without a device', () => answer(URL_USER.jmq_login, { detail: { userId: 'u1' } }), '登录失败，服务异常'],
  [
    'an answer without tokens',
    () => answer(URL_USER.jmq_login, { detail: { userId: 'u1', sn: 'sn1' } }),
    '登录失败，服务异常',
  ],
  ['an error page', () => fakeBridge.onCloud(URL_USER.jmq_login, () => new Response('', { status: 502 })), '重新登录'],
])('%s is told, keeps what was typed and leaves no session', async (_case, fail, message) => {
  fail()
  await open('/login')
  await fillIn()
  field('请输入密码')?.focus()
  await click('登录')
  await click('同意并登录')
  await expect.poll(shown).toContain(message)
  expect([field('请输入手机号')?.value, field('请输入密码')?.value]).toEqual([PHONE, 'secret1'])
  expect(fakeBridge.sentOn('login_success')).toEqual([])
  expect(localStorage.getItem('userInfo')).toBeNull()
  await expect.poll(() => document.querySelector('main')?.inert).toBe(false)
  expect(document.activeElement).toBe(field('请输入密码')) // to mend it and press Enter again
})

test.each(['login-failed', 'token-outdate'] as const)(
  'when the notes do not open after all (%s), the form is free again',
  async (reason) => {
    await open('/login')
    await fillIn()
    await click('阅读并同意')
    await click('登录')
    await expect.poll(() => fakeBridge.sentOn('login_success')).toHaveLength(1)
    expect(document.querySelector('main')?.inert).toBe(true)
    fakeBridge.raise(reason, undefined)
    await expect.poll(() => document.querySelector('main')?.inert).toBe(false)
  },
)

test('a refused code frees its button at once', async () => {
  answer(URL_COMMON.sms_push_login, null, 500, '发送过于频繁')
  await open('/login')
  await type('请输入手机号', PHONE)
  await click('获取验证码')
  expect(shown()).toContain('60s')
  await expect.poll(shown).toContain('发送验证码错误:发送过于频繁')
  expect(shown()).toContain('获取验证码')
})

test('a WeChat identity is tied to a number and signs in with what was typed', async () => {
  await open('/register?openId=o1&loginType=weixin&userName=南枝')
  await type('请输入手机号', PHONE)
  await type('请输入验证码', '123456')
  await type('请输入密码', 'secret1')
  await click('阅读并同意')
  await click('注册')
  await click('去登录')
  await expect.poll(() => fakeBridge.sentOn('login_success')).toHaveLength(1)
  const [registration, login] = fakeBridge.cloudCalls.map(({ fields }) => fields)
  expect(registration).toMatchObject({
    account: PHONE,
    code: '123456',
    unionid: 'o1',
    loginType: 'weixin',
    uName: '南枝',
  })
  expect(login).toMatchObject({ account: PHONE, pwd: 'encrypted(secret1)' })
})

test('a new account is offered for the login, and nothing of the last one', async () => {
  localStorage.setItem('loginAccount', JSON.stringify({ username: '13900139000', password: 'old-secret' }))
  localStorage.setItem('loginSettings', JSON.stringify({ rememberPsw: true }))
  await open('/register')
  await type('请输入手机号', PHONE)
  await type('请输入验证码', '123456')
  await type('请输入密码', 'secret1')
  await click('阅读并同意')
  pressEnter()
  await click('去登录')
  await expect.poll(() => [field('请输入手机号')?.value, field('请输入密码')?.value]).toEqual([PHONE, ''])
})

test('a remembered password is not offered for another number', async () => {
  localStorage.setItem('loginAccount', JSON.stringify({ username: PHONE, password: 'old-secret' }))
  localStorage.setItem('loginSettings', JSON.stringify({ rememberPsw: true }))
  await open('/login')
  await click('密码登录')
  await expect.poll(() => field('请输入密码')?.value).toBe('old-secret')
  await type('请输入手机号', '13900139000')
  await expect.poll(() => field('请输入密码')?.value).toBe('')
})

test('a remembered password can be used, but not read; the first key replaces it, and no undo brings it back', async () => {
  localStorage.setItem('loginAccount', JSON.stringify({ username: PHONE, password: 'old-secret' }))
  localStorage.setItem('loginSettings', JSON.stringify({ rememberPsw: true }))
  await open('/login')
  await click('密码登录')
  await expect.poll(() => field('请输入密码')?.value).toBe('old-secret')
  const eye = () => document.querySelector('.el-input__password')
  await userEvent.click(field('请输入密码') ?? document.body)
  expect(eye()).toBeNull()
  await userEvent.keyboard('{End}new')
  await expect.poll(() => field('请输入密码')?.value).toBe('new')
  await expect.poll(eye).not.toBeNull()
  await userEvent.keyboard('{Control>}zzzz{/Control}')
  expect(field('请输入密码')?.value).not.toContain('old')
})

test('a reset password is no longer remembered, and its number need not be typed again', async () => {
  localStorage.setItem('loginAccount', JSON.stringify({ username: PHONE, password: 'old-secret' }))
  await open('/login')
  await type('请输入手机号', PHONE)
  await click('密码登录')
  await click('记住密码')
  await click('忘记密码')
  await type('请输入验证码', '123456')
  await type('请输入密码', 'secret1')
  pressEnter()
  await expect.poll(shown).toContain('重置密码成功')
  expect(field('请输入手机号')?.value).toBe(PHONE)
  await expect.poll(() => document.activeElement).toBe(field('请输入密码'))
  expect(document.querySelector<HTMLInputElement>('.small-buttons input')?.checked).toBe(false)
  expect(JSON.parse(localStorage.getItem('loginAccount') ?? '')).toEqual({ username: PHONE, password: '' })
})
