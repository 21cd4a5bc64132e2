import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'

/** The next three runs, in a process with its own time zone. */
function nextRuns(zone: string, from: string, schedule: object): string[] {
  const code = `
    import { computeNextRunAt } from './src/core/capabilities/automation/automation_schedule.ts'
    const task = { enabled: true, trigger: { type: 'time', weekdays: [], ...${JSON.stringify(schedule)} } }
    let at = new Date('${from}').getTime()
    for (let count = 0; count < 3; count++) {
      at = computeNextRunAt(task, at)
      console.log(new Date(at).toString().slice(0, 21))
    }`
  const options = { env: { ...process.env, TZ: zone }, encoding: 'utf8' } as const
  return execFileSync(process.execPath, ['--input-type=module', '-e', code], options).trim().split('\n')
}

test.each([
  [
    'a day whose time has come goes on with the next',
    ['Asia/Shanghai', '2026-04-15T09:00', { scheduleType: 'daily', time: '09:00' }],
    ['Thu Apr 16 2026 09:00', 'Fri Apr 17 2026 09:00', 'Sat Apr 18 2026 09:00'],
  ],
  [
    'a week, from its last day to the first',
    ['Asia/Shanghai', '2026-04-19T10:00', { scheduleType: 'weekly', time: '09:00', weekdays: [1, 7] }],
    ['Mon Apr 20 2026 09:00', 'Sun Apr 26 2026 09:00', 'Mon Apr 27 2026 09:00'],
  ],
  [
    'summer time begins: the hour stays, and the one that is leapt over comes once',
    ['Europe/Berlin', '2026-03-28T02:30', { scheduleType: 'daily', time: '02:30' }],
    ['Sun Mar 29 2026 03:30', 'Mon Mar 30 2026 02:30', 'Tue Mar 31 2026 02:30'],
  ],
  [
    'summer time ends: the doubled hour comes once',
    ['Europe/Berlin', '2026-10-24T02:30', { scheduleType: 'daily', time: '02:30' }],
    ['Sun Oct 25 2026 02:30', 'Mon Oct 26 2026 02:30', 'Tue Oct 27 2026 02:30'],
  ],
] as const)('%s', (_case, [zone, from, schedule], runs) => {
  expect(nextRuns(zone, from, schedule)).toEqual(runs)
})
