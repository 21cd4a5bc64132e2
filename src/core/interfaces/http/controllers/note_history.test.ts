/** Earlier versions as a page uses them, in a real core with the sample account. */
import { readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startCloud } from '../../../../../dev/cloud/cloud.ts'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type {
  MindNoteHistoryPayload,
  RecordTranscriptHistoryPayload,
  RichNoteHistoryPayload,
} from '../../../../base/model/note_history_model.ts'
import type { MindNoteContent, NoteJson } from '../../../../base/model/note_model.ts'
import { NoteHistoryPaths } from '../../../../base/node/note_history/paths.ts'
import { fileAddress } from '../../../../base/utils/path_text.ts'
import { HistoryPage } from '../../../testing/history_page.ts'
import { SyncDevice } from '../../../testing/sync_device.ts'

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
let device: SyncDevice

beforeAll(async () => {
  await cloud.control.seedSample({ userId })
  device = await SyncDevice.open(cloud, userId)
  await device.sync()
})
afterAll(async () => {
  await device?.close()
  await cloud.close()
})

const rich = (html: string, title = '周报'): RichNoteHistoryPayload => ({ title, html, extContent: '{"mceStyle":"2"}' })
const pageOf = (noteId: string, type: string = NOTE_TYPE.RICH) => new HistoryPage(device.core, noteId, type)
const resources = (noteId: string) => join(device.core.folders.data, noteId, 'res')
const paths = () => new NoteHistoryPaths(device.core.folders.data, userId)

async function contentOf(noteId: string): Promise<NoteJson> {
  const { note } = await device.ask('/note/getDetail', { noteId })
  if (!note) throw new Error(`no content: ${noteId}`)
  return note
}

async function newNote(): Promise<HistoryPage> {
  const { noteId } = await device.ask('/note/createNote', { noteName: '周报', html: '<p>一</p>' })
  return pageOf(noteId)
}

async function addPicture(noteId: string, pixels: string): Promise<string> {
  const srcPath = join(device.core.folders.appData, 'picture.png')
  await writeFile(srcPath, `\x89PNG\r\n\x1a\n${pixels}`, 'latin1')
  return ((await device.ask('/note/addImgFile', { noteId, srcPath })) as { objectName: string }).objectName
}

async function versionIds(page: HistoryPage): Promise<string[]> {
  return ((await page.list()).data ?? []).map((version) => version.versionId)
}

test('a text note comes back with pictures that it no longer had, and a copy has its own', async () => {
  const page = await newNote()
  const { noteId } = page
  const name = await addPicture(noteId, 'red')
  const first = rich(`<p data-id="1">一</p><img src="file:///here" data-mce-jmq-id="${name}" width="20">`)
  expect(await page.capture(first)).toMatchObject({ data: { created: true, version: { versionNumber: 1 } } })
  const sameState = rich(`<p data-id="2">一</p><img src="elsewhere" data-mce-jmq-id="${name}" width="20">`)
  const [versionId = ''] = await versionIds(page)
  expect((await page.capture(sameState)).data).toEqual({ created: false, reusedVersionId: versionId })

  await device.ask('/note/saveRichNote', { noteId, html: '<p>二</p>', contentText: '二' })
  await rm(join(resources(noteId), name))
  expect((await page.restore(versionId, rich('<p>二</p>'))).data?.changed).toBe(true)
  const restored = await contentOf(noteId)
  expect(restored).toMatchObject({ contentText: expect.stringContaining('一'), attachments: [{ objectName: name }] })
  const [, path = ''] = /src="file:\/\/([^"]+)"/.exec(String(restored.html)) ?? []
  expect(await readFile(path, 'latin1')).toContain('red')
  const reasons = (await page.list()).data?.map((version) => version.reason)
  expect(reasons).toEqual(['restore', 'pre-restore', 'timer'])
  expect((await page.restore(versionId, rich(String(restored.html)))).data?.changed).toBe(false)

  await device.ask('/list/setEncrypt', { noteId })
  const copy = (await page.createRichNote(versionId)).data
  expect(copy).toMatchObject({ noteName: '周报（版本1）', dir: '0', type: NOTE_TYPE.RICH, isEncrypt: 1 })
  await device.deleteForGood(noteId)
  const copied = await contentOf(copy?.noteId ?? '')
  expect(copied.html).toContain(fileAddress(join(resources(copy?.noteId ?? ''), name)))
  expect(copied.attachments).toMatchObject([{ objectName: name, uploaded: false }])
  expect(await readdir(resources(copy?.noteId ?? ''))).toContain(name)
})

