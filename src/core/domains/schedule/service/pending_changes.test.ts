/** Two computers change one series without a network. Whichever is online first, both show the same afterwards. */
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { Calendar } from '../../../../../dev/cloud/planner/calendar.ts'
import { Faults } from '../../../../../dev/cloud/server/faults.ts'
import type { Push } from '../../../../../dev/cloud/server/push.ts'
import { Store } from '../../../../../dev/cloud/server/store.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'
import { type ChangeScope, type EventFields, timeFields } from '../../../../base/schedule/event_changes.ts'
import { NO_REMINDER, reminderFields } from '../../../../base/schedule/reminders.ts'
import { isRuleDay } from '../../../../base/schedule/repeat_rule.ts'
import { onDay } from '../../../../base/schedule/schedule_days.ts'
import { endOfDay, localDay, localMinute, shiftDay, timeOn } from '../../../../base/utils/local_days.ts'
import { CalendarCopy, cloudInProcess } from '../../../testing/calendar_copy.ts'
import { meetingsOf } from '../../../testing/expected_meetings.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

const USER = 'u1'
const HOME = 'Asia/Shanghai'
// The table below has times of there, too.
vi.stubEnv('TZ', HOME)
const dayOf = (date: number) => shiftDay('2026-06-01', date - 1)
const at = (date: number, hour = '10') =>
  timeFields({ start: timeOn(dayOf(date), `${hour}:00`), end: timeOn(dayOf(date), `${hour}:30`) })
const wholeDay = (date: number) => timeFields({ start: timeOn(dayOf(date)), end: endOfDay(timeOn(dayOf(date))) })

/** What somebody does with the meeting that stands on a date: new fields from then on, or an end. */
type Step = readonly [date: number, wanted: Partial<EventFields> | 'cancel' | 'end']

const faults = new Faults()
let calendar: Calendar
let cloud: ReturnType<typeof cloudInProcess>
let computers: readonly CalendarCopy[]
beforeEach(async () => {
  vi.stubEnv('TZ', HOME)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 4, 20) })
  UserContext.getInstance().userId = USER
  const folder = await mkdtemp(join(tmpdir(), 'cloud-'))
  calendar = new Calendar(new Store(folder), { changed: () => undefined } as unknown as Push)
  cloud = cloudInProcess(calendar, faults, USER)
  computers = await Promise.all([1, 2].map(() => CalendarCopy.open(cloud, USER, HOME)))
  onTestFinished(async () => {
    await Promise.all([removeFolder(folder), ...computers.map((one) => one.close())])
    vi.useRealTimers()
    vi.unstubAllEnvs()
  })
})

async function take(computer: CalendarCopy | undefined, steps: readonly Step[]): Promise<void> {
  for (const [date, wanted] of steps) {
    vi.setSystemTime(Date.now() + 60_000)
    const [day, event] = [dayOf(date), computer?.events().find(onDay(dayOf(date)))]
    if (!event) throw new Error(`nothing on ${day}`)
    const scope = !event.repeatDays ? 'all' : wanted === 'cancel' || isMove(wanted) ? 'one' : 'future'
    const change =
      typeof wanted === 'string'
        ? ({ kind: 'delete', event, deletion: { day, scope } } as const)
        : ({ kind: 'edit', event, edit: { day, scope, fields: wanted } } as const)
    expect(await computer?.change(change)).toMatchObject({ code: 0 })
  }
}

const isMove = (wanted: Step[1]): boolean => typeof wanted === 'object' && 'startTime' in wanted

async function settle(): Promise<void> {
  for (const computer of [...computers, ...computers, ...computers]) {
    vi.setSystemTime(Date.now() + 60_000)
    expect(await computer.syncEvents()).toBe(true)
  }
}

/** As the calendar draws days to come. */
const shown = (computer: CalendarCopy): string[] =>
  Array.from({ length: 30 }, (_, place) => place + 1).flatMap((date) =>
    computer
      .events()
      .filter(onDay(dayOf(date)))
      .filter(({ repeatDays }) => !repeatDays || isRuleDay(repeatDays, dayOf(date)))
      .map(({ title, configTime }) => `${date} ${title}${configTime ? '' : ' 全天'}`),
  )

