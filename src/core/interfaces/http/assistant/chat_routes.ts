import type { ChatSseFrame } from '../../../../base/assistant/chat_stream.ts'
import {
  createOpencodeSession,
  getOpencodeSessionMessages,
  listOpencodeSessions,
  replyOpencodePermissionRequest,
  replyOpencodeQuestionRequest,
  runOpencodeAgent,
  stopOpencodeAgent,
  switchOpencodeSession,
  warmupOpencodeRuntime,
} from '../../../capabilities/opencode/chat/opencode_chat_service.ts'
import { trimText } from '../../../capabilities/opencode/common/text_utils.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import type { AssistantHandlers, AssistantRequest } from './assistant_handler.ts'

export const CHAT_ROUTES = {
  'POST /chat/stream': chatStream,
  'POST /chat/stop': ({ body }) => stopOpencodeAgent(body),
  'POST /chat/permission-reply': ({ body }) => replyOpencodePermissionRequest(body),
  'POST /chat/question-reply': ({ body }) => replyOpencodeQuestionRequest(body),
  'GET /runtime/warmup': warmupOpencodeRuntime,
  'GET /sessions': ({ query }) => {
    const limit = Number.parseInt(trimText(query.limit), 10)
    return listOpencodeSessions({ limit: limit > 0 ? limit : undefined, search: trimText(query.search, 200) })
  },
  'POST /sessions': ({ body }) => createOpencodeSession(body.title),
  'POST /sessions/:sessionId/switch': ({ path }) => switchOpencodeSession(path.sessionId),
  'GET /sessions/:sessionId/messages': ({ path }) => getOpencodeSessionMessages(path.sessionId),
} satisfies Partial<AssistantHandlers>

/** One turn as server-sent events. A client that goes away stops it. */
async function chatStream({ body, response }: AssistantRequest): Promise<void> {
  const requestId = trimText(body.requestId || body.streamRequestId || String(Date.now()), 120)
  let ids = { requestId, sessionId: trimText(body.sessionId, 180), chatId: trimText(body.chatId, 200) }
  const client = new AbortController()
  if (response.destroyed) client.abort()
  response.on('close', () => client.abort())
  response.writeHead(200, {
    'Content-Type': 'text/event-stream; charset=utf-8',
    'Cache-Control': 'no-cache, no-transform',
    Connection: 'keep-alive',
    'X-Accel-Buffering': 'no',
  })
  response.flushHeaders()
  const emit = ({ event, data }: ChatSseFrame) => {
    ids = { requestId, sessionId: data.sessionId, chatId: data.chatId }
    if (!client.signal.aborted) response.write(`event: ${event}\ndata: ${JSON.stringify(data)}\n\n`)
  }
  try {
    const result = await runOpencodeAgent({ ...body, requestId }, { emit }, { signal: client.signal })
    emit({ event: 'result', data: { ...ids, ...result } })
  } catch (error) {
    LOG_ERR('[opencode-chat] the turn failed without a result', ids, error)
    emit({
      event: 'error',
      data: { ...ids, error: trimText(error instanceof Error && error.message, 500) || '调用失败' },
    })
  }
  emit({ event: 'done', data: ids })
  response.end()
}