test('a copy of a version has no links to the to-dos of its note', async () => {
  const page = await newNote()
  const extContent = '{"mceStyle":"2","things":{"t1":{"id":"t1","title":"then"}}}'
  await page.capture({ ...rich('<ul><li data-thing-id="t1">then</li></ul>'), extContent })
  const [versionId = ''] = await versionIds(page)
  const copy = await contentOf((await page.createRichNote(versionId)).data?.noteId ?? '')
  expect(copy).toMatchObject({ html: '<ul><li>then</li></ul>', extContent: '{"mceStyle":"2"}' })
})

test('a restore that fails leaves the note, its place in the list and its files as they were', async () => {
  const page = await newNote()
  const { noteId } = page
  const [red, blue] = [await addPicture(noteId, 'red'), await addPicture(noteId, 'blue')]
  await page.capture(rich(`<img data-mce-jmq-id="${red}"><img data-mce-jmq-id="${blue}">`))
  const [versionId = ''] = await versionIds(page)
  await device.ask('/note/saveRichNote', { noteId, html: '<p>二</p>', contentText: '二' })
  await rm(join(resources(noteId), red))
  await writeFile(join(resources(noteId), blue), 'another picture')
  const before = await device.ask('/note/getDetail', { noteId })
  expect(await page.restore(versionId, rich('<p>二</p>'))).toMatchObject({
    code: 500,
    msg: '历史图片与当前同名资源冲突',
    data: { errorCode: 'RESOURCE_MISSING' },
  })
  expect(await device.ask('/note/getDetail', { noteId })).toEqual(before)
  expect(await readdir(resources(noteId))).toEqual([blue])
  expect(await versionIds(page)).toHaveLength(2)
})

test('mind maps and transcripts come back as well', async () => {
  const created = await device.ask('/note/createMindNote', { noteName: '计划' })
  const map = pageOf(created.noteId, NOTE_TYPE.MIND)
  const tree = (text: string, view = {}): MindNoteHistoryPayload => ({
    title: '',
    mindData: { data: { text, ...view }, children: [] },
  })
  await map.capture(tree('春', { expand: true }))
  expect((await map.capture(tree('春', { expand: false }))).data?.created).toBe(false)
  const [spring = ''] = await versionIds(map)
  await device.ask('/note/saveMindNote', { noteId: map.noteId, mindData: JSON.stringify(tree('夏').mindData) })
  const png = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'green' } })
    .png()
    .toBuffer()
  await device.ask('/note/saveMindNotePos', { noteId: map.noteId, posData: '{}', png: png.toString('base64') })
  expect((await map.restore(spring, tree('夏'))).data).toMatchObject({ changed: true, payload: { title: '春' } })
  const restored = (await device.notes()).find(({ noteId }) => noteId === map.noteId)
  expect(restored).toMatchObject({ noteName: '春', thumbInfo: {} }) // the picture showed the other map
  const copy = (await map.createMindNote(spring)).data
  expect(copy).toMatchObject({ noteName: '春（版本1）', summary: '春' })
  for (const noteId of [map.noteId, copy?.noteId ?? '']) {
    const { src } = (await contentOf(noteId)).content as MindNoteContent
    const file = await readFile(join(resources(noteId), src['mind_map.json'] ?? ''), 'utf8')
    expect(JSON.parse(file)).toMatchObject({ data: { text: '春' } })
  }

  const recording = (await device.notes()).find((note) => note.type === NOTE_TYPE.RECORD)
  const talk = pageOf(recording?.noteId ?? '', NOTE_TYPE.RECORD)
  const said = (content: string): RecordTranscriptHistoryPayload => ({ transcript: [{ content, beginTimeMills: 5 }] })
  await talk.capture(said('你好'))
  const [hello = ''] = await versionIds(talk)
  expect((await talk.restore(hello, said('再见'))).data?.changed).toBe(true)
  const { text } = (await contentOf(talk.noteId)).content as { text: { onlineTransferTextPath: string } }
  const file = await readFile(join(resources(talk.noteId), text.onlineTransferTextPath), 'utf8')
  expect(JSON.parse(file)).toEqual(said('你好').transcript)
})

test('what the same page sends twice within a moment is one version', async () => {
  const page = await newNote()
  await page.capture(rich('<p>一</p>'), 'timer')
  const [first] = await versionIds(page)
  expect((await page.capture(rich('<p>二</p>'), 'manual')).data).toEqual({ created: false, reusedVersionId: first })
  await page.capture(rich('<p>三</p>'), 'switch')
  const [second] = await versionIds(page)
  expect((await page.capture(rich('<p>四</p>'), 'timer')).data).toEqual({ created: false, reusedVersionId: second })
  expect((await page.read(second ?? '')).data?.payload).toMatchObject({ html: '<p>四</p>' })
  await page.capture(rich('<p>五</p>'), 'switch')
  const other = await page.capture(rich('<p>六</p>'), 'timer', { sessionEpoch: '2' })
  expect(other.data).toMatchObject({ created: true, version: { versionNumber: 4 } })
})

