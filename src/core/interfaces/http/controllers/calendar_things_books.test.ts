/** The calendar, the to-dos and the shelf as their pages use them, without a network. */
import { existsSync } from 'node:fs'
import { mkdtemp, readFile, readdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CoreRoute, CoreRoutes } from '../../../../base/core_routes.ts'
import { BookStatus } from '../../../../base/model/book_model.ts'
import { addDays, localDay } from '../../../../base/utils/local_days.ts'
import { type CoreProcess, startCore } from '../../../testing/core_process.ts'
import { canHold, hold } from '../../../../../dev/testing/held_files.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

let appData = ''
let core: CoreProcess
beforeEach(async () => {
  appData = await mkdtemp(join(tmpdir(), 'calendar-'))
  core = await startCore({ appData })
})
afterEach(async () => {
  await core.stop()
  await removeFolder(appData)
})

const call = <R extends CoreRoute>(route: R, params?: CoreRoutes[R]['params']) => core.call(route, params)
async function ask<R extends CoreRoute>(route: R, params?: CoreRoutes[R]['params']) {
  const { code, msg, data } = await call(route, params)
  if (code !== 200) throw new Error(`${route}: ${msg}`)
  return data as CoreRoutes[R]['data']
}

const HOUR = 3_600_000
const noon = new Date(new Date().setHours(12, 0, 0, 0))
const today = localDay(noon)
const event = (uuid: string, fields: object = {}) => ({
  uuid,
  title: `事件 ${uuid}`,
  startTime: noon.getTime(),
  endTime: noon.getTime() + HOUR,
  startDay: noon.getTime(),
  endDay: noon.getTime(),
  hasScheduleTime: true,
  configTime: true,
  advanceTime: 10 * 60_000,
  ...fields,
})

test('everything is there again after a kill, and no file shows a word of it', async () => {
  await ask('/schedule/createSchedule', event('e1'))
  await ask('/schedule/createSchedule', event('e2', { repeatDays: '1_2_3_4_5_6_7', repeatStartTime: noon.getTime() }))
  expect((await call('/schedule/createSchedule', event('e1'))).data).toBeUndefined()
  await ask('/scheduleReport/createReportLocal', { reportDate: today, html: '<p>事件 日报</p>', type: 0 })
  const { localId } = await ask('/things/createDir', { dirName: '事件 <清单>' })
  const thing = await ask('/things/add', {
    title: '事件 待办',
    localId,
    expireTime: noon.getTime(),
    configTime: true,
  })
  const folder = await ask('/book/createDir', { name: '事件 书', sourceFrom: 0, parentFolderLocalId: '0' })
  const book = await ask('/book/add', {
    name: '事件 茶经',
    localDirId: folder.localId,
    extension: 'epub',
    sourceFrom: 0,
  })

  await core.stop()
  core = await startCore({ appData })
  expect((await ask('/schedule/dayAllSchedule', { day: today })).map((one) => one.uuid)).toEqual(['e1', 'e2'])
  const minute = { day: today, HMTimer: '11:50' }
  expect((await ask('/schedule/needRemindSchedule', minute)).map((one) => one.uuid)).toEqual(['e1', 'e2'])
  expect(await ask('/schedule/needRemindSchedule', { ...minute, HMTimer: '11:51' })).toEqual([])
  const report = await ask('/scheduleReport/getReportDetailByReportDate', { reportDate: today })
  expect(report).toMatchObject({ html: '<p>事件 日报</p>', name: `日报(${today})` })
  expect(await ask('/things/getDirList')).toMatchObject([
    { name: '收集箱', length: 0 },
    { name: '事件 &lt;清单>', length: 1 },
  ])
  expect(await ask('/things/getTheDayAll', { day: today })).toMatchObject([{ id: thing, localId }])
  expect(await ask('/book/list', { localDirId: folder.localId })).toMatchObject([{ localId: book, name: '事件 茶经' }])

  const { data } = core.folders
  const names = (await readdir(data, { recursive: true })).filter((name) => /_db\.json$|_json$/.test(name))
  expect(names).toHaveLength(7)
  for (const name of names) expect(await readFile(join(data, name), 'utf8')).not.toContain('事件')
})

test('two saves of a new report at once make one report', async () => {
  const save = (html: string) => call('/scheduleReport/createReportLocal', { reportDate: '2024-03-05', html, type: 0 })
  const answers = await Promise.all([save('one'), save('two')])
  expect(answers.filter(({ data }) => data)).toHaveLength(1)
})

