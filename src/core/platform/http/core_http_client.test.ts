import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { WAIT_MS } from '../../../../dev/time_limits.ts'
import { request } from 'undici'
import { IPCServer } from '../../../base/ipc/ipc_server.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'
import { startHttpProxy, startSocksProxy } from '../../testing/test_proxies.ts'

const cloud = await startTestCloud()
afterAll(() => cloud.close())
const { default: config } = await import('../../../base/config.ts')
const { CloudClient } = await import('./core_http_client.ts')
const { proxyFetch } = await import('./proxy_fetch.ts')
const { getRequestOption } = await import('./request_config.ts')
const { testProxy } = await import('./proxy_test.ts')
const { registerProxyEvents } = await import('../../interfaces/ipc/proxy_events.ts')
const { initProxyInfo } = await import('../runtime/proxy_context.ts')
const { UserContext } = await import('../runtime/user_context.ts')
const { configureCoreLogs } = await import('../logging/core_log.ts')
configureCoreLogs(join(cloud.folder, 'log'))

const ANY_CALL = config.URL_NOTE.getNoteIdByLocalId
const user = UserContext.getInstance()
let said: [string, string][] = []
const secrets = new Set<string>()
const client = new CloudClient(user, (event, data) => said.push([event, data]))
/** Only for what never gets an answer: on a busy machine any other call may take as long. */
const SHORT_IDLE_TIMEOUT_MS = 200

beforeEach(() => {
  const { userId, sn, token, userToken, refreshToken } = cloud.control.logIn({ userId: cloud.session.userId })
  Object.assign(user, { userId, sn, token, userToken, refreshToken, sessionScope: 'desktop' })
  said = []
  cloud.control.clearRequests()
})
afterEach(() => {
  cloud.control.clearFaults()
  for (const secret of [user.token, user.userToken, user.refreshToken]) if (secret) secrets.add(secret)
})
const calls = (path: string) => cloud.control.requests({ path })

describe('the cloud accepts the signature of', () => {
  const fields = {
    b: 2,
    a: '',
    c: 'x y+z',
    名: '笔记 & "100%"',
    gone: undefined,
    nothing: null,
    list: ['1', '2'],
    sign: 'x',
  }
  test.each([
    ['a form', () => client.post(ANY_CALL, fields)],
    ['a query', () => client.get(ANY_CALL, { params: fields })],
    ["a caller's own appKey", () => client.post(ANY_CALL, { ...fields, appKey: 'gad-tn' })],
  ])('%s, from the desktop and from the command line', async (_case, call) => {
    expect((await call()).data).toMatchObject({ code: 200 })
    user.sessionScope = 'cli'
    expect((await call()).data).toMatchObject({ code: 200 })
    expect(calls('getNoteIdByLocalId')[0]?.fields).toMatchObject({ b: '2', a: '', c: 'x y+z', nothing: '', istv: 's' })
  })

  test('an upload', async () => {
    const path = join(cloud.folder, '内容.json')
    await writeFile(path, JSON.stringify({ html: '<p>一</p>' }))
    const fields = { file: { path }, userId: user.userId, noteSN: 'local1', noteName: '%E4%B8%80', isNew: 1 }
    const answer = await client.requestData(config.URL_NOTE.upload_small_note_file, fields)
    expect(answer).toMatchObject({ code: 0, data: { code: 200, data: { noteSN: expect.any(String) as string } } })
    expect(await client.requestData(`${cloud.url}/nowhere`, fields)).toMatchObject({ code: -1, statusCode: 404 })
  })
})

test('without a token a call goes out unsigned', async () => {
  user.token = ''
  await client.post(config.URL_COMMON.get_server_time, { a: 1 })
  expect(Object.keys(calls('getServerTime')[0]?.fields ?? {})).toEqual(['a'])
})

describe('an outdated token', () => {
  test.each([
    ['access token', { access: true }, 'oauth/token', 'accesstoken-update', 'token'],
    ['user token', { userToken: '' }, 'user/refreshToken', 'usertoken-update', 'userToken'],
  ] as const)(
    '%s: refused calls cause one refresh and are sent again once',
    async (_case, what, path, event, field) => {
      cloud.control.outdate('userToken' in what ? { userToken: user.userToken } : what)
      const answers = await Promise.all(Array.from({ length: 8 }, () => client.post(ANY_CALL, { localId: 'x' })))
      expect(answers.map(({ data }) => data.code)).toEqual(Array(8).fill(200))
      expect(calls(path)).toHaveLength(1)
      expect(calls('getNoteIdByLocalId')).toHaveLength(16)
      expect(said).toEqual([[event, user[field]]])
    },
  )

  test('both at once', async () => {
    cloud.control.outdate({ access: true, userToken: user.userToken })
    expect((await client.post(ANY_CALL)).data.code).toBe(200)
  })

  test.each([
    ['is refused', { code: 500 }],
    ['is asked for a token itself', { code: 401 }],
    ['never answers', { silent: true }],
    ['fails', { status: 404 }],
  ])('every waiting caller gets its answer when the refresh %s', async (_case, fault) => {
    cloud.control.outdate({ access: true })
    // a call whose refusal comes late asks for a token of its own
    cloud.control.fault({ path: 'oauth/token', count: 3, ...fault })
    const refused = 'silent' in fault ? new CloudClient(user, undefined, undefined, SHORT_IDLE_TIMEOUT_MS) : client
    const answers = await Promise.all(Array.from({ length: 3 }, () => refused.post(ANY_CALL, {}, { timeout: WAIT_MS })))
    expect(answers.map(({ data }) => data.code)).toEqual([401, 401, 401])
    cloud.control.clearFaults()
    expect((await client.post(ANY_CALL)).data.code).toBe(200) // the next call tries again
  })

  test('a call that is refused again is not sent for ever', async () => {
    cloud.control.fault({ path: 'getNoteIdByLocalId', code: 401, count: 2 })
    expect((await client.post(ANY_CALL)).data.code).toBe(401)
    expect((await client.post(ANY_CALL)).data.code).toBe(200)
  })

  test.each([407, 409, 410])('code %i ends the session', async (code) => {
    cloud.control.fault({ path: 'getNoteIdByLocalId', code })
    expect((await client.post(ANY_CALL)).data.code).toBe(code)
    expect(said).toEqual([['token-outdate', '']])
  })
})

