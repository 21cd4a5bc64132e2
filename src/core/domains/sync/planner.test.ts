/** Calendar, to-dos and bookshelf of two computers and a notebook against a cloud that fails. */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../../../dev/cloud/cloud.ts'
import { runWalks } from '../../../../dev/testing/run_walks.ts'
import { RANDOM_WALK } from '../../../../dev/time_limits.ts'
import { localDay, shiftDay, weekday } from '../../../base/utils/local_days.ts'
import { runRandomPlanner } from '../../testing/random_planner.ts'
import { runRandomSeries } from '../../testing/random_series.ts'
import { holdAnswers } from '../../testing/hold_answers.ts'
import { SyncDevice } from '../../testing/sync_device.ts'

const fresh = Number(process.env['VITE_FRESH_SEED'])

/** The first ones have found a fault each. `npx node dev/bench/walks.ts planner FIRST COUNT damage` tries more. */
describe.concurrent('whatever is cut off, nothing doubles, vanishes or comes back', () => {
  test.each([530, 7000, fresh])('seed %i', RANDOM_WALK, async (seed) => {
    const { faults, isSettled, story } = await runRandomPlanner(seed, seed === fresh ? ['damage'] : [])
    expect({ faults, isSettled }, story.join('\n')).toEqual({ faults: [], isSettled: true })
  })
})

describe.concurrent('a weekly meeting changes while a form of it is open', () => {
  // In this order: all later ones were lost, a deletion did nothing, and a change did not reach the later ones.
  test.each([82, 2, 3, fresh])('seed %i', RANDOM_WALK, async (seed) => {
    const { faults, story } = await runRandomSeries(seed)
    expect(faults, story.join('\n')).toEqual([])
  })
})

test.each([
  ['without a network', []],
  ['while people travel, a notebook renames it and the cloud fails', ['journeys', 'notebook', 'faults']],
])(
  'a weekly meeting that two computers change %s is where it is expected, once',
  RANDOM_WALK,
  async (_case, options) => {
    expect(await runWalks('offline', 10, ...options)).toContain('0 of 10 seeds failed')
  },
)

