import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer as createHttpServer, request, type Server as HttpServer } from 'node:http'
import { type AddressInfo, connect, createServer, type Server, type Socket } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { ForwardProxy } from './forward_proxy.ts'
import type { Upstream } from './upstream.ts'

const LOGIN = { username: 'user', password: '密 码' }
const NAME_ONLY_THE_PROXY_KNOWS = 'site.invalid'
/** What the upstream proxies were asked for. */
const asked: string[] = []
let site: HttpServer
let httpProxy: HttpServer
let socksProxy: Server
let proxy: ForwardProxy

beforeAll(async () => {
  site = createHttpServer((incoming, answer) => {
    if (incoming.url !== '/cut') return void answer.end(`${incoming.method} ${incoming.url}`)
    answer.writeHead(200, { 'content-length': 99 }).write('half', () => incoming.socket.destroy())
  })
  httpProxy = createHttpServer((incoming, answer) => {
    asked.push(`http ${incoming.headers['proxy-authorization']} ${incoming.url}`)
    answer.end(`GET ${new URL(incoming.url ?? '').pathname}`)
  })
  httpProxy.on('connect', (incoming, client, head) => {
    asked.push(`http ${incoming.headers['proxy-authorization']} ${incoming.url}`)
    const server = connect(portOf(site), '127.0.0.1', () => {
      // the answer and the first bytes from behind it may come in one piece
      client.write('HTTP/1.1 200 OK\r\n\r\n')
      server.write(head)
      server.pipe(client).pipe(server)
    })
  })
  socksProxy = createServer((client) => void serveSocks(client))
  for (const server of [site, httpProxy, socksProxy]) {
    server.listen(0, '127.0.0.1')
    await once(server, 'listening')
  }
  proxy = await ForwardProxy.start()
})

afterAll(() => {
  proxy.close()
  for (const server of [site, httpProxy, socksProxy]) server.close()
})

function portOf(server: Server): number {
  return (server.address() as AddressInfo).port
}

async function serveSocks(client: Socket): Promise<void> {
  const next = async () => ((await once(client, 'data')) as [Buffer])[0]
  const hello = await next()
  client.write(Uint8Array.of(5, hello.includes(2, 2) ? 2 : 0xff))
  const login = await next()
  const nameEnd = 2 + (login[1] ?? 0)
  const name = login.subarray(2, nameEnd).toString()
  const password = login.subarray(nameEnd + 1).toString()
  client.write(Uint8Array.of(1, 0))
  const target = await next()
  const host = target.subarray(5, 5 + (target[4] ?? 0)).toString()
  asked.push(`socks ${name}:${password} ${host}`)
  const server = connect(portOf(site), '127.0.0.1', () => {
    client.write(Uint8Array.of(5, 0, 0, 1, 0, 0, 0, 0, 0, 0))
    server.pipe(client).pipe(server)
  })
}

/** As the browser asks for a plain address. */
async function get(url: string, { port } = proxy): Promise<string> {
  const outgoing = request({ host: '127.0.0.1', port, path: url, agent: false }).end()
  const [answer] = await once(outgoing, 'response')
  return `${answer.statusCode} ${await text(answer)}`
}

/** As the browser asks for a secure address: a tunnel, through which it speaks by itself. */
async function getThroughTunnel(target: string, { port } = proxy): Promise<string> {
  const outgoing = request({ host: '127.0.0.1', port, method: 'CONNECT', path: target, agent: false }).end()
  const [answer, socket] = (await once(outgoing, 'connect')) as [{ statusCode: number }, Socket]
  if (answer.statusCode !== 200) return String(answer.statusCode)
  socket.write('GET /in HTTP/1.1\r\nHost: x\r\nConnection: close\r\n\r\n')
  return (await text(socket)).split('\r\n\r\n')[1] ?? ''
}

