import { onScopeDispose, shallowRef, watch } from 'vue'
import { pageStorage } from '../../../base/page_storage.ts'
import type { ChatDetail } from '../history_store/chat_store.ts'
import { chatStore } from '../history_store/page_chat_history.ts'
import { type Conversation, createConversation, normalizeHistoryMessagesToUi } from './conversation.ts'
import { type ExecutionProcessCacheRecord, loadExecutionProcessCache } from './execution_process_cache.ts'
import { markRefusedQuestions } from './refused_questions.ts'
import { replyRuntimeRegistry } from './reply_runtime_registry.ts'

const ACTIVE_SESSION = 'mentra:active-session-id:v1'

/** The conversation on the assistant's page, once that has been opened. */
export const shownConversation = shallowRef<Conversation>()

/** The page shows this one next, also when it is not open yet. */
export const wantedConversation = shallowRef<Conversation>()

/** The conversation on screen; at first the one that was shown last. */
export function useShownChat() {
  const conversation = shallowRef(wantedConversation.value ?? open(pageStorage.getText(ACTIVE_SESSION)?.trim() ?? ''))
  watch(
    wantedConversation,
    (wanted) => {
      if (wanted) conversation.value = wanted
      wantedConversation.value = undefined
    },
    { immediate: true, flush: 'sync' },
  )
  watch(conversation, (shown) => (shownConversation.value = shown), { immediate: true, flush: 'sync' })
  onScopeDispose(() => (shownConversation.value = undefined))
  watch(
    () => conversation.value.chatId,
    (chatId) => (chatId ? pageStorage.setText(ACTIVE_SESSION, chatId) : pageStorage.remove(ACTIVE_SESSION)),
  )
  return {
    conversation,
    /** The empty id starts a new conversation. */
    show(chatId: string): void {
      const isShown = chatId && chatStore.currentId(chatId) === chatStore.currentId(conversation.value.chatId)
      if (!isShown) conversation.value = open(chatId)
      else if (!conversation.value.reply) void hydrate(conversation.value)
      conversation.value.unread = false
    },
  }
}

function open(chatId: string): Conversation {
  const running = replyRuntimeRegistry.get(chatId)
  if (running) return running
  const conversation = createConversation(chatStore.currentId(chatId))
  if (chatId) void hydrate(conversation)
  return conversation
}

/** The local copy shows at once; the cloud's follows. */
async function hydrate(conversation: Conversation): Promise<void> {
  const { chatId } = conversation
  const [local, processes] = await Promise.all([chatStore.loadLocalDetail(chatId), loadExecutionProcessCache(chatId)])
  if (local) showChatDetail(conversation, local, processes)
  const detail = await chatStore.loadChatDetail(chatId)
  if (detail) showChatDetail(conversation, detail, processes)
  conversation.isLoading = false
}

export function showChatDetail(
  conversation: Conversation,
  { messages }: ChatDetail,
  processes: readonly ExecutionProcessCacheRecord[],
): void {
  const shown = new Map(conversation.messages.map((message) => [message.id, message]))
  const others = processes.filter(({ requestId }) => requestId !== conversation.reply?.requestId)
  const loaded = markRefusedQuestions(normalizeHistoryMessagesToUi(messages, others, conversation.messages))
  // an unchanged message keeps its record, and with it what is drawn
  conversation.messages = loaded.map((message) => {
    const earlier = shown.get(message.id)
    return earlier && JSON.stringify(earlier) === JSON.stringify(message) ? earlier : message
  })
}
