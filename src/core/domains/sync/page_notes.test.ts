/** The notebook's own kinds of notes on their way here and back, as a whole account has them. */
import { mkdir, readFile, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { type NimbleRecord, extractNimblesFromContent, nimbleRecord2Local } from '../../../base/model/nimble_model.ts'
import { TestDevice } from '../../../../dev/cloud/test_device.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../platform/runtime/user_context.ts')
const data = join(cloud.folder, 'data')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: data })
const { openNoteStores } = await import('../note/open_note_stores.ts')
const { NimbleDao } = await import('../note/repo/nimble_dao.ts')
const { NimbleService } = await import('../note/service/nimble_service.ts')
const { getNoteService } = await import('../note/service/note_kinds.ts')
const { OVERLAP_MS } = await import('../../platform/dao/own_changes.ts')
const { NoteListService } = await import('../note/service/note_list_service.ts')
const { RecordNoteService } = await import('../note/service/record_note_service.ts')
const { syncTimeService } = await import('../note/service/sync_time_service.ts')
const { isdownloadMarked } = await import('../note/shared/download_mark.ts')
const { getSyncNoteHelper } = await import('../note/sync/note_helper/get_sync_note_helper.ts')
const { isPushAccepted } = await import('../note/sync/note_helper/push_outcome.ts')
const { openNoteSync } = await import('../note/sync/open_note_sync.ts')
const { SyncManager } = await import('./sync_manager.ts')

const { userId } = cloud.session
const sync = SyncManager.getInstance()
const notes = NoteListService.getInstance()
const PAGE_KINDS: readonly (string | undefined)[] = [NOTE_TYPE.COMPLEX, NOTE_TYPE.RECORD, NOTE_TYPE.MIXTURE]

let markedByFirstSync: unknown[]

beforeAll(async () => {
  await mkdir(data, { recursive: true })
  await openNoteStores()
  await openNoteSync()
  await cloud.control.seedSample({ userId })
  await sync.syncAllNote()
  markedByFirstSync = notes
    .getRecentList()
    .filter(({ noteId, type }) => PAGE_KINDS.includes(type) && isdownloadMarked(noteId))
})
afterAll(() => cloud.close())

const find = (noteName: string) => {
  const note = notes.getAllList().find((one) => one.noteName === noteName)
  if (!note?.type) throw new Error(`no note ${noteName}`)
  return { ...note, type: note.type }
}
const fileOf = (noteId: string, name = '') => join(data, noteId, 'res', name)
const contentOf = async (noteId: string): Promise<any> => (await getNoteService()?.getNoteDetailById(noteId))?.content
/** Changes the very object that it gets, as blocks of handwritten pages are changed. */
const writeInPlace = (type: string, noteId: string) =>
  getNoteService(type)?.saveContent(noteId, (stored) => {
    Object.assign(stored?.content as object, { here: 1 })
    return stored ?? undefined
  })

test('every file that a page note names is here after its download, and the note says so', async () => {
  const pageNotes = notes.getRecentList().filter((note) => PAGE_KINDS.includes(note.type))
  expect(pageNotes.length).toBeGreaterThan(6)
  expect(markedByFirstSync).toEqual([])
  for (const { noteId, type = '' } of pageNotes) {
    await sync.downloadNoteAll(type, noteId)
    expect(isdownloadMarked(noteId)).toBe(true)
    const content = JSON.stringify(await contentOf(noteId))
    const named = [...content.matchAll(/"([^"]+\.(?:png|jpe?g|json|txt|opus|bin))"(?!:)/g)].map(([, name]) => name)
    const here = await readdir(fileOf(noteId))
    expect(named.filter((name) => name && !here.includes(name))).toEqual([])
  }
})

