import { expect, test } from 'vitest'
import { timeOn } from '../../base/utils/local_days.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { createReminderPoll } from './reminder_poll.ts'

const at = (minute: string) => timeOn('2026-03-02', minute) + 30_000

test.each([
  ['polled twice', ['10:00', '10:00', '10:01'], 0, 1],
  ['never polled', ['09:59', '10:01'], 0, 1],
  ['refused at first', ['10:00', '10:01', '10:02'], 2, 1],
  ['slept through for hours', ['09:59', '14:00'], 0, 0],
])('a reminder whose minute is %s', async (_case, polls, refusals, shown) => {
  fakeBridge.reset()
  localStorage.clear()
  let calls = 0
  // a series that is cut meanwhile goes on as another event
  const ask = async (_day: string, minute: string) =>
    (calls += 1) <= refusals
      ? { code: 500 }
      : { code: 200, data: minute === '10:00' ? [{ id: calls, series: 'a' }] : [] }
  const poll = createReminderPoll('schedule', ask, at('09:59'))
  for (const minute of polls) await poll(at(minute))
  // the program is started anew
  if (shown) await createReminderPoll('schedule', ask, at('10:00'))(at('10:00'))
  expect(fakeBridge.sentOn('show-msg')).toHaveLength(shown)
})
