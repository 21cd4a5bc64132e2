/*
 * Turns HTTP requests into answers of the development cloud, with ordered faults worked in. An API
 * call is read, made into a `Call`, logged, possibly struck by a fault, checked, handed to its
 * route, stored and only then answered. Requests for objects and web pages take a shorter path
 * without those checks. Both paths log before anything can go wrong and fill in the entry's status
 * later, so a request that gets no answer still shows up in the log.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { delay } from '../../../src/base/async.ts'
import { Refusal, type Call, type Route } from './call.ts'
import type { CloudParts } from '../cloud.ts'
import type { Fault } from './faults.ts'
import { loggedFields } from './request_log.ts'
import { readRequest, type ReadRequest } from './request_reader.ts'
import type { Shares } from '../notes/shares.ts'
import { isSignedWell } from './signature.ts'
import { htmlPage, webPage } from '../support/web_pages.ts'

interface Exchange {
  readonly request: IncomingMessage
  readonly response: ServerResponse
  readonly url: URL
  /** What was ordered to go wrong with it. */
  readonly fault: Fault | undefined
}

/** Shared notes are other people's HTML. */
const NO_SCRIPTS = { 'content-security-policy': "script-src 'none'" }
const JSON_TYPE = { 'content-type': 'application/json; charset=utf-8' }

/** Answers a call of the cloud's API, after its checks, and only when its change is stored. */
export async function serveCall(parts: CloudParts, route: Route, exchange: Exchange): Promise<void> {
  const { request, response, url, fault } = exchange
  const read = await readRequest(request, url)
  const call = toCall(parts, exchange, read)
  const logged = parts.requests.add({
    time: Date.now(),
    method: call.method,
    path: url.pathname,
    userId: call.userId,
    fields: loggedFields(Object.entries(call.fields)),
    status: 0,
    code: 0,
  })
  // Nothing is written after this: a silent fault leaves the connection open, and the client waits
  // until it gives up by itself.
  if (fault && (await strike(fault, request))) return
  // The route's handler does not run here. A fault with code 406 alone gives HTTP 200 and a JSON
  // refusal; one with status 500 alone gives HTTP 500 and an empty body.
  if (fault?.status || fault?.code) {
    Object.assign(logged, { status: fault.status ?? 200, code: fault.code ?? 0 })
    response.writeHead(logged.status, JSON_TYPE)
    response.end(fault.code ? JSON.stringify(refused(fault.code, '开发云端按要求返回的错误')) : '')
    return
  }
  const answer = await answerCall(parts, route, call, read, request)
  // Must come before any byte of the answer: a client that reads success may count on the change
  // surviving a restart. If the write fails, the error goes to the caller and no answer is sent
  // here.
  await parts.store.flush()
  Object.assign(logged, { status: 200, code: 'code' in answer && typeof answer.code === 'number' ? answer.code : 0 })
  if (fault?.cut === 'after') return void request.socket.destroy()
  const body = fault?.body ?? JSON.stringify(fault?.data ? withData(answer, fault.data) : answer)
  // The length is in bytes, since Chinese text takes more bytes than characters. It also states
  // the full size when only half is sent, so the client can tell that the answer broke off.
  response.writeHead(200, { ...JSON_TYPE, 'content-length': Buffer.byteLength(body) })
  if (fault?.cut === 'middle') response.write(body.slice(0, body.length / 2), () => request.socket.destroy())
  else response.end(body)
}

