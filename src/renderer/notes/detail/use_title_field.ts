import { nextTick, onUnmounted, ref, watch } from 'vue'
import { delay } from '../../../base/async.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { beforeWindowEnds } from '../../shared/last_save.ts'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { decodeName } from '../../../base/note_name.ts'
import { queueChanges } from '../open/drafts.ts'
import { noteNames } from '../open/name_drafts.ts'
import { noteListState, setDrag, setNoDrag } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

const OPEN_MS = 50

/** The note's name above the note, and the field that takes its place when it is clicked. */
export function useTitleField(field: { readonly value: HTMLInputElement | null }) {
  const isEditing = ref(false)
  const text = ref('')
  /** The name with which the field opened, or that was last to be stored. Renaming elsewhere replaces nothing typed. */
  let committed = ''

  watch(isEditing, (editing) => (editing ? setNoDrag() : setDrag()))
  // another note: what was typed belongs to the one before, and its blur has stored it
  watch(
    () => noteListState.noteId,
    (id, before) => {
      if (!isSameNoteIdentity(id, before)) isEditing.value = false
    },
  )
  watch(text, (typed) => {
    const { noteId } = noteListState
    if (isEditing.value) noteNames.keepTyped(noteId, typed, committed)
  })
  listenToPage('mind-container-click', commit)
  // a name that was refused at first
  watch(queueChanges, () => document.activeElement !== field.value && commit())
  const commitAtEnd = () => {
    void commit() // the window waits for all drafts
    return true
  }
  onUnmounted(beforeWindowEnds(commitAtEnd))

  async function edit({ detail: clicks }: MouseEvent): Promise<void> {
    if (noteListState.showLock) return
    // after a key that opens it, the first letter may be on its way
    if (clicks) await delay(OPEN_MS)
    text.value = committed = decodeName(noteListState.activeNoteItem?.noteName)
    isEditing.value = true
    await nextTick()
    field.value?.focus()
    field.value?.select()
  }

  /** A name that is not stored yet stays in the field. */
  async function commit(): Promise<void> {
    const { activeNoteItem } = noteListState
    if (!isEditing.value || !activeNoteItem) return
    const { noteId, createTime = 0 } = activeNoteItem
    const name = text.value.trim() ? text.value : filterTime(createTime)
    if (name !== committed) {
      const saved = noteNames.save(noteId, name, committed)
      committed = name
      const { code, msg } = await saved
      if (code !== 200) DoneMessage.error(msg)
    }
    if (!noteNames.isWaiting(noteId) && document.activeElement !== field.value) isEditing.value = false
  }

  return { isEditing, text, edit, commit }
}
