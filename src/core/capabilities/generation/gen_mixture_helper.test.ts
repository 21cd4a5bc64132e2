/** The cloud reads pages of a mixture note that nobody has read yet. */
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../base/constants.ts'
import type { MixtureNoteContent } from '../../../base/model/mixture_note_model.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'
import type { Wait } from './cloud_task.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../platform/runtime/user_context.ts')
const data = join(cloud.folder, 'data')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: data })
const { openNoteStores } = await import('../../domains/note/open_note_stores.ts')
const { openNoteSync } = await import('../../domains/note/sync/open_note_sync.ts')
const { NoteListService } = await import('../../domains/note/service/note_list_service.ts')
const { MixtureNoteService } = await import('../../domains/note/service/mixture_note_service.ts')
const { SyncManager } = await import('../../domains/sync/sync_manager.ts')
const { cancelOcrTask, mixtureOcrResult } = await import('./gen_mixture_helper.ts')

const { userId } = cloud.session
const ROLE = 'hw_total_trans_json_quillet.json'
let noteId: string

beforeAll(async () => {
  await mkdir(data, { recursive: true })
  await openNoteStores()
  await openNoteSync()
  await cloud.control.seedSample({ userId })
  await SyncManager.getInstance().syncAllNote()
  noteId =
    NoteListService.getInstance()
      .getAllList()
      .find(({ type }) => type === NOTE_TYPE.MIXTURE)?.noteId ?? ''
})
afterAll(() => cloud.close())
beforeEach(() => cloud.control.clearRequests())

async function pages() {
  const note = await MixtureNoteService.getInstance().getNoteDetailById(noteId)
  return (note?.content as MixtureNoteContent | undefined)?.pages ?? []
}
const submitted = () => cloud.control.requests({ path: 'share/ocrMixNote' }).map(({ fields }) => fields['pages'])

test('a cancel during the wait writes nothing', async () => {
  const pause: Wait = async (_ms, signal) => {
    cancelOcrTask(noteId)
    signal.throwIfAborted()
  }
  await mixtureOcrResult(noteId, true, '', { pause })
  expect(cloud.control.requests({ path: 'getOcrMixNoteResult' })).toEqual([])
  expect((await pages()).flatMap(({ hwSrc }) => hwSrc[ROLE] ?? [])).toEqual([])
})

test('pages are asked for until they are read, and their words are stored with them', async () => {
  const all = (await pages()).map((_page, place) => place).join(',')
  const waits: number[] = []
  const pause: Wait = async (ms) => void waits.push(ms)
  cloud.control.fault({ path: 'share/ocrMixNote', data: { status: 0 } })
  cloud.control.fault({ path: 'getOcrMixNoteResult', data: { status: 0 }, count: 2 })
  await mixtureOcrResult(noteId, true, '', { pause })
  expect([submitted(), waits]).toEqual([[all], [8000 * all.split(',').length, 5000, 5000]])
  const [first] = await pages()
  expect(await readFile(join(data, noteId, 'res', first?.hwSrc[ROLE] ?? ''), 'utf8')).toMatch(/\p{Script=Han}/u)
})
