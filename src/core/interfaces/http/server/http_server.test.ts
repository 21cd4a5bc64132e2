import { spawn } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { request as httpRequest } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import { canonicalRequest, hmacHex, sha256Hex, signRequest } from '../../../../base/node/core_request_signature.ts'
import { type CoreProcess, startCore } from '../../../testing/core_process.ts'

let core: CoreProcess
beforeAll(async () => {
  core = await startCore()
})
afterAll(() => core.stop())

type Headers = Record<string, string>
/** A signed GET whose signature fits what stands in the headers, so that only the given fault is left. */
function signed(target: string, change: Headers = {}, method = 'GET'): Headers {
  const headers: Headers = { ...signRequest(core.security, { method, path: target }), ...change }
  const canonical = canonicalRequest({
    method,
    target,
    timestamp: headers['X-Core-Timestamp'] ?? '',
    nonce: headers['X-Core-Nonce'] ?? '',
    bodySha256: headers['X-Core-Body-Sha256'] ?? '',
  })
  return { ...headers, 'X-Core-Signature': hmacHex(core.security.signSecret, canonical) }
}
const without = (headers: Headers, name: string): Headers =>
  Object.fromEntries(Object.entries(headers).filter(([key]) => key !== name))
const minutesAgo = (minutes: number): string => String(Date.now() - minutes * 60_000)

test.each<[string, () => Headers, number, string]>([
  ['unsigned', () => ({}), 401, 'Unauthorized'],
  ['another token', () => signed('/x?a=1', { Authorization: 'Bearer other' }), 401, 'Unauthorized'],
  ['signed six minutes ago', () => signed('/x?a=1', { 'X-Core-Timestamp': minutesAgo(6) }), 401, 'Request expired'],
  ['signed for the future', () => signed('/x?a=1', { 'X-Core-Timestamp': minutesAgo(-6) }), 401, 'Request expired'],
  ['a time that is no number', () => signed('/x?a=1', { 'X-Core-Timestamp': 'now' }), 401, 'Request expired'],
  ['no nonce', () => without(signed('/x?a=1'), 'X-Core-Nonce'), 409, 'Replay request'],
  ['another body', () => signed('/x?a=1', { 'X-Core-Body-Sha256': sha256Hex('x') }), 401, 'Body hash mismatch'],
  ['another query', () => signed('/x?a=2'), 401, 'Signature invalid'],
  ['another method', () => signed('/x?a=1', {}, 'POST'), 401, 'Signature invalid'],
  [
    'signed four minutes ago',
    () => signed('/x?a=1', { 'X-Core-Timestamp': minutesAgo(4) }),
    404,
    'path not found /x?a=1',
  ],
])('a request is judged: %s', async (_case, headers, code, msg) => {
  const response = await core.requestUnsigned('/x?a=1', { headers: headers() })
  expect(response.status).toBe(code === 404 ? 404 : 200)
  expect(await response.json()).toMatchObject({ code, msg })
})

test('a stranger is refused before his body is parsed, and nothing can be added behind a signed query', async () => {
  const broken = { method: 'POST', body: '{', headers: { 'Content-Type': 'application/json' } }
  expect(await (await core.requestUnsigned('/x', broken)).json()).toMatchObject({ msg: 'Unauthorized' })
  const longer = await core.requestUnsigned('/x?a=1?&noteId=2', { headers: signed('/x?a=1') })
  expect(await longer.json()).toMatchObject({ msg: 'Signature invalid' })
})

test('a nonce counts once, and only when its request was accepted', async () => {
  const headers = signed('/x')
  const send = async (more: Headers = {}) =>
    ((await (await core.requestUnsigned('/x', { headers: { ...headers, ...more } })).json()) as { code: number }).code
  expect(await send({ 'X-Core-Signature': 'wrong' })).toBe(401)
  expect(await send()).toBe(404)
  expect(await send()).toBe(409)
})

test('the hash covers the bytes as sent, not what a parser makes of them', async () => {
  const body = '{ "type" : "none",\n "备注":"é" }'
  const headers = { 'Content-Type': 'application/json' }
  const send = (sent: string | Uint8Array<ArrayBuffer>) =>
    core.requestUnsigned('/x', {
      method: 'POST',
      body: sent,
      headers: { ...headers, ...signRequest(core.security, { method: 'POST', path: '/x', body }) },
    })
  expect((await send(body)).status).toBe(404)
  expect(await (await send(JSON.stringify(JSON.parse(body)))).json()).toMatchObject({ msg: 'Body hash mismatch' })
  // A byte that is no UTF-8 would read as the same replacement character in both bodies.
  const broken = '{"a":"\uFFFD"}'
  const bytes = Buffer.from('{"a":"?"}')
  bytes[6] = 0xff
  const signature = signRequest(core.security, { method: 'POST', path: '/x', body: broken })
  const answer = await core.requestUnsigned('/x', {
    method: 'POST',
    body: bytes,
    headers: { ...headers, ...signature },
  })
  expect(await answer.json()).toMatchObject({ msg: 'Body hash mismatch' })
})

