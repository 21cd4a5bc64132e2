import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'

/** Evaluates expressions over the module in a process that lives in another time zone at another time. */
function evaluate(zone: string, now: string, expressions: string[]): unknown {
  const script = `
    const { mock } = await import('node:test')
    mock.timers.enable({ apis: ['Date'], now: new Date('${now}') })
    const t = await import('${new URL('time_utils.ts', import.meta.url).href}')
    const at = (text) => new Date(text).getTime()
    process.stdout.write(JSON.stringify([${expressions.join(', ')}]))`
  const options = { env: { TZ: zone }, encoding: 'utf8' } as const
  return JSON.parse(execFileSync(process.execPath, ['--input-type=module', '-e', script], options))
}

test.each([
  [
    'Asia/Shanghai',
    {
      't.filterTime(0)': '1970-01-01 08:00:00',
      't.filterTime(NaN)': 'Invalid date',
      't.filterUTCTime("2025-01-01T08:00:00+08:00")': '2025-01-01 00:00:00',
      't.getTimeByTimeZone(5)': 5,
      't.getTimezoneOffset()': -28_800_000,
      // These two turn at midnight UTC, which is 08:00 here.
      't.filterCustomTime(at("2025-01-15T07:00+08:00"))': '01-15',
      't.filterCustomTime(at("2025-01-15T09:00+08:00"))': '09:00',
      't.formatYMDtime(at("2025-01-01T07:00+08:00"))': '2025-01-01',
      't.setConditionTime(0)': '00:00',
      't.setConditionTime(at("2025-01-15T00:10+08:00"))': '00:10',
      't.setConditionTime(at("2025-01-14T23:50+08:00"))': '01月14日 23:50',
      't.setConditionTime(at("2025-01-14T20:00+08:00"))': '昨天20:00',
      't.setConditionTime(at("2024-12-31T20:00+08:00"))': '2024年12月31日 20:00',
      't.setConditionDate(at("2025-01-15T00:10+08:00"))': '今天',
      't.formatTimestamp(at("2025-01-15T00:10+08:00"))': '00:10:00',
      't.getTodyDate()': '01月15日 周三',
      't.getWeekDaysList(at("2025-01-01T12:00+08:00")).map(t.filterTime)': [
        '2024-12-30 00:00:00',
        '2025-01-05 00:00:00',
      ],
      '[1, 5, 6].map((day) => t.getWeekOfYear(new Date(2025, 0, day)))': [1, 1, 2],
      't.parseLocalDateTimeTimestamp("2025-01-15 08:30")': Date.parse('2025-01-15T00:30Z'),
      't.parseLocalDateTimeTimestamp("2025-1-15 08:30") ?? "none"': 'none',
      't.parseLocalDateTimeTimestamp("2025-02-30 08:30") ?? "none"': 'none',
      't.filterTime(t.parseLocalDateTimeHm("2025/1/5 8:05:59 (Mon)"))': '2025-01-05 08:05:00',
    },
  ],
  [
    'America/New_York',
    {
      't.filterTime(0)': '1969-12-31 19:00:00',
      't.getTimeByTimeZone(0)': 13 * 3_600_000,
      // Clocks go forward on 9 March: that day has 23 hours.
      't.getWeekOfYear(new Date(2025, 2, 31))': 14,
      't.filterTime(t.getStartAndEndOfWeek(2025, 14).start)': '2025-03-31 00:00:00',
    },
  ],
])('times follow the local zone: %s', (zone, cases) => {
  expect(evaluate(zone, '2025-01-15T12:00:00+08:00', Object.keys(cases))).toEqual(Object.values(cases))
})

test('lengths show hours only when needed or asked for', async () => {
  const { formatTime, recordTimeFormat } = await import('./time_utils.ts')
  expect([recordTimeFormat(65), recordTimeFormat('3725.9'), recordTimeFormat(5, true)]).toEqual([
    '01:05',
    '01:02:05',
    '00:00:05',
  ])
  expect([formatTime(65_000), formatTime(3_600_000)]).toEqual(['01:05', '01:00:00'])
})
