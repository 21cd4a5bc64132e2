/** What the agent asks in conversations that are not on screen: somebody has to hear of it, or it would wait for ever. */
import { h, shallowRef, watch, watchEffect } from 'vue'
import { errorMessage } from '../../../base/error_message.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import type { Conversation } from '../conversation/conversation.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { type RuntimeAsk, resumeReply } from '../conversation/runtime_parts.ts'
import { wantedConversation } from '../conversation/shown_chat.ts'
import { sendPermissionReply, sendQuestionReply } from '../opencode_bridge/opencode_bridge.ts'

/** Who asked on the notebook waits there, and its next questions with him. It runs while no dialog can be seen here. */
const NOTEBOOK_WAIT_MS = 120_000
const NOBODY_HERE =
  '用户在墨屏本上提问，电脑前没有人确认这一步，所以没有执行。不要再次申请；告诉用户：这一步需要在电脑上打开溪溪的会话，再提出一次并确认。'

/** The ask whose dialog is open. */
export const askOnScreen = shallowRef<RuntimeAsk>()

/** Gives the way to stop. */
export function startUnseenAsks(openAssistant: () => void, notebookWaitMs = NOTEBOOK_WAIT_MS): () => void {
  const ends = new Map<RuntimeAsk, () => void>()
  const isVisible = shallowRef(!document.hidden)
  const stopWatching = new AbortController()
  const onVisibilityChange = () => void (isVisible.value = !document.hidden)
  document.addEventListener('visibilitychange', onVisibilityChange, stopWatching)
  const begin = (conversation: Conversation, ask: RuntimeAsk) => {
    if (conversation.reply?.isFromNotebook)
      return watchEffect((onCleanup) => {
        if (askOnScreen.value === ask && isVisible.value) return
        const timer = setTimeout(() => void refuse(conversation, ask), notebookWaitMs)
        onCleanup(() => clearTimeout(timer))
      })
    if (askOnScreen.value !== ask)
      tellWaiting(() => {
        wantedConversation.value = conversation
        openAssistant()
      })
    return () => {}
  }
  // Stays when the notice has gone.
  const stopMark = watchEffect(() => {
    const asked = replyRuntimeRegistry.list().flatMap(({ reply }) => reply?.waitingRequest ?? [])
    appStore.updateAssistantWaiting(asked.some((ask) => ask !== askOnScreen.value))
  })
  const stop = watch(
    () => replyRuntimeRegistry.list().map((one) => [one, one.reply?.waitingRequest] as const),
    (asked) => {
      const open = new Map(asked.flatMap(([conversation, ask]) => (ask ? [[ask, conversation]] : [])))
      for (const [ask, end] of ends) {
        if (open.has(ask)) continue
        end()
        ends.delete(ask)
      }
      for (const [ask, conversation] of open) if (!ends.has(ask)) ends.set(ask, begin(conversation, ask))
    },
    // After a dialog for it has opened.
    { immediate: true, flush: 'post' },
  )
  return () => {
    stopWatching.abort()
    stop()
    stopMark()
    for (const end of ends.values()) end()
  }
}

function tellWaiting(open: () => void): void {
  const onClick = () => {
    DoneMessage.close()
    open()
  }
  const link = h('button', { type: 'button', class: 'link-button', onClick }, '去看看')
  DoneMessage.warning({ message: h('div', ['溪溪在等您确认 ', link]) })
}

async function refuse(conversation: Conversation, ask: RuntimeAsk): Promise<void> {
  const { requestId, sessionId } = ask
  const refusal = { requestId, sessionId, reply: 'reject' }
  try {
    if ('permissionRequestId' in ask)
      await sendPermissionReply({ ...refusal, permissionRequestId: ask.permissionRequestId, message: NOBODY_HERE })
    else await sendQuestionReply({ ...refusal, questionRequestId: ask.questionRequestId })
    if (conversation.reply?.waitingRequest === ask) conversation.reply = resumeReply(conversation.reply)
  } catch (error) {
    shell.logger.warn(`[mentra] an ask of the notebook stays open: ${errorMessage(error)}`)
  }
}
