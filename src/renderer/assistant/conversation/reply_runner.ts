import { type ChatStreamEvent, TURN_STOPPED_MESSAGE } from '../../../base/assistant/chat_stream.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { BROKEN_TEXT, STOPPED_TEXT } from '../history_store/chat_messages.ts'
import { createId } from '../history_store/loose_values.ts'
import { chatList, chatStore } from '../history_store/page_chat_history.ts'
import { ABORTED_TEXT, extractBridgeErrorMessage } from '../opencode_bridge/bridge_error.ts'
import type { ChatStreamResult } from '../opencode_bridge/chat_event_stream.ts'
import { reportMentraWsMessage } from '../notebook_link/notebook_reports.ts'
import { noteItemBlocksToAttachments } from '../messages/note_items.ts'
import { requestChatStop, streamChat } from '../opencode_bridge/opencode_bridge.ts'
import {
  buildConversationContextFromUi,
  type ChatViewMessage,
  type Conversation,
  toStoredMessage,
} from './conversation.ts'
import { saveExecutionProcessCacheRecord } from './execution_process_cache.ts'
import { formatProgressElapsedLabel } from './execution_timeline.ts'
import { failedAnswer, withSmallLines } from './failed_answers.ts'
import { joinFrames } from './join_frames.ts'
import { logMentraThinkingFlow, logMentraWechatRemoteFlow } from './mentra_trace_log.ts'
import { replyRuntimeRegistry } from './reply_runtime_registry.ts'
import { answerTextOf, type ReplyRuntimeState, updateByEvent } from './runtime_parts.ts'
import { type SendPayload, toSentAttachment } from './send_payload.ts'
import { resolveFailureReason, resolveSkillTaskType, trackUsage } from './usage.ts'
import { normalizeUserTextForModel } from './user_text.ts'
import { workspaceOutput } from './workspace_output.ts'

export interface Turn {
  readonly conversation: Conversation
  readonly question: ChatViewMessage & { readonly uid: string }
  readonly payload: SendPayload
  /** Empty when the requested skill needs no consent. */
  readonly confirmedSkill: string
  /** As the core names it. */
  readonly model: string
  /** Whether the user is looking at this conversation now. */
  readonly isShown: () => boolean
  /** It was asked there: the cloud has the question, and the notebook waits for the end. */
  readonly isFromNotebook?: boolean
}

type Outcome = ChatStreamResult & { readonly isBroken?: true }

const KEEP_STEPS_MS = 1000
/** The core may leave out the end of a longer answer. It has been streamed, so the user keeps it. */
const CUT_REPLY_LENGTH = 50_000
const RESULT_TEXTS: Partial<Record<string, string>> = {
  indeterminate: COPY.resultIndeterminate,
  completed_after_check: COPY.resultCompletedAfterCheck,
}

/** The requests that the core has been given; a reply that is not among them is stopped here alone. */
const dispatched = new Set<string>()

/** Shows the question and an empty answer at once, and carries the turn to its end, on screen or not. */
export function runAssistantReply(turn: Turn): Promise<void> {
  const { conversation, question } = turn
  const requestId = createId()
  conversation.chatId ||= createId()
  conversation.messages = [...conversation.messages.filter(({ id }) => id !== question.id), question]
  const { isFromNotebook = false, payload } = turn
  const ids = { requestId, assistantId: createId(), uid: question.uid }
  const startedAt = isFromNotebook ? Date.now() : question.createTime
  const { requestedSkill } = payload
  conversation.reply = { ...ids, status: 'running', startedAt, isFromNotebook, requestedSkill, runtimeParts: [] }
  logMentraThinkingFlow('pc-run-reply-start', { ...traceIdsOf(conversation, conversation.reply), requestUid: ids.uid })

  return replyRuntimeRegistry.hold(conversation, async () => {
    const isStored = !isFromNotebook && (await persistChatMessage(conversation, question, true))
    const { chatId } = conversation
    if (conversation.reply?.requestId !== requestId) return
    const isNotebookWaiting = isFromNotebook || (isStored && reportMentraWsMessage('Question', chatId))
    const stopKeeping = isFromNotebook ? undefined : keepStepsOf(conversation)
    const outcome = await stream(turn, requestId)
    stopKeeping?.()
    traceOutcome(traceIdsOf(conversation, conversation.reply), outcome)
    await finish(turn, conversation.reply, outcome, isNotebookWaiting)
  })
}

const traceIdsOf = ({ chatId }: Conversation, { requestId, assistantId }: ReplyRuntimeState) =>
  ({ source: 'pc', requestChatId: chatId, assistantId, streamRequestId: requestId }) as const

