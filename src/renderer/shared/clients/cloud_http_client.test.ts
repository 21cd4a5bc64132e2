import { beforeEach, expect, test, vi } from 'vitest'
import config from '../../../base/config.ts'
import { signCloudFields } from '../../../base/utils/cloud_signature.ts'
import { fakeBridge } from '../testing/fake_bridge.ts'
import { cloudHttpClient } from './cloud_http_client.ts'

const URL_A = config.URL_USER.getUserDetail
const USER = { userId: 'u1', userToken: 'old-user', refreshToken: 'r1', sn: 's1', secret: 'x' }
let login = 0

beforeEach(() => {
  fakeBridge.reset()
  // every test signs in anew, as the end of one login is said only once
  signIn(`old-${++login}`)
})

function signIn(access: string): void {
  localStorage.setItem('refresh_token', access)
  localStorage.setItem('userInfo', JSON.stringify({ detail: { ...USER, userToken: `${access}-user` } }))
}

test('a call travels signed, with the tokens and the version', async () => {
  localStorage.setItem('version', '{"ver":"5.0.1.0"}')
  fakeBridge.onCloud(URL_A, () => ({ code: 200, data: 1 }))
  const reply = await cloudHttpClient.post(URL_A, { b: 2, a: '' })
  expect(reply.data).toEqual({ code: 200, data: 1 })
  const { fields, headers } = fakeBridge.cloudCalls[0] ?? {
    fields: {} as Record<string, string>,
    headers: new Headers(),
  }
  expect(Object.keys(fields)).toEqual(['a', 'appKey', 'b', 'istv', 'nonce', 'timestamp', 'sign'])
  expect(signCloudFields('post', fields, config.APP.APP_SECRET)['sign']).toBe(fields['sign'])
  expect(headers.get('Authorization')).toBe(`old-${login}`)
  expect(headers.get('userToken')).toBe(`old-${login}-user`)
  expect(headers.get('quilletVersion')).toBe('5.0.1.0')
})

test('an address that names the application travels with the tokens but unsigned', async () => {
  await cloudHttpClient.postData(URL_A, new FormData()).catch(() => {})
  const [call] = fakeBridge.cloudCalls
  expect(call?.headers.get('Authorization')).toBe(`old-${login}`)
  expect(call?.fields).not.toHaveProperty('sign')
})

test.each([
  [401, 'Authorization', config.AUTH_TOKEN, { access_token: 'new' }],
  [406, 'userToken', config.USER_TOKEN, { userToken: 'new' }],
])('calls refused together with %i cause one refresh and are sent again', async (code, header, refreshUrl, data) => {
  let refreshes = 0
  fakeBridge.onCloud(refreshUrl, () => {
    refreshes++
    return { code: 200, data }
  })
  fakeBridge.onCloud(URL_A, () => ({ code: fakeBridge.cloudCalls.at(-1)?.headers.get(header) === 'new' ? 200 : code }))
  const replies = await Promise.all(Array.from({ length: 5 }, () => cloudHttpClient.post(URL_A)))
  expect(replies.map((reply) => reply.data.code)).toEqual([200, 200, 200, 200, 200])
  expect(refreshes).toBe(1)
  const stored = `${localStorage.getItem('refresh_token')}${localStorage.getItem('userInfo')}`
  expect(stored).toContain(shell.protect('new'))
  expect(stored).not.toContain('"new"')
})

test('a login that cannot be refreshed is said once and leads out; every call gets its own answer', async () => {
  fakeBridge.onCloud(config.AUTH_TOKEN, () => ({ code: 401 }))
  fakeBridge.onCloud(URL_A, () => ({ code: 401, message: 'mine' }))
  const replies = await Promise.all([1, 2, 3].map(() => cloudHttpClient.post(URL_A)))
  await cloudHttpClient.post(URL_A)
  expect(replies.map((reply) => reply.data.message)).toEqual(['mine', 'mine', 'mine'])
  expect(fakeBridge.sentOn('token-outdate')).toHaveLength(1)
  expect(document.body.textContent).toContain('登录已失效，请重新登录！')
})

test('a refresh that gets no answer ends no login', async () => {
  fakeBridge.onCloud(config.AUTH_TOKEN, () => new Response('', { status: 503 }))
  fakeBridge.onCloud(URL_A, () => ({ code: 401 }))
  expect((await cloudHttpClient.post(URL_A)).data.code).toBe(401)
  expect(fakeBridge.sentOn('token-outdate')).toHaveLength(0)
})

test('without a network the answer says so, and no token reaches the log', async () => {
  const log = vi.spyOn(console, 'error')
  fakeBridge.isCloudDown = true
  const reply = await cloudHttpClient.get(URL_A, { params: { code: '1234' } })
  expect(reply.data).toMatchObject({ code: 500, message: '网络连接超时，请稍后重试' })
  fakeBridge.isCloudDown = false
  await expect(cloudHttpClient.post(URL_A)).rejects.toThrow('请求错误,未找到该资源')
  const logged = JSON.stringify(log.mock.calls)
  expect(log).toHaveBeenCalledTimes(2)
  expect(logged).not.toMatch(/old-|1234/)
})