describe('public routes', () => {
  /** Node's fetch allows neither a foreign host nor an origin. */
  const ask = (path: string, headers: Headers, method = 'GET', port = core.port) =>
    new Promise<{ status: number | undefined; code?: number }>((resolve, reject) => {
      const request = httpRequest({ host: '127.0.0.1', port, path, method, headers }, (response) => {
        let text = ''
        response.on('data', (part: Buffer) => (text += part.toString('utf8')))
        response.on('end', () => resolve({ status: response.statusCode, ...(JSON.parse(text) as { code: number }) }))
      })
      request.on('error', reject).end()
    })

  test.each<[string, string, string, Headers, boolean]>([
    ['by name and method', 'GET', '/sync/status?a=1', {}, true],
    ['not by another method', 'POST', '/sync/status', {}, false],
    ['by prefix', 'GET', '/open-model-note/health', {}, true],
    ['not without the slash', 'GET', '/open-model-note', {}, false],
    ['from our own pages', 'GET', '/sync/status', { Origin: 'file://', 'Sec-Fetch-Site': 'cross-site' }, true],
    ['not as the picture of a website', 'GET', '/sync/status', { 'Sec-Fetch-Site': 'cross-site' }, false],
    ['not as one of a page on this machine', 'GET', '/sync/status', { 'Sec-Fetch-Site': 'same-site' }, false],
    ['not from a website', 'GET', '/sync/status', { Origin: 'https://example.org' }, false],
    ['not from a sandboxed frame', 'GET', '/sync/status', { Origin: 'null' }, false],
    ['not from a website whose name points here', 'GET', '/sync/status', { Host: 'example.org:46588' }, false],
    ['by the other loopback names', 'GET', '/sync/status', { Host: 'localhost:46588' }, true],
  ])('are open %s', async (_case, method, path, headers, isOpen) => {
    const { code } = await ask(path, headers, method)
    expect(code !== 401).toBe(isOpen)
  })

  test('can be replaced by the configuration file and by variable, and stay closed to websites', async () => {
    const first = await startCore({ env: { CORE_AUTH_PUBLIC_PATHS: ' , ' } })
    onTestFinished(() => first.stop())
    const rules = { publicRoutes: [{ method: 'get', path: 'x?y' }, { path: 7 }] }
    await writeFile(join(first.folders.cacheRoot, 'core_auth_config.json'), JSON.stringify(rules))
    const { appData } = first.folders
    const [byFile, byVariable, off] = await Promise.all([
      startCore({ appData, userId: 'u2' }),
      startCore({ appData, userId: 'u3', env: { CORE_AUTH_PUBLIC_PATHS: 'a, b/*' } }),
      startCore({ appData, userId: 'u4', env: { CORE_AUTH_ENABLED: ' Off ' } }),
    ])
    onTestFinished(async () => {
      await Promise.all([byFile.stop(), byVariable.stop(), off.stop()])
    })
    const codes = (one: CoreProcess, paths: string[], headers: Headers = {}) =>
      Promise.all(paths.map(async (path) => (await ask(path, headers, 'GET', one.port)).code))
    expect(await codes(first, ['/open-model-note/health', '/x'])).toEqual([404, 401])
    expect(await codes(byFile, ['/x', '/open-model-note/health'])).toEqual([404, 401])
    expect(await codes(byVariable, ['/a', '/b/c', '/x'])).toEqual([404, 404, 401])
    expect(await codes(off, ['/x'])).toEqual([404])
    expect(await codes(off, ['/x'], { Origin: 'https://example.org' })).toEqual([401])
  })
})

test.runIf(process.getuid?.() === 0)('another user of this computer gets into no route', async () => {
  // drops its rights only then: the other user may not even read this checkout
  const ask = 'process.setuid(65534); fetch(process.argv[1]).then((answer) => answer.text()).then(console.log)'
  const codes = ['/open-model-note/list', '/open-model/sync', '/sync/status'].map(async (path) => {
    const args = ['-e', ask, `http://127.0.0.1:${core.port}${path}`]
    const stranger = spawn(process.execPath, args, { cwd: '/' })
    return (JSON.parse(await text(stranger.stdout)) as { code: number }).code
  })
  expect(await Promise.all(codes)).toEqual([401, 401, 401])
})

test.each([
  [49, 404, { code: 404 }],
  [51, 502, { code: 500, msg: 'request entity too large' }],
])('an outside tool sends %d MB', async (megabytes, status, answer) => {
  const body = JSON.stringify({ text: 'x'.repeat(megabytes * 1_048_576) })
  const headers = { 'Content-Type': 'application/json' }
  const response = await core.requestUnsigned('/open-model-note/health', { method: 'POST', body, headers })
  expect([response.status, await response.json()]).toMatchObject([status, answer])
})

test('preflights pass unsigned; a broken body ends in an answer', async () => {
  const preflight = await core.requestUnsigned('/note/getDetail', { method: 'OPTIONS' })
  expect(preflight.status).toBe(204)
  expect(preflight.headers.get('Access-Control-Allow-Headers')).toContain('X-Core-Signature')
  const headers = { 'Content-Type': 'application/json' }
  const broken = await core.request('/x', { method: 'POST', body: '{', headers })
  expect(broken.status).toBe(502)
  expect(await broken.json()).toMatchObject({ code: 500, msg: expect.stringContaining('JSON') as string })
})
