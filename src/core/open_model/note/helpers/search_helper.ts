/** The part of a search that needs no index: names, and the summaries of notes that may be read. */
import { type NoteFolder, folderId } from '../../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import type { OpenModelNoteItem, OpenModelNoteTimeRange } from '../../../../base/open_model_routes.ts'
import { ROOT_FOLDER_ID } from '../folder_tree.ts'
import { toFolderItem, toNoteItem } from '../items.ts'
import { type OpenModelNoteCliAccessContext, isCreatedInTimeRange, isOpenModelNoteOutOfCliRange } from '../range.ts'

interface Stored {
  readonly folders: readonly NoteFolder[]
  readonly findLiveNotes: (isWanted: (note: StoredNote) => boolean) => StoredNote[]
}

export class OpenModelNoteSearchHelper {
  /** Folders, then notes, each in the order given. */
  static searchByName(
    { folders, findLiveNotes }: Stored,
    keyword: string,
    range: OpenModelNoteTimeRange,
    context: OpenModelNoteCliAccessContext,
  ): OpenModelNoteItem[] {
    const wanted = keyword.trim().toLocaleLowerCase()
    if (!wanted) return []
    const foundFolders = folders
      .filter((folder) => folder.isDel === 0 && folderId(folder) !== ROOT_FOLDER_ID)
      .filter((folder) => contains(wanted)(folder.dirName) && isCreatedInTimeRange(folder, range))
    const foundNotes = findLiveNotes(matchesKeyword(wanted, context)).filter((note) =>
      isCreatedInTimeRange(note, range),
    )
    return [...foundFolders.map(toFolderItem), ...foundNotes.map((note) => toNoteItem(note, context))]
  }
}

/** `keyword` is in lower case. */
export function matchesKeyword(keyword: string, context: OpenModelNoteCliAccessContext): (note: StoredNote) => boolean {
  const holdsKeyword = contains(keyword)
  const isReadable = (note: StoredNote) =>
    note.isEncrypt !== 1 && !isOpenModelNoteOutOfCliRange(note.createTime, context)
  return (note) => holdsKeyword(note.noteName) || (holdsKeyword(note.summary) && isReadable(note))
}

function contains(typed: string): (text: string | undefined) => boolean {
  const keyword = typed.replaceAll('<', '&lt;') // as in stored names
  // Chinese has no case, and lower-casing every summary would be most of a search's time.
  const hasCase = keyword !== keyword.toUpperCase()
  return (text) => !!(hasCase ? text?.toLocaleLowerCase() : text)?.includes(keyword)
}
