import type { StoredNote } from '../../../../base/model/note_model.ts'
import { isNoteDragEvent } from '../../../notes/state/note_list_state.ts'

/** The note that is dropped; nothing for files, text and whatever else other programs let go over the window. */
export function droppedNote(event: DragEvent): StoredNote | undefined {
  if (!isNoteDragEvent(event)) return undefined
  try {
    const note: unknown = JSON.parse(event.dataTransfer?.getData('data') || 'null')
    const isNote = typeof note === 'object' && note !== null && typeof Reflect.get(note, 'noteId') === 'string'
    return isNote ? (note as StoredNote) : undefined
  } catch {
    return undefined // another program's data under our name
  }
}

/** Marks the row under a dragged note, and lets it be dropped there. */
export const noteDropTarget = {
  dragenter(event: DragEvent): void {
    if (isNoteDragEvent(event)) targetOf(event)?.setAttribute('over', '')
  },
  dragover(event: DragEvent): void {
    if (isNoteDragEvent(event)) event.preventDefault()
  },
  dragleave(event: DragEvent): void {
    const target = targetOf(event)
    // the pointer is still over a child of the row
    if (!(event.relatedTarget instanceof Node && target?.contains(event.relatedTarget))) target?.removeAttribute('over')
  },
  drop(event: DragEvent): void {
    targetOf(event)?.removeAttribute('over')
  },
}

const targetOf = (event: DragEvent): Element | null =>
  event.target instanceof Element ? event.target.closest('[allowdrop]') : null
