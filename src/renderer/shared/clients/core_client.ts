import { bytesToHex } from '@noble/hashes/utils.js'
import { delay } from '../../../base/async.ts'
import type { CoreAnswer, CoreRoute, CoreRoutes, RouteWithoutDraft } from '../../../base/core_routes.ts'
import { systemReason } from '../../../base/error_message.ts'
import type { CoreReply } from '../../../base/page_records.ts'
import { queryFields, stringifyQuery } from '../../../base/utils/query_text.ts'
import { RunningSaves } from '../last_save.ts'
import { DoneMessage } from '../reset_message.ts'
import { coreAddress } from './core_address.ts'
import type { PackedBody } from './pack_fields.ts'
import { packLongText } from './pack_long_text.ts'

type Params<R extends CoreRoute> = Partial<CoreRoutes[R]['params']>
type OtherRoute = Exclude<CoreRoute, RouteWithoutDraft>
type Answer<R extends CoreRoute> = Promise<CoreAnswer<CoreRoutes[R]['data']>>

/** The answer when there is none. */
export const UNREACHABLE: CoreAnswer<never> = { code: 500, msg: '网络连接超时，请稍后重试' }
/** Between two questions to a core that is being started again. */
const CORE_PAUSE_MS = 1000
const FORM = 'application/x-www-form-urlencoded;charset=utf-8'
/** The browser opens no more connections to one host; a further request waits, for as long as a sync may take. */
const BROWSER_CONNECTIONS = 6
/** In characters. The way to the main process is slow for longer texts, so only their hash goes there. */
const LONG_TEXT = 5000
/** Its answer is long: with 10,000 notes some 10 MB, which would hold the main process up for a second. */
const WHOLE_LIST: CoreRoute = '/list/list'
/**
 * A push takes as long as the cloud does, and its answer is short: it leaves the connections to the others. A note that
 * is opened arrives in half the time, since the page has no part in its request. Reminders are asked for every minute,
 * and the browser would wake a dozen of its threads each time.
 */
const RELAYED: readonly CoreRoute[] = [
  '/sync/pushOneNote',
  '/note/getDetail',
  '/schedule/needRemindSchedule',
  '/things/getNeedRemindThing',
]
const PIECE_BYTES = 65_536
let connections = 0

/**
 * Calls the core. Signatures come from the main process, so that pages need no secret. What can go wrong on a good day
 * comes back as an envelope; nothing is repeated, and nothing times out: a sync answers when it is done.
 */
export const coreHttpClient = {
  get: <R extends OtherRoute>(path: R, query: Params<R> = {}): Answer<R> =>
    request('GET', `${path}?${stringifyQuery(query)}`, ''),

  post: <R extends OtherRoute>(path: R, fields: Params<R> = {}): Answer<R> => postForm(path, fields),

  change: <R extends RouteWithoutDraft>(path: R, fields: Params<R> = {}): Answer<R> => {
    const answer = postForm(path, fields)
    // a refusal is an answer, too: whoever has asked tells it
    const isAnswered = answer.then(
      (given) => given !== UNREACHABLE,
      () => true,
    )
    runningChanges.add(isAnswered)
    return answer
  },
}

export const runningChanges = new RunningSaves()

/** Calls until the core answers: it may just be started again. */
export async function untilAnswered<T>(call: () => Promise<CoreAnswer<T>>): Promise<CoreAnswer<T>> {
  let answer = await call()
  while (answer === UNREACHABLE) {
    await delay(CORE_PAUSE_MS)
    answer = await call()
  }
  return answer
}

async function postForm<R extends CoreRoute>(path: R, fields: Params<R>): Answer<R> {
  const packed = isLong(fields) && hasFreeConnection() ? await packLongText(queryFields(fields)) : undefined
  // the main process is slow with a long text, but a text must not wait for a connection
  return request('POST', path, packed && hasFreeConnection() ? packed : stringifyQuery(fields))
}

const hasFreeConnection = (): boolean => connections < BROWSER_CONNECTIONS

/** For work that keeps a connection to the core busy without this client. */
export async function holdConnection<T>(work: () => Promise<T>): Promise<T> {
  connections++
  try {
    return await work()
  } finally {
    connections--
  }
}

const isLong = (fields: object): boolean =>
  Object.values(fields).reduce((sum: number, value) => sum + (typeof value === 'string' ? value.length : 0), 0) >
  LONG_TEXT

async function request<T>(method: 'GET' | 'POST', path: string, body: string | PackedBody): Promise<CoreAnswer<T>> {
  const reply = await send(method, path, body)
  if (!reply) return UNREACHABLE
  const { status, text } = reply
  if (status === 502) {
    log('the core failed', method, path, status)
    const msg = reasonOf(text)
    DoneMessage.error(msg)
    DoneMessage.explainNext(systemReason(text))
    return { code: 502, msg }
  }
  if (status < 200 || status > 299) {
    log('refused', method, path, status)
    throw new Error(`连接错误${status}`)
  }
  const answer = JSON.parse(text) as CoreAnswer<T>
  if (answer.code === 502 || answer.code === 504) log('服务异常', method, path, answer.code)
  return answer
}

function reasonOf(failure: string): string {
  const reason = systemReason(failure)
  return reason ? `操作没有完成：${reason}` : '网络连接失败，请稍后重试'
}

/**
 * Undefined when the core cannot be reached, or goes away in the middle of its answer. What the browser has no
 * connection for goes through the main process, which also spares it the browser's question before each new address.
 */
async function send(method: string, path: string, body: string | PackedBody): Promise<CoreReply | undefined> {
  const isFull = !hasFreeConnection() && !path.startsWith(`${WHOLE_LIST}?`)
  const isRelayed =
    typeof body === 'string' && (isFull || (RELAYED as readonly string[]).includes(path.replace(/\?.*/s, '')))
  if (!isRelayed) connections++
  try {
    if (isRelayed) return await shell.invoke('core-call', { method, path, body })
    const isText = typeof body === 'string'
    const signed = isText ? { body } : { bodySha256: bytesToHex(new Uint8Array(body.sha256)) }
    const signature = await shell.signCoreRequest({ method, path, ...signed })
    const response = await fetch(coreAddress() + path, {
      method,
      // equal requests would wait for each other at the browser's cache
      cache: 'no-store',
      headers: { 'Content-Type': isText ? FORM : 'application/json', ...signature },
      ...(method !== 'GET' && { body: isText ? body : body.blob }),
    })
    return { status: response.status, text: decode(await response.arrayBuffer()) }
  } catch (error) {
    log('cannot reach the core', method, path, error)
    return undefined
  } finally {
    if (!isRelayed) connections--
  }
}

/**
 * `text()` takes the whole note list a tenth of a second longer, and so does the decoder if it gets all at once: it then
 * writes into fresh memory only.
 */
function decode(buffer: ArrayBuffer): string {
  const decoder = new TextDecoder()
  const pieces: string[] = []
  for (let start = 0; start < buffer.byteLength; start += PIECE_BYTES) {
    const piece = new Uint8Array(buffer, start, Math.min(PIECE_BYTES, buffer.byteLength - start))
    pieces.push(decoder.decode(piece, { stream: true }))
  }
  return pieces.join('') + decoder.decode()
}

/** Without the query: a search or a note's name is nobody's business in a log. */
function log(what: string, method: string, path: string, detail: unknown): void {
  console.error(`[core_client] ${what} ${method} ${path.split('?')[0]}`, detail)
}
