/** Proxies on 127.0.0.1 that note the targets of what passes through them. */
import { once } from 'node:events'
import { createServer as createHttpServer, request } from 'node:http'
import { type Server, type Socket, connect, createServer } from 'node:net'

export interface TestProxy {
  readonly port: string
  readonly passed: string[]
  close(): void
}

/** Forwards plain requests; without the right Basic credentials it answers 407. */
export async function startHttpProxy(login?: string): Promise<TestProxy> {
  const passed: string[] = []
  const expected = login && `Basic ${Buffer.from(login).toString('base64')}`
  const server = createHttpServer((incoming, answer) => {
    if (expected && incoming.headers['proxy-authorization'] !== expected) {
      answer.writeHead(407, { 'Proxy-Authenticate': 'Basic' }).end()
      return
    }
    passed.push(incoming.url ?? '')
    const onward = request(incoming.url ?? '', { method: incoming.method, headers: incoming.headers }, (response) => {
      answer.writeHead(response.statusCode ?? 502, response.headers)
      response.pipe(answer)
    })
    onward.on('error', () => answer.writeHead(502).end())
    incoming.pipe(onward)
  })
  return listen(server, passed)
}

/** SOCKS5 without a login, for IPv4 addresses and names. */
export async function startSocksProxy(): Promise<TestProxy> {
  const passed: string[] = []
  const server = createServer((client) => {
    client.on('error', () => client.destroy())
    void serveSocks(client, passed).catch(() => client.destroy())
  })
  return listen(server, passed)
}

async function serveSocks(client: Socket, passed: string[]): Promise<void> {
  await once(client, 'readable')
  client.read()
  client.write(Buffer.from([5, 0]))
  await once(client, 'readable')
  const request = client.read() as Buffer
  const isName = request[3] === 3
  const end = isName ? 5 + (request[4] ?? 0) : 8
  const host = isName ? request.toString('latin1', 5, end) : [...request.subarray(4, 8)].join('.')
  const port = request.readUInt16BE(end)
  passed.push(`${host}:${port}`)
  const onward = connect(port, host, () => {
    client.write(Buffer.from([5, 0, 0, 1, 0, 0, 0, 0, 0, 0]))
    client.pipe(onward).pipe(client)
  })
  onward.on('error', () => client.destroy())
}

async function listen(server: Server, passed: string[]): Promise<TestProxy> {
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  const port = String(typeof address === 'object' ? address?.port : '')
  return { port, passed, close: () => void server.close() }
}
