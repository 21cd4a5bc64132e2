import { beforeEach, expect, test } from 'vitest'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import { noteFolders } from '../note_folders.ts'
import { useFolderMove } from './use_folder_move.ts'

const folder = (dirId: string, dirName: string, pid = '0') => ({ dirId, tempId: '', dirName, pid, length: 0 })

let asked: unknown[][]
let answers: Record<string, object>

beforeEach(() => {
  asked = []
  answers = {}
  noteFolders.folderList = [folder('0', '默认'), folder('1', '会议'), folder('2', '读书')] as ListedFolder[]
  document.body.replaceChildren()
})

function openMove() {
  const call =
    (name: string, success: (...args: string[]) => object) =>
    async (...args: string[]) => {
      asked.push([name, ...args])
      return { code: 200, msg: '', ...success(...args), ...answers[args[0] ?? ''] }
    }
  const move = useFolderMove({
    createDir: call('createDir', (dirName, pid) => ({ data: folder('9', dirName ?? '', pid) })),
    moveFolder: call('moveFolder', () => ({})),
  } as unknown as Parameters<typeof useFolderMove>[0])
  move.open()
  return move
}

const labels = (move: ReturnType<typeof openMove>) => move.state.tree.map(({ label }) => label)
const notices = () => document.body.textContent ?? ''

test('a new folder is made in the chosen one and can be moved into', async () => {
  const move = openMove()
  move.state.chosen = move.state.tree[1]
  expect(move.addFolder()).toBe(true)
  const node = move.state.tree[1]?.children[0]
  if (!node) throw new Error('no new folder')
  expect(await move.move('n1', [])).toBe(false)
  await move.nameFolder(node, ' 古籍 ')
  move.state.chosen = node
  expect(await move.move('n1', [])).toBe(true)
  expect(asked).toEqual([
    ['createDir', '古籍', '2'],
    ['moveFolder', 'n1', '9', '古籍'],
  ])
  expect(noteFolders.folderList[1]?.dirName).toBe('古籍')
})

test.each([
  ['a forbidden character', 'a:b', '文件名不能包含', 0],
  ['no name', ' ', '名字不能为空', 0],
  ['a refusal of the core', '会议', '同名文件夹已存在', 1],
])('%s takes the new folder out of the tree', async (_case, name, notice, calls) => {
  answers['会议'] = { code: 500, msg: '同名文件夹已存在' }
  const move = openMove()
  move.addFolder()
  const node = move.state.tree[1]
  if (!node) throw new Error('no new folder')
  move.checkTyping(name)
  await move.nameFolder(node, name)
  expect(labels(move)).toEqual(['默认', '读书', '会议'])
  expect([asked.length, move.state.newFolderId]).toEqual([calls, ''])
  expect(notices()).toContain(notice)
})

test('notes that did not move are counted, the others have moved', async () => {
  answers['n1,n2,n3'] = answers.n2 = { code: 500, msg: '' }
  const move = openMove()
  move.state.chosen = move.state.tree[0]
  expect(await move.move(undefined, ['n1', 'n2', 'n3'])).toBe(true)
  expect(asked.map(([, id, dir]) => [id, dir])).toEqual([
    ['n1,n2,n3', '0'],
    ['n1', '0'],
    ['n2', '0'],
    ['n3', '0'],
  ])
  expect(notices()).toContain('1 篇笔记没有移动')
})
