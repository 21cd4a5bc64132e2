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
    mousedown(): void {
      noteListState.dragItem = {}
    },
    contextmenu(event: MouseEvent): void {
      event.preventDefault()
      takeModifiers(event)
      const note = noteOf(event)
      if (note) appEvent.emit('openContextMenu', note)
    },
    keydown(event: KeyboardEvent): void {
      const element = elementOf(event)
      if (!element || event.target !== element) return
      // the browser would mark every word of the window, and of each note that is opened next
      if (event.key.toLowerCase() === 'a' && (event.ctrlKey || event.metaKey)) return event.preventDefault()
      const note = noteOf(event)
      if (event.key === 'Enter' && note) void listClick(note, true)
      else moveByKey(event, element)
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

const STEPS: Readonly<Record<string, 1 | -1>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

/** The arrows lead from note to note; Tab leaves the list, however long it is. */
function moveByKey(event: KeyboardEvent, element: HTMLElement): void {
  const { currentTarget, key, shiftKey } = event
  if (!(currentTarget instanceof Element)) return
  const drawn = [...currentTarget.querySelectorAll<HTMLElement>('[data-note-id]')]
  const step = STEPS[key]
  if (step) {
    event.preventDefault()
    drawn[drawn.indexOf(element) + step]?.focus()
  }
  // from there the browser goes on to what follows the list, or stands before it
  if (key === 'Tab') drawn.at(shiftKey ? 0 : -1)?.focus({ preventScroll: true })
}

/** The note whose row or card the event happened in. */
export function noteOf(event: Event): StoredNote | undefined {
  const noteId = elementOf(event)?.dataset['noteId']
  return noteId ? filteredNoteList.value.find((note) => note.noteId === noteId) : undefined
}

function elementOf({ target }: Event): HTMLElement | undefined {
  return (target instanceof Element && target.closest<HTMLElement>('[data-note-id]')) || undefined
}
