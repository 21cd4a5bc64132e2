/** What a question carries beside its words: files, documents of the shelf, notes and folders. */
import {
  IMAGE_EXTENSION_BY_MIME,
  IMAGE_MIME_BY_EXTENSION,
  OFFICE_MIME_TYPES,
} from '../../../../base/assistant/attachment_types.ts'
import { type BookRecord, BookStatus, FileMode, FolderSourceFrom } from '../../../../base/model/book_model.ts'
import { bookById } from '../../../shared/bookshelf/files_status.ts'
import { localFileOf } from '../../../shared/bookshelf/book_files.ts'
import { extensionOf } from '../../../shared/local_files.ts'

export interface ComposerAttachment {
  readonly type: 'file' | 'note' | 'folder'
  readonly name: string
  /** Empty for a document that is not here yet; "note://" or "folder://" and the id for the other two. */
  readonly path: string
  readonly mimeType: string
  /** A file's extension, a note's kind. */
  readonly sourceType: string
  readonly size?: number
  /** Of a note, a folder or a document. */
  readonly id?: string
  /** A document's local id on the shelf. */
  readonly documentId?: string
  readonly downloadStatus?: 'pending' | 'downloading' | 'completed' | 'failed'
  readonly downloadProgress?: number
}

export const MAX_COMPOSER_FILE_ATTACHMENTS = 5
export const MAX_COMPOSER_NOTE_REFERENCES = 5
export const FILE_LIMIT_TEXT = `最多上传 ${MAX_COMPOSER_FILE_ATTACHMENTS} 个文件或图片`
export const NOTE_LIMIT_TEXT = `最多可引用 ${MAX_COMPOSER_NOTE_REFERENCES} 个笔记或文件夹`

export { IMAGE_EXTENSION_BY_MIME, IMAGE_MIME_BY_EXTENSION }

export const OFFICE_DOCUMENT_MIME_BY_EXTENSION: Readonly<Record<string, string>> = {
  '.pdf': 'application/pdf',
  ...OFFICE_MIME_TYPES,
  '.txt': 'text/plain',
}

export const ATTACHMENT_MIME_BY_EXTENSION: Readonly<Record<string, string>> = {
  ...IMAGE_MIME_BY_EXTENSION,
  '.txt': 'text/plain',
  '.md': 'text/markdown',
  '.markdown': 'text/markdown',
  '.csv': 'text/csv',
  '.json': 'application/json',
  ...OFFICE_DOCUMENT_MIME_BY_EXTENSION,
}

const extensionsOf = (table: Readonly<Record<string, string>>) => Object.keys(table).map((one) => one.slice(1))
export const IMAGE_ATTACHMENT_EXTENSIONS = extensionsOf(IMAGE_MIME_BY_EXTENSION)
export const SUPPORTED_ATTACHMENT_EXTENSIONS = extensionsOf(ATTACHMENT_MIME_BY_EXTENSION)
export const OFFICE_DOCUMENT_EXTENSIONS = extensionsOf(OFFICE_DOCUMENT_MIME_BY_EXTENSION)

const UNKNOWN_MIME = 'application/octet-stream'

export const isSupportedFile = (path: string): boolean => SUPPORTED_ATTACHMENT_EXTENSIONS.includes(extensionOf(path))
export const isImageFile = (path: string): boolean => IMAGE_ATTACHMENT_EXTENSIONS.includes(extensionOf(path))

export const isOfficeDocumentAttachment = ({ type, documentId }: ComposerAttachment): boolean =>
  type === 'file' && !!documentId

/** A document that still has to arrive keeps the question from being sent. */
export const hasUnreadyOfficeDocuments = (
  attachments: readonly ComposerAttachment[],
  isFile: (path: string) => boolean,
): boolean => attachments.some((one) => isOfficeDocumentAttachment(one) && !isReadyDocument(one, isFile))

export const isReadyDocument = (
  { downloadStatus, path }: ComposerAttachment,
  isFile: (path: string) => boolean,
): boolean => downloadStatus === 'completed' && path !== '' && isFile(path)

export function fileAttachment(path: string): ComposerAttachment {
  const sourceType = extensionOf(path)
  const mimeType = ATTACHMENT_MIME_BY_EXTENSION[`.${sourceType}`] ?? UNKNOWN_MIME
  return { type: 'file', name: shell.basename(path) || 'attachment', path, size: sizeOf(path), mimeType, sourceType }
}

const documentExtension = ({ extension, name }: BookRecord): string => (extension || extensionOf(name)).toLowerCase()

export const isOfficeDocumentSelectable = (book: BookRecord): boolean =>
  book.sourceFrom === FolderSourceFrom.Office &&
  book.status !== 1 &&
  OFFICE_DOCUMENT_EXTENSIONS.includes(documentExtension(book))

/** One that is attached already keeps how far it is. */
export function buildOfficeDocumentAttachment(
  book: BookRecord,
  existing?: ComposerAttachment,
): ComposerAttachment | undefined {
  const { localId: id, name, fileSize: size = 0 } = book
  if (!id || !name || !isOfficeDocumentSelectable(book)) return undefined
  const sourceType = documentExtension(book)
  const mimeType = OFFICE_DOCUMENT_MIME_BY_EXTENSION[`.${sourceType}`] ?? UNKNOWN_MIME
  return {
    size,
    ...existing,
    type: 'file',
    id,
    documentId: id,
    name,
    sourceType,
    mimeType,
    downloadStatus: existing?.downloadStatus ?? downloadStatusOf(book),
    downloadProgress: existing?.downloadProgress ?? Math.min(100, Math.max(0, Math.round(book.localProgress ?? 0))),
    path: existing?.path || (localFileOf(book) ?? ''),
  }
}

/** A document that was added here has its file, even when that could not be sent to the cloud. */
function downloadStatusOf(book: BookRecord): ComposerAttachment['downloadStatus'] {
  const { mode, transferStatus } = book
  const isWhole = transferStatus === BookStatus.Success || mode === FileMode.Upload
  if (isWhole) return localFileOf(book) ? 'completed' : 'pending'
  if (transferStatus === BookStatus.Fail) return 'failed'
  return transferStatus === BookStatus.Ongoing ? 'downloading' : 'pending'
}

export const documentOf = ({ documentId = '' }: ComposerAttachment): BookRecord | undefined => bookById(documentId)

function sizeOf(path: string): number {
  try {
    const status = shell.statSync(path)
    return status.isFile() ? status.size : 0
  } catch {
    return 0 // it may have gone since it was chosen; sending says so
  }
}
