/*
 * Posts a signed form that starts a run, then opens a WebSocket under the returned `sid` and hands
 * each piece of text to the listener. One AbortController marks the request as over: ending,
 * failing and cancelling all abort it, and later callbacks check its signal first, so `onEnd`
 * comes at most once. The socket exists only after `startRun` has succeeded; until then the HTTP
 * call's own timeout limits the wait, afterwards the silence timer does.
 */
import type { AiResult } from '../../../base/event/tables/editor_events.ts'
import { isRecord } from '../../../base/is_record.ts'
import { cloudStamp, signCloudFields } from '../../../base/utils/cloud_signature.ts'
import { stringifyQuery } from '../../../base/utils/query_text.ts'
import { callHttp, FORM_HEADERS } from '../../shared/clients/http_call.ts'

/** Whom the service writes for, and where it is; hosts give it with the command that starts a text. */
export interface AiAccess {
  readonly userId: string
  readonly apiKey: string
  readonly apiSecret: string
  readonly baseApiUrl: string
  readonly baseWsUrl: string
}

export interface AiRequest extends AiAccess {
  /** The editor command that asks. */
  readonly command: string
  readonly params: unknown
}

/**
 * Cancelling calls no listener here, so a caller that wants CANCELLED reported has to report it
 * itself.
 */
export const AI_CODE = { DONE: 0, FAILED: -3, CANCELLED: -100 } as const

export interface AiListener {
  /** A further piece of Markdown. */
  onText(markdown: string): void
  /** Called once, unless the request was cancelled. */
  onEnd(result: AiResult): void
}

const ANSWER_MS = 30_000
/** A model may think before it writes. */
const SILENCE_MS = 120_000
const NO_TEXT = '生成失败，请重新生成'
const BROKEN = '网络中断，文字没有写完'

/** Has the service write a text. The answer cancels it. */
export function requestAiText(request: AiRequest, listener: AiListener): () => void {
  const aborting = new AbortController()
  let socket: WebSocket | undefined
  let silence: ReturnType<typeof setTimeout> | undefined
  let sid = ''
  let hasText = false
  // The abort comes before the socket is closed: closing fires `close`, which leads to `fail` and
  // back here, and the aborted signal stops that second report.
  const end = (code: number, msg: string) => {
    if (aborting.signal.aborted) return
    aborting.abort()
    clearTimeout(silence)
    socket?.close()
    listener.onEnd({ code, sid, msg })
  }
  const fail = () => end(AI_CODE.FAILED, hasText ? BROKEN : NO_TEXT)
  const waitForText = () => {
    clearTimeout(silence)
    silence = setTimeout(fail, SILENCE_MS)
  }
  // Each message restarts the silence timer, even one without text. One message may carry both
  // text and the end; its text is passed on first.
  const receive = (data: unknown) => {
    const message = parse(data)
    waitForText()
    if (typeof message['text'] === 'string' && message['text']) {
      hasText = true
      listener.onText(message['text'])
    }
    if (message['end'] !== true) return
    // A missing code counts as failure: `{end: true}` ends with -3 and the default text, `{end:
    // true, code: 0}` with 0 and an empty `msg`.
    const code = Number(message['code'] ?? AI_CODE.FAILED)
    const reason = typeof message['msg'] === 'string' ? message['msg'] : ''
    end(code, reason || (code === AI_CODE.DONE ? '' : NO_TEXT))
  }
  const open = (id: string) => {
    // A cancel can fall between the answer and this callback; without the check a socket would
    // open that nobody closes.
    if (aborting.signal.aborted) return
    sid = id
    socket = new WebSocket(`${request.baseWsUrl}/stream?sid=${encodeURIComponent(id)}`)
    socket.addEventListener('message', ({ data }) => !aborting.signal.aborted && receive(data))
    socket.addEventListener('close', fail)
    waitForText()
  }
  startRun(request, aborting.signal).then(open, fail)
  return () => {
    if (aborting.signal.aborted) return
    aborting.abort()
    clearTimeout(silence)
    // `send` throws while a socket is still connecting, hence the check. What is already queued
    // still goes out before the close.
    if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify({ cancel: true }))
    socket?.close()
  }
}

async function startRun(request: AiRequest, signal: AbortSignal): Promise<string> {
  const { userId, apiKey, apiSecret, baseApiUrl, command, params } = request
  const fields = { appKey: apiKey, ...cloudStamp(), userId, command, params: JSON.stringify(params) }
  const { data } = await callHttp({
    method: 'POST',
    url: `${baseApiUrl}/generate`,
    headers: FORM_HEADERS,
    body: stringifyQuery(signCloudFields('post', fields, apiSecret)),
    timeoutMs: ANSWER_MS,
    signal,
  })
  // The body carries its own code, which must be the number 200. Anything else throws, and the
  // caller turns that into `fail`.
  const run = isRecord(data) && data['code'] === 200 ? data['data'] : undefined
  if (!isRecord(run) || typeof run['sid'] !== 'string') throw new Error('the service has not taken the request')
  return run['sid']
}

function parse(data: unknown): Record<string, unknown> {
  try {
    const message: unknown = JSON.parse(String(data))
    return isRecord(message) ? message : {}
  } catch {
    return {} // what is no message says nothing
  }
}
