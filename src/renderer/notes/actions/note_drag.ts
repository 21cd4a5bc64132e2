import { createApp, h } from 'vue'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { AiSvg, type IconName } from '../../icons/ai_svg.ts'
import { getNoteTypeIcon } from '../../shared/utils/common_utils.ts'
import { decodeName } from '../../shared/note_names.ts'

/** Marks a drag as one of ours; other programs drag texts and files over the window as well. */
const NOTE_DRAG = 'application/x-strivo-note'

export function setNoteDragData(event: DragEvent, item: StoredNote): void {
  event.dataTransfer?.setData('data', JSON.stringify(item))
  event.dataTransfer?.setData(NOTE_DRAG, '1')
}

export function isNoteDragEvent(event: DragEvent): boolean {
  return !!event.dataTransfer?.types.includes(NOTE_DRAG)
}

/** What hangs on the pointer: the note's icon and name. Whoever starts the drag removes it at its end. */
export function createNoteDragIcon(event: DragEvent, item: StoredNote): HTMLElement {
  const icon = document.createElement('div')
  icon.className = 'note-drag-icon'
  const image = h(AiSvg, { name: getNoteTypeIcon(item.type) as IconName })
  createApp({ render: () => [image, h('span', decodeName(item.noteName))] }).mount(icon)
  document.body.append(icon)
  event.dataTransfer?.setDragImage(icon, 0, 0)
  return icon
}
