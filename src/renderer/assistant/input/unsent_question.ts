import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { isRecord } from '../../../base/is_record.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import type { ComposerAttachment } from './attachments/composer_attachments.ts'

/** What stands half-written in the composer of a chat. The empty id is that of a new chat. */
export function unsentQuestion(chatId: string) {
  const text = unsentText('question', chatId)
  const files = unsentText('question_files', chatId)
  return {
    chatId,
    readText: text.read,
    readAttachments(): ComposerAttachment[] {
      const list = parseIfJson(files.read())
      return Array.isArray(list) ? list.filter(isAttachment) : []
    },
    keepText: text.keep,
    keepAttachments: (list: readonly ComposerAttachment[]) => files.keep(list.length ? JSON.stringify(list) : ''),
    forget(): void {
      text.keep('')
      files.keep('')
    },
  }
}

const isAttachment = (value: unknown): value is ComposerAttachment =>
  isRecord(value) && [value.type, value.name, value.path].every((one) => typeof one === 'string')
