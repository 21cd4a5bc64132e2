/** The record of one attachment on its way from the page to the prompt. */
import { extname } from 'node:path'
import { OFFICE_MIME_TYPES } from '../../../../../base/assistant/attachment_types.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'

export const MAX_PROMPT_ATTACHMENTS = 10
const ATTACHMENT_TYPES = ['file', 'note', 'note-item', 'folder']

type ParseStatus = 'success' | 'partial' | 'failed' | 'timeout'

export interface PromptAttachment {
  readonly type?: string
  /** Of a note its kind code. */
  readonly sourceType?: string
  readonly name?: string
  /** Of a note or a folder. */
  readonly id?: string
  /** A local file, "note://<id>" or "folder://<id>". */
  readonly path?: string
  /** Inline text. */
  readonly content?: string
  readonly size?: number
  readonly mimeType?: string
  /** The agent reads the file from its path; its bytes are not in the prompt, unless `forcePromptFilePart`. */
  readonly localPathOnly?: boolean
  readonly forcePromptFilePart?: boolean
  /** A file of ours in the stage folder, which ends with the turn. */
  readonly isTemporary?: boolean
  readonly extractedText?: string
  readonly parseAttempted?: boolean
  readonly parseStatus?: ParseStatus
  readonly parseSource?: string
  readonly parseError?: string
  readonly parseTruncated?: boolean
  readonly parseSkillName?: string
  readonly detectedType?: string
}

export const UNKNOWN_MIME_TYPE = 'application/octet-stream'
const MIME_TYPES: Readonly<Record<string, string>> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.bmp': 'image/bmp',
  '.svg': 'image/svg+xml',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain',
  '.md': 'text/markdown',
  '.markdown': 'text/markdown',
  '.json': 'application/json',
  '.csv': 'text/csv',
  ...OFFICE_MIME_TYPES,
}

export const inferMimeType = (name: string): string => MIME_TYPES[extname(name).toLowerCase()] ?? UNKNOWN_MIME_TYPE

/** Ids and kind codes arrive as texts or as numbers. */
export const codeText = (value: unknown, limit = 180): string =>
  trimText(typeof value === 'number' ? String(value) : value, limit)

export const recordsOf = (list: unknown) => (Array.isArray(list) ? list.map(fieldsOf) : [])

/** The attachments of an unchecked request, each with its kind in `type` and its note's or folder's id in `id`. */
export const readAttachments = (list: unknown): PromptAttachment[] =>
  recordsOf(list).map((given) => {
    const type = resolveAttachmentType(given)
    return {
      type,
      id: type === 'folder' ? resolveAttachmentFolderId(given) : resolveAttachmentNoteId(given),
      sourceType: codeText(given.sourceType, 60),
      name: trimText(given.name, 200) || trimText(given.noteTitle, 200),
      path: trimText(given.path, 1200),
      content: typeof given.content === 'string' ? given.content : '',
      size: Number(given.size) || 0,
      mimeType: trimText(given.mimeType, 120),
      localPathOnly: given.localPathOnly === true,
      forcePromptFilePart: given.forcePromptFilePart === true,
    }
  })

export const isReferencePath = (path: string): boolean => /^(?:note|folder):\/\//.test(path)

export const isFileRecord = ({ type, path }: PromptAttachment): boolean =>
  type === 'file' || (Boolean(path) && !isReferencePath(path ?? ''))

type Fields = Readonly<Record<string, unknown>>

function resolveAttachmentType({ type, sourceType, noteId, path }: Fields): string {
  const named = [type, sourceType]
    .map((value) => trimText(value, 40).toLowerCase())
    .find((kind) => ATTACHMENT_TYPES.includes(kind))
  if (named) return named
  if (codeText(noteId) || trimText(path).startsWith('note://')) return 'note'
  return trimText(path).startsWith('folder://') ? 'folder' : ''
}

const resolveAttachmentNoteId = ({ id, noteId, path }: Fields): string =>
  codeText(id) || codeText(noteId) || idOfPath(path, 'note://')

const resolveAttachmentFolderId = ({ id, folderId, dirId, localId, noteId, path }: Fields): string =>
  [id, folderId, dirId, localId, noteId].map((value) => codeText(value)).find(Boolean) ?? idOfPath(path, 'folder://')

function idOfPath(value: unknown, scheme: string): string {
  const path = trimText(value, 1200)
  return path.startsWith(scheme) ? trimText(path.slice(scheme.length), 180) : ''
}
