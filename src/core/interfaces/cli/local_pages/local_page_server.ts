/**
 * A short-lived server on 127.0.0.1 that shows a page in the user's browser and answers its calls. A website that names
 * this machine is refused by its `Host`, another user by his address, which holds a secret, and on Linux by the kernel.
 * Without the page's token nobody can call.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import { fieldsOf } from '../../../../base/is_record.ts'
import { isFromOwnUser } from '../../../../base/node/connection_owner.ts'
import { createServer } from '../../../../base/node/http_module.ts'

export type PageAnswer = ApiAnswer | { readonly html: string } | { readonly location: string }

export interface ApiAnswer {
  readonly status: number
  readonly body: { readonly ok: boolean; readonly [member: string]: unknown }
  /** The server closes once this has left. */
  readonly isLast?: boolean
}

export interface PageRequest {
  readonly method: string
  /** Below the page's own address. */
  readonly path: string
  header(name: string): string | undefined
  /** `{}` for an empty body. */
  readBody(): Promise<Readonly<Record<string, unknown>>>
}

export const newPageToken = (): string => randomBytes(24).toString('hex')

export const accepted = (members: object = {}): ApiAnswer => ({ status: 200, body: { ok: true, ...members } })
export const refused = (status: number, message: string): ApiAnswer => ({ status, body: { ok: false, message } })

export class LocalPageServer {
  /** For the Content-Security-Policy: a style or script without it is blocked. */
  readonly nonce = randomBytes(18).toString('base64')
  readonly closed: Promise<unknown>
  private readonly server = createServer((request, response) => void this.serve(request, response))
  /** Open connections, and how many requests each has under way. */
  private readonly connections = new Map<Socket, number>()
  private isClosing = false
  private port = 0
  private readonly root = `/${newPageToken()}`
  private readonly answer: (request: PageRequest) => Promise<PageAnswer>
  private readonly bodyLimit: number
  private readonly foreignMessage: string

  /** `answer` never fails; `foreignMessage` is for a request to another host than this one. */
  constructor(answer: LocalPageServer['answer'], bodyLimit: number, foreignMessage: string) {
    this.answer = answer
    this.bodyLimit = bodyLimit
    this.foreignMessage = foreignMessage
    this.closed = once(this.server, 'close')
    this.server.on('connection', (socket) => {
      this.connections.set(socket, 0)
      socket.on('close', () => this.connections.delete(socket))
    })
  }

  get url(): string {
    return `http://127.0.0.1:${this.port}${this.root}/`
  }

  async listen(): Promise<void> {
    this.server.listen(0, '127.0.0.1')
    await once(this.server, 'listening')
    this.port = (this.server.address() as AddressInfo).port
  }

  /** Requests under way are answered, unless `isHard`. Browsers keep spare connections, which would never end. */
  close(isHard = false): void {
    this.isClosing = true
    this.server.close()
    for (const [socket, requests] of this.connections) if (isHard || !requests) socket.destroy()
  }

  private async serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { socket } = request
    this.connections.set(socket, (this.connections.get(socket) ?? 0) + 1)
    response.on('close', () => {
      const left = (this.connections.get(socket) ?? 1) - 1
      if (this.connections.has(socket)) this.connections.set(socket, left)
      if (this.isClosing && !left) socket.destroy()
    })
    response.setHeaders(new Map(Object.entries(this.securityHeaders())))
    const isHere = request.headers.host === `127.0.0.1:${this.port}` && (await isFromOwnUser(socket))
    const path = request.url?.split('?')[0] ?? '/'
    if (isHere && request.method === 'GET' && path === '/favicon.ico') return void response.writeHead(204).end()
    const answer =
      isHere && path.startsWith(`${this.root}/`)
        ? await this.answer({
            method: request.method ?? '',
            path: path.slice(this.root.length),
            header: (name) => request.headers[name]?.toString(),
            readBody: () => readJsonBody(request, this.bodyLimit),
          })
        : refused(403, this.foreignMessage)
    if ('location' in answer) return void response.writeHead(303, { Location: `${this.root}${answer.location}` }).end()
    if ('html' in answer) {
      response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(answer.html)
      return
    }
    const headers = { 'Content-Type': 'application/json; charset=utf-8', 'X-Content-Type-Options': 'nosniff' }
    response.writeHead(answer.status, headers).end(JSON.stringify(answer.body))
    if (answer.isLast) response.on('close', () => this.close())
  }

  private securityHeaders(): Record<string, string> {
    const own = `'nonce-${this.nonce}'`
    return {
      'Cache-Control': 'no-store',
      'Referrer-Policy': 'no-referrer',
      'X-Frame-Options': 'DENY',
      'Content-Security-Policy': `default-src 'none'; style-src ${own}; script-src ${own}; img-src data:; connect-src 'self'; base-uri 'none'; form-action 'self'; frame-ancestors 'none'`,
    }
  }
}

/** Cuts the connection as soon as there is more than `limit` bytes. */
async function readJsonBody(request: IncomingMessage, limit: number): Promise<Readonly<Record<string, unknown>>> {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    parts.push(part)
    size += part.length
    if (size <= limit) continue
    request.socket.destroy()
    throw new Error('请求内容过大')
  }
  const text = Buffer.concat(parts).toString('utf8')
  if (!text) return {}
  try {
    return fieldsOf(JSON.parse(text))
  } catch {
    throw new Error('请求格式错误')
  }
}
