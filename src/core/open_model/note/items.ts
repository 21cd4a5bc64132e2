/** Notes and folders as outside tools see them. */
import { type NoteFolder, folderId } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { decodeName } from '../../../base/note_name.ts'
import type { OpenModelNoteItem } from '../../../base/open_model_routes.ts'
import { wholeCharacters } from '../../../base/utils/string_utils.ts'
import { ROOT_FOLDER_ID } from './folder_tree.ts'
import { type OpenModelNoteCliAccessContext, restrictOpenModelNoteItem, toTime } from './range.ts'

const MODEL_VISIBLE_SNIPPET_LIMIT = 160

/** Neither in the recycle bin nor deleted for good. */
export const isLiveNote = (note: StoredNote): boolean => note.isDel !== 1 && note.appDel !== 1

export const toFolderItem = (folder: NoteFolder): OpenModelNoteItem => ({
  id: folderId(folder),
  name: decodeName(folder.dirName),
  summary: '',
  type: 'folder',
  parentId: folder.pid || ROOT_FOLDER_ID,
  createTime: toTime(folder.createTime),
  updateTime: toTime(folder.updateTime),
  ...(folder.tempId && folder.tempId !== folderId(folder) && { tempId: folder.tempId }),
})

export function toNoteItem(note: StoredNote, context: OpenModelNoteCliAccessContext): OpenModelNoteItem {
  const isEncrypted = note.isEncrypt === 1
  const item: OpenModelNoteItem = {
    id: note.noteId,
    name: decodeName(note.noteName),
    summary: isEncrypted ? '' : decodeName(note.summary),
    type: 'file',
    parentId: note.dir || ROOT_FOLDER_ID,
    createTime: toTime(note.createTime),
    updateTime: toTime(note.updateTime),
    isEncrypted,
  }
  return restrictOpenModelNoteItem(item, note, context)
}

/** Each id once, at its first place. */
export function mergeOpenModelNoteItems(
  first: readonly OpenModelNoteItem[],
  second: readonly OpenModelNoteItem[],
): OpenModelNoteItem[] {
  const merged = new Map<string, OpenModelNoteItem>()
  for (const item of [...first, ...second]) {
    const kept = merged.get(item.id)
    if (item.id.trim()) merged.set(item.id, kept ? mergeOpenModelNoteItem(kept, item) : item)
  }
  return [...merged.values()]
}

/** The JSON readers of some models refuse half a character. */
export const toOpenModelNoteModelOutput = (items: readonly OpenModelNoteItem[]): OpenModelNoteItem[] =>
  items.map((item) =>
    item.matchSnippet
      ? { ...item, matchSnippet: wholeCharacters(item.matchSnippet.slice(0, MODEL_VISIBLE_SNIPPET_LIMIT)) }
      : item,
  )

function mergeOpenModelNoteItem(kept: OpenModelNoteItem, incoming: OpenModelNoteItem): OpenModelNoteItem {
  const isEncrypted = kept.isEncrypted === true || incoming.isEncrypted === true
  return {
    ...incoming,
    ...kept,
    isEncrypted,
    name: kept.name.trim() || !incoming.name.trim() ? kept.name : incoming.name,
    summary: isEncrypted ? '' : kept.summary.trim() ? kept.summary : incoming.summary,
    createTime: kept.createTime || incoming.createTime,
    updateTime: kept.updateTime || incoming.updateTime,
  }
}
