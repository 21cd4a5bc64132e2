/** Notes and folders go to the agent by id; it reads them with its own tools. */
import { trimText } from '../../common/text_utils.ts'
import { type PromptAttachment, codeText, readAttachments, recordsOf } from './chat_attachment.ts'

const MAX_NOTE_REFERENCE_ATTACHMENTS = 10
export const DEFAULT_FOLDER_ID = '0'
const DEFAULT_FOLDER_NAME = '默认'

export interface NoteReference {
  readonly noteId: string
  readonly noteName: string
  readonly sourceType: string
}

export interface FolderReference {
  readonly folderId: string
  readonly folderName: string
}

interface ReferringPayload {
  readonly noteReferences?: unknown
  readonly attachments?: unknown
}

export function collectNoteReferences({ noteReferences, attachments }: ReferringPayload): NoteReference[] {
  const named = recordsOf(noteReferences).map(({ noteId, noteName, noteType }) => ({
    noteId: codeText(noteId),
    noteName: trimText(noteName, 200),
    sourceType: codeText(noteType, 60),
  }))
  const attached = readAttachments(attachments)
    .filter(({ type }) => type === 'note')
    .map(({ id = '', name = '', sourceType = '' }) => ({
      noteId: id,
      noteName: name.replace(/^标题：/, '').trim(),
      sourceType,
    }))
  return firstOfEachId([...named, ...attached], ({ noteId }) => noteId)
}

export function collectFolderReferences({ attachments }: ReferringPayload): FolderReference[] {
  const folders = readAttachments(attachments)
    .filter(({ type }) => type === 'folder')
    .map(({ id = '', name = '' }) => ({ folderId: id, folderName: name }))
  return firstOfEachId(folders, ({ folderId }) => folderId)
}

export function stageNoteReferenceIdAttachments(references: readonly NoteReference[]): PromptAttachment[] {
  if (references.length > MAX_NOTE_REFERENCE_ATTACHMENTS)
    throw new Error(`最多仅支持引用 ${MAX_NOTE_REFERENCE_ATTACHMENTS} 条笔记`)
  return references
    .filter(({ noteId }) => noteId)
    .map(({ noteId, noteName, sourceType }) => ({
      type: 'note',
      name: noteName || '未命名笔记',
      id: noteId,
      path: `note://${noteId}`,
      mimeType: 'application/x-strivo-note-ref',
      sourceType,
    }))
}

export function stageFolderReferenceIdAttachments(references: readonly FolderReference[]): PromptAttachment[] {
  if (references.length > MAX_NOTE_REFERENCE_ATTACHMENTS)
    throw new Error(`最多仅支持引用 ${MAX_NOTE_REFERENCE_ATTACHMENTS} 个文件夹`)
  return references.map(({ folderId, folderName }) => {
    const id = folderId || DEFAULT_FOLDER_ID
    return {
      type: 'folder',
      name: folderName || (id === DEFAULT_FOLDER_ID ? DEFAULT_FOLDER_NAME : `文件夹-${id}`),
      id,
      path: `folder://${id}`,
      mimeType: 'application/x-strivo-folder-ref',
      sourceType: 'folder',
    }
  })
}

/** Items without an id are dropped. */
export function firstOfEachId<T>(items: readonly T[], idOf: (item: T) => string): T[] {
  const seen = new Set([''])
  return items.filter((item) => !seen.has(idOf(item)) && seen.add(idOf(item)))
}
