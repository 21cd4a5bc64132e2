/** Model calls of a bridge with an agent of its own: they name no chat, and are told what a turn of ours knows. */
import { TURN_STOPPED_MESSAGE } from '../../../../base/assistant/chat_stream.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { WechatModelCall } from '../../opencode/chat/builtin/builtin_runtime_proxy.ts'
import { turns } from '../../opencode/chat/opencode_chat_service.ts'
import { trimText } from '../../opencode/common/text_utils.ts'
import { resolveMentraRemoteConversationContext } from './remote_conversation_context.ts'
import { remoteContexts } from './remote_runtime_context_store.ts'
import { matchIncomingContext } from './wechat_incoming_contexts.ts'
import { buildRemoteConversationRequestId, followerOf } from './wechat_remote_chat_events.ts'
import { parseWechatCoreAgentPromptText } from './wechat_remote_image_attachment.ts'

type Fields = Readonly<Record<string, unknown>>

const WECHAT_REMOTE_LOGGED_OUT_MESSAGE = '用户已退出登录'
const MISSING_CHAT = 'WeChat remote saveChat failed: missing chatId before model request'

export async function openWechatCall(body: Fields, session: string): Promise<WechatModelCall> {
  if (!remoteContexts.isWechatRemoteUserSessionActive())
    return { kind: 'answer', text: WECHAT_REMOTE_LOGGED_OUT_MESSAGE }
  const promptText = readLastProxyUserPromptText(body)
  const question = { promptText, modelCode: trimText(body.model, 160), proxySessionId: session || 'wechat' }
  const known = promptText ? await matchIncomingContext('', promptText)?.binding : undefined
  const place = known ?? (promptText ? await remoteContexts.resolveRemoteRuntimeProxyContext(question) : null)
  if (!place) return { kind: 'refusal', message: MISSING_CHAT }
  const signal = turns.stopSignalOf(buildRemoteConversationRequestId(place.chatId, place.uid))
  if (signal.aborted) return { kind: 'answer', text: TURN_STOPPED_MESSAGE }
  const tell = followerOf(place)
  signal.addEventListener('abort', () => tell({ stage: 'done', replyText: '' }))
  const toldLines = new Set<string>()
  const tellActivity = (toolActivity: string) => {
    if (!toldLines.has(toolActivity)) tell({ stage: 'activity', toolActivity })
    toldLines.add(toolActivity)
  }
  tell({ stage: 'start', promptText: trimText(promptText, 4000) })
  const turn = {
    ids: { chatId: place.chatId },
    context: { uid: place.uid },
    signal,
    stream: { emitToolActivity: tellActivity },
    onToolActivity: tellActivity,
    onText: (delta: string) => tell({ stage: 'delta', delta }),
    fail: (error: string) => tell({ stage: 'error', error }),
  }
  const context = await resolveMentraRemoteConversationContext(promptText)
  return { kind: 'call', turn, body: { ...body, messages: mergeSystemMessages(body.messages, context) } }
}

/** The user's words in the last message that holds any. */
export function readLastProxyUserPromptText({ messages }: Fields): string {
  const asked = listOfFields(messages).filter(({ role }) => !role || trimText(role, 16).toLowerCase() === 'user')
  for (const message of asked.toReversed()) {
    const { promptText } = parseWechatCoreAgentPromptText(readMessageText(message.content))
    if (promptText) return promptText
  }
  return ''
}

/** One system message, which begins with the given text. */
export function mergeSystemMessages(messages: unknown, text: string): readonly Fields[] {
  const all = listOfFields(messages)
  const isSystem = ({ role }: Fields) => trimText(role, 16).toLowerCase() === 'system'
  const said = all.filter(isSystem).map(({ content }) => trimText(content, 20_000))
  const content = [...new Set([text, ...said])].filter(Boolean).join('\n\n')
  const others = all.filter((message) => !isSystem(message))
  return content ? [{ ...all.find(isSystem), role: 'system', content }, ...others] : others
}

const listOfFields = (list: unknown): readonly Fields[] => (Array.isArray(list) ? list.map(fieldsOf) : [])

function readMessageText(content: unknown): string {
  const parts: unknown[] = Array.isArray(content) ? content : [content]
  return parts.map((part) => (typeof part === 'string' ? part : trimText(fieldsOf(part).text, 60_000) || '')).join('')
}
