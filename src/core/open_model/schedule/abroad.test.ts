import { afterEach, expect, test, vi } from 'vitest'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import { planEventDeletion, planEventEdit, timeFields } from '../../../base/schedule/event_changes.ts'
import { occurrenceOn, ruleDaysOn } from '../../../base/schedule/repeat_rule.ts'
import { endOfDay, localDay, localMinute, shiftDay, timeOn } from '../../../base/utils/local_days.ts'
import { readEventUpdate, ruleDayOn } from './event_update.ts'
import { mapEventItem } from './items.ts'

afterEach(() => vi.unstubAllEnvs())

const ZONES = ['Asia/Shanghai', 'America/New_York', 'Asia/Kolkata', 'Pacific/Apia', 'UTC']
/** New York changes its clocks on 8 March, Apia has stopped doing so. */
const DAYS = Array.from({ length: 50 }, (_, place) => shiftDay('2026-02-20', place))

/** Mondays, until the last one of March. */
function weekly(from: string, to: string, more: object = {}): ScheduleRecord {
  const times = timeFields({ start: timeOn('2026-03-02', from), end: timeOn('2026-03-02', to) })
  const lead = { advanceTime: 900_000, hasScheduleTime: true, allDayAdvTime: 900 }
  const rule = { repeatDays: '1', repeatStartTime: times.startTime, repeatEndTime: endOfDay(timeOn('2026-03-30')) }
  return { id: 1, uuid: 'a', delFlag: 0, title: '例会', configTime: true, ...lead, ...times, ...rule, ...more }
}

const SERIES: readonly [string, () => ScheduleRecord][] = [
  ['in the morning', () => weekly('08:00', '09:30')],
  ['past midnight', () => weekly('23:30', '24:30')],
  ['of two whole days', () => weekly('00:00', '47:59', { configTime: false, advanceTime: -32_400_000 })],
]

/** Start and length of each occurrence, here. */
const seen = (records: readonly ScheduleRecord[]): string[] =>
  DAYS.flatMap((day) =>
    records.flatMap((record) =>
      ruleDaysOn(record, day).map((own) => {
        const { start, end } = occurrenceOn(record, own)
        return `${new Date(start).toISOString()} ${(end - start) / 60_000}`
      }),
    ),
  )

function carriedOut(old: ScheduleRecord, plan: ReturnType<typeof planEventEdit>): ScheduleRecord[] {
  const kept = plan?.update ? [{ ...old, ...plan.update }] : []
  return [...kept, ...(plan?.create ?? []).map((fields) => ({ ...fields, id: 2, uuid: 'b', delFlag: 0 }))]
}

const localTime = (time: number): string => `${localDay(time)} ${localMinute(time)}`

test.each(
  ZONES.flatMap((home) => ZONES.flatMap((here) => SERIES.map(([when, make]) => [when, home, here, make] as const))),
)('a meeting %s in %s stays where it is, whatever else a tool in %s changes', (_when, home, here, make) => {
  vi.stubEnv('TZ', home)
  const event = make()
  const atHome = seen([event])
  vi.stubEnv('TZ', here)
  const before = seen([event])
  const day = localDay(Date.parse(before[2]?.split(' ')[0] ?? ''))
  const edited = (payload: object) => carriedOut(event, planEventEdit(event, readEventUpdate(event, { ...payload }), 0))
  const item = mapEventItem(event)
  const { start: startTime, end: endTime } = occurrenceOn(event, '2026-03-23')
  const handedBack: object[] = [
    item,
    { endTime: item.endTime },
    { startTime: localTime(item.startTime), endTime: localTime(item.endTime) },
    { startTime, endTime, updateScope: 'all' },
    { repeatDays: item.repeatDays, repeatEndTime: item.repeatEndTime, updateScope: 'one', occurrenceDay: day },
  ]
  expect(handedBack.map((payload) => readEventUpdate(event, { ...payload }).fields)).toEqual(handedBack.map(() => ({})))
  const renamed = [edited({ title: '周会' }), edited({ title: '周会', updateScope: 'future', occurrenceDay: day })]
  const cancelled = carriedOut(event, planEventDeletion(event, ruleDayOn(event, day), false))
  const ended = edited({ repeatEndTime: day })
  expect([...renamed, cancelled, ended].map(seen)).toEqual([before, before, before.toSpliced(2, 1), before.slice(0, 3)])
  vi.stubEnv('TZ', home)
  expect([...renamed, cancelled, ended].map(seen)).toEqual([atHome, atHome, atHome.toSpliced(2, 1), atHome.slice(0, 3)])
})
