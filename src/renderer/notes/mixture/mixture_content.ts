import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import {
  type MixtureNoteContent,
  type MixturePage,
  PAGE_STATE,
  withUniquePageIds,
} from '../../../base/model/mixture_note_model.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'

/** A note's content with a list of pages that can be relied on. */
export function contentOf(note: NoteJson | null | undefined): MixtureNoteContent {
  const content = fieldsOf(parseJsonOrObject(note?.content))
  const pages = Array.isArray(content['pages']) ? content['pages'].filter(isRecord) : []
  return { ...content, pages: withUniquePageIds(pages as unknown as MixturePage[]) } as unknown as MixtureNoteContent
}

export const isShown = (page: MixturePage): boolean => page.pageState !== PAGE_STATE.HIDDEN

/** The first shown page at or behind the position, else the last shown one. */
export function shownFrom(pages: readonly MixturePage[], position: number): number {
  const next = pages.findIndex((page, place) => place >= position && isShown(page))
  return next >= 0 ? next : Math.max(0, pages.findLastIndex(isShown))
}
