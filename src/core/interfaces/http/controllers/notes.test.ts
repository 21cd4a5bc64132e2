import { existsSync } from 'node:fs'
import { copyFile, mkdir, mkdtemp, readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { makeDataFolder } from '../../../../../dev/bench/make_data_folder.ts'
import { NOTE_ACTION_V2 as BIT, NOTE_TYPE } from '../../../../base/constants.ts'
import type { CoreRoute, CoreRoutes } from '../../../../base/core_routes.ts'
import type { MindNoteContent, NoteJson } from '../../../../base/model/note_model.ts'
import { decryptBytes } from '../../../../base/node/aes_codec.ts'
import { NoteListDao } from '../../../domains/note/repo/note_list_dao.ts'
import { mergeJournals } from '../../../platform/dao/journaled_file.ts'
import { openRecord } from '../../../platform/dao/locked_record.ts'
import { type CoreProcess, startCore } from '../../../testing/core_process.ts'
import { canFillDisk, fillDisk, freeDisk } from '../../../testing/disk_faults.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

/** Notes of this folder came from the cloud; those that a test creates are still unknown there. */
const KNOWN = Array.from({ length: 40 }, (_, place) => `n${String(place).padStart(7, '0')}`)
let core: CoreProcess
let appData: string
let data: string
let nextKnown = 0
const knownNote = () => KNOWN[nextKnown++] ?? ''

beforeAll(async () => {
  appData = await mkdtemp(join(tmpdir(), 'notes-'))
  data = await makeDataFolder({ appData, notes: KNOWN.length, folders: 3 })
  core = await startCore({ appData })
})
afterAll(async () => {
  await core.stop()
  await removeFolder(appData)
})

async function ask<R extends CoreRoute>(route: R, params?: CoreRoutes[R]['params']): Promise<CoreRoutes[R]['data']> {
  const { data: answer, ...outcome } = await core.call(route, params)
  expect({ route, ...outcome }).toMatchObject({ route, code: 200 })
  return answer as CoreRoutes[R]['data']
}
const record = (noteId: string) => ask('/list/getById', { noteId })
const content = async (noteId: string) => (await ask('/note/getDetail', { noteId })).note
const mapOf = (note: NoteJson | null) => (note?.content as MindNoteContent | undefined)?.src ?? {}
const newNote = async (html = '<p>文</p>', place = {}) =>
  (await ask('/note/createNote', { html, contentText: '文', ...place })).noteId
const newFolder = async (dirName: string, pid = '0') => (await ask('/dir/create', { dirName, pid })).tempId
/** The list's file as the next start would make it, if the core ended now. */
async function storedList(): Promise<{ list: { noteId?: string }[]; version: number }> {
  const cachePath = await mkdtemp(join(appData, 'next-'))
  const names = (await readdir(data)).filter((name) => name.startsWith('db.json'))
  for (const name of names) await copyFile(join(data, name), join(cachePath, name))
  await new NoteListDao({ userId: 'u1', cachePath, booksPath: '' }, () => []).open()
  await mergeJournals()
  return JSON.parse(await readFile(join(cachePath, 'db.json'), 'utf8'))
}
const announced = (noteId: string) =>
  core.events.flatMap(({ event, data: what }) => {
    const change = what as { noteId: string; kind: string; source: string }
    return event === 'note-changed' && change.noteId === noteId ? `${change.kind} ${change.source}` : []
  })

test('one request changes many notes', async () => {
  const ids = [await newNote(), await newNote()]
  const noteId = ids.join(',')
  const updateTime = await ask('/list/setTop', { noteId })
  await ask('/list/move', { noteId, dir: await newFolder('一起'), dirName: '一起' })
  const gone = await newFolder('没了')
  await ask('/dir/delete', { dirId: gone })
  expect(await core.call('/list/move', { noteId, dir: gone, dirName: '没了' })).toMatchObject({ msg: '文件夹不存在' })
  await core.call('/recycle/recycleNote', { noteId })
  for (const id of ids) expect(await record(id)).toMatchObject({ isTop: 1, updateTime, dirName: '/一起', appDel: 1 })
})

test('each change leaves its own pending bit, is announced, and stands in the readable list', async () => {
  const noteId = knownNote()
  const bits = async () => (await record(noteId))?.localActionV2
  await ask('/list/updateNoteViewMode', { noteId, mode: 2 })
  expect(await bits()).toBe(BIT.DEFAULT)
  await ask('/list/setTop', { noteId })
  expect(await bits()).toBe(BIT.UPDATE_PROP)
  await ask('/list/setEncrypt', { noteId })
  expect(await ask('/note/copyRichNote', { noteId })).toMatchObject({ isEncrypt: 1 })
  await ask('/note/saveRichNote', { noteId, html: '<p>新</p>', contentText: '新' })
  expect(await bits()).toBe(BIT.UPDATE_PROP | BIT.UPDATE)
  await ask('/list/renameNote', { noteId, noteName: 'a<b' })
  expect(await core.call('/recycle/recycleNote', { noteId })).toMatchObject({ code: 200, msg: '删除成功' })
  expect(await bits()).toBe(BIT.UPDATE_PROP | BIT.UPDATE | BIT.APP_DEL)
  await ask('/recycle/recoverNote', { noteId })
  expect(await bits()).toBe(BIT.UPDATE_PROP | BIT.UPDATE | BIT.RECYCLE_DEL)
  expect(await record(noteId)).toMatchObject({ noteName: 'a&lt;b', isTop: 1, isEncrypt: 1, viewMode: 2, appDel: 0 })

  const { list, version } = await storedList()
  expect(version).toBe(3)
  expect(openRecord(list.find((one) => one.noteId === noteId) ?? {})).toEqual(await record(noteId))
  expect(new Set(announced(noteId))).toEqual(
    new Set(['metadata-updated local-save', 'content-saved local-save', 'deleted local-save']),
  )
})

test('a conflict copy that gets a name with its words goes on saying what it is', async () => {
  const { noteId } = await ask('/note/copyForDraft', { noteId: await newNote(), type: NOTE_TYPE.RICH })
  const nameAfter = async (route: '/note/saveRichNote' | '/note/saveRichNoteName', noteName: string, fields = {}) => {
    await ask(route, { noteId, noteName, html: '<p>字</p>', contentText: '字', ...fields })
    return (await record(noteId))?.noteName
  }
  const isConflictCopy = true
  const mark = `（冲突副本，来自 ${hostname()}）`
  expect(await nameAfter('/note/saveRichNoteName', '新名', { isConflictCopy })).toBe(`新名${mark}`)
  expect(await nameAfter('/note/saveRichNote', '又名', { isConflictCopy })).toBe(`又名${mark}`)
  expect(await nameAfter('/note/saveRichNoteName', '新名')).toBe('新名')
})

test('a note whose maker got no answer and asks again is made once, and keeps what was written in it', async () => {
  const noteId = 'local-asked-twice'
  const make = () => ask('/note/createNote', { noteId, html: '<p>一</p>', contentText: '一' })
  await Promise.all([make(), make()])
  await ask('/note/saveRichNote', { noteId, html: '<p>二</p>', contentText: '二' })
  await make()
  expect(await content(noteId)).toMatchObject({ html: '<p>二</p>' })
  expect((await ask('/list/list')).filter((note) => note.noteId === noteId)).toHaveLength(1)
})

test('new notes of every kind, copies, pictures and a new place are announced', async () => {
  const text = await newNote()
  const { noteId: map } = await ask('/note/createMindNote', {})
  const others = [
    await ask('/note/createMixtureNote', {}),
    await ask('/note/copyRichNote', { noteId: text }),
    await ask('/note/copyMindNote', { noteId: map }),
  ]
  await ask('/note/addImgFile', { noteId: text, srcPath: await picture('told.png', 3) })
  await ask('/list/updateNoteSort', { noteId: text, dragEndIdx: 0, dir: await newFolder('别处') })
  await core.waitFor('note-changed', ({ noteId, kind }) => noteId === text && kind === 'metadata-updated')
  expect(announced(text)).toEqual(['created local-save', 'content-saved local-save', 'metadata-updated local-save'])
  for (const noteId of [map, ...others.map((note) => note.noteId)])
    expect(announced(noteId)).toEqual(['created local-save'])
})

test('a note that the cloud never saw is gone once deleted; a known one waits, marked, for the next sync', async () => {
  const [local, known] = [await newNote(), knownNote()]
  expect(await record(local)).toMatchObject({ localActionV2: BIT.CREATE, noteName: '无标题', dirName: '默认' })
  await ask('/recycle/recycleNote', { noteId: `${local},${known}` })
  await ask('/recycle/removeNote', { noteId: `${local},${known}` })
  expect(await record(local)).toBeUndefined()
  expect(await record(known)).toMatchObject({ isDel: 1, localActionV2: BIT.APP_DEL | BIT.DELETE })
  expect([local, known].map((noteId) => existsSync(join(data, noteId)))).toEqual([false, false])
  // An editor that is still open must not bring it back, nor be told that its text is safe.
  expect(await core.call('/note/saveRichNote', { noteId: known, html: 'x', contentText: 'x' })).toMatchObject({
    code: 500,
  })
})

test('who deletes for good what the bin held a moment ago loses no note that was restored meanwhile', async () => {
  const [restored, other] = [await newNote(), await newNote()]
  const noteId = `${restored},${other}`
  await ask('/recycle/recycleNote', { noteId })
  await ask('/recycle/recoverNote', { noteId: restored })
  expect(await core.call('/recycle/removeNote', { noteId })).toMatchObject({ code: 500 })
  await ask('/recycle/removeAllNote')
  expect([await record(other), await record(restored)]).toMatchObject([undefined, { appDel: 0, isDel: 0 }])
  expect((await content(restored))?.html).toBe('<p>文</p>')
  // asked again, as the page does for each note of a refused group
  await ask('/recycle/removeNote', { noteId: other })
})

test('folders: live names are unique, a namesake takes in what is dropped on it, none ends below itself', async () => {
  const [a, b] = [await newFolder('甲'), await newFolder('乙')]
  expect(await core.call('/dir/create', { dirName: '甲', pid: '0' })).toMatchObject({
    code: 500,
    msg: '同名文件夹已存在',
  })
  const inner = await newFolder('甲', b)
  const child = await newFolder('子', inner)
  const noteId = await newNote('<p>1</p>', { dirId: inner, dirName: '甲' })
  await ask('/dir/updateSort', { dirId: inner, dragEndIdx: 0, pid: '0' })
  const folders = await ask('/dir/listAll')
  const find = (id: string) => folders.find((one) => one.tempId === id)
  expect(await record(noteId)).toMatchObject({ dir: a })
  expect([find(inner)?.isDel, find(child)?.pid, find(a)?.dragEndIdx]).toEqual([1, a, 0])
  for (const pid of [a, child])
    expect(await core.call('/dir/updateSort', { dirId: a, dragEndIdx: 0, pid })).toMatchObject({
      code: 500,
      msg: '不能移动到自身或子文件夹下',
    })
  expect((await ask('/dir/listAll')).find((one) => one.tempId === a)?.pid).toBe('0')

  const told = announced(noteId).length
  await ask('/dir/rename', { dirId: a, newName: '丙' })
  // as after a lost answer
  await ask('/dir/rename', { dirId: a, newName: '丙' })
  expect(await record(noteId)).toMatchObject({ dirName: '丙' })
  expect(announced(noteId).length).toBeGreaterThan(told)
  expect((await ask('/dir/list')).find((one) => one.tempId === a)).toMatchObject({ length: 1 })
  await ask('/dir/delete', { dirId: a })
  expect(await record(noteId)).toMatchObject({ dir: '0' })

  const outer = await newFolder('丁')
  const middle = await newFolder('丁', outer)
  const deep = await newNote('<p>1</p>', { dirId: await newFolder('丁', middle) })
  await ask('/dir/updateSort', { dirId: middle, dragEndIdx: 0, pid: '0' })
  const dir = (await record(deep))?.dir
  expect((await ask('/dir/list')).find((one) => one.tempId === dir)).toMatchObject({ pid: outer, length: 1 })
})

test('a folder goes into the recycle bin with everything below it, and a restored note revives its folders', async () => {
  const top = await newFolder('顶')
  const below = await newFolder('下', top)
  const noteId = await newNote('<p>1</p>', { dirId: below, dirName: '下' })
  await ask('/dir/removeToRecycle', { dirId: top })
  expect(await record(noteId)).toMatchObject({ appDel: 1, dirName: '/顶/下' })
  const live = async () => (await ask('/dir/list')).map((one) => one.tempId)
  expect(await live()).not.toContain(below)
  const late = await newNote('<p>2</p>', { dirId: below, dirName: '下' })
  expect(await record(late)).toMatchObject({ dir: '0', dirName: '默认' })
  await ask('/recycle/recoverNote', { noteId })
  expect(await record(noteId)).toMatchObject({ appDel: 0, dir: below, dirName: '下' })
  expect(await live()).toEqual(expect.arrayContaining([top, below]))

  // Folders of the same names that were made meanwhile take the note in.
  await ask('/dir/removeToRecycle', { dirId: top })
  const inner = await newFolder('下', await newFolder('顶'))
  await ask('/recycle/recoverNote', { noteId })
  expect(await record(noteId)).toMatchObject({ dir: inner })
  expect(await live()).not.toContain(below)
})

test('notes keep the order that somebody gave them by hand', async () => {
  const dirId = await newFolder('手动')
  const ids: string[] = []
  for (let place = 0; place < 3; place++) ids.push(await newNote('', { dirId, dirName: '手动' }))
  const other = await newNote()
  const [first = '', second = '', third = ''] = ids
  await ask('/list/updateNoteSort', { noteId: first, dragEndIdx: 0, dir: dirId })
  await ask('/list/updateNoteSort', { noteId: other, dragEndIdx: 1, dir: dirId })
  const notes = await ask('/list/listInDirById', { dirId })
  const order = notes.toSorted((a, b) => (a.dragEndIdx ?? -1) - (b.dragEndIdx ?? -1)).map((note) => note.noteId)
  expect(order).toEqual([first, other, ...[second, third].toReversed()])
  expect(await record(other)).toMatchObject({ dirName: '手动', localActionV2: BIT.CREATE | BIT.UPDATE_PROP })
})

test('an empty text never replaces one that is not', async () => {
  const noteId = await newNote('<p>重要</p>')
  const empty = await core.call('/note/saveRichNote', { noteId, html: '', contentText: '' })
  expect(empty).toEqual({ code: 500, msg: '保存失败，环境出现异常，建议重启应用' })
  expect(await core.call('/note/saveRichNote', { noteId, contentText: 'x' })).toMatchObject({ code: 500 })
  expect(await content(noteId)).toMatchObject({ html: '<p>重要</p>' })
  const bytes = await readFile(join(data, noteId, 'note_json'))
  expect(bytes.toString('utf8')).not.toContain('重要')
  expect(decryptBytes(bytes).toString('utf8')).toContain('重要')
})

test('changes to one note at the same time all survive, whatever their route', async () => {
  const noteId = await newNote()
  const pictures = await Promise.all([1, 2, 3, 4, 5].map((size) => picture(`p${size}.png`, size)))
  await Promise.all([
    ...pictures.map((srcPath) => ask('/note/addImgFile', { noteId, srcPath })),
    ask('/note/saveRichNote', { noteId, html: '<p>并发</p>', contentText: '并发' }),
    ask('/note/setMceStyle', { noteId, extContent: '{"a":1}', mceStyle: '1' }),
    ask('/list/setTop', { noteId }),
  ])
  const note = await content(noteId)
  expect(note).toMatchObject({ html: '<p>并发</p>', extContent: '{"a":1,"mceStyle":"1"}' })
  expect(note?.attachments).toHaveLength(5)
  expect(await record(noteId)).toMatchObject({ isTop: 1, summary: '并发' })
})

test('the same picture is one attachment; a copied note has files of its own, and no to-dos; other formats are refused', async () => {
  const noteId = await newNote()
  const srcPath = await picture('same.png', 9)
  const { objectName } = await ask('/note/addImgFile', { noteId, srcPath })
  expect((await ask('/note/addImgFile', { noteId, srcPath: `file://${srcPath}` })).objectName).toBe(objectName)
  expect((await content(noteId))?.attachments).toHaveLength(1)
  const gif = await core.call('/note/addImgFile', { noteId, srcPath: '/tmp/x.gif' })
  expect(gif).toEqual({ code: 500, msg: '图片格式不支持' })
  const gone = await core.call('/note/addImgFile', { noteId, srcPath: join(appData, 'gone.png'), objectName: 'a.png' })
  expect(gone).toEqual({ code: 500, msg: '图片插入异常' })
  expect(await core.readLog('note')).not.toContain('uncaughtException')

  const html = `<p><img src="x" data-mce-jmq-id="${objectName}"></p><ul><li class="vizevid-task-item">milk</li></ul>`
  const linked = html.replace('">milk', '" data-thing-id="t1">milk')
  await ask('/note/saveRichNote', { noteId, html: linked, contentText: '' })
  const copy = await ask('/note/copyRichNote', { noteId })
  expect(copy).toMatchObject({ noteName: '无标题的副本', oldNoteId: noteId, localActionV2: BIT.CREATE })
  await ask('/recycle/recycleNote', { noteId })
  await ask('/recycle/removeNote', { noteId })
  expect(existsSync(join(data, copy.noteId, 'res', objectName))).toBe(true)
  expect(await content(copy.noteId)).toMatchObject({ html, attachments: [{ objectName, uploaded: false }] })
  expect((await record(copy.noteId))?.thumbInfo?.summaryHtml).toContain(`${copy.noteId}/res/${objectName}`)

  const turned = await ask('/note/rotateAttachImage', { noteId: copy.noteId, objectName })
  expect(await sharp(turned.newPath).metadata()).toMatchObject({ width: 9, height: 10 })
  expect(turned.newObjectName).toMatch(new RegExp(`^${copy.noteId}_[0-9a-f]{32}\\.png$`))
  const option = JSON.stringify({ translateX: 50, translateY: 0, widthPercent: 80, heightPercent: 100 })
  const cropped = await ask('/note/cropAttachImage', { noteId: copy.noteId, objectName, option })
  expect(await sharp(cropped.newPath).metadata()).toMatchObject({ width: 5, height: 9 })
  const { attachments = [] } = (await content(copy.noteId)) ?? {}
  expect(attachments.map((one) => one.objectName)).toEqual([objectName, turned.newObjectName, cropped.newObjectName])
})

test('of the to-dos in a text the core tells which stand in another one, too', async () => {
  const line = (id: string) => `<ul><li class="vizevid-task-item" data-thing-id="${id}">tea</li></ul>`
  for (const id of ['once', 'twice']) await ask('/things/add', { id, title: 'tea' })
  const noteId = await newNote(line('once') + line('twice'))
  await newNote(line('twice'))
  expect(await ask('/note/getThingsElsewhere', { noteId, ids: 'once,twice' })).toEqual(['twice'])
})

test('whoever reads a text sees its to-dos as they are now, and a copy keeps that', async () => {
  const noteId = await newNote()
  const line = (marks: string) => `<ul><li class="vizevid-task-item${marks}>milk</li></ul>`
  await ask('/things/add', { id: 'milk', title: 'milk' })
  await ask('/note/saveRichNote', { noteId, html: line('" data-thing-id="milk"'), contentText: 'milk' })
  await ask('/things/setIsDone', { id: 'milk' })
  expect(await content(noteId)).toMatchObject({ html: line(' active" data-thing-id="milk"') })
  expect(await content((await ask('/note/copyRichNote', { noteId })).noteId)).toMatchObject({ html: line(' active"') })
  await ask('/things/setIsDone', { id: 'milk', isDone: 0 })
  expect(await content(noteId)).toMatchObject({ html: line('" data-thing-id="milk"') })
})

test('a saved file has a new name and one entry in the change log; the old one goes after the content', async () => {
  const { noteId } = await ask('/note/createMindNote', {})
  const save = async (text: string) => {
    const filename = mapOf(await content(noteId))['mind_map.json']
    const mindData = JSON.stringify({ data: { text }, children: [] })
    return mapOf(await ask('/note/saveMindNote', { noteId, mindData, ...(filename ? { filename } : {}) }))[
      'mind_map.json'
    ]
  }
  // A page that keeps sending the name that it read at first must not get an earlier version's name again.
  const filename = await save('零')
  const again = async () =>
    mapOf(await ask('/note/saveMindNote', { noteId, mindData: '{}', filename }))['mind_map.json']
  expect(new Set([await again(), await again(), await again()]).size).toBe(3)
  const [first, second] = [await save('一'), await save('二')]
  const png = (await readFile(await picture('thumb.png', 4))).toString('base64')
  const thumb = await ask('/note/saveMindNotePos', { noteId, posData: '{}', png: `data:image/png;base64,${png}` })
  expect(second).not.toBe(first)
  expect(new Set(await readdir(join(data, noteId, 'res')))).toEqual(new Set([second, thumb.mindThumbnail]))
  expect(JSON.parse(await readFile(join(data, noteId, 'change.json'), 'utf8'))).toEqual({
    changes: [
      { fid: second, type: 'attachment' },
      { fid: thumb.mindThumbnail, type: 'image' },
    ],
  })
  expect(await record(noteId)).toMatchObject({ summary: '二', thumbInfo: { mindThumbnail: thumb.mindThumbnail } })

  const unreadable = await core.call('/note/saveMindNote', { noteId, mindData: '{"data"', filename: second ?? '' })
  expect(unreadable).toEqual({ code: 500, msg: '写作思维导图保存失败' })
  const copy = await ask('/note/copyMindNote', { noteId })
  expect(mapOf(copy)['mind_map.json']).toMatch(new RegExp(`^${copy.createTime}_`))
  expect(await readdir(join(data, copy.noteId, 'res'))).toHaveLength(2)
  expect(existsSync(join(data, noteId, 'res', second ?? ''))).toBe(true)
})

test.each(['..', '../u1', '.', 'db.json', 'images', 'x/../../u1'])('the id %s names no note', async (noteId) => {
  await mkdir(join(data, 'images'), { recursive: true })
  const before = await readdir(data)
  expect(await content(noteId)).toBeNull()
  await ask('/recycle/removeNote', { noteId })
  expect(await core.call('/note/addChange', { noteId, data: 'x' })).toMatchObject({ code: 500 })
  expect(await readdir(data)).toEqual(before)
  expect(await core.call('/note/addChange', { noteId: KNOWN[0] ?? '', filename: '../../db.json', data: 'x' })).toEqual({
    code: 500,
    msg: '转写文字保存失败',
  })
})

test('reading deletes nothing: a note without content stays while it has changes, else the next sync brings it', async () => {
  const [changed, unchanged] = [knownNote(), knownNote()]
  await ask('/list/setTop', { noteId: changed })
  for (const noteId of [changed, unchanged]) {
    await rm(join(data, noteId, 'note_json'))
    expect(await content(noteId)).toBeNull()
  }
  await expect.poll(() => record(unchanged)).toBeUndefined()
  expect(await record(changed)).toMatchObject({ isTop: 1 })
  await expect
    .poll(async () => JSON.parse(decryptBytes(await readFile(join(data, 'sync_db.json'))).toString('utf8')))
    .toMatchObject({ note: 0 })
})

test.runIf(canFillDisk)(
  'a change that cannot be written is refused and taken back, and the next one works',
  async () => {
    const noteId = knownNote()
    fillDisk(core)
    const failed = await Promise.all([
      core.call('/list/setTop', { noteId }),
      core.call('/note/saveRichNote', { noteId, html: '<p>丢</p>', contentText: '丢' }),
    ])
    expect(failed.map(({ code }) => code)).toEqual([500, 500])
    expect(await record(noteId)).toMatchObject({ localActionV2: BIT.DEFAULT })
    expect(await content(noteId)).not.toMatchObject({ html: '<p>丢</p>' })
    freeDisk(core)
    await ask('/list/setTop', { noteId })
    expect(await record(noteId)).toMatchObject({ isTop: 1 })
  },
)

test('the list comes without its previews for whoever asks for those of a few notes', async () => {
  const noteId = await newNote('<p>廊桥</p>')
  const listed = (await ask('/list/list', { withoutPreviews: 1 })).find((note) => note.noteId === noteId)
  const stored = await record(noteId)
  expect(listed).toEqual({ ...stored, thumbInfo: {} })
  expect(await ask('/list/getPreviews', { noteIds: `${noteId},gone` })).toEqual(['<p>廊桥</p>', null])
})

test('tags: names are unique, and a deleted one leaves its notes', async () => {
  const noteId = knownNote()
  const { tempId = '' } = await ask('/tag/create', { tagName: '急' })
  expect(await core.call('/tag/create', { tagName: '急' })).toEqual({ code: 500, msg: '标签已存在' })
  await ask('/list/updateTag', { noteId, tagIds: `${tempId}x,${tempId}` })
  expect(await ask('/list/list', { tagIds: tempId })).toMatchObject([{ noteId }])
  await ask('/tag/rename', { tagName: '急', newName: '缓' })
  await ask('/tag/delete', { tagName: '缓' })
  expect(await record(noteId)).toMatchObject({ tagIds: `${tempId}x` })
  expect(await ask('/tag/list')).toEqual([])
})

async function picture(name: string, size: number): Promise<string> {
  const path = join(appData, name)
  const image = { width: 10, height: size, channels: 3, background: '#336699' } as const
  await writeFile(path, await sharp({ create: image }).png().toBuffer())
  return path
}
