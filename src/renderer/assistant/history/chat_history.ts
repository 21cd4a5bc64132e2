import { computed, onScopeDispose, ref, type Ref, shallowRef, watch } from 'vue'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { Conversation } from '../conversation/conversation.ts'
import { unsentQuestion } from '../input/unsent_question.ts'
import { deleteExecutionProcessCacheOfChat } from '../conversation/execution_process_cache.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { trackUsage } from '../conversation/usage.ts'
import type { ChatSessionSummary } from '../history_store/chat_messages.ts'
import { chatList, chatStore } from '../history_store/page_chat_history.ts'

export type ChatHistory = ReturnType<typeof useChatHistory>

const PAGE_SIZE = 30
const AUTO_REFRESH_MS = 1_200_000

/** The list of chats beside the shown one: its entries, marks and deletions. */
export function useChatHistory(
  conversation: Readonly<Ref<Conversation>>,
  show: (chatId: string) => void,
  isListShown: Readonly<Ref<boolean>>,
) {
  /** Undefined until the first page is there. */
  const sessions = shallowRef<readonly ChatSessionSummary[]>()
  const keyword = ref('')
  const shownCount = ref(PAGE_SIZE)
  const isRefreshing = ref(false)
  const deletingId = ref('')
  let generation = 0
  let syncedAt = Date.now()
  let isLoadingAll = false

  const isActive = (chatId: string) => chatStore.currentId(chatId) === chatStore.currentId(conversation.value.chatId)
  const entries = computed(() => {
    const wanted = keyword.value.trim().toLowerCase()
    const all = (sessions.value ?? []).filter(({ id }) => id !== deletingId.value)
    return all.filter(({ title }) => title.toLowerCase().includes(wanted)).slice(0, shownCount.value)
  })
  /** A text, so that the list is drawn again only when a mark changes and not with each streamed piece. */
  const runtimeMarks = computed(() =>
    JSON.stringify(replyRuntimeRegistry.list().map((one) => [chatStore.currentId(one.chatId), runtimeMarkOf(one)])),
  )
  const marks = computed(() => new Map<string, ReturnType<typeof runtimeMarkOf>>(JSON.parse(runtimeMarks.value)))
  const markOf = ({ id, readFlag }: ChatSessionSummary) =>
    marks.value.get(id) || (readFlag || isActive(id) ? '' : 'unread')
  const hasUnread = computed(() => !!sessions.value?.some((entry) => ['unread', 'waiting'].includes(markOf(entry))))

  async function reload(): Promise<void> {
    const own = ++generation
    isLoadingAll = true
    if (!sessions.value) {
      const first = await chatList.listChatSummariesPage({ pageSize: PAGE_SIZE })
      if (own === generation && first) sessions.value = first.list
    }
    const all = await chatList.listLocalChatSessions()
    if (own !== generation) return
    isLoadingAll = false
    if (all) sessions.value = all
  }

  /** What a saved message has changed is among the newest; to load thousands of others would hold the page up. */
  async function reloadNewest(): Promise<void> {
    if (!sessions.value || isLoadingAll) return reload()
    const own = ++generation
    const newest = await chatList.listChatSummariesPage({ pageSize: PAGE_SIZE })
    if (own !== generation || !newest) return
    const ids = new Set(newest.list.map(({ id }) => id))
    const others = sessions.value.filter(({ id }) => !ids.has(id) && chatStore.currentId(id) === id)
    sessions.value = [...newest.list, ...others]
  }

  /** Whether the cloud has answered. */
  async function sync(reason: string): Promise<boolean> {
    syncedAt = Date.now()
    const shown = conversation.value
    const { chatId } = shown
    isRefreshing.value = true
    const { source, sessions: synced } = await chatList.syncChatSessionList({ force: true, reason })
    if (synced.length) sessions.value = synced
    if (source === 'remote') await chatStore.sendWaitingAnswers()
    if (!shown.reply) shown.chatId = chatStore.currentId(shown.chatId) // the cloud's, when it has just got the chat
    await (synced.length ? reloadNewest() : reload())
    isRefreshing.value = false
    if (!chatId || conversation.value !== shown || shown.chatId !== chatId || shown.reply) return source === 'remote'
    const entry = synced.find(({ id }) => id === chatId)
    if (!entry && source === 'remote') show('')
    else if (entry && !entry.readFlag) await select(chatId)
    return source === 'remote'
  }

  async function select(chatId: string): Promise<void> {
    show(chatId)
    const listed = sessions.value?.find(({ id }) => id === chatId)
    await chatList.markChatRead(chatId, true, listed)
    if (listed && !listed.readFlag)
      sessions.value = sessions.value?.map((one) => (one.id === chatId ? { ...one, readFlag: true } : one))
    await reloadNewest()
  }

  async function remove(chatId: string): Promise<void> {
    const isRefused = () => {
      const isBusy = replyRuntimeRegistry.isBusy(chatId)
      if (isBusy) DoneMessage.warning('当前会话正在回答中，暂不能删除')
      return isBusy || !!deletingId.value
    }
    const question = { title: '提示', question: '是否删除已选会话？', hint: '', action: '确定', isForGood: true }
    if (isRefused() || !(await confirmDeletion(question)) || isRefused()) return
    deletingId.value = chatId
    if (isActive(chatId)) show('')
    const { success, message } = await chatList.deleteChats(chatStore.currentId(chatId))
    if (success) DoneMessage.success('删除成功')
    else DoneMessage.error(message ? `删除失败：${message}` : '删除失败')
    unsentQuestion(chatId).forget()
    await Promise.all([reload(), deleteExecutionProcessCacheOfChat(chatId)])
    deletingId.value = ''
  }

  watch(keyword, () => (shownCount.value = PAGE_SIZE))
  watch(replyRuntimeRegistry.savedCount, reloadNewest)
  void reload()
  const onOnline = () => void sync('network-online')
  addEventListener('online', onOnline)
  // The core adds chats of its own: what a timed task has brought.
  const onFocus = () => void reload()
  addEventListener('focus', onFocus)
  const stopWatchingCore = shell.on('bridge:changed', (_record, { port }) => {
    if (port !== undefined) void reload()
  })
  let timer: ReturnType<typeof setInterval> | undefined
  const followCloud = (isShown: boolean) => {
    clearInterval(timer)
    if (!isShown) return
    const refresh = () => void sync('history-sidebar-auto-refresh')
    // Also for who never stays that long.
    if (Date.now() - syncedAt >= AUTO_REFRESH_MS) refresh()
    timer = setInterval(refresh, AUTO_REFRESH_MS)
  }
  watch(isListShown, followCloud, { immediate: true })
  onScopeDispose(() => {
    removeEventListener('online', onOnline)
    removeEventListener('focus', onFocus)
    stopWatchingCore()
    clearInterval(timer)
  })

  return {
    entries,
    keyword,
    isRefreshing,
    deletingId,
    hasUnread,
    isLoaded: computed(() => !!sessions.value),
    isActive,
    markOf,
    sync,
    remove,
    loadMore(): void {
      if (entries.value.length === shownCount.value) shownCount.value += PAGE_SIZE
    },
    async choose(chatId: string): Promise<void> {
      trackUsage('tessary_history_open')
      await select(chatId)
    },
    async refresh(): Promise<void> {
      if (await sync('history-sidebar-manual-refresh')) DoneMessage.success('刷新成功')
    },
  }
}

function runtimeMarkOf({ reply, unread }: Conversation) {
  if (reply) return reply.status === 'waiting' ? 'waiting' : 'running'
  return unread ? 'unread' : ''
}
