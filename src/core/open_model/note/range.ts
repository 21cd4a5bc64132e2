/** Which notes a request reaches by their age. Pure, since the thread of the index applies the same rules. */
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { OpenModelNoteItem, OpenModelNoteTimeRange } from '../../../base/open_model_routes.ts'

export const CLI_NOTE_OUT_OF_RANGE_MESSAGE = '当前笔记已超出可处理时间范围'

/** The command line's range of days, as it holds for one request. */
export interface OpenModelNoteCliAccessContext {
  readonly enabled: boolean
  readonly userId: string
  readonly now: number
  readonly rangeDays?: number
  /** Notes created earlier are out of range. */
  readonly cutoff?: number
}

export const NO_CLI_RANGE: OpenModelNoteCliAccessContext = { enabled: false, userId: '', now: 0 }

export const toTime = (value: unknown): number => Number(value) || 0

export function isCreatedInTimeRange(
  { createTime }: Pick<StoredNote, 'createTime'>,
  { startTime = -Infinity, endTime = Infinity }: OpenModelNoteTimeRange,
): boolean {
  return toTime(createTime) >= startTime && toTime(createTime) <= endTime
}

export function isOpenModelNoteOutOfCliRange(createTime: unknown, context: OpenModelNoteCliAccessContext): boolean {
  return context.enabled && context.cutoff !== undefined && Number(createTime ?? Number.NaN) < context.cutoff
}

/** Of a note out of range only the name is shown. */
export function restrictOpenModelNoteItem(
  item: OpenModelNoteItem,
  { createTime }: Pick<StoredNote, 'createTime'>,
  context: OpenModelNoteCliAccessContext,
): OpenModelNoteItem {
  if (!isOpenModelNoteOutOfCliRange(createTime, context)) return item
  const { matchSnippet: _snippet, matchSource, ...shown } = item
  return {
    ...shown,
    ...(matchSource === 'title' ? { matchSource } : {}),
    summary: '',
    isOutOfRange: true,
    accessStatus: 'out-of-range',
    accessMessage: CLI_NOTE_OUT_OF_RANGE_MESSAGE,
  }
}
