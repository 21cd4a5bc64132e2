import 'element-plus/dist/index.css'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, createApp, effectScope, nextTick } from 'vue'
import type { MenuItem } from '../../../base/bridge_types.ts'
import type { NoteFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import '../../shared/theme/tokens.css'
import { clearPageModel, noteListState } from '../state/note_list_state.ts'
import { folderPath } from './folder_path.ts'
import Recycle from './recycle.vue'
import { useRecycleBin } from './use_recycle_bin.ts'

const note = (noteId: string, updateTime: number, more: Partial<StoredNote> = {}): StoredNote => ({
  noteId,
  noteName: noteId,
  type: '10',
  dir: '0',
  updateTime,
  createTime: updateTime,
  appDel: 1,
  isDel: 0,
  ...more,
})

let recycled: StoredNote[] = []
/** Notes that the core refuses to touch. */
let refused: string[] = []
let app: App | undefined
const menus: MenuItem[][] = []

const names = () => [...document.querySelectorAll('.recycle-row .name')].map((name) => name.textContent)
const row = (name: string) =>
  [...document.querySelectorAll<HTMLElement>('.recycle-row')].find(
    (one) => one.querySelector('.name')?.textContent === name,
  )
const actions = () => document.querySelector('.recycle__actions')
const button = (name: string) => userEvent.click(page.getByRole('button', { name, exact: true }))
const count = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).length
const shows = (expected: string[]) => vi.waitFor(() => expect(names()).toEqual(expected))
const notice = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible()

function takeOut({ noteId }: { noteId: string }) {
  const ids = noteId.split(',')
  recycled = recycled.filter((one) => !ids.includes(one.noteId) || refused.includes(one.noteId))
  if (ids.some((id) => refused.includes(id))) return { code: 500, msg: '稍后再试' }
  return { code: 200, msg: '' }
}

async function open(notes: StoredNote[]) {
  recycled = notes
  app = createApp(Recycle).use(svgIconPlugin)
  const host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'display: flex; height: 600px'
  app.mount(host)
  await vi.waitFor(() => expect(names().length).toBeGreaterThan(0))
}

beforeEach(() => {
  fakeBridge.reset()
  refused = []
  menus.length = 0
  Object.assign(globalThis, { main: { ...main, contextMenu: (entries: MenuItem[]) => menus.push(entries) } })
  clearPageModel('recycle')
  fakeBridge.onCore('/recycle/listInRecycle', () => structuredClone(recycled))
  fakeBridge.onCore('/recycle/recoverNote', takeOut)
  fakeBridge.onCore('/recycle/removeNote', takeOut)
  fakeBridge.onCore('/list/list', () => [])
  fakeBridge.onCore('/dir/list', () => [])
  fakeBridge.onCore('/dir/listAll', () => [])
})
afterEach(() => {
  app?.unmount()
  document.body.replaceChildren()
})

test('the last changed come first below the flagged ones; a title turns the order round', async () => {
  await open([note('a', 1), note('b', 3), note('flagged', 2, { isTop: 1 })])
  expect(names()).toEqual(['flagged', 'b', 'a'])
  await button('修改')
  await vi.waitFor(() => expect(names()).toEqual(['flagged', 'a', 'b']))
  await button('创建')
  await vi.waitFor(() => expect(names()).toEqual(['flagged', 'b', 'a']))
})

test('Ctrl+A chooses all notes, and no words', async () => {
  await open([note('a', 1), note('b', 2)])
  const notice = document.body.appendChild(document.createElement('p'))
  onTestFinished(() => notice.remove())
  notice.textContent = '已还原'
  await userEvent.click(row('a')?.querySelector('.el-checkbox') as Element)
  await userEvent.keyboard('{Control>}a{/Control}')
  await expect.poll(() => document.querySelectorAll('[role=row][aria-selected=true]').length).toBe(2)
  expect(String(getSelection())).toBe('')
})

test('a filter lets go of what it hides, and the last one takes the actions along', async () => {
  await open([note('a', 3), note('b', 2), note('map', 1, { type: '21' })])
  row('b')?.click()
  await nextTick()
  row('map')?.click()
  await nextTick()
  expect(noteListState.checkedNoteIds).toEqual(['map'])
  const choose = async (type: string) => {
    await userEvent.click(page.getByRole('button', { name: /^类型：/ }))
    await userEvent.click(page.getByRole('menuitem', { name: type }))
  }
  await choose('思维导图')
  await shows(['map'])
  expect(actions()).not.toBeNull()
  await choose('写作')
  await notice('暂无笔记')
  expect(actions()).toBeNull()
  expect(noteListState.checkedNoteIds).toEqual([])
  await choose('所有类型')
  await shows(['a', 'b', 'map'])
  expect(document.querySelector('.recycle-row.is-checked')).toBeNull()
})

