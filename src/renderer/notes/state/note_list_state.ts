import { appEvent } from '../../../base/event/app_event.ts'
import { listClick } from '../actions/list_click.ts'
import { getRecentList, reloadAfterRestart } from './list_loading.ts'

/** Everything that the main window's views share about notes. */
export { cancelNoteReadPassword, setNoteReadPassword, verifyNotePwd } from '../actions/encryption.ts'
export { exportFILE } from '../actions/export_file.ts'
export { listClick, openNoteDetail } from '../actions/list_click.ts'
export { createNoteDragIcon, droppedNotes, isNoteDragEvent, setNoteDragData } from '../actions/note_drag.ts'
export { noteOpenEventFields } from '../open/note_kinds.ts'
export { handleDelete, recycleNotes, starFun } from '../actions/note_properties.ts'
export { leaveRecord } from '../open/leave_record.ts'
export * from '../open/open_note.ts'
export { updateWidthVar } from '../list/card_width.ts'
export { getFrequentDevice } from './devices.ts'
export * from './editor_styles.ts'
export { handleCollapse, isFolderShown } from './folder_expansion.ts'
export {
  appendNote,
  dataTree,
  getFolderList,
  getNoteList,
  getRecentList,
  submit,
  updateNoteInfo,
} from './list_loading.ts'
export { filterAndSortNotes, filteredNoteList } from './list_order.ts'
export * from './list_values.ts'
export { putNote, touchNoteUpdateTime, updateMindThumbnail, updateNoteThumbInfo } from './note_changes.ts'
export { isSameNoteIdentity, rememberNoteId, resolveNoteIdAlias } from './note_ids.ts'
export { changePageModel, clearPageModel, lastFolderId } from './sections.ts'

appEvent.only('list-click', (item, keepFolder) => void listClick(item, keepFolder))
appEvent.only('refresh-list', () => void getRecentList())
shell.on('bridge:changed', (_record, { port }) => {
  if (port !== undefined) reloadAfterRestart()
})
