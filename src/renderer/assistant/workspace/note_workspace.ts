/** The note or file that stands beside the chat. The pane that shows it is loaded when one first does. */
import { computed, type Ref, shallowRef, watch } from 'vue'
import { type ChatViewMessage, type Conversation, patchMessage, toStoredMessage } from '../conversation/conversation.ts'
import { answerTextOf } from '../conversation/runtime_parts.ts'
import type { ChatAttachment } from '../history_store/chat_attachments.ts'
import { extractNoteItemBlocks, findEditedNote, type NoteItemRecord, toNoteAttachment } from '../messages/note_items.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { liveNotesOf } from './live_notes.ts'
import { saveNoteItems } from './pane_drafts.ts'

/** Where the pane's edits go. */
export type NoteEditTarget =
  | {
      readonly kind: 'note-item'
      readonly conversation: Conversation
      readonly messageId: string
      /** Among the notes of the answer. */
      readonly index: number
    }
  | { readonly kind: 'markdown-file'; readonly filePath: string }

/** At most one for the page. */
export const activeNoteEditTarget = shallowRef<NoteEditTarget>()

const shownConversation = shallowRef<Conversation>()

/** Opens each note of the shown chat as soon as its answer begins to write it, or brings it in the end. */
export function useNoteWorkspace(
  conversation: Readonly<Ref<Conversation>>,
  isPageShown: Readonly<Ref<boolean>>,
  hasFocus = () => theEditor()?.hasFocus(),
) {
  const started = computed(() => {
    const { reply, messages } = conversation.value
    const answer = reply ? undefined : messages.findLast(({ role, isOwn }) => role === 'assistant' && isOwn)
    const text = reply ? answerTextOf(reply.runtimeParts) : (answer?.content ?? '')
    return JSON.stringify([reply?.assistantId ?? answer?.id, liveNotesOf(text).length])
  })
  watch(
    conversation,
    (next) => {
      shownConversation.value = next
      const target = activeNoteEditTarget.value
      if (target?.kind !== 'note-item' || target.conversation !== next) activeNoteEditTarget.value = undefined
    },
    { immediate: true },
  )
  watch([conversation, started], ([shown], [before]) => {
    const [messageId, count] = JSON.parse(started.value) as [string | undefined, number]
    // Whoever writes in the pane keeps it, and opens the next note by its card.
    const isTaken = activeNoteEditTarget.value && hasFocus()
    if (shown === before && isPageShown.value && messageId && count && !isTaken)
      openNoteItemInWorkspace(messageId, count - 1)
  })
}

/** `index` counts the notes of the answer. False when there is nothing in the note yet. */
export function openNoteItemInWorkspace(messageId: string, index: number): boolean {
  const conversation = shownConversation.value
  if (!conversation) return false
  const target = { kind: 'note-item', conversation, messageId, index } as const
  if (!readNoteItem(target)) return false
  activeNoteEditTarget.value = target
  return true
}

/** The message whose note a card stands for, and the note's place in it. */
export function placeOfCard(card: Element): { messageId: string; index: number } | undefined {
  const row = card.closest<HTMLElement>('[data-mentra-chat-message-id]')
  if (!row) return undefined
  return {
    messageId: row.dataset.mentraChatMessageId ?? '',
    index: [...row.querySelectorAll('.note-item')].indexOf(card),
  }
}

/** What can be found in the note behind a card. */
export function noteTextOf(card: Element): string {
  const conversation = shownConversation.value
  const place = placeOfCard(card)
  const note = conversation && place && readNoteItem({ kind: 'note-item', conversation, ...place })
  return note ? `${note.name}\n${note.body ?? note.live}` : ''
}

export function openMarkdownFileInWorkspace(filePath: string): void {
  activeNoteEditTarget.value = { kind: 'markdown-file', filePath }
}

interface ShownNoteItem {
  readonly name: string
  /** While the answer is being written: the Markdown so far. */
  readonly live?: string
  /** What is kept of it, also what the user has made of it. */
  readonly html?: string
  /** As the answer has it. */
  readonly body?: string
}

/** Undefined when the answer has no such note, as when it has failed. */
export function readNoteItem(target: NoteEditTarget & { kind: 'note-item' }): ShownNoteItem | undefined {
  const { conversation, messageId, index } = target
  const { reply } = conversation
  if (reply?.assistantId === messageId) {
    const note = liveNotesOf(answerTextOf(reply.runtimeParts))[index]
    return note && { name: note.name, live: note.body }
  }
  const found = findNoteItem(target)
  return found && { name: found.note.name, html: found.edited?.html || undefined, body: found.note.body }
}

/** Keeps an edit with its answer, on this computer. */
export function saveEditedNoteItemHtml(target: NoteEditTarget & { kind: 'note-item' }, html: string): void {
  const { conversation, messageId } = target
  const found = findNoteItem(target)
  if (!found || html === found.edited?.html) return
  const others = (found.message.attachments ?? []).filter((one) => one !== found.edited)
  const attachments = [...others, toNoteAttachment(found.note, html)]
  patchMessage(conversation, messageId, { attachments })
  saveNoteItems({ chatId: conversation.chatId, ...toStoredMessage(found.message), attachments })
}

interface FoundNoteItem {
  readonly message: ChatViewMessage
  readonly note: NoteItemRecord
  /** What the user has made of it. */
  readonly edited: ChatAttachment | undefined
}

function findNoteItem(target: NoteEditTarget & { kind: 'note-item' }): FoundNoteItem | undefined {
  const message = target.conversation.messages.find(({ id }) => id === target.messageId)
  const note = message && extractNoteItemBlocks(message.content, { allowDangling: true })[target.index]
  if (!note) return undefined
  return { message, note, edited: findEditedNote(message, note) }
}
