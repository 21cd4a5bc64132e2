import { createApp, h } from 'vue'
import { isRecord } from '../../../base/is_record.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { AiSvg, type IconName } from '../../icons/ai_svg.ts'
import { getNoteTypeIcon } from '../../shared/utils/common_utils.ts'
import { decodeName } from '../../../base/note_name.ts'

/** Marks a drag as one of ours, since other programs drag texts and files over the window as well. */
const NOTE_DRAG = 'application/x-strivo-note'
/** The ids of all its notes. */
const NOTE_IDS = 'application/x-strivo-note-ids'

/** `items` are all that move, among them the one that is held. */
export function setNoteDragData(event: DragEvent, item: StoredNote, items: readonly StoredNote[] = [item]): void {
  event.dataTransfer?.setData('data', JSON.stringify(item))
  event.dataTransfer?.setData(NOTE_DRAG, '1')
  event.dataTransfer?.setData(NOTE_IDS, JSON.stringify(items.map(({ noteId }) => noteId)))
}

export function isNoteDragEvent(event: DragEvent): boolean {
  return !!event.dataTransfer?.types.includes(NOTE_DRAG)
}

/** The notes that are dropped, the held one first. Undefined for whatever else other programs let go over the window. */
export function droppedNotes(event: DragEvent): { note: StoredNote; noteIds: string[] } | undefined {
  if (!isNoteDragEvent(event)) return undefined
  const note = parsed(event.dataTransfer?.getData('data'))
  if (!isRecord(note) || typeof note['noteId'] !== 'string') return undefined
  const others = parsed(event.dataTransfer?.getData(NOTE_IDS))
  const noteIds = Array.isArray(others) ? others.filter((id): id is string => typeof id === 'string') : []
  return { note: note as unknown as StoredNote, noteIds: [...new Set([note['noteId'], ...noteIds])] }
}

/** Another program's data under our names may be anything. */
function parsed(text = ''): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** What hangs on the pointer: the note's icon and name, or how many they are. Whoever starts the drag removes it. */
export function createNoteDragIcon(event: DragEvent, item: StoredNote, count = 1): HTMLElement {
  const icon = document.createElement('div')
  icon.className = 'note-drag-icon'
  const image = h(AiSvg, { name: getNoteTypeIcon(item.type) as IconName })
  createApp({ render: () => [image, h('span', count > 1 ? `${count} 篇笔记` : decodeName(item.noteName))] }).mount(icon)
  document.body.append(icon)
  event.dataTransfer?.setDragImage(icon, 0, 0)
  return icon
}
