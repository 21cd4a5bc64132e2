/** Pages and the main process start parts of the sync by message. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../../../dev/cloud/cloud.ts'
import type { CoreRequests } from '../../../base/core_events.ts'
import { type CoreProcess, startCore } from '../../testing/core_process.ts'

let cloud: RunningCloud
let core: CoreProcess
let book = { localId: '', cloudId: '' }

beforeAll(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const { cloudId } = cloud.shelf.saveBook(userId, { name: '茶经', extension: 'epub', status: 0 })
  const bookCloudId = String(cloudId)
  cloud.shelf.saveNote(userId, { bookCloudId, noteCloudId: 'n1', cloudFileUrls: ['page.png'], delFlag: 0 })
  core = await startCore({ userId, cloud: cloud.url, session: cloud.control.logIn({ userId }) })
  core.send('sync_all', { event: 'book', source: 'manual' })
  await core.waitFor('sync_storage', (request) => typeof request === 'object')
  const [known] = (await core.call('/book/listAll')).data ?? []
  book = { localId: known?.localId ?? '', cloudId: bookCloudId }
})
afterAll(async () => {
  await core.stop()
  await cloud.close()
})

test.each<[keyof CoreRequests, () => unknown, string[]]>([
  ['sync_schedule', () => undefined, ['getUserAllSchedule', 'getRepeatScheduleList']],
  ['sync_things', () => undefined, ['getAllThings']],
  ['download_booknote', () => ({ localId: book.localId }), ['getDownloadUrl']],
  ['push_booknote', () => ({ cloudId: book.cloudId }), ['saveBookNote']],
])('%s reaches the cloud', async (message, data, paths) => {
  if (message === 'push_booknote') await core.call('/book/deleteBookNote', { noteCloudId: 'n1' })
  cloud.control.clearRequests()
  core.send(message, data() as never)
  const asked = () => paths.map((path) => cloud.control.requests({ path }).length > 0)
  await expect.poll(asked).toEqual(paths.map(() => true))
})

test('whoever looks at the calendar has its part of the account fetched, and no other', async () => {
  cloud.control.clearRequests()
  core.events.length = 0
  core.send('sync_all', { event: 'calendar', source: 'silent' })
  await core.waitFor('sync_storage', (request) => typeof request === 'object')
  const asked = (path: string) => cloud.control.requests({ path }).length > 0
  expect(['getUserAllSchedule', 'getAllThings', 'getBookList'].map(asked)).toEqual([true, false, false])
})
