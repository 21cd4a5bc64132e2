import type { BookRecord } from '../../../base/model/book_model.ts'
import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'

/** The kinds in which a search answers. */
export const HIT = { NOTE: 0, THING: 1, NIMBLE: 2, SCHEDULE: 3, BOOK: 4 } as const

interface HitItems {
  [HIT.NOTE]: StoredNote
  [HIT.THING]: ThingsRecord
  [HIT.NIMBLE]: NimbleRecord & Pick<StoredNote, 'noteName'>
  [HIT.SCHEDULE]: ScheduleRecord
  [HIT.BOOK]: BookRecord
}
export type HitKind = keyof HitItems

export type HitOf<K extends HitKind> = K extends HitKind
  ? {
      readonly type: K
      readonly item: HitItems[K]
      /** Where the text of a note holds the keyword. */
      readonly searchSummary?: string
    }
  : never
export type SearchHit = HitOf<HitKind>

export const isSearchHit = (value: unknown): value is SearchHit =>
  typeof value === 'object' &&
  value !== null &&
  Object.values<unknown>(HIT).includes(Reflect.get(value, 'type')) &&
  !!Reflect.get(value, 'item')

export const RESULT_TABS = [
  { name: 'all', label: '全部', kinds: [HIT.NOTE, HIT.SCHEDULE, HIT.THING, HIT.NIMBLE, HIT.BOOK], empty: '' },
  { name: 'note', label: '笔记', kinds: [HIT.NOTE], empty: '暂无笔记' },
  { name: 'calendar', label: '日程', kinds: [HIT.SCHEDULE, HIT.THING, HIT.NIMBLE], empty: '暂无日程' },
  { name: 'book', label: '阅读', kinds: [HIT.BOOK], empty: '暂无书籍/文档' },
] as const
export type ResultTab = (typeof RESULT_TABS)[number]

/** Nothing chosen lets everything through. */
export interface FilterCondition {
  readonly folders: readonly string[]
  /** `NOTE_TYPE` codes. */
  readonly noteTypes: readonly string[]
}

/** The hits of a tab, kind after kind, each in the order in which they were found. */
export function hitsOfTab(hits: readonly SearchHit[], tab: ResultTab, condition: FilterCondition): SearchHit[] {
  const shown = tab.name === 'note' ? hits.filter((hit) => passes(hit, condition)) : hits
  return tab.kinds.flatMap((kind) => shown.filter(({ type }) => type === kind))
}

function passes(hit: SearchHit, { folders, noteTypes }: FilterCondition): boolean {
  if (hit.type !== HIT.NOTE) return true
  const { dir, type } = hit.item
  const isInFolder = !folders.length || folders.includes(dir || '0')
  return isInFolder && (!noteTypes.length || noteTypes.includes(String(type)))
}