test('a folder of to-dos goes with its to-dos, or leaves them to the inbox', async () => {
  const [one, two] = [
    await ask('/things/createDir', { dirName: '一' }),
    await ask('/things/createDir', { dirName: '二' }),
  ]
  const [gone, kept] = await Promise.all([
    ask('/things/add', { title: 'gone', localId: one.localId }),
    ask('/things/add', { title: 'kept', localId: two.localId }),
  ])
  await ask('/things/deleteDir', { localId: one.localId })
  await ask('/things/deleteDir', { localId: two.localId, isDeleteThings: false })
  const inbox = await ask('/things/list', { localId: '0' })
  expect(inbox.map(({ id }) => id)).toEqual([kept])
  expect((await ask('/things/list')).map(({ id }) => id)).not.toContain(gone)
  expect(await call('/things/deleteDir', { localId: '0' })).toMatchObject({ code: 500, msg: '不能删除默认文件夹' })
})

test('removing a book deletes its own file and no other', async () => {
  const outside = join(appData, 'mine.epub')
  const [one, two] = [
    await ask('/book/add', { name: 'a', status: 0 }),
    await ask('/book/add', { name: 'b', status: 0 }),
  ]
  const inside = join(core.folders.cacheRoot, 'books', 'u1', two, 'own.epub')
  await Promise.all([outside, inside].map((path) => writeFile(path, 'book')))
  await ask('/book/update', { localId: one, fileLocalPath: outside })
  await ask('/book/update', { localId: two, fileLocalPath: inside })
  await ask('/book/remove', { localId: `${one},${two}` })
  expect(await readFile(outside, 'utf8')).toBe('book')
  await expect(readFile(inside)).rejects.toThrow('ENOENT')
})

test('a document that was edited since it was fetched is no cache', async () => {
  const add = async (localFileTime: number) => {
    const localId = await ask('/book/add', { name: 'a.docx', status: 0 })
    const fileLocalPath = join(core.folders.cacheRoot, 'books', 'u1', localId, 'a.docx')
    await writeFile(fileLocalPath, 'words')
    const inCloud = { cloudId: `c-${localId}`, transferStatus: BookStatus.Success, sourceFrom: 1, extension: 'docx' }
    await ask('/book/update', { localId, fileLocalPath, localFileTime, ...inCloud })
    return fileLocalPath
  }
  const [edited, fetched] = [await add(Date.now() - 60_000), await add(Date.now() + 60_000)]
  await ask('/book/cleanCache', { type: 'Office' })
  expect([edited, fetched].map((path) => existsSync(path))).toEqual([true, false])
})

test.runIf(canHold)('a cached file that another program holds is told, and keeps no other', async () => {
  const add = async (name: string) => {
    const localId = await ask('/book/add', { name, status: 0 })
    const fileLocalPath = join(core.folders.cacheRoot, 'books', 'u1', localId, name)
    await writeFile(fileLocalPath, 'words')
    const inCloud = { cloudId: `c-${localId}`, transferStatus: BookStatus.Success, sourceFrom: 0, extension: 'epub' }
    await ask('/book/update', { localId, fileLocalPath, ...inCloud })
    return fileLocalPath
  }
  const files = [await add('a.epub'), await add('b.epub'), await add('c.epub')]
  const release = hold(files[1] ?? '')
  try {
    expect((await core.call('/book/cleanCache', { type: 'Book' })).code).not.toBe(200)
    expect(files.map((path) => existsSync(path))).toEqual([false, true, false])
  } finally {
    release()
  }
})

test('a book changed here waits for its push only when the cloud keeps what was changed', async () => {
  const localId = await ask('/book/add', { name: 'c', bookReadInfo: '{"bookName":"c"}' })
  const state = async () => {
    const book = await ask('/book/getBook', { localId })
    return [book?.localActionV2, book?.bookReadInfo]
  }
  await ask('/book/update', { localId, name: 'd' })
  expect(await state()).toEqual([2, '{"bookName":"d"}'])
  await ask('/book/moveFolder', { localId, localDirId: '1' })
  expect((await state())[0]).toBe(4)
  expect(await ask('/book/getBook', { localId })).toMatchObject({ localDirId: '0', parentFolderId: '0', sourceFrom: 1 })
})

test('an event of several days and a repeat stand in each of their days', async () => {
  const start = addDays(noon, 100)
  const days = (length: number) => Array.from({ length }, (_, place) => localDay(addDays(start, place)))
  const startDay = start.getTime()
  await ask('/schedule/createSchedule', event('trip', { startDay, endDay: addDays(start, 2).getTime() }))
  const found = await Promise.all(days(4).map((day) => ask('/schedule/dayAllSchedule', { day })))
  expect(found.map((list) => list.some(({ uuid }) => uuid === 'trip'))).toEqual([true, true, true, false])
  const midnight = new Date(start).setHours(0, 0, 0, 0)
  const range = await ask('/schedule/getScheduleAllByRange', {
    startDay: midnight,
    endDay: addDays(midnight, 3).getTime(),
  })
  expect(range.filter(({ uuid }) => uuid === 'trip')).toHaveLength(3)
})
