/** What a message refers to: its files, notes and folders, as they are sent, shown and told to the model. */
import { fieldsOf } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { type ChatAttachment } from '../history_store/chat_attachments.ts'
import { createMessageAttachmentId, firstText } from '../history_store/loose_values.ts'

type Fields = Readonly<Record<string, unknown>>
type AttachmentKind = (typeof KINDS)[number]

const KINDS = ['file', 'note', 'note-item', 'folder'] as const
const PLAIN_TEXTS = ['content', 'url', 'mimeType', 'path', 'noteTitle', 'noteName', 'snippet'] as const
const FOLDER_PATH = /^folder:\/\//

const kindNamed = (value: unknown) => KINDS.find((kind) => kind === firstText(value))
const withoutTitleMark = (name: string): string => name.replace(/^标题：/, '').trim()

export function resolveAttachmentKind(attachment: object): AttachmentKind {
  const { type, sourceType, path } = fieldsOf(attachment)
  const [scheme] = /^(?:note|folder)(?=:\/\/)/.exec(firstText(path)) ?? []
  return kindNamed(type) ?? kindNamed(sourceType) ?? kindNamed(scheme) ?? 'file'
}

export function resolveAttachmentId(attachment: object): string {
  const fields = fieldsOf(attachment)
  const id = firstText('id' in fields ? fields.id : fields.noteId)
  const path = firstText(fields.path)
  const isFolder = resolveAttachmentKind(attachment) === 'folder' && FOLDER_PATH.test(path)
  return id || (isFolder ? path.replace(FOLDER_PATH, '').trim() : '')
}

export function resolveAttachmentNoteType(attachment: object): string {
  const { sourceType, noteType } = fieldsOf(attachment)
  const source = firstText(sourceType)
  return ['', 'file', 'note', 'note-item'].includes(source) ? firstText(noteType) : source
}

/** For storing, restoring and showing; every entry gives an attachment. */
export const normalizeMessageAttachments = (value: unknown): ChatAttachment[] =>
  listOf(value)
    .map(fieldsOf)
    .map((fields, place) => {
      const [type, id] = [resolveAttachmentKind(fields), resolveAttachmentId(fields)]
      const isReference = type === 'note' || type === 'folder'
      const path = firstText(fields.path)
      return {
        id: isReference ? id || path || `${type}-${place + 1}` : firstText(fields.id) || createMessageAttachmentId(),
        type,
        name: firstText(fields.name, fields.noteTitle, fields.noteName, `附件-${place + 1}`),
        ...filled({
          sourceType: resolveAttachmentNoteType(fields),
          ...plainTexts(fields),
          noteId: type === 'note' ? id : '',
          noteType: firstText(fields.noteType),
          html: typeof fields.html === 'string' ? fields.html : '',
        }),
        ...sizeOf(fields),
      }
    })

/** Of a question that is being sent. */
export const normalizeOutgoingMessageAttachments = (value: unknown): ChatAttachment[] =>
  listOf(value)
    .map(fieldsOf)
    .flatMap((fields, place) => {
      const [type, id] = [resolveAttachmentKind(fields), resolveAttachmentId(fields)]
      const noteType = resolveAttachmentNoteType(fields)
      const path = firstText(fields.path)
      const place1 = String(place + 1)
      const given = firstText(fields.name)
      const name = {
        note: withoutTitleMark(given || `笔记-${id || place1}`),
        folder: given || `文件夹-${id || place1}`,
        file: given || path || `文件-${place1}`,
        'note-item': given || path || `文件-${place1}`,
      }[type]
      const isReference = type === 'note' || type === 'folder'
      const { noteTitle: _title, noteName: _name, ...texts } = plainTexts(fields)
      const ofNote = type === 'note' ? { noteId: id, noteType, noteTitle: name, noteName: name } : {}
      return {
        id: isReference ? id || path || `${type}-${place1}` : createMessageAttachmentId(),
        type,
        name,
        ...filled({ sourceType: noteType, ...texts, ...ofNote }),
        ...sizeOf(fields),
      }
    })

/** In one line, cut to the length. */
export function truncateReferenceValue(value: unknown, length = 260): string {
  const text = firstText(value).replace(/\s+/g, ' ')
  return text.length > length ? `${text.slice(0, length)}...` : text
}

/** The references of an earlier turn, for the model. */
export function formatHistoryReferenceText(
  attachments: unknown,
  { maxItems = 5, sourceTurn = '' }: { maxItems?: number; sourceTurn?: string } = {},
): string {
  const lines = normalizeMessageAttachments(attachments)
    .filter(({ type }) => type !== 'note-item')
    .slice(0, Math.max(1, maxItems || 5))
    .map((one) => {
      const [path, id] = [truncateReferenceValue(one.path, 1200), truncateReferenceValue(resolveAttachmentId(one), 160)]
      const name = truncateReferenceValue(firstText(one.name, path, '附件'), 180)
      const noteType = truncateReferenceValue(resolveAttachmentNoteType(one), 120)
      const mimeType = truncateReferenceValue(one.mimeType, 180)
      const fields = {
        file: { fileName: name, filePath: path, mimeType, size: one.size },
        note: { noteName: withoutTitleMark(name) || name, noteId: id, noteType },
        folder: { folderName: name, folderId: id },
        'note-item': {},
      }[one.type ?? 'file']
      const turn = truncateReferenceValue(sourceTurn || '历史用户消息', 80)
      const pairs = Object.entries({ ...fields, sourceTurn: turn }).filter(([, text]) => text)
      return `- ${pairs.map(([key, text]) => `${key}=${text}`).join(', ')}`
    })
  return lines.length ? ['该轮引用：', ...lines].join('\n') : ''
}

const filled = (texts: Readonly<Record<string, string | undefined>>): Readonly<Record<string, string>> =>
  Object.fromEntries(Object.entries(texts).flatMap(([key, text]) => (text ? [[key, text]] : [])))
const plainTexts = (fields: Fields) => Object.fromEntries(PLAIN_TEXTS.map((key) => [key, firstText(fields[key])]))
const sizeOf = ({ size }: Fields) => (Number(size) > 0 ? { size: Number(size) } : {})
