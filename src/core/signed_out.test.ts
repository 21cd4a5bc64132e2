/** What a core does between its user's logout and the next login, which ends it. */
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../dev/cloud/cloud.ts'
import { OutsideTool } from './testing/outside_tool.ts'
import { holdAnswers } from './testing/hold_answers.ts'
import { SyncDevice } from './testing/sync_device.ts'

const UPLOAD = 'small/parseNoteFileToJmqNoteJson'
const AT_ONCE = 8

test('after a logout uploads end and windows save, but nothing begins and no program is answered', async () => {
  const cloud = await startCloud()
  const { control } = cloud
  const { userId } = control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const device = await SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
  onTestFinished(async () => {
    await device.close()
    await cloud.close()
  })
  const { core } = device
  const tool = new OutsideTool(() => device.core.port)
  const inCloud = () => control.state({ userId })['notes'] ?? []
  const noteId = await device.create('<p>字</p>', '日记')
  for (let more = 0; more < AT_ONCE; more++) await device.create('<p>字</p>', `日记${more}`)
  expect(await tool.ask('/open-model-note/list')).toHaveLength(AT_ONCE + 1)
  const uploads = holdAnswers(control, UPLOAD, { count: AT_ONCE })
  core.send('sync_all', { event: 'all', source: 'manual' })
  await uploads.asked()

  const mark = join(core.folders.cacheRoot, 'vidi', 'wechat-remote-desktop-login-state.json')
  await mkdir(dirname(mark), { recursive: true })
  await writeFile(mark, '{"loggedOut":true}')
  expect(await tool.call('/open-model-note/list')).toMatchObject({ code: 401 })
  // the next login removes the mark before the old core has ended
  await rm(mark)
  uploads.answer()
  await core.waitFor('sync_error', ({ event }) => event === 'all')
  expect(inCloud()).toHaveLength(AT_ONCE)
  await device.write(noteId, '<p>最后的话</p>')
  expect(await core.call('/sync/pushOneNote', { noteId })).toMatchObject({ code: 500 })
  expect(await tool.call('/open-model-note/list')).toMatchObject({ code: 401 })

  await device.crash()
  await device.sync()
  expect(inCloud()).toHaveLength(AT_ONCE + 1)
  expect(await device.textOf(noteId)).toBe('<p>最后的话</p>')
})
