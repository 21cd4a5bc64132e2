/** What the servers behind the local pages let in; the pages themselves are tried in a browser. */
import { request } from 'node:http'
import { expect, onTestFinished, test } from 'vitest'
import type { CliSession } from '../cli_session.ts'
import { startCliWebLoginServer } from './web_login.ts'
import { startCliWebSettingsServer } from './web_settings.ts'

const SESSION = { userId: 'u1', token: 't', secret: 's', sn: 'n', userToken: 'ut', refreshToken: 'rt' }
const MOBILE = '13800001234'

/** The operations behind the pages, with one stored session. */
function store(session: CliSession | null) {
  const logs: string[] = []
  const log = (text: string) => void logs.push(text)
  const signIn = (_account: string, secret: string) =>
    secret === 'refused' ? Promise.reject(new Error('账号或密码错误')) : Promise.resolve(SESSION)
  return {
    logs,
    stored: () => session,
    operations: {
      loadSession: () => Promise.resolve(session),
      saveSession: (next: CliSession) => Promise.resolve(void (session = next)),
      deleteSession: () => Promise.resolve(void (session = null)),
      login: signIn,
      loginWithCode: signIn,
      requestLoginCode: () => Promise.resolve(),
      logger: { info: log, warn: log, error: log },
    },
  }
}

interface Sent {
  readonly method?: string
  readonly host?: string
  readonly token?: string
  readonly body?: string
}

/** Node's fetch allows no foreign host. The answer is its status and its message, or "cut". */
function send(url: string, path: string, { method = 'POST', host, token, body }: Sent = {}): Promise<string> {
  return new Promise((resolve) => {
    const headers = {
      ...(host && { host }),
      ...(token && { 'x-strivo-login-token': token, 'x-strivo-settings-token': token }),
    }
    const call = request(new URL(`.${path}`, url), { method, headers }, (response) => {
      let text = ''
      response.on('data', (part: Buffer) => (text += part.toString('utf8')))
      response.on('end', () => {
        const { message = '' } = text.startsWith('{') ? (JSON.parse(text) as { message?: string }) : {}
        resolve(`${response.statusCode} ${message}`.trim())
      })
    })
    call.on('error', () => resolve('cut'))
    call.end(body)
  })
}

test('the login server answers its own page only, and stores a session only after a good login', async () => {
  const { operations, stored, logs } = store(null)
  const { url, csrfToken: token, completed, close } = await startCliWebLoginServer(operations)
  onTestFinished(close)
  const account = ` ${MOBILE} `
  for (const [path, sent, answer] of [
    ['/', { method: 'GET' }, '200'],
    [
      '/',
      { method: 'GET', host: url.replace('http://127.0.0.1', 'localhost').slice(0, -1) },
      '403 仅允许从本机登录地址访问',
    ],
    ['/api/login', { method: 'GET', token }, '403 请求校验失败，请刷新登录页面后重试'],
    ['/api/login', { token: 'other' }, '403 请求校验失败，请刷新登录页面后重试'],
    ['/api/none', { token }, '404 页面接口不存在'],
    ['/api/login', { token }, '400 手机号或密码格式不正确'],
    ['/api/login', { token, body: '{' }, '400 请求格式错误'],
    ['/api/login', { token, body: `"${'x'.repeat(8191)}"` }, 'cut'],
    ['/api/login', { token, body: JSON.stringify({ account, password: 'short' }) }, '400 手机号或密码格式不正确'],
    ['/api/code-login', { token, body: JSON.stringify({ account, code: '12345' }) }, '400 手机号或验证码格式不正确'],
    ['/api/request-code', { token, body: '{"account":"1380000123x"}' }, '400 请输入正确的 11 位手机号'],
    ['/api/login', { token, body: JSON.stringify({ account, password: 'refused' }) }, '400 账号或密码错误'],
  ] as const)
    expect([path, sent, await send(url, path, sent)]).toEqual([path, sent, answer])
  expect(stored()).toBeNull()

  expect(await send(url, '/api/code-login', { token, body: JSON.stringify({ account, code: ' 123456 ' }) })).toBe('200')
  expect(stored()).toEqual({ ...SESSION, account: MOBILE })
  expect(logs.join()).toContain('138****1234')
  expect(logs.join()).not.toMatch(/13800001234|123456|refused/)
  expect(await send(url, '/api/complete', { token })).toBe('200')
  expect([await completed, await send(url, '/', { method: 'GET' })]).toEqual([true, 'cut'])
})

test('a login page that nobody uses closes; one with an account stays when it was opened', async () => {
  const unused = await startCliWebLoginServer(store(null).operations, { loginTimeoutMs: 20 })
  expect(await unused.completed).toBe(false)
  const used = await startCliWebLoginServer(store(SESSION).operations, { loginTimeoutMs: 1 })
  onTestFinished(used.close)
  expect(await send(used.url, '/', { method: 'GET' })).toBe('200')
  expect(await send(used.url, '/api/switch-account', { token: used.csrfToken })).toBe('200')
  expect(await used.completed).toBe(false)
})

test('the settings server serves one account, and then the login of another', async () => {
  const { operations } = store({ ...SESSION, account: '<b>' })
  const saved: unknown[] = []
  const all = { note: true, schedule: true, office: true }
  const server = await startCliWebSettingsServer({
    ...operations,
    loadSettings: () => ({ noteQueryRangeDays: 0, capabilities: all, updatedAt: 0 }),
    saveSettings: (userId, settings) => {
      saved.push([userId, settings])
      return Promise.resolve({ noteQueryRangeDays: 30, capabilities: all, updatedAt: 1 })
    },
  })
  onTestFinished(server.close)
  const { url, csrfToken: token, loginCsrfToken } = server
  const settings = (noteQueryRangeDays: number) => JSON.stringify({ noteQueryRangeDays, capabilities: all })
  const page = await (await fetch(url)).text()
  expect(page).toContain('&lt;b&gt;')
  const changed = '409 CLI 账号已变化，请重新打开设置页面'
  const say = (path: string, sent: Sent) => send(url, path, sent)
  expect(await say('/login', { method: 'GET' })).toBe('403 请求校验失败，请重新打开设置页面')
  expect(await say('/api/settings', { token, body: settings(45) })).toBe('400 访问能力配置无效，请重新打开设置页面')
  expect(await say('/api/settings', { token, body: ' '.repeat(4097) })).toBe('cut')
  expect(await say('/api/settings', { token, body: settings(30) })).toBe('200')
  expect(saved).toEqual([['u1', { noteQueryRangeDays: 30, capabilities: all }]])

  await operations.saveSession({ ...SESSION, userId: 'u2' })
  for (const path of ['/api/settings', '/api/switch-account']) expect(await say(path, { token })).toBe(changed)
  expect(await say('/', { method: 'GET' })).toBe(changed)

  await operations.saveSession(SESSION)
  expect(await say('/api/switch-account', { token })).toBe('200')
  expect(await say('/', { method: 'GET' })).toBe('303')
  expect(await say('/login', { method: 'GET' })).toBe('200')
  expect(await say('/api/complete', { token })).toBe('403 请求校验失败，请刷新登录页面后重试')
  expect(await say('/api/complete', { token: loginCsrfToken })).toBe('200')
  expect(await server.result).toBe('switch-account')
})
