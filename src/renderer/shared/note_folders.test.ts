import { expect, test } from 'vitest'
import type { ListedFolder } from '../../base/model/folder_model.ts'
import { buildFolderTree, compareNames, type FolderNode } from './note_folders.ts'

test('names stand as people order them', () => {
  const sorted = ['1a', '2', '010', '10', '_x', 'a', 'b', 'x', '读书', '会议', '会议2', '会议10']
  expect(sorted.toReversed().toSorted(compareNames)).toEqual(sorted)
  expect(compareNames('a', 'A')).toBe(0)
})

test('the tree begins with the default folder and loses none, not even folders that lie in each other', () => {
  const folder = (dirId: string, pid: string, tempId = '') => ({ dirId, tempId, dirName: dirId || tempId, pid })
  const folders = [
    folder('3', '2'),
    folder('0', '0'),
    folder('2', '0'),
    folder('', '3', 'local1'),
    folder('5', 'gone'),
    folder('7', '8'),
    folder('8', '7'),
  ] as ListedFolder[]
  const shape = ({ id, level, children }: FolderNode): unknown => [id, level, ...children.map(shape)]
  expect(buildFolderTree(folders, '').map(shape)).toEqual([
    ['0', 0],
    ['2', 0, ['3', 1, ['local1', 2]]],
    ['5', 0],
    ['7', 0],
    ['8', 0],
  ])
  expect(buildFolderTree([], '').map(({ label, id }) => [label, id])).toEqual([['默认', '']])
})
