import { createHash } from 'node:crypto'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import type { SeriesPart } from '../../../../base/schedule/series_overlaps.ts'

const DAY_MS = 86_400_000
/**
 * First the 60 bits that all parts of a series share, with the version 8 that nobody else gives between them; then the
 * day of the cut, counted from 1970.
 */
const PART = /^([\da-f]{8})-([\da-f]{4})-8([\da-f]{3})-[\da-f]{4}-([\da-f]{4})/

/**
 * A new uuid for what a change makes of an event: a further part of a series that is cut on a day, or an occurrence of
 * that day that is moved. All devices and the cloud keep the uuid, so it can tell what was one event; other members would
 * not survive there. It ends in the change's token of 8 digits.
 */
export function partUuid(uuid: string, token: string, isSeries: boolean, day = cutDayOf(uuid)): string {
  const shared = sharedPart(uuid)
  const cut = ((Date.parse(day) || 0) / DAY_MS).toString(16).padStart(4, '0')
  const kind = `${isSeries ? 8 : 9}${token.slice(0, 3)}`
  return `${shared.slice(0, 8)}-${shared.slice(8, 12)}-8${shared.slice(12)}-${kind}-${cut}${token}`
}

/** For an occurrence that was moved out of a series, and repeats from now on. */
export const ownUuid = (uuid: string, token: string): string =>
  createHash('sha256')
    .update(uuid + token)
    .digest('hex')
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-8$4-$5')

/** What was made of an event, or together with it of another one. */
export const partsWith = (event: ScheduleRecord, events: readonly ScheduleRecord[]): SeriesPart[] =>
  relativesOf(event, events).map(partOf)

export function relativesOf(
  { uuid }: Pick<ScheduleRecord, 'uuid'>,
  events: readonly ScheduleRecord[],
): ScheduleRecord[] {
  const shared = sharedPart(uuid)
  return events.filter((event) => sharedPart(event.uuid) === shared)
}

export const partOf = (record: ScheduleRecord): SeriesPart => ({ record, cutDay: cutDayOf(record.uuid) })

/** All that was made of each event that has been cut or moved, deleted ones included. */
export function relatives(events: readonly ScheduleRecord[]): ScheduleRecord[][] {
  if (!events.some(({ uuid, pendingChanges }) => pendingChanges ?? PART.test(uuid))) return []
  return [...Map.groupBy(events, ({ uuid }) => sharedPart(uuid)).values()].filter(
    (group) => group.length > 1 || group[0]?.pendingChanges,
  )
}

function cutDayOf(uuid: string): string {
  const cut = parseInt(PART.exec(uuid)?.[4] ?? '', 16)
  return cut ? new Date(cut * DAY_MS).toISOString().slice(0, 10) : ''
}

const sharedParts = new Map<string, string>()

/** The same for all that was made of an event. */
export function sharedPart(uuid: string): string {
  const known = sharedParts.get(uuid)
  if (known) return known
  const shared = PART.exec(uuid)?.slice(1, 4).join('') ?? createHash('sha256').update(uuid).digest('hex').slice(0, 15)
  sharedParts.set(uuid, shared)
  return shared
}