test.each([
  ['HTTP 502', { status: 502 }, { status: 502, headers: {}, data: { code: 502 } }],
  ['no JSON', { body: '<html>' }, { status: 200, data: {} }],
])('%s is an answer', async (_case, fault, answer) => {
  cloud.control.fault({ path: 'getNoteIdByLocalId', ...fault })
  expect(await client.post(ANY_CALL)).toMatchObject(answer)
})

test.each([
  ['HTTP 404', { status: 404 }, '连接错误404'],
  ['silence', { silent: true }, `no answer for ${SHORT_IDLE_TIMEOUT_MS} ms`],
  ['a connection cut at once', { cut: 'before' }, 'fetch failed'],
  ['a connection cut within the answer', { cut: 'middle' }, 'terminated'],
] as const)('%s is a failure', async (_case, fault, message) => {
  cloud.control.fault({ path: 'getNoteIdByLocalId', ...fault })
  const options = 'silent' in fault ? { timeout: SHORT_IDLE_TIMEOUT_MS } : {}
  await expect(client.post(ANY_CALL, {}, options)).rejects.toThrow(message)
})

test('a change of the proxy counts from the next call; proxies of the environment never do', async () => {
  vi.stubEnv('HTTP_PROXY', 'http://127.0.0.1:9')
  const [http, socks] = await Promise.all([startHttpProxy('me:pass wörd'), startSocksProxy()])
  onTestFinished(() => {
    initProxyInfo()
    http.close()
    socks.close()
  })
  let receive: (message: unknown) => void = () => undefined
  const server = new IPCServer({ on: (_event, listener) => (receive = listener) })
  server.start()
  registerProxyEvents(server)
  const change = (data: object) => receive(JSON.stringify({ event: 'update_proxy', data }))
  const call = async () => (await client.post(ANY_CALL)).data.code
  const byHttp = { type: 'HTTP', host: '127.0.0.1', port: http.port, username: 'me', password: 'pass wörd' }

  expect(await call()).toBe(200)
  const begun = getRequestOption()
  change(byHttp)
  expect(await call()).toBe(200)
  expect((await request(`${cloud.url}/stream`, begun)).statusCode).toBe(404) // a redirect ends on the way it began
  expect((await proxyFetch(`${cloud.url}/stream`)).status).toBe(404)
  expect(http.passed).toEqual([ANY_CALL, `${cloud.url}/stream`])
  change({ ...byHttp, password: 'wrong' })
  await expect(call()).rejects.toThrow('fetch failed')
  change({ ...byHttp, host: 'no such name' })
  await expect(call()).rejects.toThrow('Invalid URL')
  await expect(call()).rejects.toThrow('Invalid URL') // and not by the way before it
  change({ type: 'socks', host: '127.0.0.1', port: socks.port })
  expect(await call()).toBe(200)
  expect(socks.passed).toEqual([new URL(cloud.url).host])
  expect((await proxyFetch(`${cloud.url}/stream`)).status).toBe(404) // knows no SOCKS: past the proxy
  expect(socks.passed).toHaveLength(1)
  change({ type: 'none', host: '127.0.0.1', port: http.port })
  expect(await call()).toBe(200)
  expect([http.passed.length, socks.passed.length]).toEqual([2, 1])
})

test('a proxy can be tried out before it is used', async () => {
  const proxy = await startHttpProxy()
  expect(await testProxy({ type: 'http', host: '127.0.0.1', port: proxy.port })).toBe(true)
  expect(proxy.passed).toHaveLength(1)
  proxy.close()
  await expect(testProxy({ type: 'http', host: '127.0.0.1', port: proxy.port })).rejects.toThrow('fetch failed')
  expect(await testProxy({ type: 'none', host: '127.0.0.1', port: proxy.port })).toBe(true)
  cloud.control.fault({ path: 'getServerTime', code: 500 })
  expect(await testProxy({ type: 'http', host: '127.0.0.1', port: '' })).toBe(false)
})

test('the network log tells of every call, without tokens and without what the user wrote', async () => {
  await client.post(ANY_CALL, { localId: 'local-7', readPwd: '4711', summary: '日记'.repeat(50) })
  const [network, note] = await Promise.all(
    ['network', 'note'].map((name) => readFile(join(cloud.folder, 'log', `${name}.log`), 'utf8')),
  )
  const last = network?.split('\n').filter((line) => line.includes('local-7')) ?? []
  expect(last).toHaveLength(1)
  expect(last[0]).not.toMatch(/4711|日记/)
  expect(note).not.toContain('http 请求数据')
  expect(secrets.size).toBeGreaterThan(20)
  for (const secret of secrets) expect(`${network}${note}`).not.toContain(secret)
})
