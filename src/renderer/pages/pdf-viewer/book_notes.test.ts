/*
 * Plays the shelf's part in loading two notes with one picture each, then answers two picture
 * deletions and checks `noteData`. Status 0 takes the picture from its note, status 1 takes the
 * whole note.
 */
import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { loadNotes } from './book_notes.ts'

test('with the last picture goes a note that the core has deleted along with it', async () => {
  const answer = (event: string, data: unknown) =>
    fakeBridge.raise('notify_reader', { event, localId: 'b', res: { code: 200, data } } as never)
  const privateData = { readPage: 3, ulImagePath: ['a.png'] }
  const content = JSON.stringify({ readNoteInfo: JSON.stringify({ privateData }) })
  // Not awaited yet: the promise waits for the list that is raised next, and the listener for it
  // is already in place when the call returns.
  const loaded = loadNotes({ localId: 'b', cloudId: 'c' })
  answer(
    'res_getBookNoteList',
    ['marked', 'bare'].map((noteCloudId) => ({ noteCloudId, noteType: 2, content })),
  )
  await loaded
  answer('res_deleteBookNoteImg', { noteCloudId: 'marked', objectName: 'a.png', status: 0 })
  answer('res_deleteBookNoteImg', { noteCloudId: 'bare', objectName: 'a.png', status: 1 })
  expect(globalThis.noteData).toMatchObject([{ id: 'marked', objectNames: [] }])
})
