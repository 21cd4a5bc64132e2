/** Shows the turns that the core runs for WeChat as they go, in the chat on screen or in the list of chats. */
import type { ChatStreamEvent } from '../../../base/assistant/chat_stream.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import type { WechatRemoteChatUpdated, WechatRemoteStream } from '../../../base/assistant/remote_control.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { type ChatViewMessage, type Conversation, createConversation } from '../conversation/conversation.ts'
import { loadExecutionProcessCache, saveExecutionProcessCacheRecord } from '../conversation/execution_process_cache.ts'
import { formatProgressElapsedLabel } from '../conversation/execution_timeline.ts'
import { withSmallLines } from '../conversation/failed_answers.ts'
import { joinFrames } from '../conversation/join_frames.ts'
import { logMentraThinkingFlow, logMentraWechatRemoteFlow } from '../conversation/mentra_trace_log.ts'
import { persistChatMessage } from '../conversation/reply_runner.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { answerTextOf, updateByEvent } from '../conversation/runtime_parts.ts'
import { showChatDetail, shownConversation } from '../conversation/shown_chat.ts'
import { chatList, chatStore } from '../history_store/page_chat_history.ts'
import { markRecentWechatRemoteChatUpdated } from '../notebook_link/notebook_questions.ts'

type ReplyIds = Pick<WechatRemoteStream, 'chatId' | 'requestId' | 'uid'>

interface RunningReply {
  readonly ids: ReplyIds
  readonly conversation: Conversation
  readonly frames: ReturnType<typeof joinFrames<ChatStreamEvent>>
  readonly end: () => void
}

const running = new Map<string, RunningReply>()

/** Gives the way to stop. */
export function startWechatReplies(): () => void {
  const stops = [
    ipcClient.listen('mentra-wechat-remote-chat-updated', (message) => run(handleWechatRemoteChatUpdated(message))),
    ipcClient.listen('mentra-wechat-remote-chat-stream', (update) => run(handleWechatRemoteChatStream(update))),
    shell.on('bridge:changed', (_record, { port }) => {
      if (port === undefined) return
      // a restarted core knows nothing of its predecessor's turns
      for (const reply of running.values()) run(finishReply(reply, '', '本地服务已重新启动，请重试'))
    }),
  ]
  return () => stops.forEach((stop) => stop())
}

function run(work: Promise<void>): void {
  work.catch((error: unknown) => shell.logger.warn(`[mentra][wechat-remote-flow] ${errorMessage(error)}`))
}

const isShown = (conversation: Conversation | undefined): boolean =>
  !!conversation && shownConversation.value === conversation

async function handleWechatRemoteChatUpdated({ chatId, role }: WechatRemoteChatUpdated): Promise<void> {
  if (!chatId || role !== 'user') return
  markRecentWechatRemoteChatUpdated(chatId)
  const shown = shownOf(chatId)
  if (shown) {
    await loadStored(shown)
    await chatList.markChatRead(chatId)
  }
  replyRuntimeRegistry.savedCount.value += 1
}

async function handleWechatRemoteChatStream(update: WechatRemoteStream): Promise<void> {
  const { stage, chatId, requestId } = update
  if (!chatId || !requestId) return
  if (stage === 'start') return startReply(update)
  const reply = running.get(requestId)
  if (!reply) return
  if (stage === 'done') return finishReply(reply, update.replyText, '', update.subText)
  if (stage === 'error') return finishReply(reply, '', update.error || '微信远控执行失败', update.subText)
  reply.frames.add(toStreamEvent(update))
}

function startReply({ chatId, requestId, uid }: ReplyIds): void {
  if (running.has(requestId)) return
  const shown = shownConversation.value
  // An empty new chat on screen becomes that of WeChat.
  const isFresh = shown && !shown.chatId && !shown.messages.length && !shown.reply && !shown.pendingSend
  const conversation =
    shownOf(chatId) ?? replyRuntimeRegistry.get(chatId) ?? (isFresh ? shown : createConversation(chatId))
  conversation.chatId ||= chatId
  // A turn of the page's own goes on; the answer from WeChat then joins it when it is complete.
  if (!conversation.reply || conversation.reply.isFromWechat) {
    const assistantId = `wechat-remote-assistant-${requestId}`
    const ids = { requestId, assistantId, uid, isFromWechat: true }
    conversation.reply = { ...ids, status: 'running', startedAt: Date.now(), runtimeParts: [] }
  }
  if (isShown(conversation)) logMentraWechatRemoteFlow('wechat-start-bound-current-view', { chatId, requestId })
  const frames = joinFrames((events: readonly ChatStreamEvent[]) => {
    if (conversation.reply?.requestId !== requestId) return
    conversation.reply = events.reduce(updateByEvent, conversation.reply)
    if (!isShown(conversation)) conversation.unread = true
  })
  const ended = Promise.withResolvers<void>()
  running.set(requestId, { ids: { chatId, requestId, uid }, conversation, frames, end: ended.resolve })
  run(replyRuntimeRegistry.hold(conversation, () => ended.promise))
  run(loadStored(conversation))
}

