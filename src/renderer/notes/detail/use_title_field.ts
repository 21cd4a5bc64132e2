import { nextTick, ref, watch } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { decodeName } from '../../shared/note_names.ts'
import { noteListState, setDrag, setNoDrag } from '../state/list_values.ts'
import { patchNote } from '../state/note_changes.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

const OPEN_MS = 50
const TWICE_MS = 100

/** The note's name above the note, and the field that takes its place when it is clicked. */
export function useTitleField(field: { readonly value: HTMLInputElement | null }) {
  const isEditing = ref(false)
  const text = ref('')
  let lastCommit = 0

  watch(
    () => noteListState.activeNoteItem?.noteName,
    (name) => (text.value = decodeName(name)),
    { immediate: true },
  )
  watch(isEditing, (editing) => (editing ? setNoDrag() : setDrag()))
  // another note: what was typed belongs to the one before, and its blur has stored it
  watch(
    () => noteListState.noteId,
    (id, before) => {
      if (!isSameNoteIdentity(id, before)) isEditing.value = false
    },
  )
  listenToPage('mind-container-click', commit)

  function edit(): void {
    if (noteListState.showLock) return
    setTimeout(async () => {
      isEditing.value = true
      await nextTick()
      field.value?.focus()
      field.value?.select()
    }, OPEN_MS)
  }

  async function commit(): Promise<void> {
    const { activeNoteItem } = noteListState
    if (!isEditing.value || !activeNoteItem || Date.now() - lastCommit < TWICE_MS) return
    lastCommit = Date.now()
    const { noteId, createTime = 0 } = activeNoteItem
    const name = text.value.trim() ? text.value : filterTime(createTime)
    const stored = await coreApi.getNoteById(noteId)
    if (stored.code === 200 && decodeName(stored.data?.noteName) !== name) {
      const { code, msg, data: updateTime } = await coreApi.saveComplexNoteName(noteId, name)
      if (code !== 200) return DoneMessage.error(msg)
      appEvent.emit('update_note_info', noteId)
      patchNote(noteId, () => ({ noteName: encodelg(name), ...(updateTime && { updateTime }) }))
    }
    if (document.activeElement !== field.value) isEditing.value = false
  }

  return { isEditing, text, edit, commit }
}
