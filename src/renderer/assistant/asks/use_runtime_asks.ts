import { computed, onActivated, onDeactivated, type Ref, ref, watch } from 'vue'
import type { Conversation } from '../conversation/conversation.ts'
import { resumeReply, type RuntimeAsk, waitForAnswer } from '../conversation/runtime_parts.ts'
import { handleRuntimePermissionRequest, handleRuntimeQuestionRequest } from './runtime_requests.ts'
import { askOnScreen } from './unseen_asks.ts'

/**
 * Shows what the agent asks in the conversation on screen. Where the user leaves before he has answered, the dialog
 * goes, and it opens again when he comes back.
 */
export function useRuntimeAsks(conversation: Readonly<Ref<Conversation>>): void {
  const isPageShown = ref(true)
  onActivated(() => void (isPageShown.value = true))
  onDeactivated(() => void (isPageShown.value = false))

  const ask = computed(() => (isPageShown.value ? conversation.value.reply?.waitingRequest : undefined))
  watch(
    ask,
    (request, _before, onLeave) => {
      askOnScreen.value = request
      if (!request) return
      const left = new AbortController()
      onLeave(() => left.abort())
      void settle(conversation.value, request, left.signal)
    },
    { immediate: true },
  )
}

async function settle(conversation: Conversation, request: RuntimeAsk, signal: AbortSignal): Promise<void> {
  let isAnswered = false
  const onAnswered = () => {
    isAnswered = true
    if (conversation.reply) conversation.reply = resumeReply(conversation.reply)
  }
  const isSettled =
    'permissionRequestId' in request
      ? await handleRuntimePermissionRequest(request, { signal, onAnswered })
      : await handleRuntimeQuestionRequest(request, { signal, onAnswered })
  const { reply } = conversation
  if (isAnswered && !isSettled && reply?.requestId === request.requestId)
    conversation.reply = waitForAnswer(reply, request)
}
