/** One call of the agent server for a built-in model: forwarded to the cloud, continued once, or failed readably. */
import type { ServerResponse } from 'node:http'
import { setTimeout as sleep } from 'node:timers/promises'
import { errorMessage } from '../../../../../base/error_message.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { proxyFetch } from '../../../../platform/http/proxy_fetch.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { normalizeProviderErrorMessage } from '../../common/chat_session_utils.ts'
import { trimText } from '../../common/text_utils.ts'
import { extractErrorMessageFromPayload, extractTextFromOpenAiLikePayload } from './builtin_sse_transport.ts'
import { type StreamFollower, StreamRelay } from './stream_relay.ts'

const BUILTIN_RUNTIME_PROXY_MAX_GATEWAY_RETRIES = 6
const BUILTIN_RUNTIME_PROXY_RETRY_MESSAGE = '模型服务超时，正在重试'
const BUILTIN_RUNTIME_PROXY_STREAM_RETRY_MESSAGE = '模型连接中断，正在重试'
const CONNECTION_LOST = '模型服务连接中断，回复未完整生成，请重试。'
const CONTINUE_REQUEST = '上一段回答在流式输出时意外中断。请只从中断处继续生成，不要重复已经输出的内容。'

/** What the proxy needs of the turn that a call belongs to. */
export interface ProxyTurn extends StreamFollower {
  readonly ids: { readonly chatId?: string }
  readonly context: { readonly uid: string }
  readonly signal: AbortSignal
  readonly stream: { emitToolActivity(line: string): void }
  /** Ends the prompt that the call was made for, with this text as its error. */
  fail(message: string): void
}

interface ProxyCall {
  readonly url: string
  readonly body: Readonly<Record<string, unknown>>
  readonly accept: string
  readonly response: ServerResponse
  /** Aborted when the turn ends or the agent server goes away. */
  readonly signal: AbortSignal
  readonly turn: ProxyTurn | undefined
  readonly retryDelayMs: number
}

/** An answer of the service that is neither a stream nor a text. */
class UpstreamError extends Error {
  readonly status: number

  constructor(status: number, message: string) {
    super(message)
    this.status = status
  }
}

/** In a row: a stream that begins sets it back. */
const gatewayFailureCounts = new WeakMap<ProxyTurn, number>()

/** Fails only when the call is aborted. There is no time limit: a model may think for minutes. */
export async function runProxyCall(call: ProxyCall): Promise<void> {
  const { body, response, signal, turn } = call
  const relay = new StreamRelay(response, turn)
  try {
    await forward(call, body, relay).catch(async (error: unknown) => {
      if (signal.aborted || !relay.canContinue) throw error
      assistantLogger.warn('[opencode-chat] builtin model stream broke, continuing', { ...turn?.ids })
      turn?.stream.emitToolActivity(BUILTIN_RUNTIME_PROXY_STREAM_RETRY_MESSAGE)
      await sleep(call.retryDelayMs, undefined, { signal })
      await forward(call, buildBuiltinRuntimeProxyRetryPayload(body, relay.partialText), relay)
    })
  } catch (error) {
    signal.throwIfAborted()
    await answerFailure(call, error)
  }
}

export function sendError(response: ServerResponse, status: number, message: string, more: object = {}): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify({ error: { message, ...more } }))
}

async function forward({ url, accept, signal, turn }: ProxyCall, body: object, relay: StreamRelay): Promise<void> {
  const headers = { 'Content-Type': 'application/json', Accept: accept }
  const answer = await proxyFetch(url, { method: 'POST', headers, body: JSON.stringify(body), signal })
  if (answer.ok && answer.body && /text\/event-stream/i.test(answer.headers.get('content-type') ?? '')) {
    if (turn) gatewayFailureCounts.delete(turn)
    return relay.relayUpstreamStream(answer.body, signal)
  }
  const text = await answer.text()
  const payload = parseJson(text)
  const error = extractErrorMessageFromPayload(payload)
  const words = error || extractTextFromOpenAiLikePayload(payload)
  if (answer.ok && error) turn?.onRefusal?.(error)
  if (answer.ok && words) return relay.answerWith(words)
  const { ok, status, statusText } = answer
  const reason = error || trimText(text) || (ok ? '内置模型返回内容为空' : `HTTP ${status} ${statusText}`)
  const isPassedOn = (status >= 400 && status < 500) || status === 503 || status === 504
  throw new UpstreamError(isPassedOn ? status : 502, reason)
}

/** The agent server repeats a call that is answered 429 or 5xx, and gives up at any other status. */
async function answerFailure({ response, turn, signal, retryDelayMs }: ProxyCall, error: unknown): Promise<void> {
  const status = error instanceof UpstreamError ? error.status : 502
  const message = describeFailure(error)
  assistantLogger.warn('[opencode-chat] builtin model call failed', { ...turn?.ids, status, message })
  if (response.headersSent) {
    // The agent server would take the half answer for a whole one.
    turn?.fail(message)
    return void response.end()
  }
  if (turn && (status === 429 || status >= 500)) {
    const count = (gatewayFailureCounts.get(turn) ?? 0) + 1
    gatewayFailureCounts.set(turn, count)
    if (count > BUILTIN_RUNTIME_PROXY_MAX_GATEWAY_RETRIES) {
      sendError(response, 400, message)
      return turn.fail(message)
    }
    turn.stream.emitToolActivity(BUILTIN_RUNTIME_PROXY_RETRY_MESSAGE)
    await sleep(retryDelayMs, undefined, { signal })
  }
  sendError(response, status, message, { type: 'upstream_error', code: status })
}

function describeFailure(error: unknown): string {
  const text = trimText(errorMessage(error))
  // All that the HTTP client says of a connection that broke within an answer.
  return /^(?:|terminated)$/i.test(text) ? CONNECTION_LOST : normalizeProviderErrorMessage(text)
}

function buildBuiltinRuntimeProxyRetryPayload(body: ProxyCall['body'], partialText: string): object {
  if (!partialText) return body
  const before: unknown[] = Array.isArray(body.messages) ? body.messages : []
  const continuation = [
    { role: 'assistant', content: partialText },
    { role: 'user', content: CONTINUE_REQUEST },
  ]
  return { ...body, messages: [...before, ...continuation] }
}