test('a changed transcript goes back with its file; a refused one stays pending and is told', async () => {
  const { noteId } = find('周三编前会')
  const service = getNoteService(NOTE_TYPE.RECORD)
  const said = [{ content: '改过的一句。' }]
  const file = await service?.addChange(noteId, '', JSON.stringify(said))
  if (file?.code !== 0) throw new Error('not stored')
  await service?.saveContent(noteId, (stored) => {
    const content = { ...(stored?.content as object), text: { onlineTransferTextPath: file.name } }
    return stored ? { ...stored, content } : undefined
  })
  cloud.control.fault({ path: 'record/uploadJmqRecordFile', code: 500 })
  const push = () => sync.pushOneNote(notes.getNoteByNoteId(noteId))
  expect([isPushAccepted(await push()), notes.getNoteByNoteId(noteId)?.localActionV2]).toEqual([false, 4])
  expect([isPushAccepted(await push()), notes.getNoteByNoteId(noteId)?.localActionV2]).toEqual([true, 0])
  const other = new TestDevice(cloud, userId)
  const { data: detail } = await other.call('note/jmq/getNoteDetail', { id: noteId })
  expect(JSON.parse(detail.content)).toMatchObject({ text: { onlineTransferTextPath: file.name } })
  const { data: address } = await other.call('common/common/getDownloadUrl', {
    dir: 'attachment',
    objectName: file.name,
  })
  expect(await (await fetch(address.url[0])).json()).toEqual(said)
  await expect(getSyncNoteHelper(NOTE_TYPE.RECORD)?.remoteCreate({ noteId })).rejects.toThrow('写作笔记不支持创建')
})

test('a recording that cannot be played is fetched again; what is here stays until then', async () => {
  const { noteId, type } = find('老木匠谈木拱')
  await sync.downloadNoteAll(type, noteId)
  const sound = fileOf(noteId, (await contentOf(noteId)).audio.audioPath)
  const [whole, files] = [await readFile(sound), await readdir(fileOf(noteId))]
  const words = files.filter((name) => !name.startsWith('part_'))
  await writeFile(sound, 'damaged')
  await sync.markNoteResErr(noteId)
  expect(isdownloadMarked(noteId)).toBe(false)
  expect(await readdir(fileOf(noteId))).toEqual(expect.arrayContaining(words))
  await sync.downloadNoteAll(type, noteId)
  expect(whole.equals(await readFile(sound))).toBe(true)
})

test.each(['老木匠谈木拱', '封面纸样对比'])('a recording that grows fetches its new part only: %s', async (name) => {
  const { noteId, type } = find(name)
  await sync.downloadNoteAll(type, noteId)
  const content = await contentOf(noteId)
  const recording = fileOf(noteId, content.audio?.audioPath ?? content.audioSrc['audio.opus'])
  const before = await readFile(recording)
  await cloud.control.appendRecording({ userId, noteId })
  await sync.syncAllNote()
  cloud.control.clearRequests()
  await sync.downloadNoteAll(type, noteId)
  const after = await readFile(recording)
  expect(after.subarray(0, before.length).equals(before)).toBe(true)
  expect(after.length).toBeGreaterThan(before.length)
  expect(cloud.control.requests().filter(({ path }) => path.includes('/shorthand/'))).toHaveLength(1)

  await writeFile(recording, 'noise')
  await sync.marMixNoteAudioErr(noteId)
  const isMixture = type === NOTE_TYPE.MIXTURE
  expect((await readFile(recording)).equals(isMixture ? after : Buffer.from('noise'))).toBe(true)
})

test('a mark set here and a recording that went on there are both kept', async () => {
  const { noteId } = find('周三编前会')
  const [mark] = NimbleDao.getInstance().getAllInNote(noteId)
  if (!mark) throw new Error('no mark')
  const { wavTime } = await cloud.control.appendRecording({ userId, noteId })
  await NimbleService.getInstance().updateContent(mark.localId, '先问印厂')
  const count = notes.getAllList().length
  expect(await sync.syncAllNote()).toBe(true)
  expect([notes.getNoteByNoteId(noteId), notes.getAllList().length]).toMatchObject([
    { wavTime, localActionV2: 0 },
    count,
  ])
  const { data: detail } = await new TestDevice(cloud, userId).call('note/jmq/getNoteDetail', { id: noteId })
  const { audio, record } = JSON.parse(detail.content)
  expect([audio.audioDuration, record.pageList[0].nimbleItems[0].content]).toEqual([wavTime, '先问印厂'])
})

