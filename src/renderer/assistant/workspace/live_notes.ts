import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { readNoteItemName } from '../messages/note_items.ts'

interface LiveNote {
  readonly name: string
  /** Markdown; it only grows while the answer does. */
  readonly body: string
}

const NOTE = /^@@@(\{.*\})\n([^]*?)(?:^@{1,3}$|$(?![^]))/gm

/** The notes of an answer that is still being written, the open one with what there is of it. */
export const liveNotesOf = (text: string): LiveNote[] =>
  text.includes('@@@')
    ? [...text.matchAll(NOTE)].map(([, header = '', body = '']) => ({
        name: readNoteItemName(fieldsOf(parseIfJson(header))) || 'Mentra 笔记',
        body,
      }))
    : []
