/** A real core with the sample account, as an outside tool meets it. */
import { rm, writeFile } from 'node:fs/promises'
import { get } from 'node:http'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import { richContent } from '../../../dev/cloud/seed/sample_account.ts'
import { NOTE_TYPE } from '../../base/constants.ts'
import type { OpenModelNoteContent, OpenModelNoteItem } from '../../base/open_model_routes.ts'
import { OPEN_MODEL_FEATURES } from '../../base/page_records.ts'
import { OutsideTool } from '../testing/outside_tool.ts'
import { SyncDevice } from '../testing/sync_device.ts'

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const device = await SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
const tool = new OutsideTool(() => device.core.port)
const configPath = join(device.core.folders.cacheRoot, 'open_model_config.json')

beforeAll(async () => {
  await cloud.control.seedSample({ userId })
  await device.sync()
})
afterEach(() => rm(configPath, { force: true }))
afterAll(async () => {
  await device.close()
  await cloud.close()
})

const items = (route: string, params: object) => tool.ask<OpenModelNoteItem[]>(`/open-model-note/${route}`, params)
const read = (id: string) => tool.ask<OpenModelNoteContent>('/open-model-note/file/content', { id })
const foundInText = async (keyword: string) =>
  (await items('search', { keyword })).filter((hit) => hit.matchSource === 'content').map((hit) => hit.name)
const deep = (phrase: string) => `${'平常的一句话。'.repeat(40)} ${phrase}`
const switchOff = (...features: string[]) =>
  writeFile(configPath, JSON.stringify(Object.fromEntries(features.map((one) => [one, { enabled: false }]))))

test.each([
  [{}, 200],
  [{ Host: 'localhost:1' }, 200],
  [{ 'Sec-Fetch-Site': 'none' }, 401],
  [{ Origin: 'https://example.org' }, 401],
  [{ Origin: 'file://' }, 401],
  [{ Host: 'example.org' }, 401],
  [{ 'Sec-Fetch-Site': 'cross-site' }, 401],
  [{ 'Sec-Fetch-Site': 'same-origin' }, 401],
])('a request with %j gets %i', async (headers, code) => {
  const target = { host: '127.0.0.1', port: device.core.port, path: '/open-model-note/health', headers }
  expect(await new Promise((answer) => get(target, (response) => answer(json(response))))).toMatchObject({ code })
})

test('each feature follows its switch from the next request on', async () => {
  for (const feature of OPEN_MODEL_FEATURES) {
    await switchOff(feature)
    const answers = await Promise.all(OPEN_MODEL_FEATURES.map((one) => tool.call(`/open-model-${one}/unknown`)))
    expect(answers.map(({ code }) => code)).toEqual(OPEN_MODEL_FEATURES.map((one) => (one === feature ? 503 : 404)))
  }
})

test('the sync is started for the enabled kinds only', async () => {
  await switchOff('note', 'schedule', 'book')
  expect((await tool.call('/open-model/sync')).code).toBe(503)
  await switchOff('note', 'book')
  cloud.control.clearRequests()
  const asked = () => cloud.control.requests({}).map(({ path }) => path)
  expect(await tool.ask('/open-model/sync')).toBe(true)
  await expect.poll(() => asked().length).toBeGreaterThan(1)
  // The reading password is asked for after the end of the first sync.
  expect(asked().filter((path) => !/schedule|calendar|pwd/i.test(path))).toEqual([])
})

test.each(['RICH', 'RECORD', 'COMPLEX', 'MIXTURE', 'MIND'] as const)(
  'a %s note from the cloud is listed, read, and found by its last words, without being opened',
  async (kind) => {
    const type = NOTE_TYPE[kind]
    const notes = (await device.ask('/list/list')).filter((note) => note.type === type && !note.isEncrypt)
    const contents = await Promise.all(notes.map(({ noteId }) => read(noteId)))
    const { id, content = '' } = contents.toSorted((a, b) => b.content.length - a.content.length)[0] ?? {}
    const keyword = content.match(/\p{Script=Han}{4,}/gu)?.at(-1)
    const listed = (await items('list', {})).find((item) => item.id === id)
    const found = async () => (await items('search', { keyword })).find((hit) => hit.id === id)
    await expect.poll(async () => (await found())?.matchSnippet).toContain(keyword)
    expect([listed?.id, (await found())?.parentId]).toEqual([id, listed?.parentId])
  },
)

