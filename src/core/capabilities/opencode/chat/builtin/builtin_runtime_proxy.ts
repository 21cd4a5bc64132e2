/**
 * The agent server's provider for the built-in models: an OpenAI chat endpoint on loopback that signs each call and
 * forwards it to the cloud. It spends the account's tokens, so it serves nobody without this core's secret.
 */
import { createHash, timingSafeEqual } from 'node:crypto'
import { once } from 'node:events'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { text } from 'node:stream/consumers'
import { onceDone } from '../../../../../base/async.ts'
import { errorMessage } from '../../../../../base/error_message.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { createServer } from '../../../../../base/node/http_module.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import {
  BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL,
  BUILTIN_RUNTIME_PROXY_SECRET,
} from '../../common/builtin_provider.ts'
import { trimText } from '../../common/text_utils.ts'
import { buildBuiltinSseSignedUrl } from './builtin_sse_transport.ts'
import { type ProxyTurn, runProxyCall, sendError } from './proxy_call.ts'
import { StreamRelay } from './stream_relay.ts'

const MODEL_REQUEST_RETRY_DELAY_MS = 5000
const WECHAT_ROUTE = /(\/remote-control\/wechat\/run|\/wechat\/remote-(?:run|sync))(?:\?|$)/

export interface WechatAnswer {
  readonly status: number
  readonly body: object
}

export type WechatModelCall =
  | { readonly kind: 'call'; readonly turn: ProxyTurn; readonly body: Readonly<Record<string, unknown>> }
  /** No model is asked. */
  | { readonly kind: 'answer'; readonly text: string }
  | { readonly kind: 'refusal'; readonly message: string }

export interface BuiltinRuntimeProxyDeps {
  /** The turn that works in this session, itself or through a sub-agent. */
  readonly findTurn: (sessionId: string) => ProxyTurn | undefined
  /** Answers what the WeChat bridge posts to this path. */
  readonly answerWechat?: (path: string, body: Readonly<Record<string, unknown>>) => Promise<WechatAnswer>
  /** Finds the chat of a call that an agent of the WeChat bridge makes. */
  readonly openWechatCall?: (body: Readonly<Record<string, unknown>>, session: string) => Promise<WechatModelCall>
  readonly buildSignedUrl?: typeof buildBuiltinSseSignedUrl
  readonly retryDelayMs?: number
}

/** The server starts when its address is first asked for, and runs as long as the core. */
export function createBuiltinRuntimeProxyResolver(deps: BuiltinRuntimeProxyDeps) {
  const baseUrl = onceDone(() => listen(deps))
  async function resolveBuiltinRuntimeBaseURL({ deferProxy = false, wechatRemote = false } = {}): Promise<string> {
    if (deferProxy) return BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL
    const baseURL = await baseUrl()
    return wechatRemote ? baseURL.replace(/\/v1$/, '/wechat-remote/v1') : baseURL
  }
  return { resolveBuiltinRuntimeBaseURL }
}

async function listen(deps: BuiltinRuntimeProxyDeps): Promise<string> {
  const server = createServer((request, response) => void handleProxyRequest(request, response, deps))
  await once(server.listen(0, '127.0.0.1').unref(), 'listening')
  server.on('error', (error) => assistantLogger.error('[opencode-chat] builtin runtime proxy failed', error))
  const { port } = fieldsOf(server.address())
  if (typeof port !== 'number') throw new Error('Failed to resolve builtin runtime proxy port')
  const baseURL = `http://127.0.0.1:${port}/v1`
  assistantLogger.info('[opencode-chat] builtin runtime proxy started', { port, baseURL })
  return baseURL
}

