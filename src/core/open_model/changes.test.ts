/** What an outside tool changes, seen in the core that it talks to and on a second computer. */
import { once } from 'node:events'
import { readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import { BookStatus } from '../../base/model/book_model.ts'
import { decodeName } from '../../base/note_name.ts'
import type { OpenModelNoteItem } from '../../base/open_model_routes.ts'
import { OutsideTool } from '../testing/outside_tool.ts'
import { SyncDevice } from '../testing/sync_device.ts'
import type { OpenModelScheduleEventItem, OpenModelScheduleNimbleItem } from './schedule/items.ts'

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const open = () => SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
const [device, other] = await Promise.all([open(), open()])
const [tool, otherTool] = [new OutsideTool(() => device.core.port), new OutsideTool(() => other.core.port)]
const { cacheRoot } = device.core.folders
const configPath = join(cacheRoot, 'open_model_config.json')

beforeAll(async () => {
  await cloud.control.seedSample({ userId })
  for (const event of ['notes', 'book']) await device.sync({ event })
})
afterEach(async () => {
  cloud.control.clearFaults()
  await rm(configPath, { force: true })
})
afterAll(async () => {
  await Promise.all([device.close(), other.close()])
  await cloud.close()
})

const notes = <T = { id: string; tempId: string }>(route: string, params: object) =>
  tool.ask<T>(`/open-model-note/${route}`, params)
const office = <T = { id: string }>(route: string, params: object, by = tool) =>
  by.ask<T>(`/open-model-office/${route}`, params)
const calendar = <T = { item: OpenModelScheduleEventItem }>(route: string, params: object, by = tool) =>
  by.ask<T>(`/open-model-schedule/${route}`, params)
const namesIn = async (parentId: string) =>
  (await notes<OpenModelNoteItem[]>('list', { parentId, recursive: true })).map((item) => item.name).toSorted()

test('a note from Markdown reads back the same, is announced, and is in the cloud without a sync', async () => {
  const markdown = '## 行程\n\n- **周五**出发\n- [x] 订票\n\n<img src=x onerror=alert(1)>'
  const { tempId } = await notes('folder/create', { name: '外来' })
  const { id } = await notes('file/create', {
    parentId: tempId,
    name: '行程 <单>',
    markdown: `# 行程 <单>\n\n${markdown}`,
  })
  expect(await notes('file/content', { id })).toMatchObject({ name: '行程 <单>', content: markdown })
  expect(await notes('list', { parentId: tempId })).toMatchObject([
    { name: '行程 <单>', summary: '行程\n周五出发\n订票\n<img src=x onerror=alert(1)>' },
  ])
  expect(await device.textOf(id)).toMatch(/^<h2[^<]*行程<\/h2><ul.*<(strong|b)>周五.*&lt;img/s)
  expect(await device.core.waitFor('open-model-note-file-changed')).toMatchObject({ action: 'create', fileIds: [id] })
  expect(await device.core.waitFor('open-model-note-folder-changed')).toMatchObject({ folderIds: [tempId] })
  await expect.poll(async () => (await notes('file/content', { id })).id).not.toBe(id)
  await other.sync()
  expect((await other.notes()).map((note) => [note.dirName, decodeName(note.noteName)])).toContainEqual([
    '外来',
    '行程 <单>',
  ])
})

test('a long note from Markdown reads back the same', async () => {
  const markdown = Array.from({ length: 9000 }, (_, place) => `第 ${place} 段`).join('\n\n')
  const { id } = await notes('file/create', { name: '长文', parentId: '0', markdown })
  expect(await notes('file/content', { id })).toMatchObject({ content: markdown })
})

test('one wrong target refuses the whole request; a moved folder takes a free name; a deleted one takes all', async () => {
  const folder = async (name: string, parentId = '0') => (await notes('folder/create', { name, parentId })).tempId
  const [top, loose] = [await folder('甲'), await folder('乙')]
  const inner = await folder('乙', top)
  const { id } = await notes('file/create', { parentId: loose, name: '条' })
  await device.sync()
  for (const [route, params, message] of [
    ['file/delete', { id: `${id},nothing` }, '文件不存在'],
    ['file/move', { id, parentId: 'nowhere' }, '文件夹不存在'],
    ['folder/delete', { id: `${loose},0` }, '不支持删除根目录'],
    ['folder/rename', { id: loose, name: '甲' }, '同名文件夹已存在'],
    ['folder/move', { id: `${loose},${top}`, parentId: inner }, '不能移动到自身或子文件夹下'],
    ['folder/move', { id: `${loose},${top}`, parentId: top }, '不能移动到自身目录'],
  ] as const)
    await expect(notes(route, params)).rejects.toThrow(`500 ${message}`)
  expect([await namesIn(top), await namesIn(loose)]).toEqual([['乙'], ['条']])

  await notes('folder/move', { id: loose, parentId: top })
  expect(await namesIn(top)).toEqual(['乙', '乙(1)', '条'])
  await notes('folder/delete', { id: `${top}, ${inner}` })
  await device.crash()
  expect(await namesIn(top)).toEqual([])
  expect((await device.notes()).find((note) => note.noteName === '条')).toMatchObject({
    appDel: 1,
    dirName: '/甲/乙(1)',
  })
})

test('a book is shelved from an address or a path; a failure leaves no entry, and no entry loses its file', async () => {
  const server = createServer((request, response) =>
    response.writeHead(request.url?.includes('gone') ? 404 : 200).end('正文'),
  )
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const upload = (params: object) =>
    tool.ask<{ name: string; localPath: string; uploaded: boolean }>('/open-model-book/file/upload', params)
  const shelf = async () => [
    (await device.ask('/book/listAll', {})).length,
    await readdir(join(cacheRoot, 'books', userId)),
  ]

  const before = await shelf()
  await expect(upload({ source: `${address}/gone.pdf` })).rejects.toThrow('下载失败，状态码：404')
  await expect(upload({ source: `${address}/plain` })).rejects.toThrow('无法识别文件扩展名')
  await expect(upload({ source: 'a.txt' })).rejects.toThrow('本地文件必须传绝对路径')
  await expect(upload({ source: cacheRoot, name: 'a.txt' })).rejects.toThrow('本地文件不存在')
  expect(await shelf()).toEqual(before)

  const name = `${'廊桥'.repeat(15)}.txt`
  const fetched = await upload({ source: `${address}/${encodeURIComponent(name)}?v=1.2` })
  expect(fetched).toMatchObject({ name, uploaded: true })
  await other.sync({ event: 'book' })
  expect(await other.ask('/book/listAll', {})).toContainEqual(expect.objectContaining({ name, fileSize: 6 }))
  // its file has gone up by then
  cloud.control.fault({ path: 'saveCloudBookFile', code: 500 })
  const copied = await upload({ source: fetched.localPath, name: '../../副本.txt' })
  expect([copied.uploaded, await readFile(copied.localPath, 'utf8')]).toEqual([false, '正文'])
  expect(copied.localPath).toContain(join(cacheRoot, 'books', userId))
  const states = (await device.ask('/book/listAll', {})).map((book) => [book.name, book.transferStatus])
  expect(states).toContainEqual([copied.name, BookStatus.Fail])
})

test('office documents and folders keep their tree, here and on the other computer', async () => {
  type Listed = Record<'folders' | 'documents', { id: string; name: string }[]>
  const below = async (name: string, by: OutsideTool) => {
    const parentId = (await office<Listed>('list', { keyword: name }, by)).folders[0]?.id
    const { folders, documents } = await office<Listed>('list', { parentId }, by)
    return [...folders, ...documents].map((node) => node.name)
  }
  const { folders, documents } = await office<Listed>('list', {})
  const [{ id: localId, name: givenName } = { id: '', name: '' }] = documents
  const others = [...folders, ...documents].map((node) => node.name).filter((name) => name !== givenName)
  const read = () => office<{ localPath: string }>('document/content', { localId })
  await expect(read()).rejects.toThrow('尚未下载完成')
  const { localPath } = await vi.waitFor(read)
  expect(String(await readFile(localPath)).slice(0, 2)).toBe('PK')
  const fileLocalPath = join(cacheRoot, 'contract.md')
  await writeFile(fileLocalPath, '# 合同')
  await device.ask('/book/update', { localId, fileLocalPath, extension: 'md', transferStatus: 3 })
  expect(await office('document/content', { localId })).toMatchObject({ contentType: 'text', content: '# 合同' })

  const [top, inner] = [
    await office('folder/create', { name: '合同夹' }),
    await office('folder/create', { name: '旧' }),
  ]
  await office('folder/move', { localId: inner.id, parentId: top.id })
  await office('folder/rename', { localId: inner.id, name: '已签' })
  await office('document/move', { localId, parentId: inner.id })
  await office('document/rename', { localId, name: ' 定稿 ' })
  await expect(office('folder/move', { localId: top.id, parentId: inner.id })).rejects.toThrow('不能移动到自身')
  await expect(office('folder/delete', { id: '1' })).rejects.toThrow('不存在或不属于')
  for (const one of [device, other]) await one.sync({ event: 'book' })
  for (const by of [tool, otherTool])
    expect([await below('合同夹', by), await below('已签', by)]).toEqual([['已签'], ['定稿']])

  await office('folder/delete', { id: top.id })
  for (const one of [device, other]) await one.sync({ event: 'book' })
  for (const by of [tool, otherTool]) {
    const left = await office<Listed>('list', {}, by)
    expect([...left.folders, ...left.documents].map((node) => node.name).toSorted()).toEqual(others.toSorted())
  }
})

test('a moved and a split event are announced and reach the cloud without a sync', async () => {
  const titles = async (day: string, by: OutsideTool) =>
    (await calendar<{ events: { title: string }[] }>('overview', { day }, by)).events.map((event) => event.title)
  const times = { startTime: '2014-05-07 10:00', endTime: '2014-05-07 11:00' }
  const { item: visit } = await calendar('create', { title: '看展', ...times })
  const { item: series } = await calendar('create', {
    title: '周会',
    ...times,
    repeatDays: 3,
    repeatEndTime: '2014-06-01',
  })
  await calendar('update', { uuid: series.uuid, title: '新周会', occurrenceDay: '2014-05-21' })
  const move = () => tool.call('/open-model-schedule/update', { id: visit.id, startTime: '2014-05-08 09:00' })
  await Promise.all([move(), move()])
  await device.core.waitFor(
    'open-model-schedule-changed',
    ({ action, day }) => action === 'create' && day === '2014-05-08',
  )
  await expect(calendar('create', { title: '看展', ...times, uuid: series.uuid })).rejects.toThrow('创建日程失败')
  await expect(calendar('delete', { type: 'event', id: visit.id })).rejects.toThrow('删除日程失败')
  const thursday = { uuid: series.uuid, occurrenceDay: '2014-05-15' }
  await expect(calendar('update', { ...thursday, title: '周四会' })).rejects.toThrow('这一天没有这个日程')
  await expect(calendar('delete', { ...thursday, type: 'event' })).rejects.toThrow('这一天没有这个日程')
  const days = (by: OutsideTool) =>
    Promise.all(['20140507', '20140508', '20140514', '20140521'].map((day) => titles(day, by)))
  const expected = [['周会'], ['看展'], ['周会'], ['新周会']]
  expect(await days(tool)).toEqual(expected)
  await expect.poll(async () => (await other.sync({ event: 'calendar' })) && days(otherTool)).toEqual(expected)
  // the later part of the series goes with it
  await calendar('delete', { type: 'event', uuid: series.uuid })
  expect(await days(tool)).toEqual([[], ['看展'], [], []])
  expect(await device.core.readLog('note')).not.toContain('看展')
})

test('a series gets a new last day only in its last part', async () => {
  const times = { startTime: '2013-05-01 10:00', endTime: '2013-05-01 11:00', repeatDays: '3', repeatEndTime: 0 }
  const { item: series } = await calendar('create', { title: '读书会', ...times })
  const { item: rest } = await calendar('update', { uuid: series.uuid, title: '书会', occurrenceDay: '2013-05-15' })
  const change = { uuid: series.uuid, repeatEndTime: '2013-05-31' }
  await expect(calendar('update', change)).rejects.toThrow('从 2013-05-15 起由另一个接续')
  await calendar('delete', { type: 'event', uuid: rest.uuid })
  expect((await calendar('update', change)).item).toMatchObject({ title: '读书会', repeatEndTime: expect.any(Number) })
})

test('a to-do is listed the day before too, and goes into no list that is gone', async () => {
  const { item } = await calendar('create', { type: 'task', title: '交稿', expireTime: '2014-05-02 18:00' })
  const range = await calendar<{ tasks: unknown[] }>('overview', { startDay: '2014-04-28', endDay: '2014-05-03' })
  expect(range.tasks).toEqual([item, item])
  await device.core.waitFor('open-model-things-changed')
  const { localId } = await device.ask('/things/createDir', { dirName: '旧单' })
  await device.ask('/things/deleteDir', { localId })
  await expect(calendar('operate', { action: 'move', id: item.id, localId })).rejects.toThrow('任务清单不存在')
  await expect(calendar('update', { type: 'task', id: item.id, localId })).rejects.toThrow('任务清单不存在')
  await expect(calendar('overview', { startDay: '2000-01-01', endDay: '2014-01-01' })).rejects.toThrow('时间范围无效')
})

test('a follow-star is changed, followed and deleted; its note stays closed while notes are off', async () => {
  const list = (params = {}) => calendar<{ items: OpenModelScheduleNimbleItem[] }>('nimble/list', params)
  const { localId = '', noteId } = (await list({ limit: 1 })).items[0] ?? {}
  await calendar('update', { type: 'nimble', localId, content: '记得 Okapi' })
  await calendar('operate', { type: 'nimble', action: 'top', id: localId })
  expect(await list({ keyword: 'okapi' })).toMatchObject({ total: 1, items: [{ localId, starFlag: true }] })
  await calendar('create', { type: 'task', title: '跟进', fromNote: 1, extInfo: [[{ nimbleId: localId }]] })
  const detail = () => calendar('nimble/detail', { localId, includeSourceNote: true, includeRelatedTasks: 1 })
  expect(await detail()).toMatchObject({ sourceNote: { id: noteId }, relatedTasks: [{ title: '跟进' }] })
  await writeFile(configPath, JSON.stringify({ note: { enabled: false } }))
  await expect(detail()).rejects.toThrow('open-model-note 未启用')
  await calendar('delete', { type: 'nimble', localId })
  await expect(calendar('item', { type: 'nimble', localId })).rejects.toThrow('关注星不存在')
})

test('the knowledge base answers through the cloud; its health answers also when it is off', async () => {
  const answer = await tool.ask('/open-model-common/knowledge/query', { question: '删掉的笔记怎样恢复' })
  expect(answer).toMatchObject({ success: true, prompt: expect.stringContaining('回收站') as string })
  await writeFile(configPath, JSON.stringify({ common: { enabled: false }, book: { enabled: false } }))
  expect(await tool.ask('/open-model-common/health')).toMatchObject({ enabled: false, queryAvailable: false })
  expect(await tool.ask('/open-model-book/health')).toMatchObject({ status: 'disabled', configPath })
})
