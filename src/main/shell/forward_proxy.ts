import { once } from 'node:events'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Server as Listener, Socket } from 'node:net'
import { type Duplex, pipeline } from 'node:stream'
import { isFromOwnUser } from '../../base/node/connection_owner.ts'
import { createServer, request } from '../../base/node/http_module.ts'
import { type Upstream, basicLogin, connectUpstream } from './upstream.ts'

/** How long the far side may take to begin its answer, and to go on with it. Open tunnels are the browser's to time. */
const TIMEOUT_MS = 120_000

/**
 * The browser cannot change its proxy while it runs. So it always uses this one, on this machine, and from here the
 * way out can change at any time. It serves this user's programs only: whoever came through it would pass for him.
 */
export class ForwardProxy {
  readonly port: number
  private readonly server: Server
  private readonly sockets: Set<Duplex>
  private readonly timeoutMs: number
  private upstream: Upstream | undefined

  /** Takes the port over from `listener`, when one holds it already. */
  static async start(timeoutMs = TIMEOUT_MS, listener?: Listener): Promise<ForwardProxy> {
    const server = createServer()
    if (listener) server.listen(listener)
    else server.listen(0, '127.0.0.1')
    await once(server, 'listening')
    return new ForwardProxy(server, timeoutMs)
  }

  private constructor(server: Server, timeoutMs: number) {
    const address = server.address()
    this.port = typeof address === 'object' && address ? address.port : 0
    this.server = server
    this.timeoutMs = timeoutMs
    this.sockets = new Set()
    server.on('connection', (socket) => this.keep(socket))
    server.on('request', (incoming, answer) => void this.answer(incoming, answer))
    server.on('connect', (incoming, socket, head) => void this.tunnel(incoming, socket, head))
    server.unref()
  }

  /** The way out from now on; undefined is the direct one. Open connections end, so that nothing keeps the old way. */
  use(upstream: Upstream | undefined): void {
    this.upstream = upstream
    for (const socket of this.sockets) socket.destroy()
  }

  close(): void {
    this.server.close()
    for (const socket of this.sockets) socket.destroy()
  }

  private async answer(incoming: IncomingMessage, answer: ServerResponse): Promise<void> {
    const isOwn = await isFromOwnUser(incoming.socket)
    try {
      if (isOwn && !answer.destroyed) this.forward(incoming, answer)
      else answer.destroy()
    } catch {
      answer.destroy() // a request that Node reads but refuses to write
    }
  }

  private forward(incoming: IncomingMessage, answer: ServerResponse): void {
    const { upstream } = this
    const url = URL.parse(incoming.url ?? '')
    // not a request to a proxy, but somebody who found the port
    if (url?.protocol !== 'http:') return void answer.writeHead(400).end()
    const { 'proxy-connection': _dropped, ...headers } = incoming.headers
    const port = Number(url.port || 80)
    const login = upstream?.type === 'http' ? basicLogin(upstream) : undefined
    const host = hostOf(url)
    const ended = new AbortController()
    const outgoing = request({
      method: incoming.method,
      ...(upstream?.type === 'http'
        ? { host: upstream.host, port: upstream.port, path: url.href }
        : { host, port, path: url.pathname + url.search }),
      headers: { ...headers, ...(login && { 'proxy-authorization': login }) },
      ...(upstream?.type === 'socks' && {
        createConnection: (_options: unknown, ready: (error: Error | null, socket: Duplex) => void) => {
          connectUpstream(upstream, host, port, ended.signal).then(
            (socket) => ready(null, this.keep(socket)),
            (error: Error) => ready(error, undefined as never),
          )
          return undefined
        },
      }),
    })
    // an answer of our own would pass for the host's; without one the page knows that the host is out of reach
    const fail = () => void answer.destroy()
    // a browser that does not read on, as for a paused recording, is no fault of the far side
    const timeout = setTimeout(() => (answer.writableNeedDrain ? timeout.refresh() : fail()), this.timeoutMs)
    outgoing.on('response', (response) => {
      try {
        answer.writeHead(response.statusCode ?? 502, response.headers)
      } catch {
        return fail() // a status or header that Node reads but refuses to write
      }
      pipeline(response, answer, () => {}) // an answer that breaks off here breaks off there
      response.on('data', () => timeout.refresh())
    })
    outgoing.on('error', fail)
    // "101 Switching Protocols" ends the request with neither answer nor error
    outgoing.on('close', () => answer.headersSent || fail())
    answer.on('close', () => {
      clearTimeout(timeout)
      outgoing.destroy()
      ended.abort()
    })
    incoming.pipe(outgoing)
    incoming.on('data', () => timeout.refresh())
  }

  private async tunnel(incoming: IncomingMessage, client: Duplex, head: Buffer): Promise<void> {
    client.on('error', () => client.destroy())
    if (!(await isFromOwnUser(incoming.socket))) return void client.destroy()
    const target = URL.parse(`http://${incoming.url}`)
    if (!target) return void client.end('HTTP/1.1 400 Bad Request\r\n\r\n')
    const ended = new AbortController()
    const timeout = setTimeout(() => ended.abort(), this.timeoutMs)
    client.on('close', () => ended.abort())
    try {
      const port = Number(/:(\d+)$/.exec(incoming.url ?? '')?.[1] ?? 443)
      const server = this.keep(await connectUpstream(this.upstream, hostOf(target), port, ended.signal))
      // what the browser has not read yet still reaches it
      server.on('close', () => client.end(() => client.destroy()))
      client.write('HTTP/1.1 200 OK\r\n\r\n')
      server.write(head)
      server.pipe(client)
      client.pipe(server)
    } catch {
      client.end('HTTP/1.1 502 Bad Gateway\r\n\r\n') // the browser says in the page that the host is out of reach
    } finally {
      clearTimeout(timeout)
    }
  }

  private keep(socket: Socket): Socket {
    this.sockets.add(socket)
    socket.once('close', () => this.sockets.delete(socket))
    return socket
  }
}

/** Without the brackets of an IPv6 address. */
const hostOf = ({ hostname }: URL): string => hostname.replace(/^\[|\]$/g, '')