/** The core has stored an answer; what a stop or a failure has left is stored here, as with the page's own turns. */
async function finishReply(
  { ids: { chatId, requestId, uid }, conversation, frames, end }: RunningReply,
  replyText: string,
  error: string,
  changes = '',
): Promise<void> {
  running.delete(requestId)
  frames.flush()
  const reply = conversation.reply?.requestId === requestId ? conversation.reply : undefined
  const { runtimeParts = [], startedAt = Date.now() } = reply ?? {}
  const written = replyText.trim() || error || answerTextOf(runtimeParts).trim()
  const createTime = Date.now()
  const status = replyText ? 'completed' : error ? 'failed' : 'stopped'
  const thinkingTime = formatProgressElapsedLabel(createTime - startedAt, status === 'stopped')
  const ending = { completed: '', failed: COPY.resultFailed, stopped: COPY.resultStopped }[status]
  const { content, subText } = withSmallLines(written, ending, changes)
  const assistantId = `wechat-remote-assistant-${requestId}`
  const process = { uid, thinkingTime, subText, runtimeParts }
  const answer: ChatViewMessage = { ...process, id: assistantId, role: 'assistant', content, createTime }
  const ids = { chatId, requestId }
  if (reply && isShown(conversation)) logMentraThinkingFlow('wechat-finish-current-view-after', { ...ids, status })
  else {
    const reason = reply ? 'not-current-view' : 'active-request-mismatch'
    const event = `wechat-${error ? 'error' : 'done'}-finish-background-runtime` as const
    logMentraWechatRemoteFlow(event, { ...ids, reason, ...(error && { error: error.slice(0, 300) }) })
  }
  await saveExecutionProcessCacheRecord(chatId, { ...process, assistantId, requestId, status })
  if (!replyText && content) await persistChatMessage(conversation, answer, isShown(conversation))
  await loadStored(conversation, requestId)
  const isStored = conversation.messages.some((one) => one.role === 'assistant' && one.uid === uid)
  if (!isStored && content) conversation.messages = [...conversation.messages, answer]
  conversation.unread = !isShown(conversation)
  end()
  if (isShown(conversation)) await chatList.markChatRead(chatId)
  replyRuntimeRegistry.savedCount.value += 1
}

function shownOf(chatId: string): Conversation | undefined {
  const shown = shownConversation.value
  return shown?.chatId && chatStore.currentId(shown.chatId) === chatStore.currentId(chatId) ? shown : undefined
}

/** The core writes into this computer's copy of the chat before it says so. An ended reply gives way to what it wrote. */
async function loadStored(conversation: Conversation, endedRequestId?: string): Promise<void> {
  const { chatId } = conversation
  const [detail, processes] = await Promise.all([chatStore.loadLocalDetail(chatId), loadExecutionProcessCache(chatId)])
  // by now it may be that of the next question
  if (conversation.reply?.requestId === endedRequestId) conversation.reply = undefined
  if (detail) showChatDetail(conversation, detail, processes)
  conversation.isLoading = false
}

type Progress = Exclude<WechatRemoteStream, { readonly stage: 'start' | 'done' | 'error' }>

function toStreamEvent(update: Progress): ChatStreamEvent {
  const ids = { requestId: update.requestId, chatId: update.chatId, sessionId: '' }
  if (update.stage === 'delta') return { event: 'delta', data: { ...update, ...ids } }
  if (update.stage === 'activity') return { event: 'toolActivity', data: { ...update, ...ids } }
  return { event: 'progress', data: { ...update.progress, ...ids } }
}
