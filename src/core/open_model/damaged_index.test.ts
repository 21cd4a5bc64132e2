/** A new index holds only what changes from then on, so each case has an account and a core of its own. */
import { readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import type { OpenModelNoteItem } from '../../base/open_model_routes.ts'
import { OutsideTool } from '../testing/outside_tool.ts'
import { SyncDevice } from '../testing/sync_device.ts'

const deep = (phrase: string) => `${'平常的一句话。'.repeat(40)} ${phrase}`

test.each([
  ['in its header', 0],
  ['in its documents', 4096],
])('an index damaged %s is begun anew, and names answer meanwhile', async (_case, start) => {
  const cloud = await startCloud()
  onTestFinished(() => cloud.close())
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const device = await SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
  onTestFinished(() => device.close())
  const tool = new OutsideTool(() => device.core.port)
  const search = (keyword: string) => tool.ask<OpenModelNoteItem[]>('/open-model-note/search', { keyword })
  const configPath = join(device.core.folders.cacheRoot, 'open_model_config.json')
  const indexFolder = join(device.core.folders.data, 'search')

  const noteId = await device.create(deep('narwhal'), '独角鲸')
  await expect.poll(() => search('narwhal')).toMatchObject([{ id: noteId, matchSource: 'content' }])
  await writeFile(configPath, JSON.stringify({ note: { enabled: false } }))
  await tool.call('/open-model-note/health')
  await expect.poll(() => readdir(indexFolder)).toEqual(['index.sqlite'])
  const path = join(indexFolder, 'index.sqlite')
  await writeFile(path, (await readFile(path)).fill(7, start, start + 4096))
  await rm(configPath)
  expect(await search('独角鲸')).toMatchObject([{ id: noteId }])
  await expect.poll(() => readdir(indexFolder)).toContain('index.sqlite.damaged')
  await device.write(noteId, deep('beluga'))
  await expect.poll(() => search('beluga')).toMatchObject([{ id: noteId, matchSource: 'content' }])
})
