import { isNoteDragEvent } from '../../../notes/state/note_list_state.ts'

/** Marks the row under a dragged note, and lets it be dropped there. */
export const noteDropTarget = {
  dragenter(event: DragEvent): void {
    if (!isNoteDragEvent(event)) return
    event.preventDefault() // or a drop right after it is refused
    targetOf(event)?.setAttribute('over', '')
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