test('the history follows the note to its cloud id, and goes with it', async () => {
  const page = await newNote()
  await page.capture(rich('<p>一</p>'))
  await page.capture(rich('<p>二</p>'))
  const versions = await versionIds(page)
  await device.sync()
  const { noteId } = await device.ask('/note/getRealId', { noteId: page.noteId })
  expect(noteId).not.toBe(page.noteId)
  expect(await versionIds(pageOf(noteId))).toEqual(versions)
  // The page still holds the note's first id.
  expect((await page.capture(rich('<p>三</p>'))).data?.created).toBe(true)
  expect(await versionIds(pageOf(noteId))).toHaveLength(3)
  const folder = paths().noteRoot(noteId)
  expect(await readdir(folder)).toEqual(['manifest.json'])
  await device.deleteForGood(noteId)
  await expect.poll(() => readdir(folder).catch(() => 'gone')).toBe('gone')
})

test('what a pull replaces becomes a version', async () => {
  const page = await newNote()
  await device.sync()
  const { noteId } = await device.ask('/note/getRealId', { noteId: page.noteId })
  const other = await SyncDevice.open(cloud, userId)
  try {
    await other.sync()
    await other.ask('/note/saveRichNote', { noteId, html: '<p>别处</p>', contentText: '别处' })
    await other.sync()
  } finally {
    await other.close()
  }
  await device.sync()
  expect((await contentOf(noteId)).html).toBe('<p>别处</p>')
  const [version] = (await pageOf(noteId).list()).data ?? []
  expect(version?.reason).toBe('pre-sync')
  expect((await pageOf(noteId).read(version?.versionId ?? '')).data?.payload).toMatchObject({ html: '<p>一</p>' })
})

test('a damaged version says so, the others stay readable, and deleting it lets the history go on', async () => {
  const page = await newNote()
  const text = Array.from({ length: 300 }, (_, line) => `<p>${line * 7919}</p>`).join('')
  for (let number = 1; number <= 12; number++) await page.capture(rich(`${text}<p>${number}</p>`))
  const manifest = JSON.parse(await readFile(paths().manifestPath(page.noteId), 'utf8'))
  const stored = manifest.versions.map((one: { storageType: string }) => one.storageType)
  expect(stored.flatMap((type: string, place: number) => (type === 'full' ? place + 1 : []))).toEqual([1, 10])
  await writeFile(paths().blobPath(manifest.versions[10].payloadBlob), 'damaged')
  const readable = async () => (await page.list()).data?.map((one) => one.errorCode ?? one.versionNumber)
  const damaged = 'HISTORY_CORRUPTED'
  expect(await readable()).toEqual([damaged, damaged, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1])
  const [last = '', beforeLast = '', tenth = ''] = await versionIds(page)
  expect(await page.read(last)).toMatchObject({ code: 500, data: { errorCode: damaged } })
  expect((await page.read(tenth)).data?.comparisonStatus).toBe('compared')
  expect(await page.capture(rich('<p>新</p>'))).toMatchObject({ data: { errorCode: damaged } })
  await page.deleteVersion(last)
  expect((await page.deleteVersion(beforeLast)).data?.every((one) => one.readable)).toBe(true)
  expect((await page.capture(rich('<p>新</p>'))).data).toMatchObject({ version: { versionNumber: 13 } })
})

test.each([
  ['no such note', { noteId: 'none' }, 'UNSUPPORTED_NOTE_TYPE'],
  ['a note of another kind', { noteType: NOTE_TYPE.MIND }, 'UNSUPPORTED_NOTE_TYPE'],
  ['a kind without history', { noteType: NOTE_TYPE.MIXTURE }, 'INVALID_REQUEST'],
  ['no session', { sessionId: '' }, 'INVALID_REQUEST'],
  ['a broken epoch', { sessionEpoch: '03' }, 'INVALID_REQUEST'],
  ['an unknown reason', { reason: 'because' }, 'INVALID_REQUEST'],
  ['half a payload', { payloadJson: '{"title":"","html":""}' }, 'INVALID_REQUEST'],
  ['a file outside the note', { payload: rich('<img data-mce-jmq-id="../note_json">') }, 'INVALID_REQUEST'],
])('%s is refused', async (_case, fields, errorCode) => {
  const page = await newNote()
  const request = { reason: 'timer', sessionId: 'page', sessionEpoch: 1, payload: rich('<p>一</p>'), ...fields }
  expect(await page.post('/note-history/capture', request)).toMatchObject({ code: 500, data: { errorCode } })
  expect(await versionIds(page)).toEqual([])
})
