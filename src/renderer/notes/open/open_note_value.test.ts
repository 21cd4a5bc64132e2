import { expect, test } from 'vitest'
import { noteListState } from '../state/list_values.ts'
import { dropNotes, patchNote } from '../state/note_changes.ts'
import { rememberNoteId } from '../state/note_ids.ts'
import { openNoteValue, updateOpenNote } from './open_note_value.ts'

test('list and open note show one record, also under its new id and after it has left the list', () => {
  noteListState.noteList = [{ noteId: 'local1', noteName: '稿' }, { noteId: 'b' }]
  updateOpenNote({ id: 'local1' })
  updateOpenNote({ record: noteListState.noteList[0], detail: { type: '10' } })
  const isListed = () => noteListState.noteList.includes(openNoteValue.record ?? { noteId: '' })
  patchNote('local1', () => ({ isTop: 1 }))
  expect([openNoteValue.record?.isTop, isListed()]).toEqual([1, true])
  rememberNoteId('local1', 'cloud1')
  patchNote('local1', () => ({ noteName: '定稿' }))
  updateOpenNote({ isLocked: true }, 'local1')
  expect(openNoteValue).toMatchObject({ id: 'cloud1', record: { noteId: 'cloud1', noteName: '定稿' }, isLocked: true })
  noteListState.noteList = [{ noteId: 'cloud1', noteName: '定稿' }]
  expect(isListed()).toBe(true)
  dropNotes(['cloud1'])
  patchNote('cloud1', () => ({ noteName: '遗稿' }))
  expect([openNoteValue.record?.noteName, noteListState.noteList]).toEqual(['遗稿', []])
})

test('what is meant for a note that is being read or was left changes nothing; a closed note leaves no lock', () => {
  updateOpenNote({ id: 'a', record: { noteId: 'a' }, isLocked: true })
  updateOpenNote({ id: 'b' })
  for (const noteId of ['a', 'b']) updateOpenNote({ isLocked: false }, noteId)
  expect(openNoteValue.isLocked).toBe(true)
  updateOpenNote({ id: '' })
  expect(openNoteValue).toEqual({
    id: '',
    record: undefined,
    detail: undefined,
    detailTime: 0,
    revision: '',
    isLocked: false,
    isLockedMeanwhile: false,
  })
})
