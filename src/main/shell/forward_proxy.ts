import { type IncomingMessage, type Server, type ServerResponse, createServer, request } from 'node:http'
import type { Socket } from 'node:net'
import { type Duplex, pipeline } from 'node:stream'
import { type Upstream, basicLogin, connectUpstream } from './upstream.ts'

/**
 * The browser cannot change its proxy while it runs. So it always uses this one, on this machine, and from here the
 * way out can change at any time.
 */
export class ForwardProxy {
  readonly port: number
  private readonly server: Server
  private readonly sockets: Set<Duplex>
  private upstream: Upstream | undefined

  static async start(): Promise<ForwardProxy> {
    const server = createServer()
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject)
      server.listen(0, '127.0.0.1', resolve)
    })
    return new ForwardProxy(server)
  }

  private constructor(server: Server) {
    const address = server.address()
    this.port = typeof address === 'object' && address ? address.port : 0
    this.server = server
    this.sockets = new Set()
    server.on('connection', (socket) => this.keep(socket))
    server.on('request', (incoming, answer) => this.forward(incoming, answer))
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

  private forward(incoming: IncomingMessage, answer: ServerResponse): void {
    const { upstream } = this
    const url = URL.parse(incoming.url ?? '')
    // not a request to a proxy, but somebody who found the port
    if (url?.protocol !== 'http:') return void answer.writeHead(400).end()
    const { 'proxy-connection': _dropped, ...headers } = incoming.headers
    const port = Number(url.port || 80)
    const login = upstream?.type === 'http' ? basicLogin(upstream) : undefined
    const outgoing = request({
      method: incoming.method,
      ...(upstream?.type === 'http'
        ? { host: upstream.host, port: upstream.port, path: url.href }
        : { host: url.hostname, port, path: url.pathname + url.search }),
      headers: { ...headers, ...(login && { 'proxy-authorization': login }) },
      ...(upstream?.type === 'socks' && {
        createConnection: (_options: unknown, ready: (error: Error | null, socket: Duplex) => void) => {
          connectUpstream(upstream, url.hostname, port).then(
            (socket) => ready(null, this.keep(socket)),
            (error: Error) => ready(error, undefined as never),
          )
          return undefined
        },
      }),
    })
    outgoing.on('response', (response) => {
      answer.writeHead(response.statusCode ?? 502, response.headers)
      pipeline(response, answer, () => {}) // an answer that breaks off here breaks off there
    })
    // an answer of our own would pass for the host's; without one the page knows that the host is out of reach
    outgoing.on('error', () => answer.destroy())
    answer.on('close', () => outgoing.destroy())
    incoming.pipe(outgoing)
  }

  private async tunnel(incoming: IncomingMessage, client: Duplex, head: Buffer): Promise<void> {
    client.on('error', () => client.destroy())
    const target = URL.parse(`http://${incoming.url}`)
    if (!target) return void client.end('HTTP/1.1 400 Bad Request\r\n\r\n')
    try {
      const host = target.hostname.replace(/^\[|\]$/g, '')
      const port = Number(/:(\d+)$/.exec(incoming.url ?? '')?.[1] ?? 443)
      const server = this.keep(await connectUpstream(this.upstream, host, port))
      server.on('error', () => client.destroy())
      client.on('close', () => server.destroy())
      server.on('close', () => client.destroy())
      client.write('HTTP/1.1 200 OK\r\n\r\n')
      server.write(head)
      server.pipe(client)
      client.pipe(server)
    } catch {
      client.end('HTTP/1.1 502 Bad Gateway\r\n\r\n') // the browser says in the page that the host is out of reach
    }
  }

  private keep(socket: Socket): Socket {
    this.sockets.add(socket)
    socket.once('close', () => this.sockets.delete(socket))
    return socket
  }
}
