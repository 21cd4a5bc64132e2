import { onActivated, onMounted, onUnmounted, ref, type Ref, watch } from 'vue'
import type { Conversation } from './conversation.ts'

const BOTTOM_THRESHOLD_PX = 24

/** A view at the bottom follows what is added; one that was scrolled up stays. The chat left last keeps its place. */
export function useChatScroll(
  scroller: Readonly<Ref<HTMLElement | null>>,
  content: Readonly<Ref<HTMLElement | null>>,
  conversation: Readonly<Ref<Conversation>>,
) {
  const isFollowing = ref(true)
  let offset = 0
  let left: { chatId: string; offset: number } | undefined
  /** A remembered offset that the list has not grown to yet. */
  let wanted: number | undefined

  function place(): void {
    const element = scroller.value
    if (!element?.isConnected) return
    const { messages, isLoading } = conversation.value
    if (wanted !== undefined) element.scrollTop = wanted
    else if (isFollowing.value) element.scrollTop = messages.length ? element.scrollHeight : 0
    if (messages.length || !isLoading) wanted = undefined
    offset = element.scrollTop
  }

  /** Only a move upwards ends the following: the text may have grown again since the last scroll to the bottom. */
  function handleChatScroll(): void {
    if (!scroller.value || wanted !== undefined) return
    const { scrollTop, scrollHeight, clientHeight } = scroller.value
    if (scrollHeight - scrollTop - clientHeight <= BOTTOM_THRESHOLD_PX) isFollowing.value = true
    else if (scrollTop < offset) isFollowing.value = false
    offset = scrollTop
  }

  function scrollToBottom(): void {
    wanted = undefined
    isFollowing.value = true
    place()
  }

  watch(conversation, (next, previous) => {
    wanted = left && left.chatId === next.chatId ? left.offset : undefined
    if (!isFollowing.value) left = { chatId: previous.chatId, offset }
    else if (left?.chatId === previous.chatId) left = undefined
    isFollowing.value = wanted === undefined
  })
  watch(conversation, place, { flush: 'post' })
  onActivated(() => {
    if (!isFollowing.value) wanted = offset
    place()
  })
  const sizes = new ResizeObserver(place)
  onMounted(() => {
    for (const element of [scroller.value, content.value]) if (element) sizes.observe(element)
  })
  onUnmounted(() => sizes.disconnect())

  return { isFollowing, handleChatScroll, scrollToBottom }
}
