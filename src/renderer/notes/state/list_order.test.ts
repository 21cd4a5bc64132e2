import { beforeEach, expect, test } from 'vitest'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { updateOpenNote } from '../open/open_note_value.ts'
import { filterAndSortNotes, filteredNoteList, folderNameOf, isAllNotes, isFolderSection } from './list_order.ts'
import { noteListState, updateListNoteType, updateListSortOrder, updateListSortType } from './list_values.ts'
import { changePageModel, clearPageModel } from './sections.ts'
import { selectNote } from './selection.ts'

const note = (noteId: string, createTime: number, updateTime: number, more: Partial<StoredNote> = {}): StoredNote => ({
  noteId,
  noteName: noteId,
  createTime,
  updateTime,
  type: '10',
  dir: '0',
  ...more,
})
const NOTES = [
  note('a', 1, 9),
  note('b', 2, 5, { isTop: 1, dir: 'd1' }),
  note('c', 3, 7, { isEncrypt: 1, type: '21', dir: 'd1' }),
  note('d', 4, 6, { dir: 'local1', isTop: 1 }),
]
const FOLDER = { dirId: 'd1', tempId: 'local1', dirName: '廊桥' } as ListedFolder
const shown = () => filteredNoteList.value.map(({ noteId }) => noteId).join('')

beforeEach(() => {
  updateOpenNote({ id: '' })
  Object.assign(noteListState, { noteList: NOTES, checkedNoteIds: [], rangeAnchorIndex: -1 })
  updateListSortType(2)
  updateListSortOrder(1)
  updateListNoteType(0)
  changePageModel('notes')
})

test.each([
  ['all notes mix the flagged ones in', 'notes', 2, 1, 0, 'acdb'],
  ['oldest first', 'notes', 2, 0, 0, 'bdca'],
  ['by creation', 'notes', 1, 1, 0, 'dcba'],
  ['by name, last first', 'notes', 0, 1, 0, 'dcba'],
  ['flagged notes', 'star', 2, 1, 0, 'db'],
  ['encrypted notes', 'encrypt', 2, 1, 0, 'c'],
  ['a folder under both of its ids, the flagged first also when the oldest are', 'folder', 2, 0, 0, 'bdc'],
  ['one kind of a folder', 'folder', 2, 1, 21, 'c'],
  ['only flagged ones', 'notes', 2, 1, -1, 'db'],
  ['only encrypted ones', 'notes', 2, 1, -2, 'c'],
] as const)('%s', (_case, section, type, order, noteType, expected) => {
  changePageModel(section, FOLDER)
  updateListSortType(type)
  updateListSortOrder(order)
  updateListNoteType(noteType)
  expect(shown()).toBe(expected)
})

test('the default folder shows the notes whose folder is gone, and they no longer name that', () => {
  const first = { ...FOLDER, dirId: '0', tempId: '0' }
  const named = note('n', 1, 1, { dir: 'd1', dirName: FOLDER.dirName })
  noteListState.folderList = [first, FOLDER]
  changePageModel('folder', first)
  expect([shown(), folderNameOf(named)]).toEqual(['a', '廊桥'])
  noteListState.folderList = [first]
  expect([shown(), folderNameOf(named)]).toEqual(['dbac', ''])
})

test('a starting window shows the notes of the last folder before it knows the folders', () => {
  changePageModel('folder', FOLDER)
  clearPageModel()
  expect([shown(), isFolderSection(), isAllNotes()]).toEqual(['bc', true, false])
  changePageModel('notes')
  clearPageModel()
  expect([shown(), isFolderSection(), isAllNotes()]).toEqual(['acdb', false, true])
})

test('other lists bring their own settings, and equal notes keep their order', () => {
  const sorted = filterAndSortNotes([note('x', 1, 1), note('y', 1, 1), note('z', 2, 1)], { sortType: 1, sortOrder: 1 })
  expect(sorted.map(({ noteId }) => noteId).join('')).toBe('zxy')
})

const plain = { shiftKey: false, ctrlKey: false, metaKey: false }
const ctrl = { ...plain, ctrlKey: true }
const shift = { ...plain, shiftKey: true }
test.each([
  ['a click checks one', '', [['c', plain]], 'c'],
  ['Ctrl adds to the open note', 'a', [['c', ctrl]], 'ac'],
  [
    'Ctrl takes away again',
    '',
    [
      ['a', ctrl],
      ['b', ctrl],
      ['a', ctrl],
    ],
    'b',
  ],
  [
    'Shift checks all between, in the order of the list',
    '',
    [
      ['b', plain],
      ['c', shift],
    ],
    'cdb',
  ],
  [
    'Shift on the last checked note checks it once',
    '',
    [
      ['d', plain],
      ['d', shift],
    ],
    'd',
  ],
] as const)('%s', (_case, openId, clicks, expected) => {
  updateOpenNote({ id: openId })
  for (const [id, click] of clicks) {
    const found = NOTES.find(({ noteId }) => noteId === id)
    if (found) selectNote(found, click)
  }
  expect(noteListState.checkedNoteIds.join('')).toBe(expected)
})
