import { shallowRef } from 'vue'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'

export interface NoteListFilter {
  /** 1 by creation, 2 by change, anything else by name. */
  readonly type: number
  /** 1 newest or last name first, 0 the other way round. */
  readonly order: number
  /** 1 rows beside the open note, 0 cards. */
  readonly show: number
  /** A note kind as a number; 0, -1 and -2 are all, flagged and encrypted notes. */
  readonly noteType: number
  /** Where rows and cards were scrolled to. */
  readonly offsetListInfo: { top?: number }
  readonly offsetCardInfo: { top?: number }
}

/** How the user wants the note list. It outlives the page, but for the places. */
export const listFilter = shallowRef<NoteListFilter>({
  type: 2,
  order: 1,
  show: 1,
  noteType: 0,
  ...fieldsOf(pageStorage.getJson('filterData')),
  offsetListInfo: {},
  offsetCardInfo: {},
})

export function changeListFilter(change: Partial<NoteListFilter>): void {
  listFilter.value = { ...listFilter.value, ...change }
  pageStorage.setJson('filterData', listFilter.value)
}
