import { fieldsOf } from './is_record.ts'
import { parseJson } from './read_values.ts'
import { stringifyQuery } from './utils/query_text.ts'

/** The main window shows this many notes before it has the whole list: ten thousand are some 10 MB. */
export const FIRST_NOTES = 60

export const FIRST_FOLDERS_PATH = '/dir/list?'

/** Page storage keeps here how the user wants the note list. */
export const LIST_FILTER_KEY = 'filterData'
export const USUAL_ORDER = { type: 2, order: 1 }

/** What the page asks the core for the first notes; its bridge has asked for the same before. */
export const firstNotesQuery = <T>(orderType: T, ascType: T) => ({ orderType, ascType, count: FIRST_NOTES })

/** The request that a main window will begin with, by what page storage holds of its list. */
export function firstNotesPath(storedFilter: string | null): string {
  const { type, order } = { ...USUAL_ORDER, ...fieldsOf(parseJson(storedFilter ?? undefined)) }
  return `/list/list?${stringifyQuery(firstNotesQuery(type, order))}`
}
