import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { AiTasks } from './ai_tasks.ts'
import { Accounts } from './accounts.ts'
import { Calendar } from './calendar.ts'
import { Refusal, type Call, type Route, type Routes } from './call.ts'
import { createControl, serveControl, type Control } from './control.ts'
import { FeedbackDesk } from './feedback.ts'
import { Faults, type Fault } from './faults.ts'
import { Folders } from './folders.ts'
import { Notes } from './notes.ts'
import { noteUploadRoutes } from './note_uploads.ts'
import { Objects } from './objects.ts'
import { profileRoutes } from './profile.ts'
import { Push } from './push.ts'
import { readingServiceRoutes } from './reading_service.ts'
import { recognitionRoutes } from './recognition.ts'
import { readRequest } from './request_reader.ts'
import { loggedFields, RequestLog } from './request_log.ts'
import { Shelf } from './shelf.ts'
import { Shares } from './shares.ts'
import { isSignedWell } from './signature.ts'
import { signInRoutes } from './sign_in.ts'
import { Store } from './store.ts'
import { Tags } from './tags.ts'
import { Things } from './things.ts'
import { Updates } from './updates.ts'
import { htmlPage, webPage } from './web_pages.ts'

export interface CloudOptions {
  /** 0 takes a free port. */
  readonly port?: number
  /** Where the cloud keeps its data; left out, in a temporary folder that goes with it. */
  readonly folder?: string
}

/** The parts of a running cloud that share one memory. */
export interface CloudParts {
  readonly store: Store
  readonly accounts: Accounts
  readonly notes: Notes
  readonly folders: Folders
  readonly tags: Tags
  readonly shelf: Shelf
  readonly calendar: Calendar
  readonly things: Things
  readonly feedback: FeedbackDesk
  readonly updates: Updates
  readonly objects: Objects
  readonly push: Push
  readonly faults: Faults
  readonly requests: RequestLog
}

export interface RunningCloud extends CloudParts {
  /** The address to write into a marker file "dev.config". */
  readonly url: string
  readonly control: Control
  close(): Promise<void>
}

/** Shared notes are other people's HTML. */
const NO_SCRIPTS = { 'content-security-policy': "script-src 'none'" }

/** Starts a cloud on 127.0.0.1 that behaves as the maker's does, as far as the program can tell. */
export async function startCloud({ port = 0, folder }: CloudOptions = {}): Promise<RunningCloud> {
  const dataFolder = folder ?? mkdtempSync(join(tmpdir(), 'strivo-cloud-'))
  const store = new Store(dataFolder)
  const accounts = new Accounts(store)
  const push = new Push(accounts)
  const objects = new Objects(store)
  const notes = new Notes(store, push)
  const folders = new Folders(store, push)
  const tags = new Tags(store, push)
  const shares = new Shares(store, notes)
  const shelf = new Shelf(store)
  const calendar = new Calendar(store, push)
  const things = new Things(store)
  const feedback = new FeedbackDesk(store)
  const updates = new Updates(store, objects)
  const parts: CloudParts = {
    store,
    accounts,
    notes,
    folders,
    tags,
    shelf,
    calendar,
    things,
    feedback,
    updates,
    objects,
    push,
    faults: new Faults(),
    requests: new RequestLog(),
  }
  const control = createControl(parts)
  const routes = new Map(
    Object.entries<Routes[string]>({
      ...signInRoutes(accounts, store),
      ...objects.routes(),
      ...notes.routes(),
      ...noteUploadRoutes(notes),
      ...folders.routes(),
      ...tags.routes(),
      ...shelf.routes(),
      ...calendar.routes(),
      ...things.routes(),
      ...feedback.routes(),
      ...updates.routes(),
      ...profileRoutes(accounts, objects, store),
      ...readingServiceRoutes(store),
      ...new AiTasks(store, notes, objects).routes(),
      ...shares.routes(),
      ...recognitionRoutes,
    }).map(([path, route]) => [path, typeof route === 'function' ? { handle: route } : route]),
  )

  const server = createServer((request, response) => {
    serve(request, response).catch((error: unknown) => {
      if (response.destroyed) return
      console.error(`[cloud] ${request.method} ${request.url?.split('?')[0]} failed`, error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    })
  })

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const origin = `http://${request.headers.host ?? '127.0.0.1'}`
    const url = new URL(request.url ?? '/', origin)
    if (url.pathname.startsWith('/control/')) return serveControl(control, store, request, response, url)

    const fault = parts.faults.take(url.pathname)
    if (fault && (await strike(fault, request, response))) return
    const route = routes.get(url.pathname)
    if (!route) return serveFile(request, response, url, fault?.cut)
    const { answer, userId, fields } = await answerCall(parts, route, request, url, origin)
    await store.flush()
    const { code } = answer as { code?: unknown }
    parts.requests.add({
      time: Date.now(),
      method: request.method ?? '',
      path: url.pathname,
      userId,
      fields,
      status: 200,
      code: typeof code === 'number' ? code : 0,
    })
    const body = fault?.body ?? JSON.stringify(answer)
    if (fault?.cut === 'after') return void request.socket.destroy()
    response.writeHead(200, {
      'content-type': 'application/json; charset=utf-8',
      'content-length': Buffer.byteLength(body),
    })
    if (fault?.cut === 'middle')
      return void response.write(body.slice(0, body.length / 2), () => request.socket.destroy())
    response.end(body)
  }

  /** Everything that is no call: objects, and the few web pages. */
  async function serveFile(request: IncomingMessage, response: ServerResponse, url: URL, cut: Fault['cut']) {
    const shared = shares.page(url)
    const web = shared ? htmlPage(shared.title, shared.html) : webPage(url)
    if (web) response.writeHead(200, { 'content-type': web.type, ...(shared && NO_SCRIPTS) }).end(web.body)
    const status = web ? 200 : ((await objects.serve(request, response, url, cut)) ?? 404)
    if (!response.headersSent) response.writeHead(status).end()
    const [time, method, path] = [Date.now(), request.method ?? '', decodeURI(url.pathname)]
    parts.requests.add({ time, method, path, userId: '', fields: {}, status, code: 0 })
  }

  push.attach(server)
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))
  return {
    ...parts,
    control,
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      push.close()
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      await store.flush()
      if (!folder) rmSync(dataFolder, { recursive: true, force: true })
    },
  }
}

