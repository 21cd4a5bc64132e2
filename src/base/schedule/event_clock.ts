/**
 * The clock by which an event was made. A trip leaves it where it is: at its instant, and a series on the weekdays of
 * its own place. Clock readings are the ms at which UTC would show the same date and time.
 */
import type { ScheduleRecord } from '../model/schedule_model.ts'

export interface Clock {
  readonly read: (time: number) => number
  /** The instant of a reading; of two the first. What a change of the clocks skips comes as much later. */
  readonly timeOf: (reading: number) => number
}

type Made = Pick<ScheduleRecord, 'startTime'> & Partial<Pick<ScheduleRecord, 'startTimeStr' | 'timeZone'>>

export const DAY_MS = 86_400_000
const QUARTER_MS = 900_000
const WRITTEN = /^(\d{4}-\d{2}-\d{2})[ T](\d{2}:\d{2}(?::\d{2})?)$/

export const HERE: Clock = {
  read: (time) => time - new Date(time).getTimezoneOffset() * 60_000,
  timeOf: (reading) => {
    const date = new Date(reading)
    const midnight = new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate())
    const [hours, minutes] = [date.getUTCHours(), date.getUTCMinutes()]
    return midnight.setHours(hours, minutes, date.getUTCSeconds(), date.getUTCMilliseconds())
  },
}

const [winter, summer] = [new Date(Date.UTC(2026, 0, 9)), new Date(Date.UTC(2026, 6, 9))]
/** In Chromium the hours and days of a `Date` that is kept miss every other change of the zone, its offset does not. */
const marker = (): number => winter.getTimezoneOffset() * 10_000 + summer.getTimezoneOffset()

/** Works out once for each record what holds until the computer comes to another time zone. */
export function oncePerTimeZone<K extends object, V>(work: (key: K) => V): (key: K) => V {
  let values = new WeakMap<K, { readonly value: V }>()
  let zone = marker()
  return (key) => {
    if (zone !== marker()) [values, zone] = [new WeakMap(), marker()]
    let known = values.get(key)
    if (!known) values.set(key, (known = { value: work(key) }))
    return known.value
  }
}

const zoneOf = oncePerTimeZone((_here: object) => new Intl.DateTimeFormat().resolvedOptions().timeZone)
export const timeZoneHere = (): string => zoneOf(HERE)

/**
 * Notebooks and older records name no zone, but write the start as their clock showed it. A zone that contradicts it is
 * left from before a change elsewhere.
 */
export const clockOf = oncePerTimeZone(({ startTime, startTimeStr = '', timeZone }: Made): Clock => {
  const [, day, minute] = WRITTEN.exec(startTimeStr) ?? []
  const offset = day ? Date.parse(`${day}T${minute}Z`) - Math.floor(startTime / 1000) * 1000 : Number.NaN
  if (offset % QUARTER_MS || Math.abs(offset) > 14 * 3_600_000 || Number.isNaN(offset)) return HERE
  const isRight = (clock: Clock | undefined): clock is Clock => clock?.read(startTime) === startTime + offset
  const named = timeZone && timeZone !== timeZoneHere() ? clockOfZone(timeZone) : undefined
  return [named, HERE].find(isRight) ?? clockWith(() => offset)
})

const zones = new Map<string, Clock | undefined>()

function clockOfZone(timeZone: string): Clock | undefined {
  if (!zones.has(timeZone)) zones.set(timeZone, makeClock(timeZone))
  return zones.get(timeZone)
}

function makeClock(timeZone: string): Clock | undefined {
  try {
    const format = new Intl.DateTimeFormat('sv', { timeZone, dateStyle: 'short', timeStyle: 'medium' })
    const offsetAt = (time: number) => Date.parse(`${format.format(time).replace(' ', 'T')}Z`) - time
    const byDay = new Map<number, number>()
    const atStartOf = (day: number) => {
      let offset = byDay.get(day)
      if (offset === undefined) byDay.set(day, (offset = offsetAt(day * DAY_MS)))
      return offset
    }
    // To write a time out takes long, and the clocks change on two days of a year.
    return clockWith((time) => {
      const day = Math.floor(time / DAY_MS)
      const offset = atStartOf(day)
      return offset === atStartOf(day + 1) ? offset : offsetAt(Math.floor(time / 1000) * 1000)
    })
  } catch {
    return undefined // a name that this computer does not know
  }
}

function clockWith(offsetAt: (time: number) => number): Clock {
  return {
    read: (time) => time + offsetAt(time),
    timeOf: (reading) => {
      const [before, after] = [offsetAt(reading - DAY_MS), offsetAt(reading + DAY_MS)]
      const isAfter = offsetAt(reading - before) !== before && offsetAt(reading - after) === after
      return reading - (isAfter ? after : before)
    },
  }
}

const dayTexts = new Map<number, string>()

/** "YYYY-MM-DD" of a reading. Events share most of their days, so each text is made once. */
export function dayOfReading(reading: number): string {
  const day = Math.floor(reading / DAY_MS)
  let text = dayTexts.get(day)
  if (text === undefined)
    dayTexts.set(day, (text = Number.isNaN(day) ? '' : new Date(day * DAY_MS).toISOString().slice(0, 10)))
  return text
}

/** "YYYY-MM-DD HH:mm:ss" */
export const textOfReading = (reading: number): string =>
  Number.isNaN(reading) ? '' : new Date(reading).toISOString().slice(0, 19).replace('T', ' ')

/** Whole days keep their date everywhere. */
export const isWholeDays = ({ configTime }: Partial<ScheduleRecord>): boolean => configTime === false
