/** Answers what is asked on the notebook, with or without the assistant's page on screen. */
import { watch } from 'vue'
import { errorMessage } from '../../../base/error_message.ts'
import { type Conversation, createConversation } from '../conversation/conversation.ts'
import { type ExecutionProcessCacheRecord, loadExecutionProcessCache } from '../conversation/execution_process_cache.ts'
import { syncModelSelectionFromWsMessage } from '../conversation/model_selection.ts'
import { runAssistantReply, stopReply } from '../conversation/reply_runner.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { normalizeSendPayload } from '../conversation/send_payload.ts'
import { showChatDetail, shownConversation } from '../conversation/shown_chat.ts'
import { resolveDisplayUserText } from '../conversation/user_text.ts'
import type { ChatDetail } from '../history_store/chat_store.ts'
import { chatList, chatStore } from '../history_store/page_chat_history.ts'
import { findLatestQuestion, type LatestQuestion } from './latest_question.ts'
import { startOfficeBookWsAutostart, stopOfficeBookWsAutostart } from './mentra_office_book_ws_autostart.ts'
import { mentraWs } from './mentra_ws.ts'
import { reportMentraWsMessage } from './notebook_reports.ts'
import {
  createOfficeBookWsBridge,
  type NotebookAnswer,
  type NotebookQuestion,
  type OpenQuestion,
} from './office_book_ws_bridge.ts'

type ResolvedQuestion = LatestQuestion &
  NotebookQuestion & {
    readonly detail: ChatDetail
    readonly processes: readonly ExecutionProcessCacheRecord[]
    /** As the core names it; empty when none is set up. */
    readonly model: string
  }

const bridge = createOfficeBookWsBridge({
  resolve,
  untilIdle,
  answer,
  refreshHistory,
  report: reportMentraWsMessage,
})

export const { markRecentWechatRemoteChatUpdated } = bridge

/** Gives the way to stop. */
export function startNotebookQuestions(): () => void {
  const unsubscribe = mentraWs.onMessage(bridge.handleWsIncomingMessage)
  startOfficeBookWsAutostart()
  return () => {
    unsubscribe()
    stopOfficeBookWsAutostart()
  }
}

async function resolve(chatId: string, known?: string): Promise<ResolvedQuestion | undefined> {
  const [detail, processes] = await Promise.all([chatStore.loadChatDetail(chatId), loadExecutionProcessCache(chatId)])
  if (!detail) return undefined
  const latest = findLatestQuestion(detail, known)
  const model = latest.state === 'open' ? await syncModelSelectionFromWsMessage(latest.user.model ?? '') : ''
  return { ...latest, chatId, signature: latest.user?.sid ?? '', detail, processes, model }
}

const conversationOf = (chatId: string): Conversation | undefined => {
  const shown = shownConversation.value
  const isShown = shown?.chatId && chatStore.currentId(shown.chatId) === chatStore.currentId(chatId)
  return isShown ? shown : replyRuntimeRegistry.get(chatId)
}

const isBusy = (chatId: string): boolean => {
  const conversation = conversationOf(chatId)
  return !!conversation?.reply || !!conversation?.pendingSend
}

/** A question that is asked here meanwhile is answered first. */
async function untilIdle(chatId: string): Promise<void> {
  // Asked again after each change: where a send ends, its reply begins.
  while (isBusy(chatId)) {
    await new Promise<void>((changed) => {
      const stop = watch(
        () => isBusy(chatId),
        () => {
          stop()
          changed()
        },
        { flush: 'sync' },
      )
    })
  }
}

function answer({ chatId, detail, processes, user, model }: OpenQuestion<ResolvedQuestion>): NotebookAnswer {
  const conversation = conversationOf(chatId) ?? createConversation(chatId)
  conversation.isLoading = false
  showChatDetail(conversation, detail, processes)
  const { sid: id, uid = crypto.randomUUID(), createTime, reference, attachments } = user
  const content = resolveDisplayUserText(user.content)
  const question = { id, uid, role: 'user', content, createTime, reference, attachments, model, isOwn: true } as const
  const ended = runAssistantReply({
    conversation,
    question,
    payload: normalizeSendPayload({ text: content, attachments, reference }),
    confirmedSkill: '',
    model,
    isShown: () => shownConversation.value === conversation,
    isFromNotebook: true,
  })
  return { ended, stop: () => void stopReply(conversation) }
}

function refreshHistory(reason: string): void {
  chatList.syncNews(reason).then(
    () => (replyRuntimeRegistry.savedCount.value += 1),
    (error: unknown) => shell.logger.warn(`[mentra] the list of chats stays as it was: ${errorMessage(error)}`),
  )
}