const TUESDAYS = { repeatDays: '2', repeatStartTime: at(2).startTime, repeatEndTime: 0 }
const single: readonly Step[] = [[9, { repeatDays: '' }]]
const weekly: readonly Step[] = [[9, { repeatDays: '2' }]]
const movedWeekly: readonly Step[] = [
  [9, at(11)],
  [11, { repeatDays: '4' }],
]

test.each<[string, readonly Step[], readonly Step[], readonly Step[], string[]]>([
  ['a single one of it weekly again, both', single, weekly, weekly, ['2 会', '9 会', '16 会', '23 会', '30 会']],
  [
    'a single one of it weekly again, and its name',
    single,
    weekly,
    [[9, { title: '新会' }]],
    ['2 会', '9 新会', '16 新会', '23 新会', '30 新会'],
  ],
  ['a move behind the day from which the other one deletes all', [], [[9, at(18)]], [[16, 'end']], ['2 会', '18 会']],
  ['a move to before that day', [], [[23, at(11)]], [[16, 'end']], ['2 会', '9 会']],
  [
    'an end, and another weekday that has its next day behind it',
    [[2, { repeatDays: '2_5' }]],
    [[12, 'end']],
    [[9, { repeatDays: '5' }]],
    ['2 会', '5 会'],
  ],
  [
    'no repeat from a day on, and that weekday alone',
    [[2, { repeatDays: '2_5' }]],
    [[12, { repeatDays: '' }]],
    [[9, { repeatDays: '5' }]],
    ['2 会', '5 会', '12 会'],
  ],
  ['a move, and another weekday', [], [[16, at(18)]], [[9, { repeatDays: '3' }]], ['2 会', '10 会', '18 会', '24 会']],
  ['a single one of it weekly again, and delete it', single, weekly, [[9, 'cancel']], ['2 会']],
  [
    'a single one of it weekly again, and move it',
    single,
    weekly,
    [[9, at(11)]],
    ['2 会', '11 会', '16 会', '23 会', '30 会'],
  ],
  [
    'another weekday, and delete one that was moved before',
    [],
    [[9, { repeatDays: '3' }]],
    [
      [9, at(11)],
      [11, 'cancel'],
    ],
    ['2 会', '17 会', '24 会'],
  ],
  [
    'a whole day, and a move by a form, which sends the hour along',
    single,
    [[9, { configTime: false, ...wholeDay(9) }]],
    [[9, { configTime: true, hasScheduleTime: false, ...at(11) }]],
    ['2 会', '11 会 全天'],
  ],
  [
    'a whole day by a form, which leaves the hour as it is, and a move',
    single,
    [[9, { configTime: false, hasScheduleTime: false, ...at(9) }]],
    [[9, { configTime: true, hasScheduleTime: false, ...at(11) }]],
    ['2 会', '11 会 全天'],
  ],
  ['one that was moved before weekly, and delete all', [[9, at(11)]], [[11, { repeatDays: '4' }]], [[2, 'end']], []],
  ['a moved one of it weekly, and delete it', [], movedWeekly, [[9, 'cancel']], ['2 会', '16 会', '23 会', '30 会']],
  ['a moved one of it weekly, and delete all from it on', [], movedWeekly, [[9, 'end']], ['2 会']],
  [
    'a moved one of it weekly, and its name',
    [],
    movedWeekly,
    [[9, { title: '新会' }]],
    ['2 会', '11 新会', '16 新会', '18 新会', '23 新会', '25 新会', '30 新会'],
  ],
])('%s', async (_case, before, one, other, expected) => {
  for (const [first, second] of [
    [one, other],
    [other, one],
  ] as const) {
    const [here, there] = computers
    for (const event of here?.events() ?? [])
      await here?.change({ kind: 'delete', event, deletion: { day: '', scope: 'all' } })
    await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
    await take(here, before)
    await settle()
    await take(here, first)
    await take(there, second)
    await settle()
    expect(computers.map(shown)).toEqual([expected, expected])
  }
})

