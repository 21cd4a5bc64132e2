/** The core's routes in this process, which can take the command line's scope. */
import { once } from 'node:events'
import { mkdir, mkdtemp } from 'node:fs/promises'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { saveCliNoteQuerySettings } from '../../base/node/cli_settings.ts'
import type { OpenModelNoteItem } from '../../base/open_model_routes.ts'
import { UserContext } from '../platform/runtime/user_context.ts'
import { OutsideTool } from '../testing/outside_tool.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = await mkdtemp(join(tmpdir(), 'cli-scope-'))
process.env.APPDATA = folder
const context = Object.assign(UserContext.getInstance(), { userId: 'u1', cachePath: join(folder, 'data') })
await mkdir(context.cachePath)
await (await import('../domains/note/open_note_stores.ts')).openNoteStores()
const { NoteDao } = await import('../domains/note/repo/note_dao.ts')
const { NoteListService } = await import('../domains/note/service/note_list_service.ts')
const { createHttpApp } = await import('../interfaces/http/server/http_server.ts')
const { OpenModelNoteIndexRuntime } = await import('./note/search/runtime.ts')
const server = createHttpApp().listen(0, '127.0.0.1')
await once(server, 'listening')
const tool = new OutsideTool(() => (server.address() as AddressInfo).port)

afterAll(async () => {
  server.close()
  await OpenModelNoteIndexRuntime.getInstance().stop()
  await removeFolder(folder)
})

const ALL = { note: true, schedule: true, office: true }
const items = (route: string, params = {}) => tool.ask<OpenModelNoteItem[]>(`/open-model-note/${route}`, params)

test('the permissions bind the command line, and not the desktop', async () => {
  await saveCliNoteQuerySettings('u1', { noteQueryRangeDays: 0, capabilities: { ...ALL, note: false, office: false } })
  const codes = () =>
    Promise.all(
      ['note', 'office', 'schedule', 'book'].map(async (kind) => (await tool.call(`/open-model-${kind}/x`)).code),
    )
  context.sessionScope = 'cli'
  expect(await codes()).toEqual([403, 403, 404, 404])
  context.sessionScope = 'desktop'
  expect(await codes()).toEqual([404, 404, 404, 404])
})

test('of a note older than the range of days, the command line gets only the name and changes nothing', async () => {
  await OpenModelNoteIndexRuntime.getInstance().start()
  await NoteDao.getInstance().saveNoteJson('old', { type: '10', contentText: 'gecko' })
  const createTime = Date.now() - 8 * 86_400_000
  const record = { noteId: 'old', noteName: 'Reise', summary: 'iguana', type: '10', createTime, isDel: 0, appDel: 0 }
  await NoteListService.getInstance().addLocalNote(record)
  await saveCliNoteQuerySettings('u1', { noteQueryRangeDays: 7, capabilities: ALL })
  context.sessionScope = 'desktop'
  await expect.poll(() => items('search', { keyword: 'gecko' })).toHaveLength(1)

  context.sessionScope = 'cli'
  const restricted = [{ id: 'old', summary: '', isOutOfRange: true }]
  expect(await items('list')).toMatchObject(restricted)
  for (const route of ['search', 'fileList']) {
    expect([await items(route, { keyword: 'gecko' }), await items(route, { keyword: 'iguana' })]).toEqual([[], []])
    expect(await items(route, { keyword: 'reise' })).toMatchObject(restricted)
  }
  const read = () => tool.ask('/open-model-note/file/content', { id: 'old' })
  expect(await read()).toMatchObject({ content: '当前笔记已超出可处理时间范围，无法查询', isOutOfRange: true })
  const { tempId } = await tool.ask<{ tempId: string }>('/open-model-note/folder/create', { name: 'Alt' })
  await NoteListService.getInstance().updateDirId('old', tempId)
  await NoteListService.getInstance().addLocalNote({ ...record, noteId: 'new', createTime: Date.now() })
  const deletions = [
    await tool.call('/open-model-note/file/delete', { id: 'new,old' }),
    await tool.call('/open-model-note/folder/delete', { id: tempId }),
  ]
  expect([deletions.map(({ code }) => code), (await items('list')).length]).toEqual([[403, 403], 3])
  await saveCliNoteQuerySettings('u1', { noteQueryRangeDays: 30, capabilities: ALL })
  expect(await read()).toMatchObject({ content: 'gecko' })
})