async function handleProxyRequest(request: IncomingMessage, response: ServerResponse, deps: BuiltinRuntimeProxyDeps) {
  const { findTurn, buildSignedUrl = buildBuiltinSseSignedUrl, retryDelayMs = MODEL_REQUEST_RETRY_DELAY_MS } = deps
  const { headers } = request
  const wechatPath = WECHAT_ROUTE.exec(request.url ?? '')?.[1]
  if (!isAgentServer(request) && !(wechatPath && isWechatBridge(request)))
    return sendError(response, 401, 'Unauthorized')
  if (wechatPath && request.method === 'POST') return answerWechatBridge(wechatPath, request, response, deps)
  if (request.method !== 'POST' || !/\/chat\/completions(?:\?|$)/.test(request.url ?? ''))
    return sendError(response, 404, 'Not found')
  // Found before the first wait: a turn that is stopped meanwhile must still cancel this call.
  const turn = [headers['x-opencode-session'], headers['x-session-affinity'], headers['x-parent-session-id']]
    .map((id) => findTurn(trimText(id, 200)))
    .find(Boolean)
  const gone = new AbortController()
  response.on('close', () => gone.abort())
  const signal = AbortSignal.any(turn ? [gone.signal, turn.signal] : [gone.signal])
  try {
    const given = parseJson((await text(request)) || '{}')
    if (given === undefined) return sendError(response, 400, 'Request body must be valid JSON')
    const model = trimText(trimText(fieldsOf(given).model, 160).split('/').at(-1), 120)
    if (!model) return sendError(response, 400, 'Model is required for builtin runtime proxy')
    const isWechat = !turn && deps.openWechatCall && /\/wechat-remote\//.test(request.url ?? '')
    const session = trimText(headers['x-opencode-session'] ?? headers['x-session-affinity'], 200)
    const remote = isWechat ? await deps.openWechatCall?.({ ...fieldsOf(given), model }, session) : undefined
    if (remote?.kind === 'answer') return new StreamRelay(response).answerWith(remote.text)
    if (remote?.kind === 'refusal')
      return sendError(response, 502, remote.message, { type: 'upstream_error', code: 502 })
    const owner = remote?.turn ?? turn
    if (!owner) assistantLogger.warn('[opencode-chat] builtin model call without a turn', { model })
    const url = await buildSignedUrl({ chatId: owner?.ids.chatId, uid: owner?.context.uid })
    const accept = trimText(headers.accept, 120) || 'text/event-stream'
    const body = remote?.body ?? { ...fieldsOf(given), model }
    const untilStopped = remote ? AbortSignal.any([signal, remote.turn.signal]) : signal
    await runProxyCall({ url, body, accept, response, signal: untilStopped, turn: owner, retryDelayMs })
  } catch (error) {
    // After an orderly end the agent server would go on with the turn's next step.
    if (signal.aborted || response.headersSent) response.destroy()
    else sendError(response, 400, trimText(errorMessage(error), 240) || 'Bad request body')
  }
}

async function answerWechatBridge(
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
  { answerWechat }: BuiltinRuntimeProxyDeps,
): Promise<void> {
  try {
    const given = parseJson((await text(request)) || '{}')
    if (given === undefined) return sendError(response, 400, 'Request body must be valid JSON')
    if (!answerWechat) return sendError(response, 404, 'Not found')
    const { status, body } = await answerWechat(path, fieldsOf(given))
    response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' }).end(JSON.stringify(body))
  } catch (error) {
    assistantLogger.warn('[opencode-chat][remote-control] no answer for the wechat bridge', error)
    if (!response.headersSent) sendError(response, 400, trimText(errorMessage(error), 240) || 'Bad request body')
  }
}

const isAgentServer = ({ headers: { origin, authorization = '' } }: IncomingMessage): boolean =>
  isSecret(authorization, `Bearer ${BUILTIN_RUNTIME_PROXY_SECRET}`, origin)

/** The address that the bridge was given names the secret. */
const isWechatBridge = ({ url = '', headers: { origin } }: IncomingMessage): boolean =>
  isSecret(new URL(url, 'http://proxy').searchParams.get('key') ?? '', BUILTIN_RUNTIME_PROXY_SECRET, origin)

/** Web pages always send an origin. */
function isSecret(given: string, wanted: string, origin: string | undefined): boolean {
  const digest = (value: string) => createHash('sha256').update(value).digest()
  return origin === undefined && timingSafeEqual(digest(given), digest(wanted))
}
