/** Two computers of one account against a cloud that fails. */
import { readFile, rm, writeFile } from 'node:fs/promises'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { startCloud } from '../../../../dev/cloud/cloud.ts'
import { RANDOM_WALK } from '../../../../dev/time_limits.ts'
import { NOTE_TYPE, STALE_REVISION } from '../../../base/constants.ts'
import type { SyncNotice } from '../../../base/core_events.ts'
import { cutShort } from '../../testing/disk_faults.ts'
import { holdAnswers } from '../../testing/hold_answers.ts'
import { runRandomSync } from '../../testing/random_sync.ts'
import { SyncDevice } from '../../testing/sync_device.ts'

const UPLOAD = 'small/parseNoteFileToJmqNoteJson'
const fresh = Number(process.env['VITE_FRESH_SEED'])

/** The first ones have found a fault each. `npx node dev/bench/walks.ts sync FIRST COUNT maps twins damage notebook` tries more like the last. */
describe.concurrent('whatever is cut off, both computers agree in the end and no text or name is gone', () => {
  test.each([235, 241, 355, 552, 625, 635, fresh])('seed %i', RANDOM_WALK, async (seed) => {
    const { faults, isSettled, story } = await runRandomSync(
      seed,
      seed === fresh ? ['maps', 'twins', 'damage', 'notebook'] : [],
    )
    expect({ faults, isSettled }, story.join('\n')).toEqual({ faults: [], isSettled: true })
  })
})

