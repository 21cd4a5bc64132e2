import { createHash } from 'node:crypto'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { firstDayOf, isRuleDay } from '../../../../base/schedule/repeat_rule.ts'
import type { SeriesPart } from '../../../../base/schedule/series_overlaps.ts'
import { shiftDay } from '../../../../base/utils/local_days.ts'

const DAY_MS = 86_400_000
/**
 * First the 60 bits that all that was made of an event share, with the version 8 that nobody else gives between them. The
 * next block tells parts of a series (8) from moved occurrences (9). One that repeats again begins another series: there
 * it is c or d, with the series' own three digits. Last comes the day of the cut, counted from 1970. Earlier versions
 * began that block with 8, 9, a or b by chance.
 */
const PART = /^([\da-f]{8})-([\da-f]{4})-8([\da-f]{3})-(?:[cd]([\da-f]{3})|[\da-f]{4})-([\da-f]{4})/

/**
 * A new uuid for what a change makes of an event: a further part of a series that is cut on a day, or an occurrence of
 * that day that is moved. All devices and the cloud keep the uuid, so it can tell what was one event; other members would
 * not survive there. It ends in the change's token of 8 digits.
 */
export function partUuid(old: ScheduleRecord, token: string, isSeries: boolean, cutDay?: string): string {
  const shared = sharedPart(old.uuid)
  const series = isSeries || cutDay ? ownSeriesOf(old) : seriesOf(old)
  const day = cutDay ?? (isSeries ? '' : cutDayOf(old))
  const cut = ((Date.parse(day) || 0) / DAY_MS).toString(16).padStart(4, '0')
  const kind = series ? `${isSeries ? 'c' : 'd'}${series}` : `${isSeries ? 8 : 9}${token.slice(0, 3)}`
  return `${shared.slice(0, 8)}-${shared.slice(8, 12)}-8${shared.slice(12)}-${kind}-${cut}${token}`
}

/** Tells the series that were made of one event; empty for the first one. */
export const seriesOf = ({ uuid }: ScheduleRecord): string => PART.exec(uuid)?.[4] ?? ''

/** Which series a moved occurrence begins when it repeats again: the same on all computers. */
export function ownSeriesOf(event: ScheduleRecord): string {
  const [series, cutDay] = [seriesOf(event), cutDayOf(event)]
  if (event.repeatDays || !cutDay) return series
  return seriesBegunBy(series, cutDay)
}

const seriesBegunBy = (series: string, cutDay: string): string =>
  createHash('sha256').update(`${series} ${cutDay}`).digest('hex').slice(0, 3)

/** An event with what was made of it. A series has its moved occurrences; each of those is an event of its own. */
export function partsOf(event: ScheduleRecord, events: readonly ScheduleRecord[]): SeriesPart[] {
  const series = ownSeriesOf(event)
  return relativesOf(event, events).flatMap((record) => {
    if (seriesOf(record) === series) return partOf(record)
    return ownSeriesOf(record) === series ? { record, cutDay: '' } : []
  })
}

/** How far from its old day a moved occurrence is looked for. */
const MOST_DAYS = 100

/**
 * The series that were made of moved occurrences of this one, each with the day of that occurrence. Their own digits tell
 * it: the nearest day from which they follow.
 */
export function repeatedOccurrences(series: ScheduleRecord, events: readonly ScheduleRecord[]): SeriesPart[] {
  if (!series.repeatDays) return []
  const others = Map.groupBy(relativesOf(series, events), seriesOf)
  others.delete(seriesOf(series))
  return [...others].flatMap(([digits, records]) => {
    const first = records.map(firstDayOf).toSorted()[0] ?? ''
    const near = Array.from({ length: 2 * MOST_DAYS }, (_, place) => (place % 2 ? -1 : 1) * Math.ceil(place / 2))
    const cutDay = near
      .map((days) => shiftDay(first, days))
      .find((day) => isRuleDay(series.repeatDays, day) && seriesBegunBy(seriesOf(series), day) === digits)
    return cutDay ? records.map((record) => ({ record, cutDay })) : []
  })
}

export function relativesOf(
  { uuid }: Pick<ScheduleRecord, 'uuid'>,
  events: readonly ScheduleRecord[],
): ScheduleRecord[] {
  const shared = sharedPart(uuid)
  return events.filter((event) => sharedPart(event.uuid) === shared)
}

export const partOf = (record: ScheduleRecord): SeriesPart => ({ record, cutDay: cutDayOf(record) })

/** All that was made of each event that has been cut or moved, deleted ones included. */
export function relatives(events: readonly ScheduleRecord[]): ScheduleRecord[][] {
  if (!events.some(({ uuid, pendingChanges }) => pendingChanges ?? PART.test(uuid))) return []
  return [...Map.groupBy(events, ({ uuid }) => sharedPart(uuid)).values()].filter(
    (group) => group.length > 1 || group[0]?.pendingChanges,
  )
}

function cutDayOf({ uuid }: ScheduleRecord): string {
  const cut = parseInt(PART.exec(uuid)?.[5] ?? '', 16)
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
