import { nextTick, onUnmounted, ref, watch } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { beforeWindowEnds } from '../../shared/last_save.ts'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { decodeName } from '../../shared/note_names.ts'
import { noteListState, setDrag, setNoDrag } from '../state/list_values.ts'
import { patchNote } from '../state/note_changes.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

const OPEN_MS = 50

/** The note's name above the note, and the field that takes its place when it is clicked. */
export function useTitleField(field: { readonly value: HTMLInputElement | null }) {
  const isEditing = ref(false)
  const text = ref('')
  /** As it was when the field opened. What is typed is not replaced when the note is renamed elsewhere. */
  let nameBefore = ''
  let storing: Promise<boolean> | undefined

  watch(isEditing, (editing) => (editing ? setNoDrag() : setDrag()))
  // another note: what was typed belongs to the one before, and its blur has stored it
  watch(
    () => noteListState.noteId,
    (id, before) => {
      if (!isSameNoteIdentity(id, before)) isEditing.value = false
    },
  )
  listenToPage('mind-container-click', commit)
  onUnmounted(beforeWindowEnds(commit))

  function edit(): void {
    if (noteListState.showLock) return
    setTimeout(async () => {
      text.value = nameBefore = decodeName(noteListState.activeNoteItem?.noteName)
      isEditing.value = true
      await nextTick()
      field.value?.focus()
      field.value?.select()
    }, OPEN_MS)
  }

  /** Answers whether the name is stored. One that is not stays in the field. */
  async function commit(): Promise<boolean> {
    const { activeNoteItem } = noteListState
    if (!isEditing.value || !activeNoteItem) return storing ?? true
    storing ??= store(activeNoteItem).finally(() => (storing = undefined))
    return storing
  }

  async function store({ noteId, createTime = 0 }: StoredNote): Promise<boolean> {
    const name = text.value.trim() ? text.value : filterTime(createTime)
    if (name !== nameBefore) {
      const { code, msg, data: updateTime } = await coreApi.saveComplexNoteName(noteId, name)
      if (code !== 200) {
        DoneMessage.error(msg)
        return false
      }
      nameBefore = name
      appEvent.emit('update_note_info', noteId)
      patchNote(noteId, () => ({ noteName: encodelg(name), ...(updateTime && { updateTime }) }))
    }
    if (document.activeElement !== field.value) isEditing.value = false
    return true
  }

  return { isEditing, text, edit, commit }
}
