/** What follows a note to its cloud id, what a pull replaces, and what the user deletes meanwhile. */
import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { TestDevice } from '../../../../../dev/cloud/test_device.ts'
import { holdAnswers } from '../../../testing/hold_answers.ts'
import { startTestCloud } from '../../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../../platform/runtime/user_context.ts')
const data = join(cloud.folder, 'data')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: data })
const { openNoteStores } = await import('../open_note_stores.ts')
const { MindNoteService } = await import('../service/mind_note_service.ts')
const { MindPostionService } = await import('../service/mind_postion_service.ts')
const { NoteListService } = await import('../service/note_list_service.ts')
const { NoteRelationsService } = await import('../service/note_relations_service.ts')
const { RichNoteService } = await import('../service/rich_note_service.ts')
const { registerNoteHooks } = await import('../shared/note_hooks.ts')
const { SyncManager } = await import('../../sync/sync_manager.ts')
const { migrateNoteId } = await import('./id_migration.ts')
const { openNoteSync } = await import('./open_note_sync.ts')

const { userId } = cloud.session
const sync = SyncManager.getInstance()
const notes = NoteListService.getInstance()
const rich = RichNoteService.getInstance()
const relations = NoteRelationsService.getInstance()
const push = (noteId: string) => sync.pushOneNote(notes.getNoteByNoteId(noteId))
const write = (noteId: string, html: string) => rich.saveRichNote(noteId, { html, contentText: html })
const deleteForGood = async (noteId: string) => {
  await notes.recycleNote(noteId)
  await notes.removeNote(noteId)
}
const make = async (html: string) => (await rich.createNote(0, '0', '默认', '新', html, html)).noteId
const inCloud = (noteId: string) =>
  cloud.control.state({ userId })['notes']?.find((note) => (note as { noteId: string }).noteId === noteId)

beforeAll(async () => {
  await mkdir(data, { recursive: true })
  await openNoteStores()
  await openNoteSync()
})
afterEach(() => {
  cloud.control.clearFaults()
  registerNoteHooks({ capture: undefined })
})
afterAll(() => cloud.close())

test('folder, relation and node positions follow a note to its cloud id', async () => {
  const source = (await MindNoteService.getInstance().createMindNote(0)).noteId
  const text = await make('<p>摘要</p>')
  await relations.updateNoteRelations(source, text, 5)
  await MindPostionService.getInstance().updateMindPos({ noteId: source, type: '21', data: { root: [1, 2] } })
  const [{ newId: sourceId }, { newId: textId }] = [await push(source), await push(text)].map(
    (result) => result.data as { newId: string },
  ) as [{ newId: string }, { newId: string }]
  expect([source, sourceId].map((id) => existsSync(join(data, id, 'note_json')))).toEqual([false, true])
  expect(MindPostionService.getInstance().getMindPos(sourceId)).toMatchObject([{ data: { root: [1, 2] } }])
  expect(relations.getTextNoteId(textId)).toMatchObject({ noteId: sourceId, textNoteSource: 5 })
})

test.each([
  ['is removed', false],
  ['stays as a note of its own when the user has worked on it', true],
])('a copy that a pull brought in before the id was known %s', async (_case, isChanged) => {
  const noteId = await make('<p>mine</p>')
  const cloudId = `early-${isChanged}`
  const detail = { type: '10', content: '{"type":"10","html":"<p>pulled</p>"}' }
  const thumbInfo = await rich.downloadJson(detail, cloudId)
  await notes.createNote({ noteId: cloudId, type: '10', isDel: 0, appDel: 0, localActionV2: 0, thumbInfo })
  if (isChanged) await write(cloudId, '<p>worked on</p>')
  const before = notes.getAllList().length
  await migrateNoteId(noteId, cloudId)
  expect((await rich.getNoteDetailById(cloudId))?.html).toBe('<p>mine</p>')
  const texts = await Promise.all(
    notes.getAllList().map(async (note) => (await rich.getNoteDetailById(note.noteId))?.html),
  )
  expect([texts.includes('<p>worked on</p>'), texts.length]).toEqual([isChanged, before - (isChanged ? 0 : 1)])
  // The cloud knows neither of them.
  for (const note of notes.getAllList())
    if (note.noteId === cloudId || note.localActionV2) await notes.deleteNoteForce(note.noteId)
})

