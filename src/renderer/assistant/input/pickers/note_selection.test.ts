import { expect, test } from 'vitest'
import type { NoteFolder } from '../../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { foundRows, readNoteLibrary, treeRows } from './note_rows.ts'
import { createNoteSelectionModel, folderKey, noteKey, toggleNoteSelection } from './note_selection.ts'

const folder = (dirId: string, pid: string, more: Partial<NoteFolder> = {}) =>
  ({ dirId, tempId: '', pid, dirName: `文件夹${dirId}`, isDel: 0, ...more }) as NoteFolder
const note = (noteId: string, dir: string, more: Partial<StoredNote> = {}) =>
  ({ noteId, noteName: `笔记${noteId}`, dir, dirName: '旧书', type: '10', updateTime: 1, ...more }) as StoredNote

const library = readNoteLibrary(
  [
    note('a', '0'),
    note('b', 'local1'),
    note('c', '3', { updateTime: 9 }),
    note('locked', '3', { isEncrypt: 1 }),
    note('d', 'gone'),
    note('e', '5'),
  ],
  [
    folder('0', '0'),
    folder('10', '0', { tempId: 'local1' }),
    folder('3', 'local1'),
    folder('2', '0'),
    // two that lie in each other
    folder('5', '6'),
    folder('6', '5'),
    folder('7', '0', { isDel: 1 }),
  ],
)

test('the tree holds every folder once, and locked notes nowhere', () => {
  const all = new Set(['0', '10', '3', '2', '5', '6', 'gone'])
  const rows = treeRows(library, all).map(({ name, level }) => '·'.repeat(level) + name)
  expect(rows).toEqual([
    '默认',
    '·笔记a',
    '旧书',
    '·笔记d',
    '文件夹2',
    '文件夹10',
    '·文件夹3',
    '··笔记c',
    '·笔记b',
    '文件夹5',
    '·文件夹6',
    '·笔记e',
  ])
  expect(foundRows(library, '笔记').filter(({ kind }) => kind === 'note')).toHaveLength(5)
  expect(foundRows(library, '笔记c').map(({ name }) => name)).toEqual(['文件夹3', '笔记c'])
})

test('a folder takes along what lies in it, and only that', () => {
  const model = createNoteSelectionModel(library)
  const toggle = (selection: ReadonlySet<string>, key: string, checked = true) =>
    toggleNoteSelection(model, { key, checked, selection })
  const stateOf = (selection: ReadonlySet<string>) => (key: string) => model.getSelectionState(key, selection)

  const one = toggle(new Set(), noteKey('c'))
  const outer = toggle(toggle(one, noteKey('a')), 'folder:local1')
  expect([...outer]).toEqual([noteKey('a'), folderKey('10')])
  expect(['folder:3', 'note:c', 'note:b', 'note:d'].map(stateOf(outer))).toEqual([
    'inherited',
    'inherited',
    'inherited',
    'unchecked',
  ])
  expect(toggle(outer, noteKey('c'))).toEqual(outer)
  expect(['note:c', 'folder:10'].map(stateOf(toggle(outer, folderKey('10'), false)))).toEqual([
    'unchecked',
    'unchecked',
  ])

  const root = toggle(new Set(), folderKey(''))
  expect(['note:a', 'note:b', 'folder:2'].map(stateOf(root))).toEqual(['inherited', 'unchecked', 'unchecked'])
  const ring = toggle(new Set(), folderKey('5'))
  expect(['folder:6', 'note:e'].map(stateOf(ring))).toEqual(['inherited', 'inherited'])
})
