import { shallowRef } from 'vue'
import { chatStore } from '../history_store/page_chat_history.ts'
import type { Conversation } from './conversation.ts'

/** Once for each turn: the next may begin while the last answer is being saved. */
const held = shallowRef<readonly Conversation[]>([])

/** The conversations with a turn under way, whichever is on screen. One for the page. */
export const replyRuntimeRegistry = {
  /** Keeps the conversation to be found until the work has ended, so that coming back to its chat shows it running. */
  async hold(conversation: Conversation, work: () => Promise<void>): Promise<void> {
    held.value = [...held.value, conversation]
    try {
      await work()
    } finally {
      held.value = held.value.toSpliced(held.value.indexOf(conversation), 1)
    }
  },

  get(chatId: string): Conversation | undefined {
    const id = chatStore.currentId(chatId)
    return this.list().find((conversation) => chatStore.currentId(conversation.chatId) === id)
  },

  list: (): readonly Conversation[] => held.value,

  isBusy(chatId: string): boolean {
    return !!this.get(chatId)?.reply
  },

  /** Rises whenever a turn has stored a message. */
  savedCount: shallowRef(0),
}
