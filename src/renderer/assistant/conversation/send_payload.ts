/** What the user submits: the words, and what they refer to. */
import { type ChatReference } from '../../../base/assistant/chat_store.ts'
import type { ChatAttachment as SentAttachment, NoteReference } from '../../../base/assistant/chat_stream.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { normalizeChatReference } from '../history_store/chat_messages.ts'
import { firstText } from '../history_store/loose_values.ts'
import {
  resolveAttachmentId,
  resolveAttachmentKind,
  resolveAttachmentNoteType,
} from '../messages/message_references.ts'

export interface SendPayload {
  readonly text: string
  /** As the composer holds them. */
  readonly attachments: readonly object[]
  readonly noteReferences: readonly NoteReference[]
  readonly requestedSkill: string
  readonly reference: ChatReference | undefined
}

export function normalizeSendPayload(submitted: string | object): SendPayload {
  if (typeof submitted === 'string')
    return { text: submitted, attachments: [], noteReferences: [], requestedSkill: '', reference: undefined }
  const { text, attachments: given, noteReferences, requestedSkill, reference } = fieldsOf(submitted)
  const attachments = listOf(given).map(fieldsOf)
  const named = listOf(noteReferences).map(fieldsOf)
  const notes = attachments.filter((one) => resolveAttachmentKind(one) === 'note')
  const references = named.length
    ? named.map((one) => noteReference(firstText(one.noteId), firstText(one.noteName), one.noteType))
    : notes.map((one) =>
        noteReference(
          resolveAttachmentId(one) || firstText(one.noteId),
          firstText(one.name).replace(/^标题：/, ''),
          resolveAttachmentNoteType(one),
        ),
      )
  return {
    text: typeof text === 'string' ? text : '',
    attachments,
    noteReferences: references.filter(({ noteId }) => noteId),
    requestedSkill: firstText(requestedSkill),
    reference: normalizeChatReference(reference),
  }
}

/** Each note once, and all with a name. */
export const normalizeNoteReferencesForSend = (references: readonly NoteReference[]): NoteReference[] =>
  [
    ...new Map(
      references
        .toReversed()
        .map((one) => [one.noteId, { ...one, noteName: one.noteName?.trim() || `笔记-${one.noteId}` }]),
    ).values(),
  ].toReversed()

/** Stands for the words of a question that has none. */
export function buildUserAttachmentLabel(attachments: readonly object[]): string {
  if (!attachments.length) return ''
  const names = attachments.slice(0, 2).flatMap((one) => firstText(fieldsOf(one).name) || [])
  const count = (kind: string) => attachments.filter((one) => resolveAttachmentKind(one) === kind).length
  if (!names.length) return `已发送 ${attachments.length} 个引用`
  const rest = ` 等 ${attachments.length} 项（文件 ${count('file')}，笔记 ${count('note')}，文件夹 ${count('folder')}）`
  return `已发送：${names.join('、')}${attachments.length > 2 ? rest : ''}`
}

/** As the core takes it. A note that an answer has written goes as a file. */
export function toSentAttachment(attachment: object): SentAttachment {
  const { name, content, url, path, size, mimeType, snippet } = fieldsOf(attachment)
  const kind = resolveAttachmentKind(attachment)
  const isReference = kind === 'note' || kind === 'folder'
  const texts = {
    id: isReference ? resolveAttachmentId(attachment) : '',
    name: firstText(name),
    content: firstText(content),
    url: firstText(url),
    path: firstText(path),
    mimeType: firstText(mimeType),
    sourceType: resolveAttachmentNoteType(attachment),
    snippet: firstText(snippet),
  }
  return {
    type: isReference ? kind : 'file',
    ...Object.fromEntries(Object.entries(texts).filter(([, text]) => text)),
    ...(Number(size) > 0 && { size: Number(size) }),
  }
}

function noteReference(noteId: string, noteName: string, noteType: unknown): NoteReference {
  const type = Number(firstText(noteType) || NaN)
  return { noteId, noteName: noteName.trim(), ...(Number.isFinite(type) && { noteType: type }) }
}
