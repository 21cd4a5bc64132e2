import { onActivated, onMounted, onUnmounted, ref, type Ref, watch } from 'vue'
import type { Conversation } from './conversation.ts'

/** A message, and how far below the view's upper edge it begins. */
interface Place {
  readonly id: string
  readonly top: number
}

const BOTTOM_THRESHOLD_PX = 24

/** A view at the bottom follows what is added; one that was scrolled up stays. The chat left last keeps its place. */
export function useChatScroll(
  scroller: Readonly<Ref<HTMLElement | null>>,
  content: Readonly<Ref<HTMLElement | null>>,
  conversation: Readonly<Ref<Conversation>>,
) {
  const isFollowing = ref(true)
  let offset = 0
  let height = 0
  let left: { chatId: string; place: Place | undefined } | undefined
  /** A remembered place whose message is not drawn yet. */
  let wanted: Place | undefined

  function place(): void {
    const element = scroller.value
    if (!element?.isConnected) return
    const { messages, isLoading } = conversation.value
    if (wanted) goTo(element, wanted, !isLoading)
    else if (isFollowing.value) element.scrollTop = messages.length ? element.scrollHeight : 0
    offset = element.scrollTop
    height = element.scrollHeight
  }

  function goTo(element: HTMLElement, { id, top }: Place, isLoaded: boolean): void {
    const places = placesIn(element)
    const target = places.find((one) => one.id === id)
    if (target) element.scrollTop += target.top - top
    if (target || (isLoaded && places.length >= conversation.value.messages.length)) wanted = undefined
  }

  /** Only a move upwards ends the following: the text may have grown again since the last scroll to the bottom. */
  function handleChatScroll(): void {
    if (!scroller.value || wanted) return
    const { scrollTop, scrollHeight, clientHeight } = scroller.value
    // Not the user: the browser moves a view whose content has shrunk, as it does when an answer ends.
    if (isFollowing.value && scrollHeight !== height) return place()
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
    wanted = left && left.chatId === next.chatId ? left.place : undefined
    const places = scroller.value ? placesIn(scroller.value) : []
    if (!isFollowing.value)
      left = { chatId: previous.chatId, place: places.findLast(({ top }) => top <= 0) ?? places[0] }
    else if (left?.chatId === previous.chatId) left = undefined
    isFollowing.value = !wanted
  })
  watch(conversation, place, { flush: 'post' })
  // A view that was taken out of the page has lost its offset.
  onActivated(() => {
    if (!isFollowing.value && scroller.value) scroller.value.scrollTop = offset
    place()
  })
  const sizes = new ResizeObserver(place)
  onMounted(() => {
    for (const element of [scroller.value, content.value]) if (element) sizes.observe(element)
  })
  onUnmounted(() => sizes.disconnect())

  return { isFollowing, handleChatScroll, scrollToBottom }
}

function placesIn(scroller: HTMLElement): Place[] {
  const { top } = scroller.getBoundingClientRect()
  return [...scroller.querySelectorAll<HTMLElement>('.message-row')].map((row) => ({
    id: row.dataset.mentraChatMessageId ?? '',
    top: row.getBoundingClientRect().top - top,
  }))
}
