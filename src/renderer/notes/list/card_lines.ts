import type { StoredNote } from '../../../base/model/note_model.ts'
import type { NoteGroup } from './time_labels.ts'

export const CARD_WIDTH = 215
export const CARD_GAP = 16
const TITLE_HEIGHT = 40
const CARD_HEIGHT = 286
const GROUP_GAP = 28

/** One line of the grid: a group's title, or as many cards as stand side by side. */
export interface CardLine {
  readonly key: string
  readonly height: number
  readonly title?: string
  readonly notes: readonly StoredNote[]
}

export function cardLines(groups: readonly NoteGroup[], columns: number): CardLine[] {
  return groups.flatMap(({ title, notes }) => {
    const lines: CardLine[] = [{ key: title, height: TITLE_HEIGHT, title, notes: [] }]
    for (let start = 0; start < notes.length; start += columns) {
      const isLast = start + columns >= notes.length
      const height = CARD_HEIGHT + (isLast ? GROUP_GAP : CARD_GAP)
      lines.push({ key: `${title} ${start}`, height, notes: notes.slice(start, start + columns) })
    }
    return lines
  })
}