test('the way out changes while the program runs', async () => {
  const direct = `127.0.0.1:${portOf(site)}`
  expect(await get(`http://${direct}/a`)).toBe('200 GET /a')
  expect(await getThroughTunnel(direct)).toContain('GET /in')

  const basic = `Basic ${Buffer.from('user:密 码').toString('base64')}`
  const ways: [Upstream, string[]][] = [
    [
      { type: 'http', host: '127.0.0.1', port: portOf(httpProxy), ...LOGIN },
      [`http ${basic} http://${NAME_ONLY_THE_PROXY_KNOWS}/a`, `http ${basic} ${NAME_ONLY_THE_PROXY_KNOWS}:443`],
    ],
    [
      { type: 'socks', host: '127.0.0.1', port: portOf(socksProxy), ...LOGIN },
      [`socks user:密 码 ${NAME_ONLY_THE_PROXY_KNOWS}`, `socks user:密 码 ${NAME_ONLY_THE_PROXY_KNOWS}`],
    ],
  ]
  for (const [upstream, requests] of ways) {
    asked.length = 0
    proxy.use(upstream)
    expect(await get(`http://${NAME_ONLY_THE_PROXY_KNOWS}/a`)).toBe('200 GET /a')
    expect(await getThroughTunnel(`${NAME_ONLY_THE_PROXY_KNOWS}:443`)).toContain('GET /in')
    expect(asked).toEqual(requests)
  }
})

test('a way that leads nowhere fails at once, and a stranger at the port does no harm', async () => {
  proxy.use({ type: 'socks', host: '127.0.0.1', port: portOf(site) })
  await expect(get(`http://${NAME_ONLY_THE_PROXY_KNOWS}/a`)).rejects.toThrow('hang up')
  expect(await getThroughTunnel(`${NAME_ONLY_THE_PROXY_KNOWS}:443`)).toBe('502')
  expect(await get('/not-a-proxy-request')).toBe('400 ')
  proxy.use(undefined)
  expect(await get(`http://127.0.0.1:${portOf(site)}/b`)).toBe('200 GET /b')
  await expect(get(`http://127.0.0.1:${portOf(site)}/cut`)).rejects.toThrow('aborted')
})

test.runIf(process.getuid?.() === 0)('another user of this computer gets nowhere with it', async () => {
  proxy.use(undefined)
  const ask = `
    const [uid, port, method, path] = process.argv.slice(1)
    process.setuid(Number(uid)) // only now: the other user may not even read this checkout
    const end = (text) => process.exit(console.log(text))
    const request = require('node:http').request({ host: '127.0.0.1', port, method, path }, () => end('answered'))
    request.on('connect', () => end('answered')).on('error', ({ code }) => end(code)).end()`
  const target = `127.0.0.1:${portOf(site)}`
  for (const way of [
    ['GET', `http://${target}/`],
    ['CONNECT', target],
  ]) {
    const args = [`${proxy.port}`, ...way]
    const outputs = ['0', '65534'].map((uid) => text(spawn(process.execPath, ['-e', ask, uid, ...args]).stdout))
    expect(await Promise.all(outputs)).toEqual(['answered\n', 'ECONNRESET\n'])
  }
})

test.each<[string, (socket: Socket) => unknown, timeoutMs?: number]>([
  ['a status that does not exist', (socket) => socket.write('HTTP/1.1 099 Odd\r\nContent-Length: 0\r\n\r\n')],
  ['a trailer without chunks', (socket) => socket.write('HTTP/1.1 304 Same\r\nTrailer: a\r\n\r\n')],
  ['another protocol', (socket) => socket.write('HTTP/1.1 101 Go\r\nConnection: upgrade\r\nUpgrade: x\r\n\r\n')],
  ['a head without end', (socket) => socket.write(`HTTP/1.1 200 OK\r\nA: ${'a'.repeat(200_000)}`)],
  ['half a greeting', (socket) => socket.end(Uint8Array.of(5, 0))],
  ['half a body', (socket) => socket.write('HTTP/1.1 404 No\r\nContent-Length: 9\r\n\r\nhalf'), 200],
  ['nothing', () => {}, 200],
])('a far side that sends %s ends the request, as a host and as a proxy', async (_case, send, timeoutMs) => {
  const far = createServer((socket) => socket.on('error', () => {}).on('data', () => send(socket)))
  await once(far.listen(0, '127.0.0.1'), 'listening')
  const own = await ForwardProxy.start(timeoutMs)
  onTestFinished(() => {
    own.close()
    far.close()
  })
  await expect(get(`http://127.0.0.1:${portOf(far)}/`, own)).rejects.toThrow(/hang up|aborted|ECONNRESET/)
  for (const type of ['http', 'socks'] as const) {
    own.use({ type, host: '127.0.0.1', port: portOf(far) })
    await expect(get('http://site.invalid/', own)).rejects.toThrow(/hang up|aborted|ECONNRESET/)
    expect(await getThroughTunnel('site.invalid:443', own)).toBe('502')
  }
})