test('one sync also sends what a change comes to only on top of news', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await settle()
  await take(here, [[16, at(17)]])
  await take(there, [[9, 'end']])
  await here?.syncEvents()
  await there?.syncEvents()
  expect(there?.schedules.getPending()).toEqual([])
})

test('an event that was made weekly is there once, although the cloud took half of it and the program began anew', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(4) } })
  await settle()
  await take(here, [[4, { repeatDays: '4' }]])
  faults.add({ code: 500, path: 'synUserSchedule', count: 2 })
  await here?.syncEvents()
  faults.clear()
  await flushStores()
  const again = await CalendarCopy.open(cloud, USER, HOME, here?.folder)
  computers = [again, ...(there ? [there] : [])]
  await settle()
  const expected = ['4 会', '11 会', '18 会', '25 会']
  expect(computers.map(shown)).toEqual([expected, expected])
})

test.each([
  ['4', '3', ['2 会', '10 会', '17 会', '24 会']],
  ['', '3', ['2 会', '10 会', '17 会', '24 会']],
  ['4', '', ['2 会', '11 会']],
])(
  'of the weekdays that two set for one meeting the later ones hold: "%s", then "%s"',
  async (one, other, expected) => {
    const [here, there] = computers
    await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
    await settle()
    await take(here, [[9, { repeatDays: one }]])
    await take(there, [[9, { repeatDays: other }]])
    await settle()
    expect(computers.map(shown)).toEqual([expected, expected])
  },
)

test.each([
  ['a single event', 2, {}],
  ['a weekly meeting', 9, TUESDAYS],
])('%s has the links of both computers and of a form that was opened before', async (_kind, date, rule) => {
  const [here, there] = computers
  const linked = (...ids: string[]) => ({ extInfo: JSON.stringify(ids.map((noteId) => ({ noteId }))) })
  const found = () => computers.map((one) => one.events().find(onDay(dayOf(date))))
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...rule, ...linked('old') } })
  await settle()
  const [event = { id: 0 }] = here?.events() ?? []
  await take(here, [[date, linked('old', 'here')]])
  await take(there, [[date, linked('there')]])
  await settle()
  expect(found()).toMatchObject([linked('here', 'there'), linked('here', 'there')])
  const { extInfo: shownLinks } = linked('old')
  const edit = { day: dayOf(date), scope: 'future', fields: linked('old', 'form'), shownLinks } as const
  await here?.change({ kind: 'edit', event, edit })
  await settle()
  expect(found()).toMatchObject([linked('here', 'there', 'form'), linked('here', 'there', 'form')])
})

test('a single meeting that an old form repeats again is there once, although the cloud took half of that before', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await settle()
  const [event = { id: 0 }] = there?.events() ?? []
  await take(here, single)
  await settle()
  await there?.change({ kind: 'edit', event, edit: { day: dayOf(9), scope: 'future', fields: { repeatDays: '4' } } })
  faults.add({ code: 500, path: 'synUserSchedule', count: 9 })
  await there?.syncEvents()
  faults.clear()
  await here?.syncEvents()
  await take(here, [[2, { title: '新会' }]])
  await settle()
  const expected = ['2 新会', '11 新会', '18 新会', '25 新会']
  expect(computers.map(shown)).toEqual([expected, expected])
})

test('a change that the cloud has takes back nothing that others change later', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(4) } })
  await settle()
  await take(here, [[4, { title: '新会' }]])
  await take(there, [[4, at(5)]])
  for (const computer of [there, here, there]) await computer?.syncEvents()
  vi.setSystemTime(Date.now() + 600_000)
  await take(there, [[5, { title: '大会' }]])
  for (const computer of [there, here, there]) await computer?.syncEvents()
  expect(computers.map(shown)).toEqual([['5 大会'], ['5 大会']])
})