describe('step by step', () => {
  let cloud: RunningCloud
  let userId = ''
  let here: SyncDevice
  let there: SyncDevice
  beforeEach(async () => {
    cloud = await startCloud()
    userId = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }).userId
    ;[here, there] = await Promise.all([SyncDevice.open(cloud, userId), SyncDevice.open(cloud, userId)])
  })
  afterEach(async () => {
    await Promise.all([here.close(), there.close()])
    await cloud.close()
  })

  const noon = new Date().setHours(12, 0, 0, 0)
  const event = (uuid: string, fields: object = {}) => {
    const times = { startTime: noon, endTime: noon + 3_600_000, startDay: noon, endDay: noon }
    return { uuid, title: uuid, ...times, ...fields }
  }
  const sync = async (device: SyncDevice, name: 'calendar' | 'things' | 'book' | 'notes') =>
    (await device.sync({ event: name })).lastSyncSucceeded
  const titles = async (device: SyncDevice) =>
    (await device.ask('/schedule/getScheduleList')).map((one) => one.title ?? '').toSorted()
  /** What is sent from here arrives last, and takes back what the other computer has sent meanwhile. */
  async function sendTogether(
    name: Parameters<typeof sync>[1],
    path: string,
    change: { readonly here?: () => Promise<unknown>; readonly there?: () => Promise<unknown> } = {},
  ): Promise<void> {
    const upload = holdAnswers(cloud.control, path)
    await change.here?.()
    const late = sync(here, name)
    await upload.asked()
    await change.there?.()
    expect(await sync(there, name)).toBe(true)
    upload.answer()
    expect(await late).toBe(true)
  }

  test('one changed day goes up without taking away what other devices have put there', async () => {
    await here.ask('/schedule/createSchedule', event('desk 1'))
    expect(await sync(here, 'calendar')).toBe(true)
    await there.ask('/schedule/createSchedule', event('desk 2'))
    await there.ask('/sync/pushOneSchedule', { day: localDay(noon) })
    await expect.poll(() => cloud.control.requests({ path: 'synUserSchedule' }).length).toBe(2)
    expect(await sync(here, 'calendar')).toBe(true)
    expect(await titles(here)).toEqual(['desk 1', 'desk 2'])
  })

  test('of two events of a day that are changed on two computers at the same moment both keep their change', async () => {
    for (const uuid of ['desk 1', 'desk 2']) await here.ask('/schedule/createSchedule', event(uuid))
    for (const device of [here, there]) expect(await sync(device, 'calendar')).toBe(true)
    const rename = async (device: SyncDevice, uuid: string, title: string) => {
      const stored = (await device.ask('/schedule/getScheduleList')).find((one) => one.uuid === uuid)
      await device.ask('/schedule/updateSchedule', { ...stored, title })
    }
    await rename(here, 'desk 1', 'here')
    await rename(there, 'desk 2', 'there')
    await sendTogether('calendar', 'synUserSchedule')
    for (const device of [there, here]) expect(await sync(device, 'calendar')).toBe(true)
    expect([await titles(here), await titles(there)]).toEqual([
      ['here', 'there'],
      ['here', 'there'],
    ])
  })

  test('two events that are made and sent in the same second are two events, for the notebook too', async () => {
    const create = (device: SyncDevice, title: string) => {
      const { uuid: _uuid, ...fields } = event(title)
      return device.ask('/schedule/applyChange', { changeJson: JSON.stringify({ kind: 'create', fields }) })
    }
    await Promise.all([create(here, '甲'), create(there, '乙')])
    for (const device of [here, there, here, there]) expect(await sync(device, 'calendar')).toBe(true)
    for (const device of [here, there]) {
      const events = await device.ask('/schedule/getScheduleList')
      expect(new Set(events.map(({ title }) => title))).toEqual(new Set(['甲', '乙']))
      expect(new Set(events.map(({ id }) => id)).size).toBe(2)
    }
  })

  const weekly = { repeatDays: String(weekday(localDay(noon))), repeatStartTime: noon, repeatEndTime: 0 }
  test.each([
    ['on another day', {}, { startDay: noon + 86_400_000 }],
    ['where the first one repeats', weekly, {}],
    ['where the second one repeats', {}, weekly],
  ])('of two events with one id, %s, the one that is sent later gets another', async (_case, one, other) => {
    await here.ask('/schedule/createSchedule', event('first', { id: 7, ...one }))
    await there.ask('/schedule/createSchedule', event('second', { id: 7, ...other }))
    for (const device of [here, there, here]) expect(await sync(device, 'calendar')).toBe(true)
    for (const device of [here, there]) {
      const events = await device.ask('/schedule/getScheduleList')
      const ids = ['first', 'second'].map((uuid) => events.find((found) => found.uuid === uuid)?.id)
      expect(ids).toEqual([7, expect.toSatisfy((id: number) => id > 7)])
    }
  })

  test.each([
    ['cancel two times', { scope: 'one' }, { scope: 'one' }, ['old', '', '', 'old', 'old']],
    ['cancel the same time', { scope: 'one' }, { scope: 'one', week: 1 }, ['old', '', 'old', 'old', 'old']],
    ['end it and cancel a later time', { scope: 'future' }, { scope: 'one' }, ['old', '', '', '', '']],
    ['rename it and cancel a time', { title: 'new' }, { scope: 'one' }, ['old', 'new', '', 'new', 'new']],
    ['cancel a time and rename it', { scope: 'one' }, { title: 'new' }, ['old', '', 'new', 'new', 'new']],
    [
      'rename it from different days on',
      { title: 'new' },
      { title: 'newer' },
      ['old', 'new', 'newer', 'newer', 'newer'],
    ],
  ] as const)(
    'two computers without network %s of one series, which then is there once',
    async (_case, one, other, expected) => {
      const weeks = [0, 1, 2, 3, 4].map((week) => shiftDay(localDay(noon), 7 * week))
      await here.ask('/schedule/createSchedule', event('series', { id: 1, title: 'old', ...weekly }))
      for (const device of [here, there]) expect(await sync(device, 'calendar')).toBe(true)
      type Wanted = { title?: string; scope?: 'one' | 'future'; week: number }
      const change = (device: SyncDevice, { title, scope = 'one', week }: Wanted) => {
        const day = weeks[week]
        const what = title
          ? { kind: 'edit', edit: { fields: { title }, day, scope: 'future' } }
          : { kind: 'delete', deletion: { day, scope } }
        const changeJson = JSON.stringify({ ...what, event: { id: 1, uuid: 'series' } })
        return device.ask('/schedule/applyChange', { changeJson })
      }
      cloud.control.fault({ path: '', cut: 'before', count: 1000 })
      await change(here, { week: 1, ...one })
      await change(there, { week: 2, ...other })
      cloud.control.clearFaults()
      for (const device of [here, there, here, there]) expect(await sync(device, 'calendar')).toBe(true)
      const shown = (device: SyncDevice) =>
        Promise.all(
          weeks.map(async (day) =>
            (await device.ask('/schedule/dayAllSchedule', { day })).map(({ title }) => title).join(),
          ),
        )
      expect([await shown(here), await shown(there)]).toEqual([expected, expected])
    },
  )

  test('a computer on a journey shares the events that lie on another day there', async () => {
    const abroad = await SyncDevice.open(cloud, userId, undefined, 'Pacific/Auckland')
    onTestFinished(() => abroad.close())
    const [evening, morning] = [20, 9].map((hours) => new Date(noon).setHours(hours))
    await here.ask('/schedule/createSchedule', event('evening', { startDay: evening }))
    await here.ask('/schedule/createSchedule', event('morning', { startDay: morning }))
    await sync(here, 'calendar')
    await sync(abroad, 'calendar')
    const stored = (await abroad.ask('/schedule/getScheduleList')).find((one) => one.uuid === 'evening')
    await abroad.ask('/schedule/updateSchedule', { ...stored, title: 'late evening' })
    await abroad.ask('/schedule/createSchedule', event('from abroad', { startDay: morning }))
    for (const device of [abroad, here, there, abroad]) expect(await sync(device, 'calendar')).toBe(true)
    const all = ['from abroad', 'late evening', 'morning']
    for (const device of [abroad, here, there]) expect(await titles(device)).toEqual(all)
  })

  test('a repeat that the notebook made without a uuid changes in place', async () => {
    const { uuid: _uuid, ...walk } = { ...event('walk', { id: 42, repeatDays: '1_3', delFlag: 0, sn: 'nb' }) }
    cloud.calendar.saveRepeating(userId, walk)
    await sync(here, 'calendar')
    cloud.calendar.saveRepeating(userId, { ...walk, title: 'long walk' })
    await sync(here, 'calendar')
    expect((await titles(here)).filter((title) => title.includes('walk'))).toEqual(['long walk'])
  })

  test.each([
    ['to-do', 'things', 'saveThings'],
    ['event', 'calendar', 'synUserSchedule'],
  ] as const)(
    'a new %s whose answer was lost and that is deleted elsewhere stays deleted',
    async (_what, name, path) => {
      const isThing = name === 'things'
      if (isThing) await here.ask('/things/add', { id: 'lost', title: 'lost' })
      else await here.ask('/schedule/createSchedule', event('lost'))
      cloud.control.fault({ path, cut: 'after' })
      expect(await sync(here, name)).toBe(false)
      await sync(there, name)
      if (isThing) await there.ask('/things/setIsDel', { id: 'lost' })
      else await there.ask('/schedule/deleteSchedule', { id: 0, uuid: 'lost' })
      await sync(there, name)
      if (isThing) await here.ask('/sync/pushOneThings', { id: 'lost' })
      else await here.ask('/sync/pushOneSchedule', { day: localDay(noon) })
      for (const device of [there, here, there]) expect(await sync(device, name)).toBe(true)
      const names = async (device: SyncDevice) =>
        isThing ? (await device.ask('/things/list')).map((thing) => thing.title) : titles(device)
      for (const device of [here, there]) expect(await names(device)).not.toContain('lost')
    },
  )

  /** Each is changed there and then, by somebody who has not heard of it, here: in the field that is read first. */
  const MEETINGS = {
    'to-do': {
      name: 'things',
      path: 'saveThings',
      make: () => here.ask('/things/add', { id: 'met', title: 'old' }),
      there: () => there.ask('/things/setIsDone', { id: 'met', isDone: 1 }),
      here: (title = 'new', device = here) => device.ask('/things/update', { id: 'met', title }),
      push: () => here.ask('/sync/pushOneThings', { id: 'met' }),
      read: async (device: SyncDevice) =>
        (await device.ask('/things/list')).map(({ title, doneFlag }) => [title, doneFlag]),
      expected: ['new', 1],
    },
    event: calendarMeeting('synUserSchedule', {}),
    series: calendarMeeting('saveRepeatSchedule', { repeatDays: '1_3', repeatStartTime: noon, repeatEndTime: 0 }),
    book: {
      name: 'book',
      path: 'saveCloudBookFile',
      make: async () => cloud.shelf.saveBook(userId, { name: 'old', fileUrl: 'met.txt', status: 0, isTop: 0 }),
      there: async () => there.ask('/book/updateTop', { localId: await bookId(there), flag: 1 }),
      here: async (name = 'new', device = here) => device.ask('/book/update', { localId: await bookId(device), name }),
      push: async () => here.ask('/sync/pushOneBook', { localId: await bookId(here) }),
      read: async (device: SyncDevice) => (await device.ask('/book/listV2')).map(({ name, isTop }) => [name, isTop]),
      expected: ['new', 1],
    },
    'folder of the shelf': {
      name: 'book',
      path: 'saveCloudBookGroupList',
      make: async () => {
        for (const name of ['above', 'old'])
          await here.ask('/book/createDir', { name, sourceFrom: 0, parentFolderLocalId: '0' })
      },
      there: async () => {
        const { cloudId: parentFolderId = '' } = (await shelfFolder(there, 'above')) ?? {}
        await there.ask('/book/updatePid', {
          localId: (await shelfFolder(there, 'old'))?.localId ?? '',
          parentFolderId,
        })
      },
      here: async (newName = 'new', device = here) => {
        const folder = (await device.ask('/book/getDirList')).find(({ name, cloudId }) => cloudId && name !== 'above')
        await device.ask('/book/renameDir', { localId: folder?.localId ?? '', newName })
      },
      push: () => here.ask('/sync/pushOneBookDir', {}),
      read: async (device: SyncDevice) => {
        const folder = await shelfFolder(device, 'new')
        return [[folder?.name, folder?.parentFolderId === (await shelfFolder(device, 'above'))?.cloudId]]
      },
      expected: ['new', true],
    },
    'folder of notes': {
      name: 'notes',
      path: 'updateDirListNew',
      make: async () => {
        const { tempId: pid } = await here.ask('/dir/create', { dirName: 'above', pid: '0' })
        for (const folder of [
          { dirName: 'first', pid },
          { dirName: 'old', pid: '0' },
        ])
          await here.ask('/dir/create', folder)
      },
      there: async () => {
        const [dirId, pid] = [await noteFolder(there, 'old'), await noteFolder(there, 'above')]
        await there.ask('/dir/updateSort', { dirId, dragEndIdx: 1, pid })
      },
      here: async (newName = 'new', device = here) => {
        const folder = (await device.folders()).find(({ dirName }) => !['默认', 'above', 'first'].includes(dirName))
        await device.ask('/dir/rename', { dirId: folder?.dirId ?? '', newName })
      },
      push: () => undefined,
      read: async (device: SyncDevice) => {
        const folder = (await device.folders()).find(({ dirName }) => dirName === 'new')
        return [[folder?.dirName, folder?.dragEndIdx, folder?.pid === (await noteFolder(device, 'above'))]]
      },
      expected: ['new', 1, true],
    },
    'list entry of a note': {
      name: 'notes',
      path: 'updateJmqNote',
      make: () => here.createMap('', 'old'),
      there: async () => there.ask('/list/setTop', { noteId: await noteId(there) }),
      here: async (tagIds = 'new', device = here) =>
        device.ask('/list/updateTag', { noteId: await noteId(device), tagIds }),
      push: async () => here.ask('/sync/pushOneNote', { noteId: await noteId(here) }),
      read: async (device: SyncDevice) => (await device.notes()).map(({ tagIds, isTop }) => [tagIds, isTop]),
      expected: ['new', 1],
    },
  } as const
  const noteId = async (device: SyncDevice) => (await device.notes())[0]?.noteId ?? ''
  const noteFolder = async (device: SyncDevice, name: string) =>
    (await device.folders()).find((folder) => folder.dirName === name)?.dirId ?? ''
  const shelfFolder = async (device: SyncDevice, name: string) =>
    (await device.ask('/book/getDirList')).find((folder) => folder.name === name)
  function calendarMeeting(path: string, fields: object) {
    const change = (device: SyncDevice, changed: object) => {
      const edit = { fields: changed, day: localDay(noon), scope: 'all' }
      const changeJson = JSON.stringify({ kind: 'edit', event: { id: 1, uuid: 'met' }, edit })
      return device.ask('/schedule/applyChange', { changeJson })
    }
    return {
      name: 'calendar',
      path,
      make: () => here.ask('/schedule/createSchedule', event('met', { id: 1, title: 'old', ...fields })),
      there: () => change(there, { extInfo: '[1]' }),
      here: (title = 'new', device = here) => change(device, { title }),
      push: () => here.ask('/sync/pushOneSchedule', { day: localDay(noon) }),
      read: async (device: SyncDevice) =>
        (await device.ask('/schedule/getScheduleList')).map(({ title, extInfo }) => [title, extInfo]),
      expected: ['new', '[1]'],
    } as const
  }
  const bookId = async (device: SyncDevice) => (await device.ask('/book/listV2'))[0]?.localId ?? ''

  test.each(Object.keys(MEETINGS) as (keyof typeof MEETINGS)[])(
    'what was changed of one %s on two computers is all there',
    async (kind) => {
      const { name, expected, ...meeting } = MEETINGS[kind]
      await meeting.make()
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      await meeting.there()
      expect(await sync(there, name)).toBe(true)
      await meeting.here()
      await meeting.push()
      for (const device of [here, there, here]) expect(await sync(device, name)).toBe(true)
      for (const device of [here, there]) expect(await meeting.read(device)).toEqual([expected])
    },
  )

  test.each(Object.keys(MEETINGS) as (keyof typeof MEETINGS)[])(
    'who takes back what he has changed of one %s takes back nothing else, and does so for all',
    async (kind) => {
      const { name, path, read, ...meeting } = MEETINGS[kind]
      const values = async () => (await Promise.all([here, there].map(read))).map(([fields]) => fields?.[0])
      await meeting.make()
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      const old = kind === 'list entry of a note' ? '' : 'old'
      cloud.control.fault({ path: '', cut: 'before', count: 1000 })
      for (const value of ['wrong', old]) await meeting.here(value)
      expect(await sync(here, name)).toBe(false)
      cloud.control.clearFaults()
      await meeting.here('new', there)
      for (const device of [there, here, there]) expect(await sync(device, name)).toBe(true)
      expect(await values()).toEqual(['new', 'new'])

      // The cloud has got the change, and nobody here knows.
      cloud.control.fault({ path, cut: 'after', count: 9 })
      await meeting.here('wrong')
      await sync(here, name)
      cloud.control.clearFaults()
      await meeting.here('new')
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      expect(await values()).toEqual(['new', 'new'])
    },
  )

  test('a book that is renamed again while it goes up stays where another computer has pinned it', async () => {
    const { name, path, expected, ...meeting } = MEETINGS.book
    await meeting.make()
    for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
    await meeting.there()
    expect(await sync(there, name)).toBe(true)
    const upload = holdAnswers(cloud.control, path)
    await meeting.here('wrong')
    const late = sync(here, name)
    await upload.asked()
    await meeting.here('new')
    upload.answer()
    await late
    // The other one would mend it, but only within some seconds.
    expect(await sync(here, name)).toBe(true)
    expect(await meeting.read(here)).toEqual([expected])
  })

  test('a to-do that is moved into a new list stays in it when another computer ticks it', async () => {
    await here.ask('/things/add', { id: 'moved', title: 'moved' })
    for (const device of [here, there]) expect(await sync(device, 'things')).toBe(true)
    const { localId } = await there.ask('/things/createDir', { dirName: '新' })
    await there.ask('/things/moveFolder', { id: 'moved', localId })
    expect(await sync(there, 'things')).toBe(true)
    await here.ask('/things/setIsDone', { id: 'moved', isDone: 1 })
    await here.ask('/sync/pushOneThings', { id: 'moved' })
    expect(await sync(there, 'things')).toBe(true)
    for (const device of [here, there])
      expect(await device.ask('/things/listAll')).toMatchObject([{ localId, doneFlag: 1 }])
  })

  const QUESTIONS = [
    'getNoteDetail',
    'dir/getListAllByUserIdPc',
    'getAllThings',
    'getCloudBookFileList',
    'getCloudBookGroupList',
    'getUserDaySchedule',
    'getRepeatScheduleList',
  ]

  test.each(Object.keys(MEETINGS) as (keyof typeof MEETINGS)[])(
    'while the cloud answers without its data, no %s goes up over what another computer has changed',
    async (kind) => {
      const { name, expected, ...meeting } = MEETINGS[kind]
      await meeting.make()
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      await meeting.there()
      expect(await sync(there, name)).toBe(true)
      await meeting.here()
      for (const path of QUESTIONS) cloud.control.fault({ path, body: '{"code":200}', count: 9 })
      expect(await sync(here, name)).toBe(false)
      cloud.control.clearFaults()
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      for (const device of [here, there]) expect(await meeting.read(device)).toEqual([expected])
    },
  )

  async function meet(kind: keyof typeof MEETINGS): Promise<void> {
    const { name, path, make, ...change } = MEETINGS[kind]
    await make()
    for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
    await sendTogether(name, path, change)
  }

  test.each(Object.keys(MEETINGS) as (keyof typeof MEETINGS)[])(
    'of one %s that two computers send at the same moment both changes stay, also after a crash',
    async (kind) => {
      const { name, expected, read } = MEETINGS[kind]
      await meet(kind)
      await there.crash()
      for (const device of [there, here, there]) expect(await sync(device, name)).toBe(true)
      for (const device of [here, there]) expect(await read(device)).toEqual([expected])
    },
  )

  /** Of many records each is flagged here and renamed there. */
  const QUEUES = {
    notes: {
      path: 'updateJmqNote',
      atOnce: 8,
      make: (id: number) => {
        const content = { content: JSON.stringify({ type: '10', html: '<p></p>' }) }
        cloud.control.createNote({ userId, note: { type: '10', noteName: `old ${id}` }, content })
      },
      flag: async (id: number) => here.ask('/list/setTop', { noteId: await noteNamed(here, `old ${id}`) }),
      rename: async (id: number) =>
        there.ask('/list/renameNote', { noteId: await noteNamed(there, `old ${id}`), noteName: 'new' }),
      read: async () => (await here.notes()).map(({ noteName }) => noteName),
    },
    things: {
      path: 'saveThings',
      atOnce: 1,
      make: (id: number) => here.ask('/things/add', { id: `${id}`, title: 'old' }),
      flag: (id: number) => here.ask('/things/setIsDone', { id: `${id}`, isDone: 1 }),
      rename: (id: number) => there.ask('/things/update', { id: `${id}`, title: 'new' }),
      read: async () => (await here.ask('/things/list')).map(({ title }) => title),
    },
    book: {
      path: 'saveCloudBookFile',
      atOnce: 1,
      make: (id: number) => cloud.shelf.saveBook(userId, { name: 'old', fileUrl: `${id}.txt`, status: 0, isTop: 0 }),
      flag: async (id: number) => here.ask('/book/updateTop', { localId: await bookWith(here, `${id}.txt`), flag: 1 }),
      rename: async (id: number) =>
        there.ask('/book/update', { localId: await bookWith(there, `${id}.txt`), name: 'new' }),
      read: async () => (await here.ask('/book/listV2')).map(({ name }) => name),
    },
    calendar: {
      path: 'saveRepeatSchedule',
      atOnce: 1,
      make: (id: number) => here.ask('/schedule/createSchedule', event(`${id}`, { id, title: 'old', ...weekly })),
      flag: (id: number) => changeSeries(here, id, { extInfo: '[1]' }),
      rename: (id: number) => changeSeries(there, id, { title: 'new' }),
      read: async () => (await here.ask('/schedule/getScheduleList')).map(({ title }) => title),
    },
  } as const
  const noteNamed = async (device: SyncDevice, name: string) =>
    (await device.notes()).find(({ noteName }) => noteName === name)?.noteId ?? ''
  const bookWith = async (device: SyncDevice, file: string) =>
    (await device.ask('/book/listV2')).find(({ fileUrl }) => fileUrl === file)?.localId ?? ''
  /** Not sent at once. */
  const changeSeries = async (device: SyncDevice, id: number, fields: object) => {
    const stored = (await device.ask('/schedule/getScheduleList')).find(({ uuid }) => uuid === `${id}`)
    await device.ask('/schedule/updateSchedule', { ...stored, ...fields })
  }

  test.each(Object.keys(QUEUES) as (keyof typeof QUEUES)[])(
    'a long queue of %s takes back nothing that is changed elsewhere before its turn',
    async (name) => {
      const { path, atOnce, make, flag, rename, read } = QUEUES[name]
      const ids = Array.from({ length: atOnce + 2 }, (_, place) => place + 1)
      for (const id of ids) await make(id)
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      const uploads = holdAnswers(cloud.control, path, { count: atOnce })
      for (const id of ids) await flag(id)
      const late = sync(here, name)
      await uploads.asked()
      for (const id of ids) await rename(id)
      expect(await sync(there, name)).toBe(true)
      uploads.answer()
      expect(await late).toBe(true)
      expect((await read()).filter((title) => title === 'new')).toHaveLength(2)
    },
  )

  test('a folder that is renamed while it goes up keeps its name when the cloud has put it in a wrong place', async () => {
    const { tempId } = await here.ask('/dir/create', { dirName: 'above', pid: '0' })
    const below = await here.ask('/dir/create', { dirName: 'old', pid: tempId })
    const upload = holdAnswers(cloud.control, 'updateDirListNew')
    cloud.control.fault({ path: 'updateDirRelationship', status: 500 })
    const first = sync(here, 'notes')
    await upload.asked()
    await here.ask('/dir/rename', { dirId: below.tempId, newName: 'new' })
    upload.answer()
    await first
    await sync(there, 'notes')
    await there.ask('/dir/updateSort', { dirId: await noteFolder(there, 'old'), dragEndIdx: 0, pid: '0' })
    await sync(there, 'notes')
    for (const device of [here, there]) {
      expect(await sync(device, 'notes')).toBe(true)
      expect((await device.folders()).map(({ dirName }) => dirName).toSorted()).toEqual(['above', 'new', '默认'])
    }
  })

  const GROUPS = {
    'list of to-dos': {
      name: 'things',
      make: async () => {
        const { localId } = await here.ask('/things/createDir', { dirName: 'old' })
        for (const id of ['moved', 'left']) await here.ask('/things/add', { id, title: id, localId })
        await here.ask('/things/add', { id: 'added', title: 'added', localId: '0' })
      },
      moveOut: async () => {
        await there.ask('/things/moveFolder', { id: 'moved', localId: '0' })
        await there.ask('/things/setIsDone', { id: 'added', isDone: 1 })
      },
      remove: async () => {
        const list = (await here.ask('/things/getDirList')).find(({ name }) => name === 'old')
        const localId = list?.localId ?? ''
        await here.ask('/things/moveFolder', { id: 'added', localId })
        await here.ask('/things/deleteDir', { localId })
      },
      read: async (device: SyncDevice) => (await device.ask('/things/list')).map(({ title }) => title),
    },
    'folder of the shelf': {
      name: 'book',
      make: async () => {
        await here.ask('/book/createDir', { name: 'old', sourceFrom: 0, parentFolderLocalId: '0' })
        await sync(here, 'book')
        const { cloudId: parentFolderId = '' } = (await shelfFolder(here, 'old')) ?? {}
        for (const name of ['moved', 'left'])
          cloud.shelf.saveBook(userId, { name, fileUrl: `${name}.txt`, status: 0, parentFolderId })
        cloud.shelf.saveBook(userId, { name: 'added', fileUrl: 'added.txt', status: 0, parentFolderId: '0' })
      },
      moveOut: async () => {
        await there.ask('/book/moveFolder', { localId: await bookWith(there, 'moved.txt'), localDirId: '0' })
        await there.ask('/book/updateTop', { localId: await bookWith(there, 'added.txt'), flag: 1 })
      },
      remove: async () => {
        const localDirId = (await shelfFolder(here, 'old'))?.localId ?? ''
        await here.ask('/book/moveFolder', { localId: await bookWith(here, 'added.txt'), localDirId })
        await here.ask('/book/deleteDir', { localId: localDirId })
      },
      read: async (device: SyncDevice) => (await device.ask('/book/listV2')).map(({ name }) => name),
    },
  } as const
  test.each(Object.keys(GROUPS) as (keyof typeof GROUPS)[])(
    'a %s that is deleted takes along what was moved into it here, but not what another computer has moved out',
    async (kind) => {
      const { name, make, moveOut, remove, read } = GROUPS[kind]
      await make()
      for (const device of [here, there]) expect(await sync(device, name)).toBe(true)
      expect((await read(here)).toSorted()).toEqual(['added', 'left', 'moved'])
      await moveOut()
      expect(await sync(there, name)).toBe(true)
      await remove()
      for (const device of [here, there, here]) expect(await sync(device, name)).toBe(true)
      expect([await read(here), await read(there)]).toEqual([['moved'], ['moved']])
    },
  )

  test('what two computers have sent at the same moment and one then deletes stays deleted', async () => {
    await meet('to-do')
    await here.ask('/things/setIsDel', { id: 'met' })
    for (const device of [here, there, here]) expect(await sync(device, 'things')).toBe(true)
    for (const device of [here, there]) expect(await device.ask('/things/list')).toEqual([])
  })

  test('what one computer has changed and the other one takes back at once stays as it was', async () => {
    const rename = async (device: SyncDevice, title: string) => {
      const stored = (await device.ask('/schedule/getScheduleList'))[0]
      await device.ask('/schedule/updateSchedule', { ...stored, title })
      await device.ask('/things/update', { id: 'back', title })
    }
    const both = async (...devices: SyncDevice[]) => {
      for (const device of devices) for (const name of ['calendar', 'things'] as const) await sync(device, name)
    }
    await here.ask('/schedule/createSchedule', event('back'))
    await here.ask('/things/add', { id: 'back', title: 'back' })
    await both(here, there)
    await rename(here, 'new')
    await both(here, there)
    await rename(there, 'back')
    await both(there, here, there, here, there)
    for (const device of [here, there]) {
      expect(await titles(device)).toEqual(['back'])
      expect((await device.ask('/things/list')).map(({ title }) => title)).toEqual(['back'])
    }
  })

  test('an event that the notebook moves to another day stands there, once', async () => {
    const file = (startDay: number, fields: object) => {
      const scheduleList = [event('moved', { id: 7, sn: 'nb', delFlag: 0, startDay, ...fields })]
      cloud.calendar.saveDay(userId, localDay(startDay), 'nb', { scheduleList })
    }
    const later = noon + 9 * 86_400_000
    file(noon, {})
    await sync(here, 'calendar')
    file(noon, { delFlag: 1 })
    file(later, {})
    await sync(here, 'calendar')
    const found = (await here.ask('/schedule/getScheduleList')).filter(({ uuid }) => uuid === 'moved')
    expect(found.map(({ startDay }) => startDay)).toEqual([later])
  })

  const reportDate = localDay(noon)
  const save = (device: SyncDevice, html: string, basedOn: string) =>
    device.ask('/scheduleReport/createReportLocal', { reportDate, type: 0, html, basedOn })
  const textOf = async (device: SyncDevice) =>
    (await device.ask('/scheduleReport/getReportDetailByReportDate', { reportDate }))?.html

  test('a report that two computers and an older window have changed keeps the words of all', async () => {
    const first = '<p>选题会</p>'
    await save(here, first, '')
    for (const device of [here, there]) expect(await sync(device, 'calendar')).toBe(true)

    await save(here, `${first}<p>这里</p>`, first)
    await save(there, `${first}<p>那里</p>`, first)
    for (const device of [here, there, here]) expect(await sync(device, 'calendar')).toBe(true)
    const both = `${first}<p>那里</p><p>这里</p>`
    expect([await textOf(here), await textOf(there)]).toEqual([both, both])

    const joined = await save(here, `${first}<p>另一个窗口</p>`, first)
    expect(joined?.html).toBe(`${first}<p>另一个窗口</p><p>那里</p><p>这里</p>`)
    await save(here, first, joined?.html ?? '')
    for (const device of [here, there]) expect(await sync(device, 'calendar')).toBe(true)
    expect([await textOf(here), await textOf(there)]).toEqual([first, first])
  })

  test('a line of a report that was changed after a lost answer, or while another line came in, is there once', async () => {
    const first = '<p>选题会</p>'
    await save(here, first, '')
    cloud.control.fault({ path: 'synReport', cut: 'after' })
    expect(await sync(here, 'calendar')).toBe(false)
    expect(await sync(there, 'calendar')).toBe(true)
    await here.crash()
    await save(here, '<p>选题会开了</p>', first)
    await save(there, `${first}<p>取纸样</p>`, first)
    for (const device of [there, here, there]) expect(await sync(device, 'calendar')).toBe(true)
    const both = '<p>选题会开了</p><p>取纸样</p>'
    expect([await textOf(here), await textOf(there)]).toEqual([both, both])

    // an equal line is one more, however often the cloud was sent the first
    await save(here, `${both}<p>完</p>`, both)
    cloud.control.fault({ path: 'synReport', cut: 'after' })
    expect(await sync(here, 'calendar')).toBe(false)
    expect(await sync(there, 'calendar')).toBe(true)
    await save(there, `${both}<p>完</p><p>取纸样</p>`, `${both}<p>完</p>`)
    await save(here, `${both}<p>完了</p>`, `${both}<p>完</p>`)
    for (const device of [there, here, there]) expect(await sync(device, 'calendar')).toBe(true)
    const all = `${both}<p>完了</p><p>取纸样</p>`
    expect([await textOf(here), await textOf(there)]).toEqual([all, all])
  })

  test('of two reports that are sent at the same moment no word is lost', async () => {
    await save(here, '<p>选题会</p>', '')
    for (const device of [here, there]) expect(await sync(device, 'calendar')).toBe(true)
    await save(here, '<p>选题会</p><p>这里</p>', '<p>选题会</p>')
    await save(there, '<p>那里</p>', '<p>选题会</p>')
    await sendTogether('calendar', 'synReport')
    for (const device of [there, here]) expect(await sync(device, 'calendar')).toBe(true)
    const both = '<p>那里</p><p>这里</p>'
    expect([await textOf(here), await textOf(there)]).toEqual([both, both])
  })

  test('a line that was changed or deleted on a computer whose clock is late does not come back', async () => {
    const first = '<p>选题会</p><p>取纸样</p>'
    for (let ms = 0; ms < 60_000; ms++) cloud.store.stamp()
    await save(here, first, '')
    for (const device of [here, there]) expect(await sync(device, 'calendar')).toBe(true)
    const changed = '<p>选题会开了</p>'
    await save(there, changed, first)
    for (const device of [there, here, there]) expect(await sync(device, 'calendar')).toBe(true)
    expect([await textOf(here), await textOf(there)]).toEqual([changed, changed])
  })

  test('a line of a sticky note that is deleted and brought back keeps all else of its to-do', async () => {
    const reminder = { expireTime: noon, advanceTime: 300_000, hasScheduleTime: true, configTime: true, fromNote: 1 }
    await here.ask('/things/add', { id: 'back', title: 'old', ...reminder })
    await here.ask('/things/setIsTop', { id: 'back', isTop: 1 })
    for (const device of [here, there]) expect(await sync(device, 'things')).toBe(true)
    await here.ask('/things/updateThings', { id: 'back', delFlag: 1 })
    expect(await sync(here, 'things')).toBe(true)
    await here.ask('/things/add', { id: 'back', title: 'new', localId: '0', doneFlag: 0 })
    for (const device of [here, there, here]) expect(await sync(device, 'things')).toBe(true)
    for (const device of [here, there])
      expect(await device.ask('/things/list')).toMatchObject([{ title: 'new', isTop: 1, ...reminder }])
  })

  test.each([
    ['before the deletion is sent', () => []],
    ['before it is heard of', () => [there]],
    ['after that', () => [there, here]],
  ])('who types in a to-do that the other computer deletes keeps it, on both: %s', async (_case, informed) => {
    await here.ask('/things/add', { id: 'typed', title: 'tea' })
    for (const device of [here, there]) expect(await sync(device, 'things')).toBe(true)
    await there.ask('/things/setIsDel', { id: 'typed' })
    for (const device of informed()) expect(await sync(device, 'things')).toBe(true)
    await here.ask('/things/updateThings', { id: 'typed', title: 'green tea' })
    for (const device of [here, there, here]) expect(await sync(device, 'things')).toBe(true)
    for (const device of [here, there])
      expect((await device.ask('/things/list')).map(({ title }) => title)).toEqual(['green tea'])
  })

  test.each([
    ['while its last name goes up', {}],
    ['after the answer to that was lost', { cut: 'after' }],
  ] as const)('a to-do that is renamed and deleted %s stays deleted', async (_case, fault) => {
    await here.ask('/things/add', { id: 'thrice', title: 'first' })
    for (const device of [here, there]) expect(await sync(device, 'things')).toBe(true)
    await here.ask('/things/updateThings', { id: 'thrice', title: 'second' })
    const upload = holdAnswers(cloud.control, 'saveThings', fault)
    const push = here.core.call('/sync/pushOneThings', { id: 'thrice' })
    await upload.asked()
    if ('cut' in fault) {
      upload.answer()
      await push
    }
    await here.ask('/things/updateThings', { id: 'thrice', title: 'third' })
    await here.ask('/things/setIsDel', { id: 'thrice' })
    upload.answer()
    await push
    for (const device of [here, there, here]) expect(await sync(device, 'things')).toBe(true)
    for (const device of [here, there]) expect(await device.ask('/things/list')).toEqual([])
  })

  test('a to-do that is added again under its id keeps its new text', async () => {
    for (const title of ['first', 'second']) {
      await here.ask('/things/add', { id: 'again', title })
      await sync(here, 'things')
    }
    await sync(there, 'things')
    for (const device of [here, there])
      expect((await device.ask('/things/list')).find(({ id }) => id === 'again')?.title).toBe('second')
  })

  test('a to-do that the cloud cannot take is no failure of the core, and goes up later', async () => {
    await here.ask('/things/add', { id: 'late', title: 'late' })
    cloud.control.fault({ path: 'saveThings', status: 500 })
    const response = await here.core.request('/sync/pushOneThings?id=late')
    expect([response.status, await response.json()]).toEqual([200, expect.objectContaining({ code: 500 })])
    for (const device of [here, there]) expect(await sync(device, 'things')).toBe(true)
    expect((await there.ask('/things/list')).map(({ title }) => title)).toEqual(['late'])
  })

  test('the to-dos of a note go up before it and come with it; one that is refused holds up nothing', async () => {
    const line = (id: string, done = '') =>
      `<ul><li class="vizevid-task-item${done}" data-thing-id="${id}">${id}</li></ul>`
    for (const id of ['milk', 'bread', 'gone']) await here.ask('/things/add', { id, title: id, fromNote: 1 })
    const noteId = await here.create(line('milk') + line('bread'), 'shopping')
    cloud.control.fault({ path: 'saveThings', code: 500 })
    await here.ask('/sync/pushOneNote', { noteId })
    const known = async (device: SyncDevice) => (await device.ask('/things/list')).map(({ id }) => id)
    expect(await sync(there, 'notes')).toBe(true)
    expect(await there.notes()).toHaveLength(1)
    const [sent = '', ...others] = await known(there)
    expect([['milk', 'bread'].includes(sent), others]).toEqual([true, []])

    await here.ask('/things/batchUpdateThings', { json: JSON.stringify([{ id: sent, doneFlag: 1 }]) })
    await here.write(noteId, line(sent, ' active'))
    await here.ask('/sync/pushOneNote', { noteId: (await here.notes())[0]?.noteId ?? '' })
    expect(await sync(there, 'notes')).toBe(true)
    expect((await there.ask('/things/list')).filter(({ doneFlag }) => doneFlag).map(({ id }) => id)).toEqual([sent])
  })

  test('a change of a to-do that is not here is no success; the others of its batch are stored', async () => {
    await here.ask('/things/add', { id: 'milk', title: 'milk' })
    await there.ask('/things/add', { id: 'late', title: 'late' })
    const json = JSON.stringify(['late', 'milk'].map((id) => ({ id, doneFlag: 1 })))
    expect(await here.core.call('/things/batchUpdateThings', { json })).toMatchObject({ code: 404, data: ['late'] })
    expect(await here.ask('/things/list')).toMatchObject([{ id: 'milk', doneFlag: 1 }])
    expect(await here.ask('/sync/pushOneThings', { id: 'late' })).toBe(true)
    await there.ask('/sync/pushOneThings', { id: 'late' })
    expect(await here.ask('/sync/pushOneThings', { id: 'late' })).toMatchObject({ title: 'late' })
    expect(await here.ask('/things/batchUpdateThings', { json })).toBeUndefined()
  })

  test('a refused to-do stops the push and keeps the rest waiting', async () => {
    const ids = ['a', 'b', 'c']
    for (const id of ids) await here.ask('/things/add', { id, title: id })
    cloud.control.fault({ path: 'saveThings', delay: 1 })
    cloud.control.fault({ path: 'saveThings', code: 500 })
    expect(await sync(here, 'things')).toBe(false)
    await here.core.waitFor('sync_error', ({ msg, event: what }) => msg === '同步失败' && what === 'things')
    const waiting = async () => (await here.ask('/things/list')).filter((one) => one.localActionV2).length
    expect(await waiting()).toBe(2)
    expect(await sync(here, 'things')).toBe(true)
    expect(await waiting()).toBe(0)
  })

  test('an imported book sends its file and then its record; two versions of a file are put before the user', async () => {
    const fields = { name: '茶经', extension: 'txt', fileUrl: 'tea.txt', sourceFrom: 0, mode: 0, isLocalUpload: 1 }
    const localId = await here.ask('/book/add', { ...fields, localDirId: '0' })
    const path = join(here.core.folders.cacheRoot, 'books', userId, localId, 'tea.txt')
    await writeFile(path, '茶者，南方之嘉木也')
    await here.ask('/book/update', { localId, fileLocalPath: path })
    cloud.control.clearRequests()
    const [pushed] = await here.ask('/sync/pushOneBook', { localId })
    expect(pushed).toMatchObject({ localActionV2: 0, transferStatus: 3, cloudId: expect.stringMatching(/./) })
    const sent = cloud.control.requests().map((request) => request.path.split('/').at(-1))
    expect(sent.indexOf('tea.txt')).toBeLessThan(sent.indexOf('saveCloudBookFile'))
    // A page that still holds the record from before the push.
    await here.ask('/book/update', { localId, cloudId: '', syncTime: 0, isSave: '1' })
    expect(await here.ask('/book/getBook', { localId })).toMatchObject({
      cloudId: pushed?.cloudId,
      syncTime: pushed?.syncTime,
    })

    await sync(there, 'book')
    const [copy] = await there.ask('/book/listV2')
    expect(copy).toMatchObject({ name: '茶经', mode: 1, transferStatus: 0, localActionV2: 0 })
    const other = { localId: copy?.localId ?? '', fileUrl: 'tea2.txt' }
    await there.ask('/book/update', other)
    await sync(there, 'book')
    await here.ask('/book/update', { localId, fileUrl: 'tea3.txt', name: '茶经校注' })
    expect(await sync(here, 'book')).toBe(true)
    const clash = await here.ask('/book/getBook', { localId })
    expect(clash).toMatchObject({ remoteEdit: '1', fileUrl: 'tea3.txt', name: '茶经校注' })
    expect(JSON.parse(clash?.remoteClashData ?? '{}')).toMatchObject({ fileUrl: 'tea2.txt' })
    const inCloud = () => cloud.control.state({ userId })['books']
    expect(inCloud()).toMatchObject([{ fileUrl: 'tea2.txt' }])

    // The user keeps the own one.
    await here.ask('/book/update', { localId, remoteEdit: '0' })
    await here.ask('/sync/pushOneBook', { localId })
    expect(inCloud()).toMatchObject([{ fileUrl: 'tea3.txt', name: '茶经校注' }])
  })

  test('a document that another program has just saved outlives its removal elsewhere', async () => {
    const files = ['edited.docx', 'read.docx']
    for (const fileUrl of files) cloud.shelf.saveBook(userId, { name: fileUrl, fileUrl, extension: 'docx', status: 0 })
    await sync(here, 'book')
    for (const { localId, name } of await here.ask('/book/listV2')) {
      const fileLocalPath = join(here.core.folders.cacheRoot, 'books', userId, localId, name)
      await writeFile(fileLocalPath, 'words')
      const localFileTime = Date.now() + (name === 'edited.docx' ? -60_000 : 60_000)
      await here.ask('/book/update', { localId, fileLocalPath, localFileTime, transferStatus: 3 })
    }
    expect(await here.ask('/sync/getUnsentDocuments')).toEqual(['edited.docx'])
    for (const book of cloud.control.state({ userId })['books'] ?? [])
      cloud.shelf.saveBook(userId, { ...(book as object), status: 1 })
    await sync(here, 'book')
    expect((await here.ask('/book/listV2')).map(({ name }) => name)).toEqual(['edited.docx'])
  })

  test.each([
    ['stays with a new file from here', { fileUrl: 'here.docx' }, ['here.docx']],
    ['goes when it was only read here', { progress: 40 }, []],
  ])('a document that was replaced and removed elsewhere %s, for everybody', async (_case, change, left) => {
    cloud.shelf.saveBook(userId, { name: 'report', fileUrl: 'old.docx', status: 0 })
    for (const device of [here, there]) expect(await sync(device, 'book')).toBe(true)
    const [localId, idThere] = [await bookId(here), await bookId(there)]
    await there.ask('/book/update', { localId: idThere, fileUrl: 'there.docx' })
    expect(await sync(there, 'book')).toBe(true)
    await there.ask('/book/remove', { localId: idThere })
    expect(await sync(there, 'book')).toBe(true)
    await here.ask('/book/update', { localId, ...change })
    await here.ask('/sync/pushOneBook', { localId })
    for (const device of [here, there]) expect(await sync(device, 'book')).toBe(true)
    for (const device of [here, there])
      expect((await device.ask('/book/listV2')).map(({ fileUrl }) => fileUrl)).toEqual(left)
  })

  test('a folder whose answer was lost and that is renamed elsewhere is one folder', async () => {
    await here.ask('/book/createDir', { name: '旧名', sourceFrom: 0, parentFolderLocalId: '0' })
    cloud.control.fault({ path: 'saveCloudBookGroupList', cut: 'after' })
    cloud.control.fault({ path: 'getCloudBookGroupList', cut: 'before' })
    expect(await sync(here, 'book')).toBe(false)
    await sync(there, 'book')
    const folder = (await there.ask('/book/getDirList')).find((one) => one.name === '旧名')
    await there.ask('/book/renameDir', { localId: folder?.localId ?? '', newName: '新名' })
    for (const device of [there, here, there]) expect(await sync(device, 'book')).toBe(true)
    for (const device of [here, there])
      expect((await device.ask('/book/getDirList')).map((one) => one.name).toSorted()).toEqual(['全部', '新名'])
  })

  test('the time at which a book was opened last holds, whoever has read in it since', async () => {
    const readThere = (fields: object) =>
      cloud.shelf.saveBook(userId, { ...(cloud.control.state({ userId })['books']?.[0] as object), ...fields })
    cloud.shelf.saveBook(userId, { name: 'read', fileUrl: 'read.txt', status: 0, lastModified: 1000 })
    await sync(here, 'book')
    const localId = await bookId(here)
    await here.ask('/book/update', { localId, lastModified: 5000 })
    readThere({ progress: 50, lastModified: 4000 })
    await sync(here, 'book')
    expect(cloud.control.state({ userId })['books']).toMatchObject([{ progress: 50, lastModified: 5000 }])
    readThere({ progress: 60, lastModified: 4500 })
    await sync(here, 'book')
    expect(await here.ask('/book/getBook', { localId })).toMatchObject({ progress: 60, lastModified: 5000 })
  })

  test('the page that was read last holds, whoever sends first', async () => {
    cloud.shelf.saveBook(userId, { name: 'read', fileUrl: 'read.txt', status: 0 })
    await sync(here, 'book')
    const [book] = await here.ask('/book/listV2')
    const { cloudId = '', localId = '' } = book ?? {}
    const stored = cloud.control.state({ userId })['books']?.[0] as object
    await here.ask('/book/update', { localId, progress: 10, bookReadInfo: '{"lastModified":1000,"curPage":1}' })
    cloud.shelf.saveBook(userId, { ...stored, progress: 50, bookReadInfo: '{"lastModified":2000,"curPage":9}' })
    await sync(here, 'book')
    expect(cloud.control.state({ userId })['books']).toMatchObject([{ cloudId, progress: 50 }])
    expect((await here.ask('/book/getBook', { localId }))?.bookReadInfo).toContain('"curPage":9')
  })

  test.each([
    ['while its first record goes up', {}],
    ['after the answer to its first record was lost', { cut: 'after' }],
  ] as const)('a book renamed %s has the new name everywhere', async (name, fault) => {
    const localId = await here.ask('/book/add', { name: 'old', fileUrl: `${name}.txt`, localDirId: '0' })
    const upload = holdAnswers(cloud.control, 'saveCloudBookFile', fault)
    const push = here.core.call('/sync/pushOneBook', { localId })
    await upload.asked()
    if ('cut' in fault) {
      upload.answer()
      await push
    }
    await here.ask('/book/update', { localId, name })
    upload.answer()
    await push
    for (const device of [here, here, there]) await sync(device, 'book')
    for (const device of [here, there])
      expect((await device.ask('/book/listV2')).map((one) => one.name)).toContain(name)
  })

  test('a book whose other file was put before the user can be removed, for everybody', async () => {
    const book = cloud.shelf.saveBook(userId, { name: 'twice', fileUrl: 'a.txt', status: 0 })
    await sync(here, 'book')
    cloud.shelf.saveBook(userId, { ...book, fileUrl: 'b.txt' })
    await sync(here, 'book')
    const flagged = (await here.ask('/book/listV2')).find((one) => one.name === 'twice')
    expect(flagged?.remoteEdit).toBe('1')
    await here.ask('/book/remove', { localId: flagged?.localId ?? '' })
    await sync(here, 'book')
    expect(cloud.control.state({ userId })['books']).toContainEqual(
      expect.objectContaining({ name: 'twice', status: 1 }),
    )
  })

  test('a document that was written in elsewhere outlives a removal that did not know of it', async () => {
    const book = cloud.shelf.saveBook(userId, { name: 'report', fileUrl: 'old.docx', status: 0 })
    await sync(here, 'book')
    cloud.shelf.saveBook(userId, { ...book, fileUrl: 'new.docx' })
    await here.ask('/book/remove', { localId: await bookId(here) })
    for (const device of [here, here, there]) expect(await sync(device, 'book')).toBe(true)
    for (const device of [here, there])
      expect((await device.ask('/book/listV2')).map(({ fileUrl }) => fileUrl)).toEqual(['new.docx'])
  })

  test.each(['saveCloudBookGroupList', 'getCloudBookGroupList', 'saveBookNote'])(
    'a shelf whose %s is refused is not called synced, and its books come all the same',
    async (path) => {
      const { cloudId } = cloud.shelf.saveBook(userId, { name: 'read', status: 0 })
      cloud.shelf.saveNote(userId, { bookCloudId: cloudId, noteCloudId: path, status: 0 })
      await sync(here, 'book')
      expect(await here.ask('/sync/hasUnsentChanges')).toBe(false)
      await here.ask('/book/deleteBookNote', { noteCloudId: path })
      expect(await here.ask('/sync/hasUnsentChanges')).toBe(true)
      await here.ask('/book/createDir', { name: path, sourceFrom: 0, parentFolderLocalId: '0' })
      cloud.shelf.saveBook(userId, { name: path, status: 0 })
      cloud.control.fault({ path, code: 500 })
      expect(await sync(here, 'book')).toBe(false)
      expect((await here.ask('/book/listV2')).map((one) => one.name)).toContain(path)
      expect(await sync(here, 'book')).toBe(true)
    },
  )

  test('reading notes that a crash takes in the middle of a run come again', async () => {
    const [first, second] = ['one', 'two'].map((name) =>
      String(cloud.shelf.saveBook(userId, { name, status: 0 })['cloudId']),
    )
    for (const bookCloudId of [first, second])
      cloud.shelf.saveNote(userId, { bookCloudId, noteCloudId: bookCloudId, status: 0 })
    const notes = async () => (await here.ask('/book/getBookNoteList')).map((note) => note.noteCloudId)
    cloud.control.fault({ path: 'getBookNoteList', silent: true })
    here.core.send('sync_all', { event: 'book', source: 'manual' })
    await expect.poll(async () => (await notes()).some((id) => id === first || id === second)).toBe(true)
    // Any change by the user writes the books as they stand.
    await here.ask('/book/updateTop', { localId: (await here.ask('/book/listV2'))[0]?.localId ?? '', flag: 1 })
    await here.crash()
    await sync(here, 'book')
    expect(await notes()).toEqual(expect.arrayContaining([first, second]))
  })

  test('a store that is lost comes back from the cloud', async () => {
    await there.ask('/schedule/createSchedule', event('kept'))
    await sync(there, 'calendar')
    await there.core.stop()
    await writeFile(join(there.core.folders.data, 'schedule_db.json'), 'damaged')
    await there.crash()
    expect(await titles(there)).toEqual([])
    await sync(there, 'calendar')
    expect(await titles(there)).toEqual(['kept'])
  })
})