const nimbles = NimbleService.getInstance()
const follow = (localId: string) => nimbles.setIsTop(localId, true)
const rename = (localId: string) => nimbles.updateContent(localId, '这里')
test.each([
  ['followed here, renamed there before', follow, { content: '那里' }, -60_000, { content: '那里', starFlag: true }],
  ['followed here, renamed there later', follow, { content: '那里' }, 60_000, { content: '那里', starFlag: true }],
  ['renamed here, deleted there', rename, { delete: true }, 1, { content: '这里', deleteFlag: false }],
  [
    'deleted, and renamed after that was synced',
    async (localId: string) => {
      await nimbles.setIsDel(localId)
      await sync.syncAllNote()
      await rename(localId)
    },
    {},
    1,
    { content: '这里', deleteFlag: false },
  ],
  [
    'renamed here and sent, then followed here and renamed there',
    async (localId: string) => {
      await rename(localId)
      await sync.syncAllNote()
      await follow(localId)
    },
    { content: '那里' },
    1,
    { content: '那里', starFlag: true },
  ],
  [
    'deleted there while somebody writes in the note here',
    () => writeInPlace(NOTE_TYPE.RECORD, find('周三编前会').noteId),
    { delete: true },
    1,
    { deleteFlag: true },
  ],
])('a mark that is %s', async (_case, changeHere, fields, later, expected) => {
  const { noteId } = find('周三编前会')
  const here = () => NimbleDao.getInstance().getAllInNote(noteId)[0] as NimbleRecord
  const markIn = ({ record }: any) => record.pageList[0].nimbleItems[0]
  const readThere = async () =>
    JSON.parse((await new TestDevice(cloud, userId).call('note/jmq/getNoteDetail', { id: noteId })).data.content)
  const changeThere = async (change: object, updateTime: number) => {
    const content = await readThere()
    Object.assign(markIn(content), change, { updateTime })
    cloud.control.changeNote({ userId, noteId, content: { content: JSON.stringify(content) } })
  }
  await changeThere({ content: '旧', delete: false, attention: false }, here().updateTime + 1)
  await sync.syncAllNote()
  await changeHere(here().localId)
  await changeThere(fields, here().updateTime + later)
  expect(await sync.syncAllNote()).toBe(true)
  const there = nimbleRecord2Local(markIn(await readThere()), noteId)
  expect([here(), there]).toMatchObject([expected, expected])
})

const starsThere = async ({ noteId, type }: { noteId: string; type: string }) => {
  const { data: detail } = await new TestDevice(cloud, userId).call('note/jmq/getNoteDetail', { id: noteId })
  return extractNimblesFromContent(JSON.parse(detail.content), noteId, type)
}

test('others see that a handwritten star is no longer followed, and that it is deleted', async () => {
  const note = find('读《考工记》札记')
  const [star] = NimbleDao.getInstance().getAllInNote(note.noteId)
  if (!star?.starFlag) throw new Error('no star that is followed')
  await nimbles.setIsTop(star.localId, false)
  await sync.syncAllNote()
  expect(await starsThere(note)).toMatchObject([{ starFlag: false }])
  await nimbles.setIsDel(star.localId)
  await sync.syncAllNote()
  expect(await starsThere(note)).toEqual([])
})

const star = { id: 1, type: 0, content: '问印厂', pageId: 1, updateTime: 1, attention: false, delete: false }
const contentWith = (fields: object, nimble = star) =>
  JSON.stringify({ version: 2, text: {}, audio: {}, record: { pageList: [{ nimbleItems: [nimble] }] }, ...fields })

test('a note stays in the recycle bin when one of its stars is followed elsewhere before that goes up', async () => {
  const content = { content: contentWith({}) }
  const { noteId } = cloud.control.createNote({ userId, note: { type: NOTE_TYPE.RECORD }, content })
  await sync.syncAllNote()
  await notes.recycleNote(noteId)
  const followed = contentWith({}, { ...star, attention: true, updateTime: 2 })
  cloud.control.changeNote({ userId, noteId, content: { content: followed } })
  for (let run = 0; run < 2; run++) await sync.syncAllNote()
  expect(notes.getNoteByNoteId(noteId)?.appDel).toBe(1)
})