function traceOutcome(ids: object, { ok, isBroken, reply = '', error, model, skillsUsed = [] }: Outcome): void {
  const reason = extractBridgeErrorMessage(error).slice(0, 240)
  if (isBroken) return logMentraThinkingFlow('pc-run-reply-error', { ...ids, error: reason })
  const result = { ok, replyLength: reply.length, error: reason, model, skillsUsedCount: skillsUsed.length }
  logMentraThinkingFlow('pc-run-reply-result', { ...ids, ...result })
}

/** The turn ends with the page. What is kept here then tells what has become of the answer. */
function keepStepsOf(conversation: Conversation): () => void {
  const { chatId } = conversation
  let kept: ReplyRuntimeState['runtimeParts'] | undefined
  const keep = () => {
    const { reply } = conversation
    if (!reply || reply.runtimeParts === kept) return
    kept = reply.runtimeParts
    const { assistantId, requestId, uid, runtimeParts, startedAt } = reply
    const thinkingTime = formatProgressElapsedLabel(Date.now() - startedAt)
    const process = { assistantId, requestId, uid, runtimeParts, thinkingTime, subText: BROKEN_TEXT }
    void saveExecutionProcessCacheRecord(chatId, { ...process, status: 'running' })
  }
  keep()
  const timer = setInterval(keep, KEEP_STEPS_MS)
  return () => clearInterval(timer)
}

/** The user's click. */
export async function abortCurrentReply(conversation: Conversation): Promise<void> {
  const { reply, chatId } = conversation
  const ids = { requestId: reply?.requestId, chatId }
  logMentraWechatRemoteFlow('stop-click-entry', { ...ids, assistantId: reply?.assistantId, status: reply?.status })
  if (!reply || reply.status === 'stopping') {
    const reason = reply ? 'already-interrupting' : 'not-busy'
    return logMentraWechatRemoteFlow('stop-click-skipped', { ...ids, reason })
  }
  const task_type = resolveSkillTaskType(reply.requestedSkill ?? '')
  trackUsage('tessary_generate_stop', { task_type, generate_state: 'streaming' })
  await stopReply(conversation)
  logMentraWechatRemoteFlow('stop-click-finally', ids)
}

/** Asks the core to stop the reply. Unless the core confirms, the reply is shown as running again. */
export async function stopReply(conversation: Conversation): Promise<void> {
  const { reply, chatId } = conversation
  if (!reply || reply.status === 'stopping') return
  const { requestId } = reply
  const ids = { requestId, chatId }
  if (!dispatched.has(requestId) && !reply.isFromWechat) {
    conversation.reply = undefined
    return
  }
  conversation.reply = { ...reply, status: 'stopping' }
  logMentraWechatRemoteFlow('stop-core-request-before', ids)
  const stopped = await requestChatStop(ids).catch((error: unknown) => {
    logMentraWechatRemoteFlow('stop-core-request-error', { ...ids, error: errorMessage(error).slice(0, 300) })
    return undefined
  })
  if (stopped !== undefined) logMentraWechatRemoteFlow('stop-core-request-after', { ...ids, result: { stopped } })
  if (stopped === false) logMentraWechatRemoteFlow('stop-core-request-missed-restore-running', { ...ids, stopped })
  const current = conversation.reply as ReplyRuntimeState | undefined
  if (!stopped && current?.requestId === requestId) conversation.reply = { ...current, status: 'running' }
}

async function stream(
  { conversation, question, payload, confirmedSkill, model, isShown }: Turn,
  requestId: string,
): Promise<Outcome> {
  const shownNoticeKeys = new Set<string>()
  const events = joinFrames((frames: readonly ChatStreamEvent[]) => {
    if (conversation.reply) conversation.reply = frames.reduce(updateByEvent, conversation.reply)
    if (!isShown()) conversation.unread ||= frames.some(({ event }) => event === 'delta')
  })
  const handleStreamEvent = (frame: ChatStreamEvent) => {
    events.add(frame)
    if (frame.event !== 'notice' || !isShown() || shownNoticeKeys.has(frame.data.key)) return
    shownNoticeKeys.add(frame.data.key)
    DoneMessage[frame.data.level](frame.data.message)
  }
  const request = {
    requestId,
    chatId: conversation.chatId,
    uid: question.uid,
    userMessage: normalizeUserTextForModel(payload.text),
    conversationContext: buildConversationContextFromUi(conversation.messages, question.uid),
    selectedModel: model,
    requestedSkill: payload.requestedSkill || undefined,
    confirmedSkill: confirmedSkill || undefined,
    taskScopeHint: 'auto',
    noteReferences: payload.noteReferences,
    attachments: payload.attachments.map(toSentAttachment),
  } as const
  dispatched.add(requestId)
  try {
    return await streamChat(request, handleStreamEvent)
  } catch (error) {
    // the browser's words for a lost connection are English and say nothing
    const text = error instanceof TypeError ? '' : extractBridgeErrorMessage(error)
    return { ok: false, error: text, isBroken: true }
  } finally {
    events.flush()
    dispatched.delete(requestId)
  }
}

