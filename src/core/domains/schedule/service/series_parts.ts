import { createHash, randomUUID } from 'node:crypto'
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
 * not survive there.
 */
export function partUuid(uuid: string, day = cutDayOf(uuid)): string {
  const shared = sharedPart(uuid)
  const own = randomUUID().slice('00000000-0000-4000-'.length)
  const cut = ((Date.parse(day) || 0) / DAY_MS).toString(16).padStart(4, '0')
  return `${shared.slice(0, 8)}-${shared.slice(8, 12)}-8${shared.slice(12)}-${own.replace(/-..../, `-${cut}`)}`
}

/** What was made of an event, or together with it of another one. */
export function partsWith({ uuid }: ScheduleRecord, events: readonly ScheduleRecord[]): SeriesPart[] {
  const shared = sharedPart(uuid)
  return events.filter((event) => sharedPart(event.uuid) === shared).map(partOf)
}

export const partOf = (record: ScheduleRecord): SeriesPart => ({ record, cutDay: cutDayOf(record.uuid) })

/** The parts of every series that has been cut. */
export function cutSeries(events: readonly ScheduleRecord[]): SeriesPart[][] {
  const series = events.filter((event) => event.repeatDays)
  if (!series.some(({ uuid }) => PART.test(uuid))) return []
  return [...Map.groupBy(series.map(partOf), ({ record }) => sharedPart(record.uuid)).values()].filter(
    (group) => group.length > 1,
  )
}

function cutDayOf(uuid: string): string {
  const cut = parseInt(PART.exec(uuid)?.[4] ?? '', 16)
  return cut ? new Date(cut * DAY_MS).toISOString().slice(0, 10) : ''
}

/** The same for all that was made of an event. */
export const sharedPart = (uuid: string): string =>
  PART.exec(uuid)?.slice(1, 4).join('') ?? createHash('sha256').update(uuid).digest('hex').slice(0, 15)