test('a star that was followed in a note before its deletion is followed everywhere when others bring the note back', async () => {
  const note = cloud.control.createNote({
    userId,
    note: { type: NOTE_TYPE.RECORD },
    content: { content: contentWith({}) },
  })
  const { noteId } = note
  await sync.syncAllNote()
  await follow(NimbleDao.getInstance().getAllInNote(noteId)[0]?.localId ?? '')
  await notes.recycleNote(noteId)
  await notes.removeNotes([noteId])
  cloud.control.changeNote({ userId, noteId, content: { content: contentWith({ there: 1 }) } })
  for (let run = 0; run < 3; run++) await sync.syncAllNote()
  const here = NimbleDao.getInstance().getAllInNote(noteId)
  expect([here, await starsThere(note)]).toMatchObject([[{ starFlag: true }], [{ starFlag: true }]])
})

test.each(['老木匠谈木拱', '三校记录', '第三章结构'])(
  '%s: what two devices have written are two notes',
  async (name) => {
    const { noteId, type } = find(name)
    const service = getNoteService(type)
    const { data: before } = await new TestDevice(cloud, userId).call('note/jmq/getNoteDetail', { id: noteId })
    cloud.control.changeNote({ userId, noteId, content: { content: before.content.replace('{', '{"there":1,') } })
    await service?.addChange(noteId, '', 'mine')
    await writeInPlace(type, noteId)
    expect(await sync.syncAllNote()).toBe(true)
    const found = notes.getAllList().filter(({ noteName = '' }) => noteName.startsWith(name))
    const both = found.toSorted((a, b) => (a.oldNoteId ?? '').length - (b.oldNoteId ?? '').length)
    expect(both).toMatchObject([
      { noteId, localActionV2: 0 },
      { oldNoteId: noteId, localActionV2: 0 },
    ])
    expect(await Promise.all(both.map((note) => contentOf(note.noteId)))).toMatchObject([{ there: 1 }, { here: 1 }])
    const [marks, marksOfCopy] = both.map((note) => NimbleDao.getInstance().getAllInNote(note.noteId))
    expect(marksOfCopy?.map(({ content }) => content)).toEqual(marks?.map(({ content }) => content))
    const other = new TestDevice(cloud, userId)
    const { data: copy } = await other.call('note/jmq/getNoteDetail', { id: both[1]?.noteId })
    expect([JSON.parse(copy.content).here, copy.type]).toEqual([1, type])
  },
)

test.each([
  ['a content that needs no file', undefined],
  ['a content that is sent while the cloud cannot show its own', { path: 'getNoteDetail', code: 500 }],
])('%s and the newer one of another device are both kept', async (noteName, fault) => {
  const contentWith = (fields: object) =>
    JSON.stringify({ version: 2, text: {}, audio: {}, record: { pageList: [] }, ...fields })
  const note = { type: NOTE_TYPE.RECORD, noteName }
  const { noteId } = cloud.control.createNote({ userId, note, content: { content: contentWith({}) } })
  await sync.syncAllNote()
  await RecordNoteService.getInstance().saveWholeContent(noteId, contentWith({ here: 1 }))
  cloud.control.changeNote({ userId, noteId, content: { content: contentWith({ there: 1 }) } })
  if (fault) cloud.control.fault(fault)
  expect([await sync.syncAllNote(true), await sync.syncAllNote()]).toEqual([!fault, true])
  const both = notes.getAllList().filter((one) => one.noteName?.startsWith(noteName))
  const contents = await Promise.all(both.map((one) => contentOf(one.noteId)))
  expect(contents.map(({ here }) => (here ? 'here' : 'there')).toSorted()).toEqual(['here', 'there'])
})

