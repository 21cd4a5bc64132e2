/** What the first sync of an account brings can be found, though nobody has opened it on this computer. */
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { startTestCloud } from '../../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../../platform/runtime/user_context.ts')
const cachePath = join(cloud.folder, 'data')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath })
const { openNoteStores } = await import('../../../domains/note/open_note_stores.ts')
const { openNoteSync } = await import('../../../domains/note/sync/open_note_sync.ts')
const { SyncManager } = await import('../../../domains/sync/sync_manager.ts')
const { OpenModelNoteService } = await import('../service.ts')
const { OpenModelNoteIndexRuntime } = await import('./runtime.ts')

const index = OpenModelNoteIndexRuntime.getInstance()
afterAll(async () => {
  await index.stop()
  await cloud.close()
})

test('a phrase is found in text, mind map, recording and handwriting', async () => {
  await mkdir(cachePath, { recursive: true })
  await openNoteStores()
  await openNoteSync()
  await cloud.control.seedSample({ userId: cloud.session.userId })
  expect(await index.start()).toBe(true)
  await SyncManager.getInstance().syncAllNote()
  const find = async () => (await OpenModelNoteService.getInstance().search('怕没人走')).map(({ name }) => name)
  await expect
    .poll(async () => (await find()).toSorted())
    .toEqual(['廊桥选题会纪要', '第三章结构', '老木匠谈木拱', '桥屋的样子'].toSorted())
})
