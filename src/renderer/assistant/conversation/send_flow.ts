import { errorMessage } from '../../../base/error_message.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { confirmSkillUse } from '../asks/skill_permission.ts'
import { createId } from '../history_store/loose_values.ts'
import { normalizeOutgoingMessageAttachments } from '../messages/message_references.ts'
import type { ChatViewMessage, Conversation } from './conversation.ts'
import { logMentraWechatRemoteFlow } from './mentra_trace_log.ts'
import { normalizeModelCode, resolveReadyModel } from './model_selection.ts'
import { forgetRefusedQuestion, keepRefusedQuestion } from './refused_questions.ts'
import { persistChatMessage, runAssistantReply } from './reply_runner.ts'
import { buildUserAttachmentLabel, normalizeNoteReferencesForSend, normalizeSendPayload } from './send_payload.ts'
import { trackUsage } from './usage.ts'

export interface Send {
  readonly conversation: Conversation
  readonly isShown: () => boolean
  /** The question is on screen, so the composer may let go of it. */
  readonly onReadyToDispatch?: () => void
  /** The question that goes out once more, and keeps its ids. */
  readonly refused?: ChatViewMessage
}

const REMINDER_EVERY_TURNS = 10
const MOST_REFERENCES = 10
const MODEL_SETUP_HINT = '当前尚未配置默认模型，请先在设置中完成模型与 API 配置后再开始对话。'

/** Whether the turn has started; it then runs on by itself. */
export async function handleSend(
  submitted: string | object,
  { conversation, isShown, onReadyToDispatch, refused }: Send,
): Promise<boolean> {
  if (conversation.pendingSend || conversation.reply) {
    const { chatId, pendingSend, reply: { requestId, assistantId, status } = {} } = conversation
    const state = { pendingSend, visibleRuntimeState: { chatId, requestId, assistantId, status } }
    logMentraWechatRemoteFlow('pc-send-blocked-by-busy-state', { source: 'pc', ...state })
    return false
  }
  const given = normalizeSendPayload(submitted)
  const payload = { ...given, noteReferences: normalizeNoteReferencesForSend(given.noteReferences) }
  const { attachments, reference } = payload
  const refuse = (text: string) => {
    DoneMessage.error(text)
    return false
  }
  if (payload.noteReferences.length > MOST_REFERENCES) return refuse(`最多仅支持引用 ${MOST_REFERENCES} 条笔记`)
  if (attachments.length > MOST_REFERENCES) return refuse(`最多仅支持发送 ${MOST_REFERENCES} 个文件/笔记/文件夹引用`)
  const content = payload.text.trim() || buildUserAttachmentLabel(attachments)
  if (!content) return false

  const message = () => ({ id: createId(), uid: crypto.randomUUID(), createTime: Date.now(), isOwn: true }) as const
  const question = () =>
    ({
      ...message(),
      ...(refused && { id: refused.id, uid: refused.uid ?? refused.id }),
      role: 'user',
      content,
      reference,
      attachments: normalizeOutgoingMessageAttachments(attachments),
    }) as const
  const append = (added: ChatViewMessage) => (conversation.messages = [...conversation.messages, added])
  if (!navigator.onLine) {
    const kept = { ...question(), transientSendState: 'network-failed', retryPayload: payload } as const
    conversation.chatId ||= createId()
    keepRefusedQuestion(kept.id, payload)
    append(kept)
    onReadyToDispatch?.()
    await persistChatMessage(conversation, kept, true, true)
    return refuse('网路异常请重试')
  }

  conversation.pendingSend = true
  const model = await resolveReadyModel()
  const confirmedSkill = model && (await confirmRequestedSkill(payload.requestedSkill))
  conversation.pendingSend = false
  conversation.messages = conversation.messages.filter((one) => one.transientSendState !== 'model-missing')
  if (!model) {
    const hint = { content: MODEL_SETUP_HINT, subText: '模型未配置', transientSendState: 'model-missing' } as const
    append({ ...message(), role: 'assistant', ...hint })
    openSettings('model')
    return false
  }

  if (confirmedSkill === undefined) return false
  onReadyToDispatch?.()
  if (refused) forgetRefusedQuestion(refused.id)
  const asked = { ...question(), model }
  runAssistantReply({ conversation, isShown, question: asked, payload, confirmedSkill, model }).catch(
    (error: unknown) => shell.logger.error('[mentra] the reply failed', errorMessage(error)),
  )
  trackUsage('tessary_message_send', { llm_model: normalizeModelCode(model) })
  if (conversation.messages.filter(({ role }) => role === 'user').length % REMINDER_EVERY_TURNS === 0)
    DoneMessage.warning('当前会话上下文已较长，继续问答可能消耗更多积分。建议新建会话以降低成本。')
  return true
}

/** The skill that the user has agreed to, if he had to; undefined when nothing is to be sent. */
async function confirmRequestedSkill(name: string): Promise<string | undefined> {
  try {
    const decision = await confirmSkillUse(name, { onDenied: () => openSettings('skills') })
    return ['__cancel__', '__deny__'].includes(decision) ? undefined : decision
  } catch {
    DoneMessage.error('读取技能权限失败，请稍后重试')
    return undefined
  }
}

/** The failed question stays in its place until its new send is accepted. */
export async function retryNetworkFailedMessage(failed: ChatViewMessage, send: Send): Promise<void> {
  const { conversation } = send
  const onReadyToDispatch = () => (conversation.messages = conversation.messages.filter(({ id }) => id !== failed.id))
  if (navigator.onLine)
    await handleSend(failed.retryPayload ?? failed.content, { ...send, onReadyToDispatch, refused: failed })
  else DoneMessage.error('网络异常请重试')
}

export function openSettings(initialTab: string): void {
  shell.send('new_window', { name: 'mentraSettings', initialTab })
}
