import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { LIST_TYPE } from '../../../base/constants.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { refusedNotes } from '../../shared/clients/refused_notes.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { bindSyncDoneAction, SYNC_DONE_ACTIONS, unBindSyncDoneAction } from '../../shared/sync/sync_registry.ts'
import { moveNotes } from '../actions/note_properties.ts'
import { clearNoteId } from '../open/open_note.ts'
import { submit } from '../state/list_loading.ts'
import { filterAndSortNotes, type NoteOrder } from '../state/list_order.ts'
import { noteListState } from '../state/list_values.ts'
import { touchNoteUpdateTime } from '../state/note_changes.ts'

export type RecycledNote = StoredNote & { readonly selected?: boolean }

/** What the sidebar says of a note that was dropped there. */
interface DroppedNote {
  readonly note: StoredNote
  /** All that were dragged, when there are several. */
  readonly noteIds?: readonly string[]
  readonly type?: string
  readonly dir?: ListedFolder
}

/** The notes in the recycle bin, as long as its page is open. */
export function useRecycleBin() {
  const notes = shallowRef<readonly RecycledNote[]>()
  const hasFailed = ref(false)
  const order = shallowRef<NoteOrder>({ noteType: 0, sortType: 2, sortOrder: 1 })
  const view = computed<readonly RecycledNote[]>(() => filterAndSortNotes(notes.value ?? [], order.value))
  const selectedRows = computed(() => view.value.filter(({ selected }) => selected))
  /** The notes that the open question is about. */
  const deleteTarget = shallowRef<readonly StoredNote[]>([])

  Object.assign(noteListState, { selectedNoteId: '', checkedNoteIds: [] })
  watch(
    () => selectedRows.value.length === 0,
    (isNone) => isNone && Object.assign(noteListState, { selectedNoteId: '', checkedNoteIds: [] }),
  )

  let reloads = 0
  async function reload(): Promise<void> {
    const own = (reloads += 1)
    const { code, msg, data } = await coreApi.listInRecycle()
    if (own !== reloads) return // a later answer knows more
    hasFailed.value = code !== 200
    if (code !== 200) return DoneMessage.error(msg)
    const selected = new Set(notes.value?.filter((note) => note.selected).map(({ noteId }) => noteId))
    notes.value = (data ?? []).map((note) => (selected.has(note.noteId) ? { ...note, selected: true } : note))
  }

  function select(isSelected: (note: RecycledNote) => boolean): void {
    notes.value = notes.value?.map((note) =>
      isSelected(note) === !!note.selected ? note : { ...note, selected: !note.selected },
    )
  }

  function selectAll(): void {
    const shown = new Set(view.value)
    select((note) => shown.has(note))
  }

  function toggle({ noteId }: RecycledNote): void {
    select((note) => (note.noteId === noteId ? !note.selected : !!note.selected))
  }

  /** A click on the row itself also makes the note the checked one. */
  function check(note: RecycledNote): void {
    toggle(note)
    if (!note.selected) noteListState.checkedNoteIds = [note.noteId]
  }

  /** All selected notes when it is one of them, else the note alone. */
  const notesOfCommand = (note: RecycledNote): readonly RecycledNote[] => (note.selected ? selectedRows.value : [note])

  function chooseType(noteType: number): void {
    order.value = { ...order.value, noteType }
    // what is no longer seen is neither restored nor deleted
    const shown = new Set(view.value)
    select((note) => !!note.selected && shown.has(note))
  }

  function chooseSort(sortType: number, sortOrder: number): void {
    order.value = { ...order.value, sortType, sortOrder }
  }

  /** One notice and one reload for all of them. */
  async function restore(targets: readonly StoredNote[]): Promise<void> {
    const refused = await refusedNotes(targets.map(idOf), coreApi.recoverNote)
    if (refused.length) DoneMessage.error('恢复失败')
    else DoneMessage.success('恢复成功')
    if (refused.length === targets.length) return
    await reload()
    await submit()
  }

  function restoreSelected(): Promise<void> {
    const targets = selectedRows.value
    select(() => false)
    return restore(targets)
  }

  let isDeleting = false
  /** The answer to the question; what is refused stays, and can be tried again. */
  async function deleteForGood(): Promise<void> {
    if (isDeleting) return
    isDeleting = true
    await deleteTargets().finally(() => (isDeleting = false))
  }

  async function deleteTargets(): Promise<void> {
    await reload() // another device may have restored some while the question was open
    const here = new Set(notes.value?.map(idOf))
    const targets = deleteTarget.value.map(idOf).filter((id) => here.has(id))
    const refused = await refusedNotes(targets, coreApi.removeNote)
    deleteTarget.value = deleteTarget.value.filter(({ noteId }) => refused.includes(noteId))
    if (!targets.length) return DoneMessage.warning('选中的笔记已不在回收站')
    if (refused.length) return DoneMessage.error('删除失败')
    DoneMessage.success('删除成功')
    await reload()
  }

  async function restoreDropped(payload?: string): Promise<void> {
    if (!payload) return
    const { note, noteIds = [note.noteId], type, dir } = JSON.parse(payload) as DroppedNote
    const refused = await refusedNotes(noteIds, coreApi.recoverNote)
    const restored = noteIds.filter((noteId) => !refused.includes(noteId))
    if (!restored.length) return DoneMessage.error('恢复失败')
    if (type === LIST_TYPE.STAR && !note.isTop) {
      const { code, msg, data } = await coreApi.setNoteTop(note.noteId)
      if (code !== 200) return DoneMessage.error(msg)
      if (data !== undefined) touchNoteUpdateTime(note.noteId, data)
    } else if (dir && !(await moveNotes(restored, dir))) return
    if (refused.length) DoneMessage.error(`${refused.length} 篇笔记没有恢复`)
    else DoneMessage.success('恢复成功')
    void reload()
    await submit()
  }

  const subscriptions = [
    main.onEvent('CLEAR_RECYCLE', () => void reload()),
    ipcClient.listen('open-model-note-file-changed', () => void reload()),
    main.onEvent('RESTORE_NOTE', (payload) => void restoreDropped(payload)),
    // the core answers again
    shell.on('bridge:changed', (_record, { port }) => {
      if (port !== undefined && hasFailed.value) void reload()
    }),
  ]
  bindSyncDoneAction(SYNC_DONE_ACTIONS.NOTE_RECYLE, async () => {
    await reload()
    main.emitEvent('REFRESH_BAR')
  })
  onScopeDispose(() => {
    unBindSyncDoneAction(SYNC_DONE_ACTIONS.NOTE_RECYLE)
    for (const end of subscriptions) end()
  })
  void clearNoteId().then(reload)

  return {
    notes,
    hasFailed,
    order,
    view,
    selectedRows,
    deleteTarget,
    reload,
    selectAll,
    toggle,
    check,
    notesOfCommand,
    chooseType,
    chooseSort,
    restore,
    restoreSelected,
    deleteForGood,
  }
}

const idOf = ({ noteId }: StoredNote): string => noteId
