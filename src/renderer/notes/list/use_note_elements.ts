import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { createNoteDragIcon, setNoteDragData } from '../actions/note_drag.ts'
import { listClick } from '../actions/list_click.ts'
import { filteredNoteList } from '../state/list_order.ts'
import { noteListState } from '../state/list_values.ts'
import { notesOfCommand, takeModifiers } from '../state/selection.ts'

/**
 * What rows and cards have in common for mouse and keyboard. Their container listens for all of them: with listeners of
 * their own, all would be drawn anew at each step of scrolling.
 */
export function useNoteElements() {
  let icon: HTMLElement | undefined
  return {
    contextmenu(event: MouseEvent): void {
      event.preventDefault()
      takeModifiers(event)
      const note = noteOf(event)
      if (note) appEvent.emit('openContextMenu', note)
    },
    keydown(event: KeyboardEvent): void {
      const note = noteOf(event)
      if (note && event.key === 'Enter' && event.target === elementOf(event)) void listClick(note, true)
    },
    dragstart(event: DragEvent): void {
      const note = noteOf(event)
      if (!note) return
      const notes = notesOfCommand(note)
      setNoteDragData(event, note, notes)
      elementOf(event)?.classList.add('dragging')
      icon = createNoteDragIcon(event, note, notes.length)
      noteListState.dragItem = { disabledOrder: true }
    },
    dragend(event: DragEvent): void {
      elementOf(event)?.classList.remove('dragging')
      icon?.remove()
    },
  }
}

/** The note whose row or card the event happened in. */
export function noteOf(event: Event): StoredNote | undefined {
  const noteId = elementOf(event)?.dataset['noteId']
  return noteId ? filteredNoteList.value.find((note) => note.noteId === noteId) : undefined
}

function elementOf({ target }: Event): HTMLElement | undefined {
  return (target instanceof Element && target.closest<HTMLElement>('[data-note-id]')) || undefined
}