test('a moved meeting that is given the old hour of its series keeps it when others change something', async () => {
  const [here, there] = computers
  const setTimes = async (date: number, scope: ChangeScope, times: Partial<EventFields>) => {
    const [day, event] = [dayOf(date), here?.events().find(onDay(dayOf(date))) ?? { id: 0 }]
    expect(await here?.change({ kind: 'edit', event, edit: { day, scope, fields: times } })).toMatchObject({ code: 0 })
  }
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await setTimes(9, 'one', at(10, '15'))
  await settle()
  await setTimes(2, 'future', at(2, '15'))
  await setTimes(10, 'one', at(10))
  await take(there, [[23, { title: '新会' }]])
  for (const computer of [here, there, here, there]) await computer?.syncEvents()
  const found = computers.map((one) => one.events().find(onDay(dayOf(10))))
  expect(found).toMatchObject([at(10), at(10)])
})

test('an event that is moved there and back is there once, although an upload of its old day overtakes that', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(4) } })
  await settle()
  await take(here, [[4, at(5)]])
  for (const computer of [here, there]) await computer?.syncEvents()
  await take(here, [[5, at(4)]])
  await take(there, [[5, { title: '新会' }]])
  faults.add({
    path: 'synUserSchedule',
    get until() {
      return Promise.resolve(here?.syncEvents())
    },
  })
  for (const computer of [there, here, there, here]) await computer?.syncEvents()
  expect(computers.map(shown)).toEqual([['4 新会'], ['4 新会']])
})

test('a meeting that two computers move is there once, although one hears of half of what the other sends', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await settle()
  await take(there, [[16, at(17)]])
  await take(here, [[16, at(18)]])
  await here?.syncEvents()
  faults.add({ path: 'synUserSchedule' })
  faults.add({
    path: 'synUserSchedule',
    get until() {
      return Promise.resolve(here?.syncEvents())
    },
  })
  await there?.syncEvents()
  await settle()
  const expected = ['2 会', '9 会', '17 会', '23 会', '30 会']
  expect(computers.map(shown)).toEqual([expected, expected])
})

test('the meeting with which one ends a repeat stays, though another one has just renamed it and the later ones', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await settle()
  await take(there, single)
  await take(here, [[9, { title: '新会' }]])
  for (const computer of [here, there, here]) await computer?.syncEvents()
  await settle()
  const expected = ['2 会', '9 新会']
  expect(computers.map(shown)).toEqual([expected, expected])
})

test('a repeat that an upload brings back ends where it was ended, and not before', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await settle()
  await take(here, single)
  await take(there, [[2, { title: '新会' }]])
  faults.add({
    path: 'saveRepeatSchedule',
    get until() {
      return Promise.resolve(here?.syncEvents())
    },
  })
  for (const computer of [there, here, there, here]) await computer?.syncEvents()
  const expected = ['2 新会', '9 新会']
  expect(computers.map(shown)).toEqual([expected, expected])
})

test('an event that was a whole day for a moment keeps no reminder of that when half of a move comes', async () => {
  const [here, there] = computers
  const hour = { ...at(4), ...reminderFields(at(4).startTime, false, NO_REMINDER) }
  await here?.change({ kind: 'create', fields: { title: '会', ...hour } })
  await settle()
  const [event = { id: 0 }] = here?.events() ?? []
  for (const fields of [{ ...at(4), ...reminderFields(at(4).startTime, true, 900) }, hour]) {
    await there?.change({ kind: 'edit', event, edit: { scope: 'all', fields } })
    await there?.syncEvents()
  }
  await here?.syncEvents()
  await here?.change({ kind: 'edit', event, edit: { scope: 'all', fields: at(5) } })
  faults.add({ path: 'synUserSchedule' })
  faults.add({ code: 500, path: 'synUserSchedule', count: 9 })
  await here?.syncEvents()
  faults.clear()
  for (const computer of [there, here]) await computer?.syncEvents()
  expect(here?.events()).toMatchObject([{ ...at(5), hasScheduleTime: false, advanceTime: NO_REMINDER }])
})

