import { mkdir, mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { subscribeNoteChanged } from '../events/note_changed.ts'
import { openNoteStores } from '../open_note_stores.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { isdownloadMarked, removedownloadMarked } from '../shared/download_mark.ts'
import { DownloadNoteList } from './download_note_list.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

const data = await mkdtemp(join(tmpdir(), 'note-downloads-'))
Object.assign(UserContext.getInstance(), { userId: 'u1', cachePath: data })
const notes = NoteListService.getInstance()
const NOTES = ['a', 'b', 'c', 'd']

/** What happened, in order: downloads that began, and what the pages heard. */
const steps: string[] = []
let list: DownloadNoteList
/** Ends the download of a note; `false` when files are missing. */
let finish: Record<string, (isComplete: boolean) => void>

beforeAll(async () => {
  await openNoteStores()
  for (const [place, noteId] of NOTES.entries()) {
    await mkdir(join(data, noteId))
    const record = { noteId, type: NOTE_TYPE.RICH, createTime: 9 - place, isDel: 0, appDel: 0, localActionV2: 0 }
    await notes.createNote(record)
  }
})
beforeEach(async () => {
  await Promise.all(NOTES.map((noteId) => removedownloadMarked(noteId)))
  steps.length = 0
  finish = {}
  const downloadAttachments = (noteId: string, draft?: number) => {
    steps.push(`${noteId}${draft ?? ''}`)
    return new Promise<boolean>((resolve, reject) => {
      finish[noteId] = (isComplete) => (noteId === 'b' ? reject(new Error('broken note')) : resolve(isComplete))
    })
  }
  list = new DownloadNoteList((type) => (type === NOTE_TYPE.RICH ? { downloadAttachments } : undefined), {
    send: (event, ...[payload]) => void steps.push(`${event} ${Object.values(payload ?? {}).join()}`),
  })
})
afterAll(() => removeFolder(data))

/** Waits until this is all that has happened. */
const happened = (...expected: string[]) => vi.waitFor(() => expect(steps).toEqual(expected))

test('a batch goes through all notes, says so once, and marks what is complete', async () => {
  const synced: string[] = []
  const stop = subscribeNoteChanged(({ noteId, kind }) => synced.push(`${noteId} ${kind}`))
  const batches = [list.downloadAllNote(false), list.downloadAllNote(true)]
  const begun: string[] = []
  for (const noteId of NOTES) {
    begun.push(noteId)
    await happened(...begun)
    finish[noteId]?.(noteId !== 'c')
  }
  await Promise.all(batches)
  expect(steps).toEqual([...NOTES, 'sync_done 同步完成'])
  expect([NOTES.filter((noteId) => isdownloadMarked(noteId)), synced]).toEqual([
    ['a', 'd'],
    ['a synced', 'd synced'],
  ])
  stop()
})

test('a note that somebody opens does not wait for the one under way, nor for the rest', async () => {
  const batch = list.downloadAllNote(false)
  await happened('a')
  const opened = [list.downloadNote(NOTE_TYPE.RICH, 'c', 2), list.downloadNote(NOTE_TYPE.RICH, 'd', 2)]
  await happened('a', 'd2', 'c2')
  finish['d']?.(true)
  await happened('a', 'd2', 'c2', 'note_downloaded d')
  finish['a']?.(true)
  finish['c']?.(false)
  await happened('a', 'd2', 'c2', 'note_downloaded d', 'note_downloaded c', 'b')
  finish['b']?.(true)
  await Promise.all([batch, ...opened])
  expect(steps.splice(0).at(-1)).toBe('sync_done 同步完成')
  await list.downloadNote(NOTE_TYPE.RICH, 'd', 0)
  await list.downloadNote('no kind', 'c', 0)
  expect(steps).toEqual(['note_downloaded d', 'note_downloaded c'])
  expect(isdownloadMarked('c')).toBe(false)
  // whoever waits for a note that fails goes on as well
  const failing = list.downloadNote(NOTE_TYPE.RICH, 'b', 0)
  await vi.waitFor(() => expect(steps.at(-1)).toBe('b0'))
  finish['b']?.(true)
  await failing
  expect(steps.at(-1)).toBe('note_downloaded b')
})

test('files of a note that a pull has changed meanwhile do not count as complete', async () => {
  const download = list.downloadNote(NOTE_TYPE.RICH, 'a', 0)
  await happened('a0')
  await notes.updateNote({ noteId: 'a', syntime: 5 })
  finish['a']?.(true)
  await download
  expect(isdownloadMarked('a')).toBe(false)
})
