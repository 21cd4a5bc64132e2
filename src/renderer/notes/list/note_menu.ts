import { reactive } from 'vue'
import type { MenuItem } from '../../../base/bridge_types.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { cancelNoteReadPassword, setNoteReadPassword, verifyNotePwd } from '../actions/encryption.ts'
import { duplicateNote } from '../actions/new_notes.ts'
import { reportNoteEvent, noteKindOf } from '../open/note_kinds.ts'
import { flagNotes, recycleNotes, starFun } from '../actions/note_properties.ts'
import { submit } from '../state/list_loading.ts'
import { noteListState, resetCheckedArr } from '../state/list_values.ts'
import { checkedNotes, isNoteChecked, notesOfCommand, selectNote } from '../state/selection.ts'

/** The dialogs that the menu opens, and the notes that they are for. */
export const noteDialogs = reactive({
  isMoving: false,
  isExporting: false,
  item: undefined as StoredNote | undefined,
  /** The checked notes, when they are moved together. */
  noteIds: [] as readonly string[],
})

const SEPARATOR: MenuItem = { type: 'separator' }

/** What can be done with a note, or with all checked ones when it is among them. */
export function openNoteMenu(note: StoredNote): void {
  const { ctrlSelecting, shiftSelecting } = noteListState
  if (ctrlSelecting || shiftSelecting) {
    if (!isNoteChecked(note)) selectNote(note)
    resetCheckedArr()
    main.contextMenu(batchEntries())
  } else main.contextMenu(notesOfCommand(note).length > 1 ? batchEntries() : noteEntries(note))
}

/** The two entries about a note's password and its copy. */
export function contextMenuArr(note: StoredNote): MenuItem[] {
  const password = note.isEncrypt
    ? { label: '取消加密', click: () => cancelNoteReadPassword(note) }
    : { label: '加密', click: () => void setNoteReadPassword(note) }
  const canCopy = noteKindOf(note.type)?.duplicate !== undefined
  return [password, ...(canCopy ? [{ label: '新建副本', click: () => duplicateNote(note) }] : [])]
}

function noteEntries(note: StoredNote): MenuItem[] {
  return [
    { label: note.isTop ? '取消旗标' : '旗标', click: () => void star(note) },
    { label: '移动', click: () => move(note) },
    SEPARATOR,
    { label: '导出', click: () => exportNote(note) },
    ...contextMenuArr(note),
    SEPARATOR,
    { label: '删除', click: () => recycle([note]) },
  ]
}

/** The list may change while the menu is open, so each entry takes the notes that are checked when it is chosen. */
function batchEntries(): MenuItem[] {
  const hasFlag = checkedNotes().some(({ isTop }) => isTop)
  return [
    { label: hasFlag ? '取消旗标' : '旗标', click: () => starAll(checkedNotes(), hasFlag ? 0 : 1) },
    { label: '移动', click: () => move(undefined, checkedNotes().map(idOf)) },
    SEPARATOR,
    { label: '删除', click: () => recycle(checkedNotes()) },
  ]
}

async function star(note: StoredNote): Promise<void> {
  reportNoteEvent('note_star')
  await starFun(note)
  await submit()
}

function starAll(notes: readonly StoredNote[], isTop: 0 | 1): void {
  reportNoteEvent('note_star')
  const others = notes.filter((note) => Number(!!note.isTop) !== isTop)
  void flagNotes(others.map(idOf), isTop)
}

function move(item: StoredNote | undefined, noteIds: readonly string[] = []): void {
  reportNoteEvent('note_move')
  Object.assign(noteDialogs, { isMoving: true, item, noteIds })
}

function exportNote(item: StoredNote): void {
  const open = () => Object.assign(noteDialogs, { isExporting: true, item })
  if (item.isEncrypt) verifyNotePwd((isRight) => isRight && open())
  else open()
}

function recycle(notes: readonly StoredNote[]): void {
  reportNoteEvent('note_cancel')
  void recycleNotes(notes.map(idOf))
}

const idOf = ({ noteId }: StoredNote): string => noteId