test('a note that is deleted elsewhere while it is saved here comes back with its new words', async () => {
  const { noteId, type } = find('第三章结构')
  cloud.control.changeNote({ userId, noteId, note: { isDel: 1 } })
  const [begun, gate] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
  const save = getNoteService(type)?.saveContent(noteId, async (stored) => {
    begun.resolve()
    await gate.promise
    return stored ? { ...stored, content: { ...(stored.content as object), late: 1 } } : undefined
  })
  await begun.promise
  const deletion = getSyncNoteHelper(type)?.deleteByRemote({ noteId, type })
  gate.resolve()
  await Promise.all([save, deletion])
  expect(await sync.syncAllNote()).toBe(true)
  expect([notes.getNoteByNoteId(noteId), await contentOf(noteId)]).toMatchObject([{ localActionV2: 0 }, { late: 1 }])
})

test('a page note that another device has put into the recycle bin comes out of it when somebody writes in it', async () => {
  const { noteId, type } = find('第三章结构')
  cloud.control.changeNote({ userId, noteId, note: { appDel: 1 } })
  await sync.syncAllNote()
  expect(notes.getNoteByNoteId(noteId)?.appDel).toBe(1)
  await writeInPlace(type, noteId)
  expect(notes.getNoteByNoteId(noteId)?.appDel).toBe(0)
})

test('a text that could not be fetched with its note comes with the next run, also after two failures', async () => {
  const { noteId } = find('老木匠谈木拱')
  const textsHere = async () => (await readdir(fileOf(noteId)).catch(() => [])).filter((name) => name.endsWith('.txt'))
  const pullAnew = async () => {
    await notes.forgetNote(noteId)
    await syncTimeService.setNoteSyncTime(0)
    await sync.syncAllNote()
  }
  await pullAnew()
  const texts = await textsHere()
  cloud.control.fault({ path: 'getDownloadUrl', code: 500, count: 1000 })
  await pullAnew()
  await sync.syncAllNote()
  cloud.control.clearFaults()
  expect(await textsHere()).not.toEqual(texts)
  await sync.syncAllNote()
  expect(await textsHere()).toEqual(texts)
})

test.each([
  ['also when the cloud gives no content of it any more', '三校记录', true, { data: { content: '' } }],
  ['without a question when nothing was sent from here', '封面纸样对比', false, { code: 500 }],
])('a note that was deleted elsewhere goes, %s', async (_case, name, isSent, fault) => {
  const { noteId, syntime = 0 } = find(name)
  const former = syntime - 2 * OVERLAP_MS
  await notes.updateNote({ noteId, syntime: former, pulledSyntime: isSent ? 1 : former })
  cloud.control.deleteNote({ userId, noteId })
  cloud.control.fault({ path: 'getNoteDetail', ...fault })
  expect(await sync.syncAllNote()).toBe(true)
  expect(notes.getNoteByNoteId(noteId)).toBe(undefined)
})

test('marks that were changed here outlast a pull from the very beginning', async () => {
  const { noteId } = find('周三编前会')
  const marks = () => NimbleDao.getInstance().getAllInNote(noteId)
  await NimbleService.getInstance().updateContent(marks()[0]?.localId ?? '', '再问一次')
  await sync.syncAllNote()
  await syncTimeService.setNoteSyncTime(0)
  await sync.syncAllNote()
  expect(marks()[0]?.content).toBe('再问一次')
})

test('clearing the cache frees what the cloud has, and a download brings it back', async () => {
  for (const [name, type] of [
    ['老木匠谈木拱', NOTE_TYPE.RECORD],
    ['读《考工记》札记', NOTE_TYPE.COMPLEX],
  ] as const) {
    const { noteId } = find(name)
    await sync.downloadNoteAll(type, noteId)
    const before = await readdir(fileOf(noteId))
    const picture = before.find((one) => /sheet|_1\.png/.test(one)) ?? ''
    await getNoteService(type)?.addChangeItem(noteId, { fid: picture, type: 'image' })
    expect(await getSyncNoteHelper(type)?.cleanAttachments(noteId)).toBe(true)
    const kept = await readdir(fileOf(noteId))
    expect(kept).toContain(picture)
    expect(kept.filter((one) => /opus|kaogong_2\.png|thumb/.test(one))).toEqual([])
    expect(kept.some((one) => /words|trans/.test(one))).toBe(true)
    await getSyncNoteHelper(type)?.downloadAttachments(noteId)
    expect(await readdir(fileOf(noteId))).toEqual(before)
  }
})
