/** The browser's debugging protocol over a pipe: JSON texts, each ended by a zero byte, on the child's fds 3 and 4. */
import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { Socket } from 'node:net'
import { Readable, Writable } from 'node:stream'
import { finished } from 'node:stream/promises'
import { setTimeout as delay } from 'node:timers/promises'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping.js'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events

interface Waiting {
  readonly sessionId: string | undefined
  readonly method: string
  resolve(result: unknown): void
  reject(error: Error): void
}

interface Message {
  readonly id?: number
  readonly method?: string
  readonly params?: unknown
  readonly result?: unknown
  readonly error?: { readonly code: number; readonly message: string; readonly data?: string }
  readonly sessionId?: string
}

/** The command was on its way when its page closed. */
const SESSION_NOT_FOUND = -32_001
const ERROR_OUTPUT_KEPT = 4000
/** The browser's helper processes may hold its error output open after it has ended. */
const LAST_OUTPUT_MS = 500

/** The page, or the whole browser, closed before it answered. */
export class PageClosedError extends Error {
  constructor(method: string) {
    super(`${method}: the page is closed`)
  }
}

/** One conversation: with a page or frame, or with the browser itself when `id` is absent. */
export class Session {
  readonly id: string | undefined
  private readonly browser: Cdp
  private readonly events = new EventEmitter()

  constructor(browser: Cdp, id?: string) {
    this.browser = browser
    this.id = id
  }

  send<M extends keyof Commands>(method: M, ...params: Commands[M]['paramsType']): Promise<Commands[M]['returnType']> {
    return this.browser.command(method, params[0], this.id) as Promise<Commands[M]['returnType']>
  }

  /** For commands whose answer changes nothing: a page that is gone meanwhile is no fault. */
  tell<M extends keyof Commands>(method: M, ...params: Commands[M]['paramsType']): void {
    this.send(method, ...params).catch(() => {
      // the page or the browser closed first; its own event reports that
    })
  }

  on<E extends keyof Events>(event: E, listener: (params: Events[E][0]) => void): this {
    this.events.on(event, listener)
    return this
  }

  receive(event: string, params: unknown): void {
    this.events.emit(event, params)
  }
}

/** A world of the page that its own scripts cannot change. */
export async function besideScripts(page: Session): Promise<number> {
  const { frameTree } = await page.send('Page.getFrameTree')
  const world = { frameId: frameTree.frame.id, worldName: 'shell' }
  return (await page.send('Page.createIsolatedWorld', world)).executionContextId
}

export class Cdp {
  readonly process: ChildProcess
  readonly root = new Session(this)
  /** Settles when the browser has ended or hung up. */
  readonly closed: Promise<void>
  private errorOutput = ''
  isClosed = false
  private lastId = 0
  private parts: Buffer[] = []
  private readonly output: Writable
  private readonly waiting = new Map<number, Waiting>()
  private readonly sessions = new Map<string, Session>()

  constructor(program: string, args: readonly string[], env: NodeJS.ProcessEnv) {
    const child = spawn(program, ['--remote-debugging-pipe', ...args], {
      env,
      // what a terminal tells the program would end the browser before it has given the last words
      detached: process.platform !== 'win32',
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    })
    const [, , , output, input] = child.stdio
    if (!(output instanceof Writable) || !(input instanceof Readable)) throw new Error('The browser has no pipes')
    this.process = child
    this.output = output
    this.closed = new Promise((resolve) => {
      const close = () => {
        this.close()
        resolve()
      }
      child.once('error', close).once('exit', close)
      input.once('close', close)
    })
    child.once('error', (error) => (this.errorOutput += error.message))
    child.stderr?.setEncoding('utf8').on('data', (text: string) => {
      if (this.errorOutput.length < ERROR_OUTPUT_KEPT) this.errorOutput += text
    })
    if (child.stderr instanceof Socket) child.stderr.unref()
    // a broken pipe is reported by `closed`
    input.on('error', () => {})
    output.on('error', () => {})
    input.on('data', (chunk: Buffer) => this.read(chunk))
  }

  /** The beginning of what a browser that has ended wrote to its error output. */
  async readErrorOutput(): Promise<string> {
    const { stderr } = this.process
    if (stderr) await Promise.race([Promise.allSettled([finished(stderr)]), delay(LAST_OUTPUT_MS)])
    return this.errorOutput
  }

  session(id: string): Session {
    let session = this.sessions.get(id)
    if (!session) this.sessions.set(id, (session = new Session(this, id)))
    return session
  }

  async attach(targetId: string): Promise<Session> {
    const { sessionId } = await this.root.send('Target.attachToTarget', { targetId, flatten: true })
    return this.session(sessionId)
  }

  command(method: string, params: unknown, sessionId: string | undefined): Promise<unknown> {
    if (this.isClosed) return Promise.reject(new PageClosedError(method))
    const id = ++this.lastId
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { sessionId, method, resolve, reject })
      this.output.write(`${JSON.stringify({ id, method, params: params ?? {}, sessionId })}\0`)
    })
  }

  private read(chunk: Buffer): void {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      this.parts.push(chunk.subarray(start, end))
      const text = Buffer.concat(this.parts).toString()
      this.parts = []
      start = end + 1
      this.dispatch(JSON.parse(text) as Message)
    }
    if (start < chunk.length) this.parts.push(chunk.subarray(start))
  }

  private dispatch(message: Message): void {
    if (message.id === undefined) {
      if (!message.method) return
      const session = message.sessionId ? this.session(message.sessionId) : this.root
      session.receive(message.method, message.params)
      if (message.method === 'Target.detachedFromTarget') {
        this.forget((message.params as { sessionId: string }).sessionId)
      }
      return
    }
    const waiting = this.waiting.get(message.id)
    this.waiting.delete(message.id)
    if (!waiting) return
    const { error } = message
    if (error?.code === SESSION_NOT_FOUND) waiting.reject(new PageClosedError(waiting.method))
    else if (error)
      waiting.reject(new Error(`${waiting.method}: ${error.message}${error.data ? ` ${error.data}` : ''}`))
    else waiting.resolve(message.result)
  }

  /** A page has gone; the browser answers none of its open commands. */
  private forget(sessionId: string): void {
    this.sessions.delete(sessionId)
    for (const [id, call] of this.waiting) {
      if (call.sessionId !== sessionId) continue
      this.waiting.delete(id)
      call.reject(new PageClosedError(call.method))
    }
  }

  private close(): void {
    if (this.isClosed) return
    this.isClosed = true
    for (const call of this.waiting.values()) call.reject(new PageClosedError(call.method))
    this.waiting.clear()
  }
}