test('of a long series both meetings stay that two computers have moved', async () => {
  const [here, there] = computers
  const rule = { repeatDays: '4_6', repeatStartTime: at(4).startTime, repeatEndTime: 0 }
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(4), ...rule } })
  await settle()
  // Made weekly, these two would begin series with the same digits.
  await take(here, [[46, at(47)]])
  await take(there, [[83, at(84)]])
  await settle()
  const moved = here?.events().flatMap((event) => (event.repeatDays ? [] : event.startTime))
  expect(new Set(moved)).toEqual(new Set([at(47).startTime, at(84).startTime]))
})

test('a deletion that others have made as well waits no longer', async () => {
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await take(here, [[9, at(11)]])
  await settle()
  await take(here, [[11, 'cancel']])
  await take(there, [[11, 'cancel']])
  for (const computer of [there, here]) await computer?.syncEvents()
  vi.setSystemTime(Date.now() + 600_000)
  await settle()
  expect(here?.events().flatMap(({ pendingChanges = [] }) => pendingChanges)).toEqual([])
})

test('a series of whole days that was cut has one hour again, also on a journey', async () => {
  const [here] = computers
  const fields = { title: '会', configTime: false, ...at(2), ...TUESDAYS }
  await here?.change({ kind: 'create', fields })
  await take(here, [[9, 'cancel']])
  vi.stubEnv('TZ', 'America/New_York')
  if (here) here.zone = 'America/New_York'
  await here?.change({
    kind: 'edit',
    event: here.events()[0] ?? { id: 0 },
    edit: { day: dayOf(2), scope: 'future', fields: { configTime: true, ...at(2) } },
  })
  expect(here?.events().map(({ startTime }) => startTime)).toEqual([at(2).startTime, at(16).startTime])
})

test('a later part that is deleted leaves room for a new last day of the part before it', async () => {
  const [here] = computers
  const until = (date: number) => ({ repeatEndTime: endOfDay(timeOn(dayOf(date))) })
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS, ...until(20) } })
  await take(here, [[16, { title: '新会' }]])
  await settle()
  await take(here, [
    [16, 'end'],
    [2, until(30)],
  ])
  const expected = ['2 会', '9 会', '16 会', '23 会', '30 会']
  expect(here && shown(here)).toEqual(expected)
  await settle()
  expect(computers.map(shown)).toEqual([expected, expected])
})

test('a reminder that came with a new hour stays when the hour is changed again without a network', async () => {
  const [here, there] = computers
  const event = { id: 7, uuid: 'met' }
  const fieldsAt = (hour: string, lead: number) => ({ ...at(2, hour), ...reminderFields(0, false, lead) })
  const [first, second, last] = [fieldsAt('10', 900), fieldsAt('11', 300), fieldsAt('12', 300)]
  await here?.change({ kind: 'create', ...event, fields: { title: '会', ...first } })
  await settle()
  await take(there, [[2, { title: '新会' }]])
  await there?.syncEvents()
  const change = (old: typeof first, fields: typeof first) => {
    const shown = { ...old, start: old.startTime, end: old.endTime }
    return here?.change({ kind: 'edit', event, edit: { scope: 'future', day: dayOf(2), shown, fields } })
  }
  await change(first, second)
  await change(second, last)
  await settle()
  expect(there?.events()).toMatchObject([{ title: '新会', ...last }])
})

test('the end of a repeat goes up once, although the cloud hands back other values than it was sent', async () => {
  const [here] = computers
  const save = calendar.saveRepeating.bind(calendar)
  let uploads = 0
  calendar.saveRepeating = (userId, event) =>
    save(userId, { ...event, remindTime: JSON.stringify(event['remindTime']), revision: (uploads += 1) })
  const reminder = { advanceTime: 0, remindTime: at(2).startTime }
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS, ...reminder } })
  await take(here, [[23, 'cancel']])
  await settle()
  vi.setSystemTime(at(10).startTime)
  await take(here, [[9, { repeatDays: '' }]])
  uploads = 0
  await settle()
  expect([uploads, ...computers.map(shown)]).toEqual([2, ['2 会', '9 会'], ['2 会', '9 会']])
})