/** Carries out what a fault does before the call; true when the call ends with it. */
async function strike(fault: Fault, request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  if (fault.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
  if (fault.silent) return true
  if (fault.cut === 'before') {
    request.socket.destroy()
    return true
  }
  if (!fault.status && !fault.code) return false
  request.resume()
  response.writeHead(fault.status ?? 200, { 'content-type': 'application/json; charset=utf-8' })
  response.end(fault.code ? JSON.stringify(refused(fault.code, '开发云端按要求返回的错误')) : '')
  return true
}

async function answerCall(
  { accounts }: CloudParts,
  route: Route,
  request: IncomingMessage,
  url: URL,
  origin: string,
): Promise<{ answer: object; userId: string; fields: Record<string, string> }> {
  const { fields, file, form } = await readRequest(request, url)
  const header = (name: string) => String(request.headers[name] ?? '')
  const login = accounts.loginOf(header('usertoken'))
  const call: Call = {
    method: request.method ?? '',
    fields: Object.fromEntries([...new Set(fields.keys())].map((name) => [name, fields.getAll(name).join(',')])),
    file,
    login,
    userId: login?.userId ?? '',
    origin,
    beside: {},
  }
  const logged = { userId: call.userId, fields: loggedFields(Object.entries(call.fields)) }
  try {
    const isSigned = fields.has('sign')
    if (isSigned && !route.bare && !isSignedWell(fields, form)) throw new Refusal(403, '签名错误')
    if (!route.open) {
      if (!accounts.isAccessToken(header('authorization'))) throw new Refusal(401, '访问令牌已失效')
      if (!isSigned) throw new Refusal(403, '缺少签名')
      if (!route.beforeLogin) checkLogin(call, route)
    }
    const data = await route.handle(call)
    if (route.bare) return { answer: data as object, ...logged }
    return { answer: { code: 200, msg: 'success', message: 'success', data: data ?? null, ...call.beside }, ...logged }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return { answer: refused(error.code, error.message, error.data), ...logged }
  }
}

function checkLogin({ login, fields, userId }: Call, route: Route): void {
  if (!login) throw new Refusal(406, '用户令牌已失效')
  if (login.ended) throw new Refusal(407, '登录已失效，请重新登录')
  if (!route.anyUser && fields.userId && fields.userId !== userId) throw new Refusal(403, 'userId与登录用户不一致')
}

/** A refusal carries no data unless it has some: clients read `data` of a refused upload without looking at the code. */
function refused(code: number, message: string, data?: unknown): object {
  return { code, msg: message, message, ...(data === undefined ? {} : { data }) }
}
