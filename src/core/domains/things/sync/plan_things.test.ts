import { expect, test } from 'vitest'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { ThingsRecord } from '../../../../base/model/things_model.ts'
import { reminderFields } from '../../../../base/schedule/reminders.ts'
import { localDay, localMinute, timeOn } from '../../../../base/utils/local_days.ts'
import { changedHere } from '../../../platform/dao/own_changes.ts'
import { mergeThing } from './plan_things.ts'

const dueOn = (day: string, minute?: string, reminder = minute ? 900_000 : 900) => {
  const expireTime = timeOn(day, minute)
  return { expireTime, ...reminderFields(expireTime, !minute, reminder) }
}
const described = ({ expireTime, configTime, advanceTime, allDayAdvTime }: ThingsRecord) =>
  expireTime
    ? `${localDay(expireTime)} ${configTime ? `${localMinute(expireTime)} ${advanceTime}` : allDayAdvTime}`
    : `none ${configTime}`

test.each([
  [
    'another day and an hour',
    dueOn('2026-12-31'),
    '2027-01-02',
    dueOn('2026-12-31', '15:00'),
    '2027-01-02 15:00 900000',
  ],
  ['another day and no hour', dueOn('2026-12-31', '15:00'), '2027-01-02', dueOn('2026-12-31'), '2027-01-02 900'],
  ['no date and an hour', dueOn('2026-12-31'), '', dueOn('2026-12-31', '15:00'), 'none false'],
  ['no date and no hour', dueOn('2026-12-31', '15:00'), '', dueOn('2026-12-31'), 'none false'],
])('a to-do that gets %s on two computers has both', (_case, before, day, fromForm, expected) => {
  const synced = { id: 'a', localActionV2: 0, ...before } as ThingsRecord
  // the row of a list sends the time alone
  const fromRow = { expireTime: day ? timeOn(day, before.configTime ? '15:00' : undefined) : 0 }
  const merged = [
    [fromRow, fromForm],
    [fromForm, fromRow],
  ].map(([here, there]) => {
    const local = { ...synced, ...changedHere(synced, { ...here, localActionV2: NOTE_ACTION_V2.UPDATE }) }
    const cloud = { ...synced, ...there }
    return described(mergeThing(local, cloud, 1))
  })
  expect(merged).toEqual([expected, expected])
})

test.each([
  [
    'each link that was added or taken away',
    '[{"noteId":"a"}]',
    '[{"noteId":"b"}]',
    '[{"noteId":"c"}]',
    '[{"noteId":"c"},{"noteId":"b"}]',
  ],
  [
    'the links of a star beside those of notes',
    '[[{"nimbleId":5}]]',
    '[[{"nimbleId":5}],{"noteId":"b"}]',
    '[]',
    '[{"noteId":"b"}]',
  ],
  ['what is no list as a whole', '', '{"a":1}', '[{"noteId":"c"}]', '{"a":1}'],
  ['the text of others when nothing was linked here', '[]', '[]', '[ ]', '[ ]'],
])('a to-do that was linked on two computers takes %s', (_case, before, here, there, expected) => {
  const synced = { id: 'a', localActionV2: 0, extInfo: before } as ThingsRecord
  const local = { ...synced, ...changedHere(synced, { extInfo: here, localActionV2: NOTE_ACTION_V2.UPDATE }) }
  expect(mergeThing(local, { ...synced, extInfo: there }, 1).extInfo).toBe(expected)
})
