/** What the sync relies on: id migration, bits that were sent, upload files, writes that wait. */
import { execFileSync } from 'node:child_process'
import { mkdir, mkdtemp, readFile, readdir, rename, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { NOTE_ACTION_V2 as BIT, NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteFolder } from '../../../base/model/folder_model.ts'
import { extractNimblesFromContent } from '../../../base/model/nimble_model.ts'
import type { NoteChangedEvent, NoteJson } from '../../../base/model/note_model.ts'
import { withLateWrites } from '../../platform/dao/stored_state.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { subscribeNoteChanged } from './events/note_changed.ts'
import { openNoteStores } from './open_note_stores.ts'
import { NimbleDao } from './repo/nimble_dao.ts'
import { NoteDao } from './repo/note_dao.ts'
import { DirService } from './service/dir_service.ts'
import { NimbleService } from './service/nimble_service.ts'
import { NoteListService } from './service/note_list_service.ts'
import { NoteRelationsService } from './service/note_relations_service.ts'
import { RichNoteService } from './service/rich_note_service.ts'
import { syncTimeService } from './service/sync_time_service.ts'
import { TagService } from './service/tag_service.ts'
import { MindNoteService } from './service/mind_note_service.ts'
import { registerNoteHooks } from './shared/note_hooks.ts'
import { inNoteQueue } from './shared/note_queue.ts'
import { migrateNoteId } from './sync/id_migration.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

const data = await mkdtemp(join(tmpdir(), 'note-sync-'))
Object.assign(UserContext.getInstance(), { userId: 'u1', cachePath: data })
beforeAll(openNoteStores)
afterAll(() => removeFolder(data))

const notes = NoteListService.getInstance()
const rich = RichNoteService.getInstance()
const textOf = async (noteId: string) => (await rich.getNoteDetailById(noteId))?.contentText
const save = (noteId: string, text: string) => rich.saveRichNote(noteId, { html: text, contentText: text })

test('a note answers under its old id after its first push, also to a save that was under way', async () => {
  const events: NoteChangedEvent[] = []
  const stop = subscribeNoteChanged((event) => events.push(event))
  const { noteId } = await rich.createNote(0, '0', '默认', '新', 'a', 'a')
  const renamed = Promise.withResolvers<void>()
  const saveUnderNewId = renamed.promise.then(() => save('cloud-1', 'd'))
  const saves = [save(noteId, 'b')]
  const move = inNoteQueue(noteId, async () => {
    await rename(join(data, noteId), join(data, 'cloud-1'))
    await notes.updateNoteId(noteId, 'cloud-1')
    renamed.resolve()
  })
  saves.push(save(noteId, 'c'))
  await Promise.all([...saves, move, saveUnderNewId])
  expect(await textOf(noteId)).toBe('d')
  expect(await save(noteId, 'e')).toBeTypeOf('number')
  expect([await textOf('cloud-1'), notes.getNoteByNoteId(noteId)?.noteId]).toEqual(['e', 'cloud-1'])
  await notes.recycleNote(noteId)
  await notes.removeNote(noteId)
  expect(notes.getNoteByNoteId('cloud-1')).toMatchObject({ isDel: 1 })
  expect(events).toContainEqual({ noteId: 'cloud-1', kind: 'id-changed', source: 'sync', previousNoteId: noteId })
  stop()
})

test('while a note moves to its cloud id it is read, copied and given pictures as a whole', async () => {
  const mind = MindNoteService.getInstance()
  const picture = join(data, 'pasted.png')
  await writeFile(picture, 'pixels')
  const { noteId } = await rich.createNote(0, '0', '默认', '新', '<p>字</p>', '字')
  const map = await mind.createMindNote(0)
  await mind.saveMindNote(map.noteId, '{"data":{"text":"图"}}')
  const moved = Promise.withResolvers<void>()
  const goOn = Promise.withResolvers<void>()
  let moving = 0
  registerNoteHooks({
    migrateNoteId() {
      if (++moving === 2) moved.resolve()
      return goOn.promise
    },
  })
  const idMigrations = [migrateNoteId(noteId, 'moved-text'), migrateNoteId(map.noteId, 'moved-map')]
  await moved.promise
  const meanwhile = Promise.all([
    textOf(noteId),
    rich.copyRichNote(noteId),
    mind.copyMindNote(map.noteId),
    rich.addImgFile(noteId, picture),
  ])
  goOn.resolve()
  const [[text, copy, mapCopy, { objectName }]] = await Promise.all([meanwhile, ...idMigrations])
  expect([text, copy.html]).toEqual(['字', '<p>字</p>'])
  expect(await readdir(join(data, mapCopy.noteId, 'res'))).toHaveLength(1)
  expect(await readdir(join(data, 'moved-text', 'res'))).toEqual([objectName])

  // The next start goes through the id migration once more.
  await mkdir(join(data, noteId, 'res'), { recursive: true })
  await migrateNoteId(noteId, 'moved-text')
  expect(await textOf(noteId)).toBe('字')
})

test.skipIf(process.platform === 'win32')('a picture from a drive that gives nothing holds up no text', async () => {
  const { noteId } = await rich.createNote(0, '0', '默认', '新', 'a', 'a')
  const pipe = join(data, 'slow.png')
  execFileSync('mkfifo', [pipe])
  const adding = rich.addImgFile(noteId, pipe)
  await save(noteId, 'b')
  expect(await textOf(noteId)).toBe('b')
  await writeFile(pipe, 'pixels')
  expect(await adding).toMatchObject({ code: 0 })
})

test('what changes during a push stays pending, with its time', async () => {
  const { noteId } = await rich.createNote(0, '0', '默认', '新', 'a', 'a')
  const first = await notes.beginPush(noteId)
  await notes.updateNoteProp({ noteId, isTop: 1 })
  const edited = await save(noteId, 'b')
  if (first) await notes.finishPush(first, { syntime: 5, updateTime: 7 })
  expect(notes.getNoteByNoteId(noteId)).toMatchObject({
    localActionV2: BIT.UPDATE_PROP | BIT.UPDATE,
    syntime: 5,
    updateTime: edited,
  })
  const second = await notes.beginPush(noteId)
  // Set again although it was pending already: this one has not been sent.
  await notes.updateNoteProp({ noteId, isTop: 0 })
  if (second) await notes.finishPush(second, { updateTime: 8 })
  expect(notes.getNoteByNoteId(noteId)?.localActionV2).toBe(BIT.UPDATE_PROP)
  const third = await notes.beginPush(noteId)
  if (third) await notes.finishPush(third, { updateTime: 9 })
  expect(notes.getNoteByNoteId(noteId)).toMatchObject({ localActionV2: BIT.DEFAULT, updateTime: 9 })
  expect(await notes.beginPush(noteId)).toBeUndefined()
})

const mark = { id: 'm1', pageId: 7, content: '旧', type: 0, updateTime: 1 }
/** The notebook has not read its handwriting yet. */
const unread = { ...mark, id: 'm3', content: '' }
const plain = { id: 'm2', pageId: 7, content: '画', type: 3 }
const files = { 'words.json': 'local_1700000000000.json', 'image.png': 'kept.png' }

test.each([
  [
    NOTE_TYPE.COMPLEX,
    { pages: [{ id: 7, nimbleStarInfoList: [unread, mark], blocks: [{ src: files }] }, { id: 8 }] },
    {
      pages: [
        {
          nimbleStarInfoList: [
            { id: 'm1', content: '新', starFlag: true, deleteFlag: false, isNoUpdateImg: false },
            unread,
          ],
          blocks: [{ src: { 'words.json': '', 'image.png': 'kept.png' } }],
        },
        { id: 8, nimbleStarInfoList: [] },
      ],
    },
  ],
  [
    NOTE_TYPE.RECORD,
    { record: { pageList: [{ nimbleItems: [mark, unread] }, { nimbleItems: [] }] } },
    {
      record: {
        pageList: [{ nimbleItems: [{ content: '新', attention: true, delete: false }, unread] }, { nimbleItems: [] }],
      },
    },
  ],
  [
    NOTE_TYPE.MIXTURE,
    { pages: [{ id: 7, nimbleInfoList: [plain, mark] }] },
    { pages: [{ nimbleInfoList: [plain, { content: '新', isSelect: true, isDelete: false, type: 0 }] }] },
  ],
])('a followed mark is written into the upload file of a note of kind %s', async (type, content, uploaded) => {
  const noteId = `star-${type}`
  const [nimble] = extractNimblesFromContent(content, noteId, type)
  if (!nimble) throw new Error('no mark found')
  await NoteDao.getInstance().saveNoteJson(noteId, { type, content: JSON.stringify(content) } as NoteJson)
  await notes.createNote({ noteId, type, syntime: 12, localActionV2: 0, appDel: 0, isDel: 0 })
  const nimbles = NimbleService.getInstance()
  await nimbles.push(nimble)
  await nimbles.updateContent(nimble.localId, '新')
  await nimbles.setIsTop(nimble.localId, true)
  const record = notes.getNoteByNoteId(noteId)
  expect(record?.localActionV2).toBe(BIT.UPDATE)
  const file = await rich.genContentJson(record ?? { noteId })
  expect(JSON.parse(await readFile(file, 'utf8'))).toMatchObject({ syntime: 12, ...uploaded })
  await nimbles.setIsDel(nimble.localId)
  expect(nimbles.getAll(0).some((one) => one.noteId === noteId)).toBe(false)
})

test('a mark that was changed here stays changed through a pull, and its neighbour on the page stays itself', async () => {
  const dao = NimbleDao.getInstance()
  const nimbleItems = ['甲', '乙'].map((content, index) => ({ index, pageId: 7, content, updateTime: 1 }))
  const pulled = () => extractNimblesFromContent({ record: { pageList: [{ nimbleItems }] } }, 'two', NOTE_TYPE.RECORD)
  await dao.replaceInNote('two', pulled())
  const ids = dao.getAllInNote('two').map(({ localId }) => localId)
  await dao.updateContent(ids[0] ?? '', '丙')
  await dao.replaceInNote('two', pulled())
  expect(dao.getAllInNote('two')).toMatchObject([
    { localId: ids[0], content: '丙' },
    { localId: ids[1], content: '乙' },
  ])
})

test.each(['local-new', 'known'])('the marks of the note %s go when it goes for good', async (noteId) => {
  await notes.createNote({ noteId, type: NOTE_TYPE.RECORD, localActionV2: 0, appDel: 1, isDel: 0 })
  const content = { record: { pageList: [{ nimbleItems: [{ index: 0, pageId: 7, content: '甲', updateTime: 1 }] }] } }
  await NimbleService.getInstance().push(...extractNimblesFromContent(content, noteId, NOTE_TYPE.RECORD))
  await notes.removeNote(noteId)
  // the cloud has heard of the deletion
  if (noteId === 'known') await notes.deleteNoteForce(noteId, 'sync')
  expect(NimbleDao.getInstance().getAllInNote(noteId)).toEqual([])
})

test('of two folders that lie in each other, each is deleted alone', async () => {
  const folders = DirService.getInstance()
  for (const [dirId, pid] of [
    ['ring1', 'ring2'],
    ['ring2', 'ring1'],
    ['ring3', 'ring1'],
  ] as const) {
    await folders.createDirByRemote({ dirId, tempId: '', dirName: dirId, pid, isDel: 0 } as NoteFolder)
    await notes.createNote({ noteId: `in-${dirId}`, dir: dirId, localActionV2: 0, appDel: 0, isDel: 0 })
  }
  await folders.recycleFolder('ring1')
  const isRecycled = (dirId: string) => notes.getNoteByNoteId(`in-${dirId}`)?.appDel
  expect(['ring1', 'ring2', 'ring3'].map(isRecycled)).toEqual([1, 0, 1])
})

test('a folder that has got its cloud id is the same folder under its first one', async () => {
  const folders = DirService.getInstance()
  const created = await folders.createLocalDir('乙')
  if (!('data' in created)) throw new Error(created.refused)
  const { tempId } = created.data
  await folders.updateByRomoteId(tempId, { dirId: 'd7' })
  await folders.createLocalDir('子', 'd7')
  const { noteId } = await rich.createNote(0, 'd7', '乙')
  expect(await folders.createLocalDir('子', tempId)).toEqual({ refused: '同名文件夹已存在' })
  expect(await folders.updateSortById('d7', 0, tempId)).toEqual({ refused: '不能移动到自身或子文件夹下' })
  await folders.deleteFolder(tempId)
  expect(notes.getNoteByNoteId(noteId)?.dir).toBe('0')
})

test('a folder that has got its cloud id takes along what a page has since put into its first one', async () => {
  const folders = DirService.getInstance()
  const created = await folders.createLocalDir('丙')
  if (!('data' in created)) throw new Error(created.refused)
  const { tempId } = created.data
  await folders.updateByRomoteId(tempId, { dirId: 'd8' })
  const [made, moved] = [await rich.createNote(0, tempId, '丙'), await rich.createNote(0)]
  await folders.moveNotes([moved.noteId], tempId, '丙')
  await folders.recycleFolder('d8')
  expect([made, moved].map(({ noteId }) => notes.getNoteByNoteId(noteId)?.appDel)).toEqual([1, 1])
})

test('a folder deleted on another device leaves no note behind that only this computer has', async () => {
  const folders = DirService.getInstance()
  const created = await folders.createLocalDir('甲')
  if (!('data' in created)) throw new Error(created.refused)
  const dir = created.data.tempId
  const { noteId } = await rich.createNote(0, dir, '甲')
  await notes.createNote({ noteId: 'known', dir, localActionV2: 0, appDel: 0, isDel: 0 })
  await folders.updateByRomoteId(dir, { isDel: 1 })
  // The cloud itself tells where the other one has gone.
  expect([noteId, 'known'].map((id) => notes.getNoteByNoteId(id)?.dir)).toEqual(['0', dir])
})

test('a text note follows its source: one relation of each sort, and under its new id', async () => {
  const relations = NoteRelationsService.getInstance()
  const sourceId = `star-${NOTE_TYPE.RECORD}`
  const [first, second] = [await rich.createNote(0), await rich.createNote(0)]
  expect(await relations.updateNoteRelations('nobody', first.noteId, 4)).toBe(false)
  await relations.updateNoteRelations(sourceId, first.noteId, 4)
  await relations.updateNoteRelations(sourceId, second.noteId, 4)
  await relations.updateTextNoteId(second.noteId, 'cloud-2')
  await notes.updateNoteId(second.noteId, 'cloud-2')
  expect(relations.getList()).toMatchObject([
    { noteId: sourceId, textNoteId: 'cloud-2', noteType: '2', localAction: 2 },
  ])
  expect(relations.sourceOf(second.noteId)).toEqual({ noteId: sourceId, type: '2', textNoteSource: 4 })
  expect(await relations.relationsOf(sourceId)).toHaveLength(1)
  await notes.recycleNote('cloud-2')
  expect(await relations.relationsOf(sourceId)).toEqual([])
})

test('changes of a sync run wait for one write, which comes before the sync time moves', async () => {
  const onDisk = async () => (await readFile(join(data, 'db.json'), 'utf8')).includes('pulled-99')
  await withLateWrites(async () => {
    for (let place = 0; place < 100; place++) await notes.createNote({ noteId: `pulled-${place}`, localActionV2: 0 })
    expect(await onDisk()).toBe(false)
    await syncTimeService.setNoteSyncTime(99)
  })
  expect(await onDisk()).toBe(true)
  expect(syncTimeService.getNoteSyncTime()).toBe(99)
})

test('a picture of the cloud drive is fetched once; a copy that was cut off blocks one call, not the note', async () => {
  const fetched: string[] = []
  registerNoteHooks({
    async downloadAttach(_noteId, folder, objectName, path) {
      fetched.push(`${folder}/${objectName}`)
      if (objectName === 'gone.png') return false
      await writeFile(path, 'picture')
      return true
    },
  })
  const [one, other] = [await rich.createNote(0), await rich.createNote(0)]
  const res = join(data, one.noteId, 'res')
  await mkdir(res)
  await writeFile(join(res, 'a.png.copying'), '')
  const add = async (noteId: string, name: string) => (await rich.addCloudeFileToNote(noteId, name)).code
  expect([await add(one.noteId, 'a.png'), await add(one.noteId, 'a.png'), await add(other.noteId, 'a.png')]).toEqual([
    1, 0, 0,
  ])
  expect(await add(one.noteId, 'gone.png')).toBe(1)
  expect(await add(one.noteId, '../../db.json')).toBe(1)
  expect(fetched).toEqual(['image/a.png', 'image/gone.png'])
  expect(await readdir(res)).toEqual(['a.png'])
  expect(await rich.getUnsentFiles(one.noteId)).toEqual(new Set(['a.png']))
  await rich.updateImageStatus(one.noteId, 'a.png', true)
  await rich.addChange(one.noteId, '', 'text')
  expect([...(await rich.getUnsentFiles(one.noteId))]).toEqual([expect.stringMatching(/^[0-9a-f]{32}\.txt$/)])
})

test('a tag stays, here and on its notes, when the cloud does not delete it', async () => {
  const tags = TagService.getInstance()
  await tags.createTagByRemote({
    tagId: '12',
    tagName: '云',
    isDel: 0,
    createTime: 1,
    updateTime: 1,
    userId: 'u1',
    localAction: 3,
  })
  await notes.createNote({ noteId: 'tagged', tagIds: '123,12', localActionV2: 0 })
  const tag = tags.getByName('云')
  if (!tag) throw new Error('no tag')
  registerNoteHooks({ delTag: () => Promise.resolve(false) })
  expect([await tags.deleteTag(tag), notes.getNoteByNoteId('tagged')?.tagIds]).toEqual([false, '123,12'])
  registerNoteHooks({ delTag: () => Promise.resolve(true) })
  expect([await tags.deleteTag(tag), notes.getNoteByNoteId('tagged')]).toMatchObject([
    true,
    { tagIds: '123', localActionV2: 0 },
  ])
  expect(tags.getByName('云')).toBeUndefined()
})

test('a note pulled from the cloud keeps the pictures that its text shows, and only what can be read again', async () => {
  const shown = '<img data-mce-jmq-id="a.png" src="x">'
  const picture = { id: 'a.png', objectName: 'a.png', uploaded: false }
  const detail = {
    type: '10',
    content: JSON.stringify({ html: shown, attachments: [picture, { objectName: 'b.png' }] }),
  }
  const { summaryHtml } = await rich.downloadJson(detail, 'pulled')
  expect(summaryHtml).toContain(`src="file://${join(data, 'pulled', 'res', 'a.png')}"`)
  expect(await rich.getNoteDetailById('pulled')).toMatchObject({
    html: shown,
    attachments: [{ ...picture, uploaded: true }],
  })
  const mind = MindNoteService.getInstance()
  const map = (content: string) => mind.downloadJson({ type: '21', content }, 'pulled-map')
  expect(await map('{"src":{"thumbnail.jpeg":"t"}}')).toEqual({ mindThumbnail: 't' })
  await expect(map('{"src"')).rejects.toBeInstanceOf(SyntaxError)
  expect(await mind.getNoteDetailById('pulled-map')).toMatchObject({ content: { src: { 'thumbnail.jpeg': 't' } } })
})