test('a series that is renamed again during each of its uploads is no failure of the sync', async () => {
  const [here] = computers
  const event = { id: 7, uuid: 'met' }
  const rename = (title: string) => here?.change({ kind: 'edit', event, edit: { scope: 'all', fields: { title } } })
  await here?.change({ kind: 'create', ...event, fields: { title: '会', ...at(2), ...TUESDAYS } })
  await settle()
  const save = calendar.saveRepeating.bind(calendar)
  const names = ['早会', '晚会', '大会']
  calendar.saveRepeating = (...sent) => {
    const name = names.shift()
    if (name) void rename(name)
    return save(...sent)
  }
  await rename('例会')
  await settle()
  expect(computers.flatMap((one) => one.events())).toMatchObject([{ title: '大会' }, { title: '大会' }])
})

test('a new event reaches the other computer on a day that a notebook has emptied', async () => {
  const [here, there] = computers
  const ofNotebook = { id: 7, uuid: 'nb-7', sn: 'nb', delFlag: 0, summary: '夜班', ...at(4) }
  calendar.saveDay(USER, dayOf(4), 'nb', { scheduleList: [ofNotebook] })
  await settle()
  calendar.saveDay(USER, dayOf(4), 'nb', { scheduleList: [] })
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(4) } })
  await settle()
  expect(there && shown(there)).toContain('4 会')
})

const on = (hour: string, ...dates: number[]) => dates.map((date) => `${date} ${hour}:00`)
const weekdaysThere = () => ({ repeatDays: '1_4' })
const tuesdaysAndFridays = [2, 9, 16, 19, 23, 26, 30]

type Fields = Partial<EventFields>

/** What is on Tuesday morning at home takes place on Monday evening there. */
test.each<[string, readonly Step[], [number, Fields], () => Fields, 'here' | 'there', string[]]>([
  ['other weekdays, then an hour', [], [2, at(2, '15')], weekdaysThere, 'there', on('15', ...tuesdaysAndFridays)],
  ['an hour, then other weekdays', [], [2, at(2, '15')], weekdaysThere, 'here', on('15', ...tuesdaysAndFridays)],
  [
    'an hour, then another one, over a cancelled one',
    [[23, 'cancel']],
    [2, at(2, '15')],
    () => at(15, '21'),
    'here',
    [...on('15', 2, 9), ...on('09', 16, 30)],
  ],
  [
    'the same weekdays, twice',
    [],
    [9, { repeatDays: '2_5' }],
    weekdaysThere,
    'here',
    on('10', 2, 9, 12, ...tuesdaysAndFridays.slice(2)),
  ],
])('a weekly meeting that is changed at home and in New York: %s', async (...row) => {
  const [_case, before, [date, fieldsHere], fieldsThere, first, expected] = row
  const [here, there] = computers
  await here?.change({ kind: 'create', fields: { title: '会', configTime: true, ...at(2), ...TUESDAYS } })
  await take(here, before)
  await settle()
  const event = there?.events().find(({ startTime }) => startTime === at(2).startTime) ?? { id: 0 }
  const edit = { day: dayOf(date), scope: 'future', fields: fieldsHere } as const
  if (there) there.zone = 'America/New_York'
  const fields = there?.here(fieldsThere) ?? {}
  await there?.change({ kind: 'edit', event, edit: { day: dayOf(16), scope: 'future', fields } })
  await here?.change({ kind: 'edit', event, edit })
  for (const one of first === 'here' ? [here, there, here] : [there, here, there]) await one?.syncEvents()
  await here?.syncEvents()
  const starts = here?.here(() => meetingsOf(here.events(), at(2).startTime).map(({ start }) => start)) ?? []
  const inJune = starts.filter((start) => start < at(31).startTime)
  expect(inJune.map((start) => `${Number(localDay(start).slice(8))} ${localMinute(start)}`)).toEqual(expected)
})
