import { caretBox } from '../behaviour/selection.ts'
import type { NoteEditor } from '../types.ts'
import type { MenuPlace } from './floating_menu.ts'

/** A box of the note's frame as it lies on the page. */
export function onPage(editor: NoteEditor, box: DOMRect): DOMRect {
  const frame = editor.iframeElement?.getBoundingClientRect()
  return new DOMRect(box.x + (frame?.x ?? 0), box.y + (frame?.y ?? 0), box.width, box.height)
}

/** The place of the caret, from which a menu hangs. */
export function caretPlace(editor: NoteEditor): MenuPlace {
  const box = onPage(editor, caretBox(editor))
  return { x: box.x, top: box.top, bottom: box.bottom }
}

/** The scale at which a notebook's page is shown. */
export const zoomOf = (editor: NoteEditor): number =>
  Number(editor.getBody().style.getPropertyValue('--zoom-scale')) || 1

export function mayEdit(editor: NoteEditor): boolean {
  return !editor.removed && !editor.mode.isReadOnly() && editor.getBody().isContentEditable
}
