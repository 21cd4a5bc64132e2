import { LIST_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { leaveFirstWords } from '../open/first_words.ts'
import { leaveRecord } from '../open/leave_record.ts'
import { refreshCurrentNote, switchCurrentNote } from '../open/open_note.ts'
import { isInFolder } from '../state/list_order.ts'
import { noteListState, setLastNoteItem } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { changePageModel } from '../state/sections.ts'
import { noteKindOf, noteOpenEventFields, reportNoteEvent } from '../open/note_kinds.ts'

/**
 * Opens a note. The sidebar goes to its folder, unless `keepFolder` is set, as for clicks in the list. `refresh` reads
 * a note anew that is already open.
 */
export async function listClick(
  item: StoredNote,
  keepFolder = false,
  refresh = false,
  textNoteSource?: number,
): Promise<void> {
  if (!(await leaveRecord())) return
  leaveFirstWords(item.noteId)
  for (const entry of noteListState.sidebar) entry.checked = false
  if (!keepFolder) showFolderOf(item)
  noteListState.selectedNoteId = item.noteId
  noteListState.checkedNoteIds = []
  const { activeMenu } = appStore
  await (refresh ? refreshCurrentNote(item.noteId) : switchCurrentNote(item.noteId))
  // another click may have been faster, also one that leaves the notes, or the note could not be read
  const isWanted = [activeMenu, 'notes'].includes(appStore.activeMenu)
  if (isWanted && isSameNoteIdentity(noteListState.noteId, item.noteId)) await openNoteDetail(item, textNoteSource)
}

/** Shows the note's page and remembers it for the next start. */
export async function openNoteDetail(item: StoredNote, textNoteSource?: number): Promise<void> {
  const kind = noteKindOf(item.type)
  reportNoteEvent('note_open', noteOpenEventFields(item.type))
  setLastNoteItem(item)
  if (!kind) return
  const query = textNoteSource === undefined ? {} : { textNoteSource: String(textNoteSource) }
  await mainRouter.push({ path: `/layout/list/${kind.route}/${encodeURIComponent(item.noteId)}`, query })
}

function showFolderOf({ dir }: StoredNote): void {
  if (dir === noteListState.currentFolder?.dirId) return
  const folder = noteListState.folderList.find((one) => isInFolder(dir, one))
  if (folder) changePageModel(LIST_TYPE.FOLDER, folder)
}