describe('step by step', () => {
  let [here, there]: SyncDevice[] = []
  const devices = () => {
    if (!here || !there) throw new Error('no devices')
    return { here, there }
  }
  const open = async () => {
    const cloud = await startCloud()
    const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
    ;[here, there] = await Promise.all([SyncDevice.open(cloud, userId), SyncDevice.open(cloud, userId)])
    return { cloud, userId }
  }
  let opened: ReturnType<typeof open>
  beforeEach(async () => {
    await (opened = open())
  })
  afterEach(async () => {
    await Promise.all([here?.close(), there?.close()])
    await (await opened).cloud.close()
  })

  /** The cloud's id of a new note that both computers have. */
  async function syncedNote(): Promise<string> {
    const { here, there } = devices()
    const localId = await here.create('<p>一</p>', '周一')
    await here.sync()
    await there.sync()
    return (await here.ask('/note/getRealId', { noteId: localId })).noteId
  }

  /** A note with one text here, which the cloud has, and another there. */
  async function noteWithTwoTexts(): Promise<string> {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await here.write(noteId, '<p>here</p>')
    await there.write(noteId, '<p>there</p>')
    await here.sync()
    return noteId
  }

  /** A note that lies in the recycle bin here, while the other computer has emptied its own. */
  async function emptiedElsewhere(): Promise<string> {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await here.ask('/recycle/recycleNote', { noteId })
    await here.sync()
    await there.sync()
    await there.ask('/recycle/removeAllNote')
    await there.sync()
    return noteId
  }

  test('a folder tree and its notes made offline arrive with their parents; a page keeps working with first ids', async () => {
    const { here, there } = devices()
    const outer = await here.ask('/dir/create', { dirName: '工作', pid: '0' })
    const inner = await here.ask('/dir/create', { dirName: '周报', pid: outer.tempId })
    const localId = await here.create('<p>一</p>', '周一', { dirId: inner.tempId, dirName: '周报' })
    expect((await here.sync()).lastSyncSucceeded).toBe(true)
    expect(here.core.events.filter(({ event }) => event === 'sync_new_dir')).toHaveLength(2)
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    const changed = await here.core.waitFor('note-changed', ({ kind }) => kind === 'id-changed')
    expect(changed).toMatchObject({ noteId, previousNoteId: localId })

    await here.crash()
    await here.write(localId, '<p>二</p>')
    const saved = await here.core.waitFor('note-changed', ({ kind }) => kind === 'content-saved')
    expect([saved.noteId, saved.record?.noteId]).toEqual([noteId, noteId])
    await here.sync()
    await there.sync()
    const [note] = await there.notes()
    const folders = await there.folders()
    const folder = folders.find((one) => one.dirId === note?.dir)
    expect([note?.noteId, folder?.dirName]).toEqual([noteId, '周报'])
    expect(folders.find((one) => one.dirId === folder?.pid)?.dirName).toBe('工作')
    expect(await there.textOf(noteId)).toBe('<p>二</p>')
  })

  test('a note that is restored while its deletion goes up has its folder on the other computer, too', async () => {
    const { cloud } = await opened
    const { here, there } = devices()
    const folder = await here.ask('/dir/create', { dirName: '工作', pid: '0' })
    const localId = await here.create('<p>一</p>', '周一', { dirId: folder.tempId, dirName: '工作' })
    await here.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    const { dirId = '' } = (await here.folders()).find(({ dirName }) => dirName === '工作') ?? {}
    await here.ask('/dir/removeToRecycle', { dirId })
    cloud.control.clearRequests()
    cloud.control.fault({ path: 'v2/updateJmqNote', delay: 500 })
    const run = here.sync()
    await expect.poll(() => cloud.control.requests({ path: 'updateDirListNew' })).toHaveLength(1)
    await here.ask('/recycle/recoverNote', { noteId })
    await run
    await there.sync()
    expect((await there.ask('/dir/list')).map(({ dirName }) => dirName)).toContain('工作')
  })

  test('a note that is restored has its folder again, also when another computer has deleted that, too', async () => {
    const { here, there } = devices()
    const { tempId } = await here.ask('/dir/create', { dirName: '工作', pid: '0' })
    const localId = await here.create('<p>一</p>', '周一', { dirId: tempId, dirName: '工作' })
    for (const device of [here, there]) await device.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    const { dirId = '' } = (await here.folders()).find(({ dirName }) => dirName === '工作') ?? {}
    await there.ask('/dir/removeToRecycle', { dirId })
    await there.sync()
    await here.ask('/dir/removeToRecycle', { dirId })
    await here.ask('/recycle/recoverNote', { noteId })
    await here.sync()
    expect((await here.ask('/dir/list')).map(({ dirName }) => dirName)).toContain('工作')
  })

  test('a renamed folder that is deleted while the cloud lists its own stays deleted', async () => {
    const { cloud } = await opened
    const { here, there } = devices()
    await here.ask('/dir/create', { dirName: '工作', pid: '0' })
    await here.sync()
    const { dirId = '' } = (await here.folders()).find(({ dirName }) => dirName === '工作') ?? {}
    await there.sync()
    await there.ask('/dir/rename', { dirId, newName: '计划' })
    await there.sync()
    await here.ask('/dir/rename', { dirId, newName: '周报' })
    const list = holdAnswers(cloud.control, 'getListAllByUserIdPc')
    const run = here.sync()
    await list.asked()
    await here.ask('/dir/delete', { dirId })
    list.answer()
    await run
    expect((await here.ask('/dir/list')).map(({ dirName }) => dirName)).toEqual(['默认'])
  })

  test('a folder that was deleted elsewhere stays deleted when only its neighbour has moved here', async () => {
    const { here, there } = devices()
    for (const dirName of ['工作', '旅行']) await here.ask('/dir/create', { dirName, pid: '0' })
    await here.sync()
    await there.sync()
    const idOf = async (name: string) => (await there.folders()).find(({ dirName }) => dirName === name)?.dirId ?? ''
    await here.ask('/dir/delete', { dirId: await idOf('工作') })
    await here.sync()
    await there.ask('/dir/updateSort', { dirId: await idOf('旅行'), dragEndIdx: 0, pid: '0' })
    for (const device of [there, here]) await device.sync()
    for (const device of [here, there])
      expect((await device.ask('/dir/list')).map(({ dirName }) => dirName).toSorted()).toEqual(['旅行', '默认'])
  })

  test('a note whose folder was deleted elsewhere does not bring that back when it is deleted and restored', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await here.ask('/dir/create', { dirName: '工作', pid: '0' })
    for (const device of [here, there]) await device.sync()
    const { dirId = '' } = (await here.folders()).find(({ dirName }) => dirName === '工作') ?? {}
    await here.ask('/list/move', { noteId, dir: dirId, dirName: '工作' })
    await there.ask('/dir/delete', { dirId })
    for (const device of [there, here]) await device.sync()
    await here.ask('/recycle/recycleNote', { noteId })
    for (const device of [here, there]) await device.sync()
    for (const device of [here, there]) expect(await device.notes()).toMatchObject([{ dir: '0', appDel: 1 }])
    await here.ask('/recycle/recoverNote', { noteId })
    expect((await here.ask('/dir/list')).map(({ dirName }) => dirName)).toEqual(['默认'])
    expect(await here.notes()).toMatchObject([{ dir: '0', appDel: 0 }])
  })

  test('the core tells whether a change waits, until it has reached the cloud', async () => {
    const { here } = devices()
    const { cloud, userId } = await opened
    const waits = () => here.ask('/sync/hasUnsentChanges', {})
    const content = { content: JSON.stringify({ type: '10', html: '<p></p>' }) }
    const fromCloud = () => cloud.control.createNote({ userId, note: { type: '10' }, content }).noteId
    const relation = { noteId: fromCloud(), textNoteId: fromCloud(), textNoteSource: 4 }
    for (const change of [
      () => here.ask('/dir/create', { dirName: '待发', pid: '0' }),
      () => here.create('<p>待发</p>', '待发'),
      () => here.ask('/note/createNoteRelations', relation),
    ]) {
      await change()
      expect(await waits()).toBe(true)
      await here.sync()
      expect(await waits()).toBe(false)
    }
  })

  test('a link that is made while notes are fetched is not replaced by the one that the cloud had before', async () => {
    const { here, there } = devices()
    const { cloud } = await opened
    const relation = { noteId: await syncedNote(), textNoteSource: 4 }
    await there.ask('/note/createNoteRelations', { ...relation, textNoteId: 'older' })
    await there.sync()
    const list = holdAnswers(cloud.control, 'getAllNotePages')
    const run = here.sync()
    await expect.poll(() => cloud.control.requests({ path: 'getNoteRelations' })).toHaveLength(1)
    await here.ask('/note/createNoteRelations', { ...relation, textNoteId: 'newer' })
    list.answer()
    await run
    const stored = await readFile(join(here.core.folders.data, 'note_relations.json'), 'utf8')
    expect(JSON.parse(stored)).toMatchObject({ list: [{ textNoteId: 'newer', localAction: 0 }] })
  })

  test('while the cloud does not show a note, nothing goes up over what others have made of it', async () => {
    const { here, there } = devices()
    const { cloud } = await opened
    const noteId = await syncedNote()
    await here.ask('/list/renameNote', { noteId, noteName: '新名' })
    await here.sync()
    await there.ask('/list/setTop', { noteId })
    cloud.control.fault({ path: 'getNoteDetail', body: '{"code":200}' })
    await there.core.call('/sync/pushOneNote', { noteId })
    for (const device of [there, here]) await device.sync()
    for (const device of [here, there])
      expect(await device.notes()).toMatchObject([{ noteName: '新名', isTop: 1, localActionV2: 0 }])
  })

  test('a flag that is set on one computer takes back nothing that the other one has changed', async () => {
    const { here, there } = devices()
    const localId = await here.createMap('桥', '旧名')
    await here.sync()
    await there.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    const { tempId } = await here.ask('/dir/create', { dirName: '廊桥', pid: '0' })
    await here.ask('/list/renameNote', { noteId, noteName: '新名' })
    await here.ask('/list/move', { noteId, dir: tempId, dirName: '廊桥' })
    await here.sync()
    await there.ask('/list/setTop', { noteId })
    for (const device of [there, here]) await device.sync()
    for (const device of [here, there])
      expect(await device.notes()).toMatchObject([{ noteName: '新名', dirName: '廊桥', isTop: 1, localActionV2: 0 }])

    await here.ask('/recycle/recycleNote', { noteId })
    await here.sync()
    // into the folder where it lies already
    await there.ask('/list/move', { noteId, dir: (await there.notes())[0]?.dir ?? '', dirName: '廊桥' })
    for (const device of [there, here]) await device.sync()
    for (const device of [here, there]) expect(await device.notes()).toMatchObject([{ isTop: 1, appDel: 1 }])
    // its pages may have the note open
    expect(await there.core.waitFor('pull_note_result', ({ type }) => type === 'recycle')).toMatchObject({ noteId })
    await there.writeMap(noteId, '桥，续')
    for (const device of [there, here]) await device.sync()
    for (const device of [here, there]) expect(await device.notes()).toMatchObject([{ appDel: 0 }])
  })

  test('a text that is written on one computer takes back no folder, flag or lock that the other one has set', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    const { tempId } = await here.ask('/dir/create', { dirName: '廊桥', pid: '0' })
    await here.ask('/list/move', { noteId, dir: tempId, dirName: '廊桥' })
    for (const route of ['/list/setTop', '/list/setEncrypt'] as const) await here.ask(route, { noteId })
    await here.sync()
    await there.write(noteId, '<p>二</p>')
    for (const device of [there, here]) await device.sync()
    for (const device of [here, there]) {
      expect(await device.notes()).toMatchObject([{ dirName: '廊桥', isTop: 1, isEncrypt: 1, localActionV2: 0 }])
      expect(await device.textOf(noteId)).toBe('<p>二</p>')
    }

    await there.write(noteId, '<p>三</p>')
    await there.sync()
    const [written] = await there.notes()
    await here.ask('/list/move', { noteId, dir: '0', dirName: '默认' })
    for (const device of [here, there]) await device.sync()
    for (const device of [here, there])
      expect(await device.notes()).toMatchObject([{ dir: '0', updateTime: written?.updateTime }])
  })

  test.each(['write', 'writeMap'] as const)(
    'a new name and what is written elsewhere meet in one note: %s',
    async (write) => {
      const { here, there } = devices()
      const localId = await here[write === 'write' ? 'create' : 'createMap']('一', '旧名')
      for (const device of [here, there]) await device.sync()
      const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
      await here.ask('/list/renameNote', { noteId, noteName: '新名' })
      await there[write](noteId, '二')
      for (const device of [there, here, there]) await device.sync()
      for (const device of [here, there]) {
        expect(await device.notes()).toMatchObject([{ noteId, noteName: '新名', localActionV2: 0 }])
        expect(await device.textOf(noteId)).toContain('二')
      }
    },
  )

  test('a mind map that a pull has replaced refuses the stale save, as every route for a content does', async () => {
    const { here, there } = devices()
    const map = (text: string) => JSON.stringify({ data: { text }, children: [] })
    const made = await here.ask('/note/createMindNote', {})
    await here.ask('/note/saveMindNote', { noteId: made.noteId, mindData: map('first') })
    await here.sync()
    await there.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: made.noteId })
    const read = () => here.ask('/note/getDetail', { noteId })
    const { revision = '' } = await read()
    await there.ask('/list/setTop', { noteId })
    await there.sync()
    await here.sync()
    expect((await read()).revision ?? '').toBe(revision)

    await there.ask('/note/saveMindNote', { noteId, mindData: map('there') })
    await there.sync()
    await here.sync()
    const pulled = await read()
    const texts = { mindData: map('here'), content: '{}', html: '""', data: 'a', pngData: 'a', summary: '' }
    const stale = {
      ...texts,
      noteId,
      revision,
      posData: '{}',
      filename: 'a.txt',
      blockId: 1,
      index: 0,
      pageId: 0,
      pageIds: '0',
      pageState: 0,
    }
    for (const route of [
      '/note/saveEditNote',
      '/note/saveMindNote',
      '/note/saveMindNotePos',
      '/note/saveComplexNote',
      '/note/saveComplexNoteText',
      '/note/saveComplexNoteMind',
      '/note/saveRecordNote',
      '/note/saveRecordContent',
      '/note/saveMixtureNote',
      '/note/saveMixtureRecordNote',
      '/note/saveRichMixtureNote',
      '/note/addMixtureNote',
      '/note/copyMixtureNote',
      '/note/moveMixtureNote',
      '/note/updateMixturePageState',
      '/note/deleteMixtureNote',
      '/note/saveMeetingsummary',
      '/note/addChange',
      '/note-history/restore',
    ] as const)
      expect([route, (await here.core.call(route, stale)).code]).toEqual([route, STALE_REVISION])
    expect(await read()).toEqual(pulled)
    await here.ask('/note/saveMindNote', { noteId, mindData: map('here'), revision: pulled.revision ?? '' })
    await here.ask('/recycle/recycleNote', { noteId })
    await here.sync()
  })

  test('a save that was written on a text which a pull has replaced is refused; a new name replaces none', async () => {
    const { here, there } = devices()
    const localId = await here.create('<p>旧</p>', '迟到')
    await here.sync()
    await there.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    const markNow = async () => (await here.ask('/note/getDetail', { noteId })).revision ?? ''
    const save = async (revision: string) =>
      (await here.core.call('/note/saveRichNote', { noteId, html: '<p>here</p>', contentText: 'here', revision })).code
    const read = await markNow()
    await there.ask('/note/saveRichNoteName', { noteId, noteName: '改名' })
    await there.sync()
    await here.sync()
    expect(await markNow()).toBe(read)

    await there.write(noteId, '<p>there</p>')
    await there.sync()
    await here.sync()
    expect([await save(read), await here.textOf(noteId)]).toEqual([STALE_REVISION, '<p>there</p>'])
    expect(await save(await markNow())).toBe(200)
    await here.ask('/recycle/recycleNote', { noteId })
    await here.sync()
  })

  test.each([
    ['changed on both sides', undefined],
    ['written on while it goes up', {}],
    ['written on after its answer was lost', { cut: 'after' }],
  ] as const)('a text %s is there twice, and the page is told', async (_case, fault) => {
    const { here, there } = devices()
    const noteId = await noteWithTwoTexts()
    const upload = holdAnswers((await opened).cloud.control, UPLOAD, fault)
    there.core.events.length = 0
    const run = there.ask('/sync/pushOneNote', { noteId })
    await upload.asked()
    if (fault && 'cut' in fault) {
      upload.answer()
      await run
    }
    const own = fault ? '<p>there</p><p>more</p>' : '<p>there</p>'
    if (fault) await there.write(noteId, own)
    if (fault) await there.ask('/list/renameNote', { noteId, noteName: '新名' })
    upload.answer()
    await run
    await there.sync()
    const clash = await there.core.waitFor('sync_clash')
    expect(clash.oldNoteId).toBe(noteId)
    await here.sync()
    for (const device of [here, there]) {
      expect([await device.textOf(noteId), await device.textOf(clash.noteId)]).toEqual(['<p>here</p>', own])
      const others = (await device.notes()).filter((note) => note.oldNoteId === noteId)
      const noteName = `${fault ? '新名' : '周一'}（冲突副本，来自 ${hostname()}）`
      expect(others).toMatchObject([{ noteId: clash.noteId, noteName }])
    }
    await here.deleteForGood(clash.noteId)
    await here.sync()
    await there.sync()
  })

  test('a copy keeps what was written in it when its note was deleted, came back, and has another conflict', async () => {
    const { here, there } = devices()
    const noteId = await noteWithTwoTexts()
    await there.sync()
    const copy = (await there.notes()).find((note) => note.oldNoteId === noteId)?.noteId ?? ''
    await there.write(copy, '<p>a day of work</p>')
    await there.sync()
    await there.deleteForGood(noteId)
    const writeHere = async (html: string) => {
      await here.write(noteId, html)
      for (const device of [here, there, there]) await device.sync()
    }
    await writeHere('<p>here, later</p>')
    const { revision = '' } = await there.ask('/note/getDetail', { noteId })
    await writeHere('<p>here, last</p>')
    const late = { noteId, type: NOTE_TYPE.RICH, revision, noteName: '周一' }
    expect((await there.ask('/note/copyForDraft', late)).noteId).not.toBe(copy)
  })

  test('a note that is renamed while the other text of a conflict comes gives that name to the copy', async () => {
    const { here, there } = devices()
    const { control } = (await opened).cloud
    const noteId = await noteWithTwoTexts()
    const upload = holdAnswers(control, UPLOAD)
    const run = there.ask('/sync/pushOneNote', { noteId })
    await upload.asked()
    const detail = holdAnswers(control, 'getNoteDetail')
    upload.answer()
    await detail.asked()
    await there.ask('/list/renameNote', { noteId, noteName: '新名' })
    detail.answer()
    await run
    const copy = (await there.notes()).find((note) => note.oldNoteId === noteId)
    expect(copy).toMatchObject({ noteName: `新名（冲突副本，来自 ${hostname()}）` })
    await there.deleteForGood(copy?.noteId ?? '')
    for (const device of [there, here]) await device.sync()
  })

  test.each([
    ['text', 'create', 'write', ''],
    ['map', 'createMap', 'writeMap', ''],
    ['text whose upload got no answer', 'create', 'write', UPLOAD],
  ] as const)('a %s stays locked when both have written in it', async (_kind, create, write, path) => {
    const { here, there } = devices()
    const localId = await here[create]('一', '周一')
    for (const device of [here, there]) await device.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    await here[write](noteId, 'here')
    await there[write](noteId, 'there')
    await there.ask('/list/setEncrypt', { noteId })
    await here.sync()
    if (path) (await opened).cloud.control.fault({ path, cut: 'after' })
    for (const device of [there, there, here]) await device.sync()
    for (const device of [here, there]) expect((await device.notes()).map(({ isEncrypt }) => isEncrypt)).toEqual([1, 1])
  })

  test('a conflict copy has its mark on both computers, also after a crash before that has gone up', async () => {
    const { here, there } = devices()
    const { control } = (await opened).cloud
    const noteId = await noteWithTwoTexts()
    const upload = holdAnswers(control, UPLOAD)
    const run = there.ask('/sync/pushOneNote', { noteId }).catch(() => undefined) // cut off below
    await upload.asked()
    const original = holdAnswers(control, 'getNoteDetail')
    upload.answer()
    await original.asked()
    const copy = holdAnswers(control, 'getNoteDetail')
    original.answer()
    await copy.asked()
    await there.crash()
    copy.answer()
    await run
    for (const device of [there, here]) await device.sync()
    for (const device of [there, here])
      expect((await device.notes()).map((note) => note.noteName)).toContain(`周一（冲突副本，来自 ${hostname()}）`)
  })

  test.each([
    ['', '<p>here</p>'],
    [', and the other text is written on', '<p>here</p><p>more</p>'],
  ])('both texts of a conflict stay when a full disk keeps it from list and journal%s', async (_case, text) => {
    const { here, there } = devices()
    const noteId = await noteWithTwoTexts()
    const upload = holdAnswers((await opened).cloud.control, UPLOAD)
    const run = there.ask('/sync/pushOneNote', { noteId })
    await upload.asked()
    const paths = ['db.json', 'note_push_journal.jsonl'].map((name) => join(there.core.folders.data, name))
    const before = await Promise.all(paths.map((path) => readFile(path)))
    upload.answer()
    await run
    await there.crash(() => Promise.all(paths.map((path, place) => writeFile(path, before[place] ?? ''))))
    if (text !== '<p>here</p>') await there.write(noteId, text)
    for (const device of [there, here, there]) await device.sync()
    for (const device of [here, there]) {
      const texts = (await device.notes()).map((note) => device.textOf(note.noteId))
      expect((await Promise.all(texts)).toSorted()).toEqual([text, '<p>there</p>'])
    }
  })

  test('a conflict copy keeps the name that it gets elsewhere while its mark goes up', async () => {
    const { here, there } = devices()
    const noteId = await noteWithTwoTexts()
    const mark = holdAnswers((await opened).cloud.control, 'v2/updateJmqNote')
    const run = there.ask('/sync/pushOneNote', { noteId })
    await mark.asked()
    await here.sync()
    const copyOn = async (device: SyncDevice) => (await device.notes()).find((note) => note.oldNoteId === noteId)
    const { noteId: copyId = '' } = (await copyOn(here)) ?? {}
    await here.ask('/list/renameNote', { noteId: copyId, noteName: '那边写的' })
    await here.sync()
    mark.answer()
    await run
    for (const device of [there, here, there]) await device.sync()
    for (const device of [here, there]) expect(await copyOn(device)).toMatchObject({ noteName: '那边写的' })
    await here.deleteForGood(copyId)
    for (const device of [here, there]) await device.sync()
  })

  test('of two names the later one stays, whichever reaches the cloud first', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    for (const [index, order] of [
      [here, there, here],
      [there, here, there],
    ].entries()) {
      await there.ask('/list/renameNote', { noteId, noteName: `早${index}` })
      await here.ask('/list/renameNote', { noteId, noteName: `晚${index}` })
      // Which raises the time of the earlier name.
      await there.ask(index ? '/list/cancelTop' : '/list/setTop', { noteId })
      for (const device of order) await device.sync()
      for (const device of [here, there])
        expect(await device.notes()).toMatchObject([{ noteName: `晚${index}`, localActionV2: 0 }])
    }
  })

  test('what is the same on both sides stays one note, wherever its pictures lie', async () => {
    const { here, there } = devices()
    const text = await syncedNote()
    const mapId = await here.createMap('一', '图')
    await here.sync()
    await there.sync()
    const { noteId: map } = await here.ask('/note/getRealId', { noteId: mapId })
    for (const device of [here, there]) {
      const place = device === here ? 'here' : 'there'
      // the editor numbers the lines of a text that has no numbers
      const line = `<p data-id="${place}">旧版<img data-mce-jmq-id="a.png" src="file:///${place}/a.png"></p>`
      await device.write(text, line)
      await device.writeMap(map, '旧版')
    }
    for (const device of [here, there, here]) await device.sync()
    for (const device of [here, there]) {
      expect((await device.notes()).map((note) => note.noteId).toSorted()).toEqual([text, map].toSorted())
      for (const noteId of [text, map]) expect(await device.textOf(noteId)).toContain('旧版')
    }
    const texts = [`<p>&lt;img src="一.png"&gt;</p>`, `<p>&lt;img src="二.png"&gt;</p>`]
    for (const [place, device] of [here, there].entries()) await device.write(text, texts[place]!)
    for (const device of [here, there, here]) await device.sync()
    const kept = (await here.notes()).filter(({ noteId }) => noteId !== map)
    expect((await Promise.all(kept.map(({ noteId }) => here.textOf(noteId)))).toSorted()).toEqual(texts)
  })

  test('of two maps that go up at the same moment both stay, the earlier as one copy, also when the later is written on', async () => {
    const { here, there } = devices()
    const localId = await here.createMap('桥', '廊桥')
    for (const device of [here, there]) await device.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: localId })
    await here.writeMap(noteId, '桥 here')
    await there.writeMap(noteId, '桥 there')
    const uploads = holdAnswers((await opened).cloud.control, 'note/saveMindNote', { count: 2 })
    const pushes = [here, there].map((device) => device.ask('/sync/pushOneNote', { noteId }))
    await uploads.asked()
    uploads.answer()
    await Promise.all(pushes)
    const sentAt = async (device: SyncDevice) => Number((await device.notes())[0]?.syntime)
    const [later, earlier] = (await sentAt(here)) > (await sentAt(there)) ? [here, there] : [there, here]
    // It has not seen the other one, and goes on.
    await later.writeMap(noteId, `${await later.textOf(noteId)} more`)
    for (const device of [later, earlier, later]) await device.sync()
    const clash = await earlier.core.waitFor('sync_clash')
    expect(clash).toMatchObject({ oldNoteId: noteId, noteName: `廊桥（冲突副本，来自 ${hostname()}）` })
    for (const device of [here, there]) {
      const texts = await Promise.all((await device.notes()).map((note) => device.textOf(note.noteId)))
      const [own, other] = later === here ? ['here', 'there'] : ['there', 'here']
      expect(texts.toSorted()).toEqual([`桥 ${own} more`, `桥 ${other}`].toSorted())
    }

    // What was seen and changed is no conflict, however soon it comes.
    for (const [device, text] of [
      [here, '一'],
      [there, '二'],
      [here, '三'],
    ] as const) {
      await device.writeMap(noteId, text)
      for (const one of [device, here, there]) await one.sync()
    }
    expect(await there.notes()).toHaveLength(2)
  })

  test.each([
    ['the answer to the later one is lost', { cut: 'after' }, undefined],
    ['the disk damages what is known of the earlier one', {}, () => ''],
    ['a full disk keeps the earlier one from list and journal', {}, (before: string) => before],
    ['the later one is deleted for good', {}, 'delete'],
  ] as const)('of two maps that go up at the same moment the earlier one stays when %s', async (_case, fault, next) => {
    const { here, there } = devices()
    const { control } = (await opened).cloud
    const localId = await there.createMap('桥', '廊桥')
    for (const device of [there, here]) await device.sync()
    await here.crash() // makes a backup of the list
    const { noteId } = await there.ask('/note/getRealId', { noteId: localId })
    await here.writeMap(noteId, '一')
    await there.writeMap(noteId, '二')
    const earlier = holdAnswers(control, 'note/saveMindNote')
    const pushes = [here.ask('/sync/pushOneNote', { noteId })]
    await earlier.asked()
    const paths = ['db.json', 'note_push_journal.jsonl'].map((name) => join(here.core.folders.data, name))
    const before = await Promise.all(paths.map((path) => readFile(path, 'utf8')))
    const later = holdAnswers(control, 'note/saveMindNote', fault)
    pushes.push(there.ask('/sync/pushOneNote', { noteId }))
    await later.asked()
    earlier.answer()
    await pushes[0]
    later.answer()
    await pushes[1]
    if (next === 'delete') await there.deleteForGood(noteId)
    else if (next)
      await here.crash(() => Promise.all(paths.map((path, place) => writeFile(path, next(before[place] ?? '')))))
    for (const device of [there, here, here, there]) await device.sync()
    for (const device of [here, there]) {
      const texts = (await device.notes()).map((note) => device.textOf(note.noteId))
      expect((await Promise.all(texts)).toSorted()).toEqual(next === 'delete' ? ['一'] : ['一', '二'])
    }
  })

  test('a picture that the program has drawn of a note gives way to what is written elsewhere', async () => {
    const { here, there } = devices()
    const made = await here.ask('/note/createMixtureNote', { noteName: '页' })
    for (const device of [here, there]) await device.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: made.noteId })
    await there.ask('/note/addMixtureNote', { noteId, index: 0 })
    await there.sync()
    const filePath = join(here.core.folders.cacheRoot, 'page.png')
    await writeFile(filePath, 'drawn')
    await here.ask('/note/saveCaptureMixtureNote', { noteId, index: 0, filePath })
    await here.ask('/list/renameNote', { noteId, noteName: '新名' })
    for (const device of [here, there]) await device.sync()
    for (const device of [here, there]) {
      expect(await device.notes()).toMatchObject([{ noteId, noteName: '新名', localActionV2: 0 }])
      const { note } = await device.ask('/note/getDetail', { noteId })
      expect((note?.content as { pages: unknown[] } | undefined)?.pages).toHaveLength(2)
    }
  })

  test('a picture that the program draws on one computer makes nothing stale that is written on the other one', async () => {
    const { here, there } = devices()
    const made = await here.ask('/note/createMixtureNote', { noteName: '页' })
    for (const device of [here, there]) await device.sync()
    const { noteId } = await here.ask('/note/getRealId', { noteId: made.noteId })
    const revision = async () => (await there.ask('/note/getDetail', { noteId })).revision
    const [filePath, before] = [join(here.core.folders.cacheRoot, 'page.png'), await revision()]
    await writeFile(filePath, 'drawn')
    await here.ask('/note/saveCaptureMixtureNote', { noteId, index: 0, filePath })
    for (const device of [here, there]) await device.sync()
    const { note } = await there.ask('/note/getDetail', { noteId })
    expect(JSON.stringify(note)).toContain('thumbnail.jpeg')
    expect(await revision()).toBe(before)
  })

  test('the pages are asked before every pull that replaces a text, also when none has answered before', async () => {
    const { here } = devices()
    const { cloud, userId } = await opened
    const noteId = await syncedNote()
    here.core.events.length = 0
    for (const isTop of [1, 0]) {
      cloud.control.changeNote({ userId, noteId, note: { isTop } })
      await here.sync()
    }
    await expect.poll(() => here.core.events.filter(({ event }) => event.endsWith('pre_sync_request'))).toHaveLength(2)
    await devices().there.sync()
  })

  test('a text that reaches the cloud just before a deletion that did not know of it comes back', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await here.write(noteId, '<p>newer</p>')
    await there.deleteForGood(noteId)
    const deletion = holdAnswers((await opened).cloud.control, 'deleteNote')
    const run = there.sync()
    await deletion.asked()
    await here.ask('/sync/pushOneNote', { noteId })
    deletion.answer()
    await run
    for (const device of [here, there, here]) await device.sync()
    for (const device of [here, there]) expect(await device.textOf(noteId)).toBe('<p>newer</p>')
  })

  test('whoever writes on in a text whose upload got no answer makes no copy of it', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await there.write(noteId, '<p>一</p>')
    ;(await opened).cloud.control.fault({ path: UPLOAD, cut: 'after' })
    for (const device of [there, here]) await device.sync()
    expect(await here.textOf(noteId)).toBe('<p>一</p>')
    await here.write(noteId, '<p>一二</p>')
    for (const device of [here, there, here]) await device.sync()
    for (const device of [here, there]) {
      expect(await device.notes()).toHaveLength(1)
      expect(await device.textOf(noteId)).toBe('<p>一二</p>')
    }
  })

  test.each([
    ['', 0],
    [', also after its content could not be had', 2],
  ])('a note deleted for good stays deleted when others have saved it without writing%s', async (_case, failures) => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await there.write(noteId, String(await there.textOf(noteId)))
    await there.sync()
    await here.deleteForGood(noteId)
    const { control } = (await opened).cloud
    if (failures) control.fault({ path: 'getNoteDetail', code: 500, count: 40 })
    for (let turn = 0; turn < failures; turn++) await here.sync()
    control.clearFaults()
    for (const device of [here, there]) await device.sync()
    for (const device of [here, there]) expect(await device.notes()).toEqual([])
  })

  test('who writes on in a note that the other computer has put into the recycle bin takes it out again', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await here.ask('/recycle/recycleNote', { noteId })
    await here.sync()
    await there.sync()
    expect((await there.notes()).map((note) => note.appDel)).toEqual([1])
    // a picture was drawn, or a to-do ticked
    await there.write(noteId, String(await there.textOf(noteId)))
    expect((await there.notes()).map((note) => note.appDel)).toEqual([1])

    await there.write(noteId, '<p>一二</p>')
    await there.sync()
    await here.sync()
    for (const device of [here, there]) {
      expect((await device.notes()).map((note) => [note.noteId, note.appDel])).toEqual([[noteId, 0]])
      expect(await device.textOf(noteId)).toBe('<p>一二</p>')
    }
    // what is saved after a deletion on the same computer changes nothing of it
    await there.ask('/recycle/recycleNote', { noteId })
    await there.write(noteId, '<p>一二三</p>')
    expect((await there.notes()).map((note) => note.appDel)).toEqual([1])
  })

  test.each([
    ['', false],
    [', also when the older one is damaged', true],
  ])(
    'a note that goes into the recycle bin offline stays when another computer has sent a newer text before%s',
    async (_case, isDamaged) => {
      const { here, there } = devices()
      const noteId = await syncedNote()
      await here.ask('/recycle/recycleNote', { noteId })
      if (isDamaged) await cutShort(here.core, `${noteId}/note_json`, 0.5)
      await there.write(noteId, '<p>later</p>')
      for (const device of [there, here, there, here]) await device.sync()
      for (const device of [here, there]) {
        expect((await device.notes()).map((note) => note.appDel)).toEqual([0])
        expect(await device.textOf(noteId)).toBe('<p>later</p>')
      }
    },
  )

  test('a note that is restored after another computer has emptied the bin is back on both, and can be deleted again', async () => {
    const { here, there } = devices()
    const noteId = await emptiedElsewhere()
    await here.ask('/recycle/recoverNote', { noteId })
    const { cloud } = await opened
    cloud.control.fault({ path: 'getNoteDetail', code: 500 })
    for (const device of [here, here, there, here]) await device.sync()
    for (const device of [here, there]) {
      expect((await device.notes()).map((note) => [note.noteId, note.appDel])).toEqual([[noteId, 0]])
      expect(await device.textOf(noteId)).toBe('<p>一</p>')
    }
    await here.deleteForGood(noteId)
    for (const device of [here, there, there, here]) await device.sync({ args: [true] })
    expect([await here.notes(), await there.notes()]).toEqual([[], []])
  })

  test('a note that is restored stays when another computer has emptied the bin before, and sends that late', async () => {
    const { here, there } = devices()
    const noteId = await syncedNote()
    await here.ask('/recycle/recycleNote', { noteId })
    for (const device of [here, there]) await device.sync()
    await there.ask('/recycle/removeAllNote')
    await here.ask('/recycle/recoverNote', { noteId })
    for (const device of [here, there, there, here]) await device.sync()
    for (const device of [here, there]) {
      expect((await device.notes()).map((note) => [note.noteId, note.appDel])).toEqual([[noteId, 0]])
      expect(await device.textOf(noteId)).toBe('<p>一</p>')
    }
  })

  test('a note that is deleted elsewhere stays deleted when it only has a flag, or nothing that could go up', async () => {
    const { here } = devices()
    await here.ask('/list/setTop', { noteId: await emptiedElsewhere() })
    await here.sync()
    expect(await here.notes()).toEqual([])

    const empty = await emptiedElsewhere()
    await rm(join(here.core.folders.data, empty), { recursive: true })
    await here.ask('/recycle/recoverNote', { noteId: empty })
    await here.sync()
    expect(await here.notes()).toEqual([])
    expect(await here.core.waitFor('restoration-failed')).toEqual({ noteId: empty })
  })

  test('a note that cannot be fetched comes with a later run, also after a restart', async () => {
    const { here } = devices()
    const { cloud, userId } = await opened
    const content = { content: JSON.stringify({ type: '10', html: '<p>从笔记本来</p>' }) }
    const { noteId } = cloud.control.createNote({ userId, note: { type: '10', noteName: '来' }, content })
    cloud.control.fault({ path: 'getNoteDetail', code: 500 })
    expect(await here.sync()).toMatchObject({ lastSyncSucceeded: false, lastSyncError: '部分同步失败' })
    await here.core.waitFor('sync_error', ({ msg }) => msg === '部分笔记获取超时，请重试')
    await here.crash()
    expect((await here.sync()).lastSyncSucceeded).toBe(true)
    expect(await here.textOf(noteId)).toBe('<p>从笔记本来</p>')
  })

  test.each([
    ['dir/updateDirListNew', '同步异常，上传文件夹信息出错'],
    ['dir/getListAllByUserIdPc', '同步异常，获取文件夹信息出错'],
  ])('a cloud that refuses %s holds up no note, is not called synced, and gets it again', async (path, msg) => {
    const { here, there } = devices()
    const { cloud } = await opened
    const dirName = path.slice(4, 10)
    await syncedNote()
    await there.ask('/dir/create', { dirName, pid: '0' })
    await there.sync()
    await here.ask('/dir/create', { dirName: `${dirName}2`, pid: '0' })
    const noteId = await here.create('<p>走</p>', '走')
    here.core.events.length = 0
    cloud.control.fault({ path, code: 500 })
    expect(await here.sync()).toMatchObject({ lastSyncSucceeded: false, lastSyncError: '部分同步失败' })
    const told = here.core.events.filter(({ event }) => /^sync_(done|error)$/.test(event))
    expect(told.map(({ data }) => (data as SyncNotice).msg)).toEqual([msg, '部分同步失败'])
    expect((await here.ask('/note/getRealId', { noteId })).noteId).not.toBe(noteId)
    expect((await here.sync()).lastSyncSucceeded).toBe(true)
    await there.sync()
    for (const device of [here, there]) {
      const names = (await device.ask('/dir/list')).map((folder) => folder.dirName)
      expect(names).toEqual(expect.arrayContaining([dirName, `${dirName}2`]))
    }
  })

  test('a note that moves to another page of the cloud list while it is read is not left out', async () => {
    const { here } = devices()
    const { cloud, userId } = await opened
    const content = { content: JSON.stringify({ type: '10', html: '<p></p>' }) }
    const [first, second] = ['甲', '乙'].map((noteName) =>
      cloud.control.createNote({ userId, note: { type: '10', noteName }, content }),
    )
    cloud.control.fault({ path: 'getAllNotePages', body: JSON.stringify({ code: 200, data: { pages: 2 } }) })
    cloud.control.fault({ path: 'getAllNoteByPage', body: JSON.stringify({ code: 200, data: [second] }), count: 3 })
    await here.sync()
    await here.sync()
    expect((await here.notes()).map((note) => note.noteId)).toEqual(
      expect.arrayContaining([first?.noteId, second?.noteId]),
    )
  })

  test('a note that changes on a page of the cloud list that has been read comes with the next run', async () => {
    const { here } = devices()
    const { cloud, userId } = await opened
    const content = { content: JSON.stringify({ type: '10', html: '<p></p>' }) }
    const path = 'getAllNoteByPage'
    const made = Array.from({ length: 101 }, () => cloud.control.createNote({ userId, note: { type: '10' }, content }))
    await here.sync()
    cloud.control.clearRequests()
    const gate = Promise.withResolvers<void>()
    cloud.control.fault({ path, count: 2 })
    cloud.control.fault({ path, until: gate.promise })
    const run = here.sync({ args: [true] })
    const asked = () => cloud.control.requests({ path }).map(({ fields }) => fields['page'])
    await expect.poll(() => asked().slice(-2)).toEqual(['1', '2'])
    cloud.control.changeNote({ userId, noteId: made[0]?.noteId ?? '', note: { noteName: '早' } })
    cloud.control.changeNote({ userId, noteId: made[100]?.noteId ?? '', note: { noteName: '晚' } })
    gate.resolve()
    await run
    await here.sync()
    expect((await here.notes()).map((note) => note.noteName)).toEqual(expect.arrayContaining(['早', '晚']))
  })

  test('a refused text is never called synced or shared; after five refusals it waits for a forced run', async () => {
    const { here } = devices()
    const { cloud } = await opened
    const noteId = await syncedNote()
    await here.write(noteId, '<p>新</p>')
    cloud.control.fault({ path: UPLOAD, code: 610102, count: 5 })
    expect((await here.core.call('/sync/shareNote', { noteId })).msg).toBe('笔记上传失败')
    here.core.events.length = 0
    for (let run = 0; run < 5; run++) expect((await here.sync()).lastSyncSucceeded).toBe(false)
    expect(here.core.events.filter(({ event }) => event === 'sync_done')).toEqual([])
    cloud.control.clearRequests()
    const blocked = await here.ask('/sync/pushOneNote', { noteId, silent: '1' })
    expect(blocked).toMatchObject({ code: 0, data: { noteId, blocked: true } })
    expect(cloud.control.requests({ path: UPLOAD })).toEqual([])
    expect((await here.sync({ args: [true] })).lastSyncSucceeded).toBe(true)
    expect(await here.ask('/sync/shareNote', { noteId })).toHaveProperty('restrictedUrl')
  })

  test('an entry that is no record or has no id breaks no run; nothing is stored or deleted for it', async () => {
    const { here } = devices()
    const { cloud } = await opened
    await here.ask('/things/createDir', { dirName: '家务' })
    expect((await here.sync({ event: 'all' })).lastSyncSucceeded).toBe(true)
    const junk = [null, { name: '无主', title: '无主', status: 0, delFlag: 0, isDel: 0, syncTime: 9, synTime: 9 }]
    const lists = {
      'dir/getListAllByUserIdPc': junk,
      getAllNotePages: { pages: 1 },
      getAllNoteByPage: junk,
      getNoteRelations: { list: junk },
      getUserAllSchedule: junk,
      getRepeatScheduleList: junk,
      getReportList: junk,
      getThingsDirList: junk,
      getAllThings: junk,
      getCloudBookGroupList: junk,
      getCloudBookFileList: junk,
    }
    for (const [path, data] of Object.entries(lists))
      cloud.control.fault({ path, body: JSON.stringify({ code: 200, data, sysTime: 9 }), count: 2 })
    cloud.control.clearRequests()
    expect((await here.sync({ event: 'all' })).lastSyncSucceeded).toBe(true)
    expect(cloud.control.requests({ path: 'getAllNotePages' })).toHaveLength(2)
    cloud.control.clearFaults()
    expect(await here.ask('/things/getDirList')).toContainEqual(expect.objectContaining({ name: '家务' }))
    const routes = [
      '/schedule/getScheduleList',
      '/things/listAll',
      '/things/getDirListAll',
      '/book/listAll',
      '/book/getDirListAll',
    ] as const
    for (const route of routes) expect(JSON.stringify(await here.ask(route))).not.toContain('无主')
    expect(JSON.stringify(here.core.events)).not.toContain('无主')
  })

  test('what is written while a change is announced goes up only when both sides have changed the note', async () => {
    const { here, there } = devices()
    const [own, both] = [await syncedNote(), await syncedNote()]
    await here.write(own, '<p>半</p>')
    await here.ask('/sync/pushOneNote', { noteId: own })
    for (const noteId of [own, both]) await here.write(noteId, '<p>半句</p>')
    await there.ask('/list/renameNote', { noteId: both, noteName: '新名' })
    await there.sync()
    await here.sync({ source: 'silent', isAnnounced: true })
    const notes = (await here.notes()).map((note) => [note.noteId, note.noteName, !!note.localActionV2])
    expect(new Set(notes)).toEqual(
      new Set([
        [own, '周一', true],
        [both, '新名', false],
      ]),
    )
  })

  test('a run without changes costs a handful of requests', async () => {
    const { here } = devices()
    const { cloud } = await opened
    await here.sync({ event: 'all' })
    cloud.control.clearRequests()
    await here.sync({ event: 'all' })
    const asked = cloud.control.requests().filter(({ path }) => !path.endsWith('getNoteReadPwd'))
    // The read password is asked for after the run, and makes it twelve.
    expect(asked.length).toBeLessThanOrEqual(11)
  })

  test('a page that asks right after it has started a sync does not hear that it is over', async () => {
    const { here } = devices()
    here.core.events.length = 0
    const list = holdAnswers((await opened).cloud.control, 'getAllNotePages')
    here.core.send('sync_all', { event: 'notes', source: 'manual' })
    here.core.send('check_sync_state')
    await list.asked()
    expect(here.core.events.filter(({ event }) => event === 'sync_done_all')).toEqual([])
    list.answer()
    await here.core.waitFor('sync_done_all')
  })

  test('a page that asks hears that no sync runs; with the setting on, the files of all notes follow', async () => {
    const { here } = devices()
    await here.sync()
    await here.core.waitFor('sync_done_all')
    here.core.events.length = 0
    here.core.send('check_sync_state')
    expect(await here.core.waitFor('sync_done_all')).toEqual({ msg: '同步完成', source: 'manual', isIdle: true })
    await writeFile(join(here.core.folders.cacheRoot, 'autoload_info'), '1')
    await here.sync()
    expect(await here.core.waitFor('sync_done', ({ event }) => !event)).toEqual({ msg: '同步完成' })
  })
})