test('a text note from the notebook is found unopened, also after a change there', async () => {
  const content = (phrase: string) => ({ content: JSON.stringify(richContent('', deep(phrase)).content) })
  const note = { type: NOTE_TYPE.RICH, noteName: '水獭' }
  const { noteId } = cloud.control.createNote({ userId, note, content: content('otter') })
  await device.sync()
  await expect.poll(() => foundInText('otter')).toEqual(['水獭'])
  cloud.control.changeNote({ userId, noteId, note: { noteName: '海狸' }, content: content('beaver') })
  await device.sync()
  await expect.poll(() => foundInText('beaver')).toEqual(['海狸'])
})

test('a saved text is found, and stays found through pushes, a rename and its new id', async () => {
  const localId = await device.create(deep('quokka'), '动物')
  await expect.poll(() => foundInText('quokka')).toEqual(['动物'])
  await device.sync()
  await device.write(localId, deep('wombat'))
  await device.ask('/list/renameNote', { noteId: localId, noteName: '袋熊' })
  await device.sync()
  await expect.poll(() => foundInText('wombat')).toEqual(['袋熊'])
  expect(await foundInText('quokka')).toEqual([])
  const { id } = await read(localId)
  expect([id === localId, (await items('fileList', { keywords: ' ,WOMBAT' })).map((hit) => hit.id)]).toEqual([
    false,
    [id],
  ])
  expect(await device.core.readLog('trace')).not.toContain('WOMBAT')
})

test('a note that another computer made is read by the id that it had there', async () => {
  const other = await SyncDevice.open(cloud, userId)
  try {
    const localId = await other.create('写在另一台电脑上', '周报')
    await other.sync()
    await device.sync()
    expect((await read(localId)).content).toContain('写在另一台电脑上')
    await expect(read('local-unknown')).rejects.toThrow('500 文件不存在')
  } finally {
    await other.close()
  }
})

test('the search knows the name of a locked note and nothing of a recycled one', async () => {
  const noteId = await device.create('pangolin', 'Tresor')
  await expect.poll(async () => (await items('search', { keyword: 'pangolin' }))[0]?.matchSource).toBe('summary')
  await device.ask('/list/setEncrypt', { noteId })
  for (const route of ['search', 'fileList']) {
    expect(await items(route, { keyword: 'pangolin' })).toEqual([])
    expect(await items(route, { keyword: 'tresor' })).toMatchObject([{ id: noteId, summary: '', isEncrypted: true }])
  }
  expect(await read(noteId)).toMatchObject({ content: '该笔记已加密，无法读取内容', isEncrypted: true })
  await device.ask('/recycle/recycleNote', { noteId })
  expect(await items('search', { keyword: 'tresor' })).toEqual([])
  await expect(read(noteId)).rejects.toThrow('500 文件不存在')
  await expect(read('')).rejects.toThrow('500 参数id为空')
})

test('a folder is listed by the id that it had before its sync', async () => {
  const { tempId: top } = await device.ask('/dir/create', { dirName: '上层', pid: '0' })
  const { tempId: below } = await device.ask('/dir/create', { dirName: '下层', pid: top })
  await device.create('一', '在上层', { dirId: top, dirName: '上层' })
  await device.create('二', '在下层', { dirId: below, dirName: '下层' })
  await device.sync()
  const names = async (params: object) => (await items('list', params)).map((item) => item.name)
  expect(await names({ parentId: top })).toEqual(['下层', '在上层'])
  expect(await names({ parentId: top, recursive: ' Yes' })).toEqual(['下层', '在上层', '在下层'])
  expect(await names({ parentId: top, endTime: 5, startTime: 'x' })).toEqual([])
  expect(await names({ parentId: '0' })).not.toContain('在上层')
  expect((await items('search', { keyword: '下层' })).map((item) => item.type)).toContain('folder')
})

test('what was saved right before a kill, or while the feature was off, is indexed afterwards', async () => {
  const [noteId = ''] = await Promise.all(Array.from({ length: 15 }, () => device.create(deep('axolotl'), '蝾螈')))
  await device.crash()
  await expect.poll(() => foundInText('axolotl')).toHaveLength(15)
  await switchOff('note')
  await tool.call('/open-model-note/health')
  await device.write(noteId, deep('okapi'))
  await switchOff()
  await expect.poll(() => foundInText('okapi')).toEqual(['蝾螈'])
})
