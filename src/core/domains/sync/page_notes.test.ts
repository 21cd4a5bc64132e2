/** The notebook's own kinds of notes on their way here and back, as a whole account has them. */
import { existsSync } from 'node:fs'
import { mkdir, readFile, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../platform/runtime/user_context.ts')
const data = join(cloud.folder, 'data')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: data })
const { openNoteStores } = await import('../note/open_note_stores.ts')
const { getNoteService } = await import('../note/service/note_kinds.ts')
const { NoteListService } = await import('../note/service/note_list_service.ts')
const { isdownloadMarked } = await import('../note/shared/download_mark.ts')
const { getSyncNoteHelper } = await import('../note/sync/note_helper/get_sync_note_helper.ts')
const { openNoteSync } = await import('../note/sync/open_note_sync.ts')
const { SyncManager } = await import('./sync_manager.ts')

const { userId } = cloud.session
const sync = SyncManager.getInstance()
const notes = NoteListService.getInstance()
const PAGE_KINDS: readonly (string | undefined)[] = [NOTE_TYPE.COMPLEX, NOTE_TYPE.RECORD, NOTE_TYPE.MIXTURE]

beforeAll(async () => {
  await mkdir(data, { recursive: true })
  await openNoteStores()
  await openNoteSync()
  await cloud.control.seedSample({ userId })
  await sync.syncAllNote()
}, 30_000)
afterAll(() => cloud.close())

const find = (noteName: string) => {
  const note = notes.getAllList().find((one) => one.noteName === noteName)
  if (!note?.type) throw new Error(`no note ${noteName}`)
  return { ...note, type: note.type }
}
const fileOf = (noteId: string, name = '') => join(data, noteId, 'res', name)
// oxlint-disable-next-line typescript/no-explicit-any -- tests read what they expect
const contentOf = async (noteId: string): Promise<any> => (await getNoteService()?.getNoteDetailById(noteId))?.content
const objects = () => JSON.stringify(cloud.control.state({ userId })['objects'])

test('every file that a page note names is here after its download, and the note says so', async () => {
  const pageNotes = notes.getRecentList().filter((note) => PAGE_KINDS.includes(note.type))
  expect(pageNotes.length).toBeGreaterThan(6)
  for (const { noteId, type = '' } of pageNotes) {
    expect(isdownloadMarked(noteId)).toBe(false)
    await sync.downloadNoteAll(type, noteId)
    expect(isdownloadMarked(noteId)).toBe(true)
    const content = JSON.stringify(await contentOf(noteId))
    const named = [...content.matchAll(/"([^"]+\.(?:png|jpe?g|json|txt|opus|bin))"(?!:)/g)].map(([, name]) => name)
    const here = await readdir(fileOf(noteId))
    expect(named.filter((name) => name && !here.includes(name))).toEqual([])
  }
})
