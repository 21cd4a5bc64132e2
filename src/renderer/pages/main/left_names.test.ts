import { afterEach, expect, test } from 'vitest'
import '../../books/folders/book_folder_name_drafts.ts'
import { restoreDrafts } from '../../notes/open/drafts.ts'
import '../../schedule/nimble/nimble_state.ts'
import '../../schedule/things/list_name_drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import './sidebar/folder_name_drafts.ts'
import { folder } from './testing.ts'

const REFUSED = { code: 500, msg: '同名文件夹已存在' }
const kinds = [
  { type: 'folder-name', list: '/dir/list', change: '/dir/rename', record: (name: string) => folder('a', name) },
  {
    type: 'todo-list-name',
    list: '/things/getDirListV2',
    change: '/things/renameDir',
    record: (name: string) => ({ localId: 'a', name }),
  },
  {
    type: 'book-folder-name',
    list: '/book/getDirList',
    change: '/book/renameDir',
    record: (name: string) => ({ localId: 'a', name }),
  },
  {
    type: 'star-words',
    list: '/nimble/list',
    change: '/nimble/update',
    record: (content: string) => ({ localId: 'a', content }),
  },
] as const

afterEach(() => fakeBridge.reset())

test.each(kinds)('a $type that an earlier run has left is sent once, not over a newer one', async (kind) => {
  const { type, list, change, record } = kind
  fakeBridge.onCore('/sync/status', () => ({ triedParts: ['notes', 'things', 'book'] }) as never)
  for (const [name, answer, sent] of [
    ['旧名', undefined, 1],
    ['旧名', REFUSED, 1],
    ['别处的名字', undefined, 0],
  ] as const) {
    fakeBridge.coreCalls.length = 0
    fakeBridge.onCore(list, () => [record(name)] as never)
    fakeBridge.onCore(change, () => answer as never)
    const content = { noteId: 'a', name: '新名', former: ['旧名'] }
    fakeBridge.keptDrafts.set('gone', [{ noteId: `${type}:a`, type, content }])
    await restoreDrafts(async () => undefined)
    await expect.poll(() => [...fakeBridge.keptDrafts.values()]).toEqual([])
    const calls = fakeBridge.coreCalls.filter(({ route }) => route === change)
    expect(calls.map(({ params }) => params['newName'] ?? params['content'])).toEqual(Array(sent).fill('新名'))
  }
})