async function finish(turn: Turn, reply: ReplyRuntimeState, outcome: Outcome, isNotebookWaiting: boolean) {
  const { conversation, question, payload, isShown, isFromNotebook } = turn
  const { assistantId, uid, requestId, runtimeParts, startedAt } = reply
  const { status, content: written, ending } = readOutcome(outcome, answerTextOf(runtimeParts).trim())
  const { content, subText } = withSmallLines(written, ending, outcome.subText)
  const createTime = Math.max(Date.now(), question.createTime + 1)
  const thinkingTime = formatProgressElapsedLabel(createTime - startedAt, status === 'stopped')
  const process = { uid, thinkingTime, subText, runtimeParts }
  const model = outcome.model ?? question.model ?? ''
  // other devices open the notes of an answer from here
  const attachments = await noteItemBlocksToAttachments(content, { allowDangling: true })
  const answer = {
    ...process,
    id: assistantId,
    role: 'assistant',
    content,
    attachments,
    createTime,
    model,
    isOwn: true,
  } as const
  conversation.reply = undefined
  const place = isShown() ? 'current-view' : 'background'
  logMentraThinkingFlow(`pc-runtime-finished-${place}`, { ...traceIdsOf(conversation, reply), ok: outcome.ok })
  // Only an answer that the user has stopped before its first step leaves nothing.
  if (content || runtimeParts.length || reply.status !== 'stopping')
    conversation.messages = [...conversation.messages, answer]
  trackUsage('tessary_result_generate', {
    task_type: resolveSkillTaskType(payload.requestedSkill),
    is_success: Number(outcome.ok),
    ...(!outcome.ok && { fail_reason: resolveFailureReason(outcome.error ?? '') }),
    duration_ms: createTime - startedAt,
  })
  if (outcome.skillsUsed?.length) triggerSkillDataRefresh()
  if (outcome.ok) workspaceOutput.markFromContent(assistantId, content)
  if (outcome.ok && outcome.workspaceFilesCreated?.length && isShown()) DoneMessage.success('文档创建成功')
  const cacheSteps = (chatId: string) =>
    saveExecutionProcessCacheRecord(chatId, { ...process, assistantId, requestId, status })
  if (!content) {
    if (isNotebookWaiting) reportMentraWsMessage('Stop', conversation.chatId)
    return cacheSteps(conversation.chatId)
  }
  // Unanswered in the cloud, the notebook's question can be sent once more.
  if (isFromNotebook && outcome.isBroken && status === 'failed') return

  const { chatId } = conversation
  const wasShown = isShown()
  conversation.unread = !wasShown
  const [isInCloud] = await Promise.all([persistChatMessage(conversation, answer, wasShown), cacheSteps(chatId)])
  if (isInCloud || isFromNotebook) reportMentraWsMessage('Answer', conversation.chatId)
  if (conversation.chatId !== chatId) await cacheSteps(conversation.chatId)
  // The user may have come back while the answer was being saved as unread; and the cloud may have refused it.
  if (wasShown) return
  await chatList.markChatRead(conversation.chatId, isShown())
  replyRuntimeRegistry.savedCount.value += 1
}

function readOutcome(outcome: Outcome, streamed: string) {
  if (outcome.ok) {
    const ending = RESULT_TEXTS[outcome.resultStatus ?? '']
    const reply = outcome.reply?.trim() ?? ''
    const start = reply.length > CUT_REPLY_LENGTH ? streamed.indexOf(reply) : -1
    const content = start < 0 ? reply || streamed || '暂无回复' : streamed.slice(start)
    return { status: 'completed', content, ending } as const
  }
  const error = extractBridgeErrorMessage(outcome.error)
  if (error === ABORTED_TEXT || error === TURN_STOPPED_MESSAGE)
    return { status: 'stopped', content: streamed, ending: STOPPED_TEXT } as const
  const ending = outcome.isBroken ? BROKEN_TEXT : COPY.resultFailed
  const reason = error || '调用失败，请稍后重试'
  // What has been written stays; the core leaves it out where it may not be shown.
  const written = outcome.isBroken ? streamed : (outcome.reply ?? '')
  return { status: 'failed', content: failedAnswer(written, reason), ending } as const
}

/** Whether the cloud has the message. */
export async function persistChatMessage(
  conversation: Conversation,
  shown: ChatViewMessage,
  readFlag: boolean,
  onlyHere = false,
): Promise<boolean> {
  const message = toStoredMessage(shown)
  const saved = await chatStore.saveChatMessage({ chatId: conversation.chatId, message, readFlag, onlyHere })
  conversation.chatId = saved.chatId
  replyRuntimeRegistry.savedCount.value += 1
  return saved.success
}

function triggerSkillDataRefresh(): void {
  appEvent.emit('update_list', { force: true })
  main.emitEvent('REFRESH_BAR')
  shell.send('notify_main', { event: 'refresh-recent__list' })
}
