import { fieldsOf } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { createMessageAttachmentId, firstText } from './loose_values.ts'

const KINDS = ['file', 'note', 'note-item', 'folder'] as const
type Kind = (typeof KINDS)[number]
type Fields = Readonly<Record<string, unknown>>
type TextMember = 'content' | 'url' | 'path' | 'mimeType' | 'sourceType' | 'snippet' | 'html'
type NoteMember = 'noteId' | 'noteType' | 'noteTitle' | 'noteName'

export interface ChatAttachment extends Readonly<Partial<Record<TextMember | NoteMember, string>>> {
  readonly id: string
  readonly name: string
  readonly type?: Kind
  readonly size?: number
}

export const normalizeChatAttachments = (value: unknown): ChatAttachment[] =>
  listOf(value).map((entry, place) => normalizeAttachment(fieldsOf(entry), place + 1))

function normalizeAttachment(fields: Fields, position: number): ChatAttachment {
  const path = firstText(fields.path)
  const content = firstText(fields.content, fields.fileContent, fields.noteContent)
  const kind = kindOf(fields, path)
  const keyId =
    kind === 'folder'
      ? firstText(fields.folderId, fields.dirId, fields.localId, folderIn(path), folderIn(fields.id), fields.id)
      : firstText(fields.id, fields.noteId)
  const type = kind === 'note' && !keyId && !path && content ? 'file' : kind
  const ownSource = asKind(fields.sourceType) && fields.sourceType !== 'folder' ? '' : fields.sourceType
  const size = Number(fields.size)
  const texts = {
    content,
    url: firstText(fields.url, fields.fileUrl),
    path,
    mimeType: firstText(fields.mimeType),
    sourceType: type === 'folder' ? type : firstText(ownSource, fields.fileType, fields.noteType),
    noteId: type === 'note' ? keyId : '',
    noteType: firstText(fields.noteType),
    noteTitle: firstText(fields.noteTitle),
    noteName: firstText(fields.noteName),
    snippet: firstText(fields.snippet),
    html: typeof fields.html === 'string' ? fields.html : '',
  }
  return {
    id: keyId || path || createMessageAttachmentId(),
    ...(type && { type }),
    name: firstText(fields.name, fields.fileName, fields.noteTitle, fields.noteName, path, `attachment-${position}`),
    ...(size > 0 && { size }),
    ...Object.fromEntries(Object.entries(texts).filter(([, text]) => text)),
  }
}

function kindOf(fields: Fields, path: string): Kind | undefined {
  const named = asKind(fields.type) ?? asKind(fields.sourceType)
  if (named) return named
  if (firstText(fields.noteId) || path.startsWith('note://')) return 'note'
  return path.startsWith('folder://') ? 'folder' : undefined
}

const asKind = (value: unknown): Kind | undefined => KINDS.find((kind) => kind === value)
const folderIn = (value: unknown): string => /^folder:\/\/(.*)/.exec(firstText(value))?.[1] ?? ''