/** Answers everything that is no call: objects, and the few web pages. */
export async function serveFile(parts: CloudParts, shares: Shares, exchange: Exchange): Promise<void> {
  const { request, response, url, fault } = exchange
  const entry = {
    time: Date.now(),
    method: request.method ?? '',
    path: decodeURI(url.pathname),
    userId: '',
    fields: {},
  }
  const logged = parts.requests.add({ ...entry, status: 0, code: 0 })
  if (fault && (await strike(fault, request))) return
  const shared = await shares.page(url)
  // the client has gone, or the cloud is closing: a file's stream would be refused, and its failure heard by nobody
  if (response.destroyed) return
  const web = shared ? htmlPage(shared.title, shared.html) : webPage(url)
  // An ordered status wins over any content; the last line of this function then sends it with an
  // empty body.
  if (fault?.status) logged.status = fault.status
  else if (web) {
    logged.status = 200
    response.writeHead(200, { 'content-type': web.type, ...(shared && NO_SCRIPTS) }).end(web.body)
  } else logged.status = (await parts.objects.serve(request, response, url, fault?.cut)) ?? 404
  // Covers the cases in which nobody has begun an answer: an ordered status, or an object that was
  // not served, which gives 404.
  if (!response.headersSent) response.writeHead(logged.status).end()
}

/** Carries out what a fault does first; true when nothing comes after it. */
async function strike(fault: Fault, request: IncomingMessage): Promise<boolean> {
  // The waits come before the cut, so a delay of 500 with cut "before" holds the request for 500
  // ms and then breaks it.
  if (fault.delay) await delay(fault.delay)
  if (fault.until) await fault.until
  if (fault.cut === 'before') request.socket.destroy()
  return fault.silent === true || fault.cut === 'before'
}

/**
 * Null counts as an object here, so an answer with `data: null` gets the fault's fields as its
 * data. A refusal without `data` stays as it is.
 */
function withData(answer: object, fields: object): object {
  return 'data' in answer && typeof answer.data === 'object'
    ? { ...answer, data: { ...answer.data, ...fields } }
    : answer
}

function toCall({ accounts }: CloudParts, { request, url }: Exchange, { fields, file }: ReadRequest): Call {
  const login = accounts.loginOf(String(request.headers.usertoken ?? ''))
  // `beside` is a new object for each call: the handler fills it, and `answerCall` spreads it into
  // the envelope.
  return {
    method: request.method ?? '',
    fields: Object.fromEntries([...new Set(fields.keys())].map((name) => [name, fields.getAll(name).join(',')])),
    file,
    login,
    userId: login?.userId ?? '',
    origin: url.origin,
    beside: {},
  }
}

async function answerCall(
  { accounts }: CloudParts,
  route: Route,
  call: Call,
  { fields, form }: ReadRequest,
  request: IncomingMessage,
): Promise<object> {
  try {
    const isSigned = fields.has('sign')
    // A signature that is present is checked even on open routes, unless the route is bare. It is
    // also checked first, so a wrong one gives 403 even when the access token has expired.
    if (isSigned && !route.bare && !isSignedWell(fields, form)) throw new Refusal(403, '签名错误')
    if (!route.open) {
      if (!accounts.isAccessToken(request.headers.authorization ?? '')) throw new Refusal(401, '访问令牌已失效')
      if (!isSigned) throw new Refusal(403, '缺少签名')
      if (!route.beforeLogin) checkLogin(call, route)
    }
    const data = await route.handle(call)
    if (route.bare) return data as object
    // A handler that returns nothing yields `data: null`; JSON would drop an undefined member
    // altogether.
    return { code: 200, msg: 'success', message: 'success', data: data ?? null, ...call.beside }
  } catch (error) {
    // A refusal does not undo what the handler wrote before it; `serveCall` still flushes those
    // changes.
    if (!(error instanceof Refusal)) throw error
    return refused(error.code, error.message, error.data)
  }
}

function checkLogin({ login, fields, userId }: Call, route: Route): void {
  if (!login) throw new Refusal(406, '用户令牌已失效')
  if (login.ended) throw new Refusal(407, '登录已失效，请重新登录')
  // A call may leave `userId` out. Repeated values arrive joined by commas, so even the caller's
  // own id sent twice is refused.
  if (!route.anyUser && fields.userId && fields.userId !== userId) throw new Refusal(403, 'userId与登录用户不一致')
}

/** A refusal carries no data unless it has some: clients read `data` of a refused upload without looking at the code. */
function refused(code: number, message: string, data?: unknown): object {
  return { code, msg: message, message, ...(data === undefined ? {} : { data }) }
}