test('a note that is deleted during its first upload goes from the cloud too', async () => {
  const noteId = await make('<p>weg</p>')
  const upload = holdAnswers(cloud.control, 'small/parseNoteFileToJmqNoteJson')
  const pushed = push(noteId)
  await upload.asked()
  await deleteForGood(noteId)
  upload.answer()
  const { newId } = (await pushed).data as { newId: string }
  expect(inCloud(newId)).toMatchObject({ isDel: 1 })
  expect(notes.getNoteByNoteId(newId)).toBeUndefined()
})

test('a deletion does not take a text that this computer has never shown', async () => {
  const { newId } = (await push(await make('<p>alt</p>'))).data as { newId: string }
  await deleteForGood(newId)
  const content = { content: '{"type":"10","html":"<p>neu vom Notizbuch</p>"}' }
  cloud.control.changeNote({ userId, noteId: newId, content })
  expect(await sync.syncAllNote()).toBe(true)
  expect([inCloud(newId), (await rich.getNoteDetailById(newId))?.html]).toMatchObject([
    { isDel: 0 },
    '<p>neu vom Notizbuch</p>',
  ])
})

test.each([
  ['a flag', (noteId: string) => notes.updateNoteProp({ noteId, isTop: 1 }), { isTop: 1 }],
  ['a text', (noteId: string) => write(noteId, 'neu'), { summary: 'neu' }],
  ['a deletion', deleteForGood, { isDel: 1 }],
])(
  '%s waits when the cloud does not show the note, and goes up when it never does',
  async (_what, change, expected) => {
    const { newId } = (await push(await make('<p>alt</p>'))).data as { newId: string }
    await change(newId)
    cloud.control.changeNote({ userId, noteId: newId, note: { noteName: 'elsewhere' } })
    cloud.control.fault({ path: 'getNoteDetail', code: 500, count: 9 })
    await push(newId)
    expect(inCloud(newId)).not.toMatchObject(expected)
    await push(newId)
    expect(inCloud(newId)).toMatchObject({ ...expected, noteName: 'elsewhere' })
  },
)

test('a picture that the store refuses goes with the next push, also after another device has changed the note', async () => {
  const name = 'late.png'
  const noteId = await make(`<p><img data-mce-jmq-id="${name}" src="${name}"></p>`)
  await mkdir(join(data, noteId, 'res'), { recursive: true })
  await writeFile(join(data, noteId, 'res', name), 'picture')
  await rich.ensureImageAttachment(noteId, name)
  cloud.control.fault({ path: 'getUploadUrl', code: 500 })
  await sync.syncAllNote()
  const newId = notes.getNoteByNoteId(noteId)?.noteId ?? ''
  cloud.control.changeNote({ userId, noteId: newId, note: { noteName: '改名' } })
  await sync.syncAllNote()
  await notes.updateNoteProp({ noteId: newId, isTop: 1 })
  await push(newId)
  const { data: address } = await new TestDevice(cloud, userId).call('common/common/getDownloadUrl', {
    dir: 'image',
    objectName: name,
  })
  expect(address.code).toBe(true)
})

test('before a pull replaces a text, its present state goes into the history', async () => {
  const { newId } = (await push(await make('<p>gestern</p>'))).data as { newId: string }
  const versions: unknown[] = []
  registerNoteHooks({ capture: (version) => Promise.resolve(versions.push(version)) })
  cloud.control.changeNote({ userId, noteId: newId, content: { content: '{"type":"10","html":"<p>heute</p>"}' } })
  expect(await sync.syncAllNote()).toBe(true)
  expect((await rich.getNoteDetailById(newId))?.html).toBe('<p>heute</p>')
  expect(versions).toMatchObject([
    { noteId: newId, reason: 'pre-sync', payload: { title: '新', html: '<p>gestern</p>' } },
  ])
})
