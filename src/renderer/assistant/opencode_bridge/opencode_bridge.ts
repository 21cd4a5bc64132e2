/** Calls the core's assistant routes. */
import {
  ASSISTANT_ROUTE_PREFIX,
  type AssistantRoute,
  type AssistantRoutes,
} from '../../../base/assistant/assistant_routes.ts'
import type { PermissionReply, QuestionReply } from '../../../base/assistant/ask_replies.ts'
import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import type { ChatStreamEvent, OpencodeAgentRunPayload } from '../../../base/assistant/chat_stream.ts'
import { splitSkillNames } from '../../../base/assistant/skill_names.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { stringifyQuery } from '../../../base/utils/query_text.ts'
import { coreAddress } from '../../shared/clients/core_address.ts'
import { extractBridgeErrorMessage } from './bridge_error.ts'
import { type ChatStreamResult, readChatEventStream } from './chat_event_stream.ts'
import { withConnection } from './stream_connections.ts'

export type ChatStreamRequest = OpencodeAgentRunPayload & { readonly requestId: string; readonly chatId: string }

/** Of the turns that the core has not begun yet. From then on it ends them itself, and tells what they have changed. */
const streamAbortControllers = new Map<string, AbortController>()
/** The agent session of each chat, which its next turn continues. */
const chatSessionMemory = new Map<string, string>()

export const coreUrl = (path: string): string => coreAddress() + path

/** The `data` of the route's answer; the fields go into path, query or body. A refusal fails with the core's words. */
export async function requestCore<R extends AssistantRoute>(
  route: R,
  fields?: AssistantRoutes[R]['params'],
  signal?: AbortSignal,
): Promise<AssistantRoutes[R]['data']> {
  const response = await signedFetch(route, fields, signal)
  return dataOf(response.status, await response.text()) as AssistantRoutes[R]['data']
}

/** Runs one turn. */
export async function streamChat(
  request: ChatStreamRequest,
  emit: (event: ChatStreamEvent) => void,
): Promise<ChatStreamResult> {
  const { requestId } = request
  const abort = new AbortController()
  streamAbortControllers.set(requestId, abort)
  try {
    if (needsDocumentRuntime(request)) {
      const runtime = await requestCore('POST /runtime/python/ensure', { allowInstall: true }, abort.signal)
      if (!runtime.success) return { ok: false, error: runtime.error || 'Python 运行时不可用，无法解析文档附件' }
    }
    return await withConnection(abort.signal, () => openStream(request, emit, abort.signal))
  } finally {
    streamAbortControllers.delete(requestId)
  }
}

async function openStream(
  request: ChatStreamRequest,
  emit: (event: ChatStreamEvent) => void,
  signal: AbortSignal,
): Promise<ChatStreamResult> {
  const { chatId, requestId } = request
  const sessionId = request.isolatedSession ? undefined : (request.sessionId ?? chatSessionMemory.get(chatId))
  const response = await signedFetch('POST /chat/stream', { ...request, sessionId }, signal)
  if (!response.headers.get('Content-Type')?.includes('text/event-stream') || !response.body) {
    throw new Error(extractBridgeErrorMessage(await response.text()) || `调用失败(${response.status})`)
  }
  streamAbortControllers.delete(requestId)
  const result = await readChatEventStream(response.body, emit)
  if (result.sessionId && !request.isolatedSession) chatSessionMemory.set(chatId, result.sessionId)
  return result
}

const DOCUMENT = 'docx?|xlsx?|pptx?|pdf'
const DOCUMENT_SKILL = new RegExp(`^(?:${DOCUMENT})$`, 'i')
const DOCUMENT_NAME = new RegExp(String.raw`\.(?:${DOCUMENT})(?:[?#].*)?$`, 'i')
const DOCUMENT_MIME_TYPE =
  /application\/(?:pdf|msword|vnd\.ms-(?:excel|powerpoint))|wordprocessingml|spreadsheetml|presentationml|powerpoint/i

/** Documents are read by scripts, and their interpreter may have to be fetched first. */
const needsDocumentRuntime = ({ requestedSkill = '', attachments = [] }: ChatStreamRequest): boolean =>
  splitSkillNames(requestedSkill).some((name) => DOCUMENT_SKILL.test(name)) ||
  attachments.some(
    ({ name, path, url, mimeType = '' }) =>
      DOCUMENT_NAME.test(name || path || url || '') || DOCUMENT_MIME_TYPE.test(mimeType),
  )

/** Whether the core has stopped the turn. */
export async function requestChatStop(stop: { requestId: string; chatId: string }): Promise<boolean> {
  if (!(await postBesideStreams('POST /chat/stop', stop)).stopped) return false
  streamAbortControllers.get(stop.requestId)?.abort()
  forgetChatSession(stop.chatId)
  return true
}

export const sendPermissionReply = (reply: PermissionReply) => postBesideStreams('POST /chat/permission-reply', reply)

export function sendQuestionReply({ answers = [], ...reply }: QuestionReply) {
  // The form of lists in lists; an empty one has to keep its place.
  const fields = answers.map((labels, place) =>
    labels.length ? [`answers[${place}][]`, labels] : [`answers[${place}]`, ''],
  )
  return postBesideStreams('POST /chat/question-reply', { ...reply, ...Object.fromEntries(fields) })
}

/** Through the main process: running answers may hold every connection that the browser allows. */
async function postBesideStreams<R extends AssistantRoute>(
  route: R,
  fields: object,
): Promise<AssistantRoutes[R]['data']> {
  const path = route.replace('POST ', ASSISTANT_ROUTE_PREFIX)
  const { status, text } = await shell.invoke('core-call', { method: 'POST', path, body: stringifyQuery(fields) })
  return dataOf(status, text) as AssistantRoutes[R]['data']
}

/** Without a chat id, those of all chats. */
export function forgetChatSession(chatId?: string): void {
  if (chatId) chatSessionMemory.delete(chatId)
  else chatSessionMemory.clear()
}

async function signedFetch(route: AssistantRoute, fields: object = {}, signal?: AbortSignal): Promise<Response> {
  const [method = 'GET', pattern = ''] = route.split(' ')
  const values = new Map(Object.entries(fields).filter(([, value]) => value !== undefined))
  const below = pattern.replace(/:(\w+)/g, (_placeholder, name: string) => {
    const value = String(values.get(name) ?? '')
    values.delete(name)
    return encodeURIComponent(value)
  })
  const isBodiless = method !== 'POST'
  const query = isBodiless && values.size ? `?${stringifyQuery(Object.fromEntries(values))}` : ''
  const path = ASSISTANT_ROUTE_PREFIX + below + query
  const body = isBodiless ? '' : JSON.stringify(Object.fromEntries(values))
  const signature = await shell.signCoreRequest({ method, path, body })
  const headers = { ...(body && { 'Content-Type': 'application/json' }), ...signature }
  return fetch(coreUrl(path), { method, headers, cache: 'no-store', signal, ...(body && { body }) })
}

function dataOf(status: number, text: string): unknown {
  const { code, data } = fieldsOf(parseIfJson(text))
  if (code === 200) return data
  throw new Error(extractBridgeErrorMessage(text).slice(0, 400) || `Request failed (${status})`)
}