test('five hundred notes come back with one reload, and what is refused stays', async () => {
  recycled = Array.from({ length: 501 }, (_, place) => note(`n${place}`, place))
  refused = ['n7']
  const scope = effectScope()
  const bin = scope.run(useRecycleBin)
  if (!bin) throw new Error('the bin did not open')
  await vi.waitFor(() => expect(bin.view.value.length).toBe(501))
  for (const one of bin.view.value) if (one.noteId !== 'n0') bin.toggle(one)
  const reloads = () => ['/recycle/listInRecycle', '/dir/list', '/list/list'].map(count)
  const before = reloads()
  await bin.restoreSelected()
  expect(bin.view.value.map(({ noteId }) => noteId)).toEqual(['n7', 'n0'])
  expect(reloads().map((now, place) => now - (before[place] ?? 0) <= 2)).toEqual([true, true, true])
  await notice('恢复失败')
  scope.stop()
})

test('the menu brings back the note that it opens on, whichever are chosen', async () => {
  await open([note('a', 2), note('b', 1)])
  await userEvent.keyboard('{Control>}a{/Control}')
  await expect.poll(actions).not.toBeNull()
  row('a')?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))
  menus
    .at(-1)
    ?.find(({ label }) => label === '还原')
    ?.click?.()
  await shows(['b'])
})

test('deleting asks first; what is refused is still there and can be tried again', async () => {
  await open([note('a', 3), note('b', 2), note('c', 1)])
  row('a')?.click()
  await nextTick()
  row('b')?.click()
  await nextTick()
  const removeFromMenuOf = (name: string) => {
    row(name)?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))
    return menus.at(-1)?.find(({ label }) => label === '永久删除')
  }
  // what the menu does not open on stays, chosen or not
  removeFromMenuOf('c')?.click?.()
  await expect.element(page.getByText('确定要将选中的笔记永久删除？')).toBeVisible()
  await button('取消')
  const remove = removeFromMenuOf('a')
  remove?.click?.()
  await expect.element(page.getByText('确定要将选中的 2 篇笔记永久删除？')).toBeVisible()
  await button('取消')
  expect(count('/recycle/removeNote')).toBe(0)
  refused = ['b']
  remove?.click?.()
  await button('确定')
  await notice('删除失败')
  expect(recycled.map(({ noteId }) => noteId)).toEqual(['b', 'c'])
  expect(names()).toContain('b')
  refused = []
  await button('确定')
  await shows(['c'])
  expect(actions()).toBeNull()
  removeFromMenuOf('c')?.click?.()
  recycled = []
  await button('确定')
  await notice('选中的笔记已不在回收站')
  expect(count('/recycle/removeNote')).toBe(4)
})

test('a note that is dropped on the sidebar comes back to that place', async () => {
  const moves: unknown[] = []
  fakeBridge.onCore('/list/move', (params) => {
    moves.push(params)
    return { code: 200, msg: '' }
  })
  await open([note('a', 3), note('b', 2)])
  const dir = { dirId: '', tempId: 'local1', dirName: '廊桥' }
  main.emitEvent('RESTORE_NOTE', JSON.stringify({ note: recycled[0], dir }))
  await shows(['b'])
  await notice('恢复成功')
  expect(moves).toEqual([{ noteId: 'a', dir: 'local1', dirName: '廊桥' }])
})

test.each([
  ['a silent sync', 'sync_done', { msg: '', event: 'notes', source: 'silent' }],
  ['a sync that has failed in part', 'sync_error', { msg: '', event: 'notes', source: 'manual' }],
  ['an outside tool', 'open-model-note-file-changed', { action: 'delete', fileIds: ['new'], timestamp: 0 }],
] as const)('what %s has put there is shown, and keeps the selection', async (_who, event, notice) => {
  await open([note('a', 3), note('b', 2)])
  row('b')?.click()
  await nextTick()
  recycled = [...recycled, note('new', 9)]
  fakeBridge.raiseCore(event, notice as never)
  await shows(['new', 'a', 'b'])
  expect(row('b')?.getAttribute('aria-selected')).toBe('true')
})

test('what could not be read is read as soon as the core answers again', async () => {
  await open([note('a', 3)])
  fakeBridge.onCore('/recycle/listInRecycle', () => ({ code: 500, msg: '稍后再试' }))
  main.emitEvent('CLEAR_RECYCLE')
  await notice('稍后再试')
  expect(names()).toEqual(['a'])
  fakeBridge.onCore('/recycle/listInRecycle', () => [note('b', 1)])
  fakeBridge.raise('bridge:changed', { port: 46588 })
  await shows(['b'])
})

test('a folder is named with those above it, even when they lie in each other', () => {
  const folder = (dirId: string, dirName: string, pid: string) => ({ dirId, tempId: '', dirName, pid }) as NoteFolder
  const folders = [folder('1', 'a &lt; b', '0'), folder('2', 'c', '1'), folder('3', 'd', '4'), folder('4', 'e', '3')]
  expect(['2', '3', '0', 'gone', undefined].map((dir) => folderPath(dir, folders))).toEqual([
    'a < b/c',
    'e/d',
    '默认',
    '默认',
    '默认',
  ])
})

test('the last row stays whole when the text grows', async () => {
  await open([note('a', 2), note('b', 1)])
  document.documentElement.dataset['fontSize'] = 'large'
  const rest = () => {
    const last = row('b')
    const room = last?.parentElement?.parentElement
    return last && room && room.getBoundingClientRect().bottom - last.getBoundingClientRect().bottom
  }
  await vi.waitFor(() => expect(rest()).toBeCloseTo(0))
  delete document.documentElement.dataset['fontSize']
})
