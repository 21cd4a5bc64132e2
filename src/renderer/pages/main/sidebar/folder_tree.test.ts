import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import { appEvent } from '../../../../base/event/app_event.ts'
import { getFolderList, handleCollapse, noteListState } from '../../../notes/state/note_list_state.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { endSync } from '../../../shared/sync/sync_action.ts'
import '../../../shared/theme/tokens.css'
import { syncState } from '../../../shared/sync/sync_state.ts'
import { dragOnto } from '../../../shared/testing/drag_onto.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, folder, openMainWindow, shownFolders, shownNotice } from '../testing.ts'

const FOLDERS = [folder('0', '默认'), folder('1', '读书'), folder('2', '古籍', '1'), folder('3', '家里')]
const REFUSED = { code: 500, msg: '同名文件夹已存在', data: undefined }

beforeEach(async () => {
  for (const one of FOLDERS) handleCollapse(one, true)
  await openMainWindow(FOLDERS)
  await vi.waitUntil(() => shownFolders().length === FOLDERS.length)
})
afterEach(closeMainWindow)

const nameBox = () => page.getByPlaceholder('输入文件夹名称')
const heading = () => document.querySelector('.m-note-list-header h1')?.textContent
const chosenRows = () => [...document.querySelectorAll('.sidebar-row.is-current .cut')].map((row) => row.textContent)
const addFolder = () => userEvent.click(page.getByTitle('新建文件夹'))

/** Right-clicks a folder and chooses an item of its menu. */
async function chooseInMenu(name: string, label: string, ...inside: number[]): Promise<void> {
  await userEvent.click(page.getByText(name, { exact: true }), { button: 'right' })
  const menu = fakeBridge.sentOn('bridge:context-menu').at(-1)
  const place = menu?.items.findIndex((item) => item.label?.trim() === label) ?? -1
  if (menu) fakeBridge.raise('bridge:context-menu-choose', { id: menu.id, path: [place, ...inside] })
}

test('a name being typed outlives every reload, and only one is typed at a time', async () => {
  await addFolder()
  await userEvent.keyboard('采')
  // an answer that was on its way when the naming began, and one that comes without being asked for
  core.folders = FOLDERS.slice(0, 2)
  noteListState.folderList = core.folders
  await getFolderList()
  await addFolder()
  main.emitEvent('CREATE_FOLDER')
  await userEvent.keyboard('访')
  expect(document.querySelectorAll('.ai-folder__name')).toHaveLength(1)
  await expect.element(nameBox()).toHaveValue('采访')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(shownFolders()).toEqual(['默认', '采访', '读书']))
})

test('refused changes are told, and the tree shows what is true', async () => {
  fakeBridge.onCore('/dir/create', () => REFUSED)
  fakeBridge.onCore('/dir/rename', () => REFUSED)
  fakeBridge.onCore('/dir/removeToRecycle', () => ({ code: 500, msg: '磁盘已满', data: undefined }))

  await addFolder()
  await userEvent.keyboard('家/{Enter}')
  await expect.element(nameBox()).toHaveFocus()
  await userEvent.keyboard('{Backspace}里{Enter}')
  await vi.waitFor(() => expect(shownNotice()).toBe(REFUSED.msg))
  await expect.element(nameBox()).not.toBeInTheDocument()
  expect(shownFolders()).toHaveLength(4)

  await chooseInMenu('读书', '重命名')
  await userEvent.keyboard('家里{Enter}')
  await vi.waitFor(() => expect(shownFolders()).toEqual(['默认', '读书', '古籍', '家里']))

  // nothing is deleted during a sync, and the window starts with one
  await vi.waitFor(() => expect(syncState.inSync).toBe(true))
  endSync()
  // the reload after a refused deletion may fail as well
  fakeBridge.onCore('/dir/list', () => ({ code: 500, msg: '', data: undefined }))
  await chooseInMenu('读书', '删除')
  await userEvent.click(page.getByRole('button', { name: '删除' }))
  await vi.waitFor(() => expect(shownNotice()).toBe('磁盘已满'))
  expect(shownFolders()).toEqual(['默认', '读书', '古籍', '家里'])
})

test('a new name is on the disk from its first letters until the core has it', async () => {
  const { promise: hangs, resolve } = Promise.withResolvers<true>()
  fakeBridge.onCore('/dir/rename', () => hangs)
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  await chooseInMenu('读书', '重命名')
  await userEvent.keyboard('{End}会')
  const draft = { type: 'folder-name', content: { noteId: '1', name: '读书会', former: ['读书'] } }
  await expect.poll(kept).toMatchObject([draft])
  await userEvent.keyboard('{Enter}')
  await expect.poll(shownFolders).toContain('读书会')
  expect(kept()).toMatchObject([draft])
  resolve(true)
  await expect.poll(kept).toEqual([])
  await chooseInMenu('家里', '重命名')
  await userEvent.keyboard('{End}的')
  await expect.poll(kept).toHaveLength(1)
  await userEvent.keyboard('{Escape}')
  await expect.poll(kept).toEqual([])
})

test('the tree stays where it was scrolled to when the keyboard comes into it', async () => {
  core.folders = Array.from({ length: 100 }, (_, place) => folder(`${place}`, `卷${place}`))
  await getFolderList()
  const tree = document.querySelector<HTMLElement>('.folder-tree')!
  await vi.waitFor(() => expect(tree.scrollHeight).toBeGreaterThan(2000))
  tree.scrollTop = 1600
  await vi.waitFor(() => expect(shownFolders()).not.toContain('卷0'))
  await userEvent.keyboard('{Shift}')
  tree.focus()
  await vi.waitFor(() => expect(document.querySelector('.sidebar-row.is-focused')).not.toBeNull())
  expect(tree.scrollTop).toBe(1600)
})

test('the keyboard is in one row, also above the folder that is shown', async () => {
  core.folders = [folder('0', '默认'), folder('1', '读书'), folder('2', '家里')]
  await getFolderList()
  await userEvent.click(page.getByText('家里'))
  document.querySelector<HTMLElement>('.folder-tree')!.focus()
  await userEvent.keyboard('{ArrowUp}')
  const marked = () =>
    [...document.querySelectorAll('.folder-tree .sidebar-row')].filter(
      (row) => getComputedStyle(row).outlineStyle === 'solid',
    )
  await expect.poll(() => marked().map((row) => row.textContent.trim().slice(0, 2))).toEqual(['读书'])
})

test('a folder that gets its cloud id stays chosen and open, with its folders and notes', async () => {
  core.folders = [folder('0', '默认'), folder('local7', '新书'), folder('8', '草稿', 'local7')]
  await getFolderList()
  await userEvent.click(page.getByText('新书'))
  expect(shownFolders()).toEqual(['默认', '新书', '草稿'])
  noteListState.noteList = [{ noteId: 'n1', dir: 'local7' }]
  fakeBridge.raiseCore('sync_new_dir', { tempId: 'local7', dirId: '70' })
  await vi.waitFor(() => expect(noteListState.currentFolder?.dirId).toBe('70'))
  expect(shownFolders()).toEqual(['默认', '新书', '草稿'])
  expect(document.querySelector('.folder-tree .is-current')?.textContent).toContain('新书')
  expect(noteListState.noteList[0]?.dir).toBe('70')
})

test('notes move where they are dropped; what other programs let go changes nothing', async () => {
  const restored = vi.fn<(payload: unknown) => void>()
  const stopHearing = main.onEvent('RESTORE_NOTE', restored)
  fakeBridge.onCore('/list/move', () => ({ code: 200, msg: '', data: true }))
  const moves = () => fakeBridge.coreCalls.filter(({ route }) => route === '/list/move').map(({ params }) => params)
  const drop = (name: string, data: Record<string, string>) => {
    const dataTransfer = new DataTransfer()
    for (const [type, text] of Object.entries(data)) dataTransfer.setData(type, text)
    page
      .getByRole('navigation')
      .getByText(name)
      .element()
      .dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
  }
  const mark = { 'application/x-strivo-note': '1' }
  for (const data of ['', 'null', '[]', '{"noteId":', '"text"']) drop('家里', { ...mark, data })
  drop('家里', { 'text/plain': 'a', data: '{"noteId":"n1"}' })
  drop('全部', { ...mark, data: '{"noteId":"n1"}' })
  core.notes = ['外婆的酱萝卜', '外婆的泡菜', '修雨棚'].map((noteName, place) => {
    return { noteId: `n${place + 1}`, noteName, type: '10', dir: '0', updateTime: 9 - place }
  })
  for (const record of core.notes)
    fakeBridge.raiseCore('note-changed', { noteId: record.noteId, kind: 'created', source: 'sync', record })
  const dragHome = (name: string) => dragOnto(page.getByText(name), page.getByRole('navigation').getByText('家里'))
  for (const name of ['外婆的酱萝卜', '外婆的泡菜'])
    await userEvent.click(page.getByText(name), { modifiers: ['ControlOrMeta'] })
  // one that is not chosen goes alone, a chosen one takes the others along
  await dragHome('修雨棚')
  await dragHome('外婆的泡菜')
  drop('全部', { ...mark, data: '{"noteId":"n2","appDel":1}' })
  const target = { dir: '3', dirName: '家里' }
  await vi.waitFor(() =>
    expect(moves()).toEqual([
      { noteId: 'n3', ...target },
      { noteId: 'n2,n1', ...target },
    ]),
  )
  expect(restored.mock.calls).toEqual([[JSON.stringify({ note: { noteId: 'n2', appDel: 1 } })]])
  stopHearing()
})

test('a note that a sync brings or takes away is counted at once in its folder', async () => {
  const counts = () => [...document.querySelectorAll('.folder-tree .count')].map((count) => count.textContent)
  const note = { noteId: 'n1', noteName: '副本', type: '10' }
  for (const [dir, expected] of [
    ['1', ['0', '1', '0', '0']],
    ['2', ['0', '0', '1', '0']],
  ] as const) {
    fakeBridge.raiseCore('note-changed', { noteId: 'n1', kind: 'synced', source: 'sync', record: { ...note, dir } })
    await vi.waitFor(() => expect(counts()).toEqual(expected))
  }
  // the folder itself is new here as well
  core.folders = [...FOLDERS, folder('4', '外婆')]
  const record = { ...note, dir: '4' }
  fakeBridge.raiseCore('note-changed', { noteId: 'n1', kind: 'synced', source: 'sync', record })
  await vi.waitFor(() => expect(shownFolders()).toContain('外婆'))
})

test('another view reveals a folder; one that is gone is told', async () => {
  await userEvent.click(page.getByRole('button', { name: '收起', exact: true }))
  appEvent.emit('switch-folder', ' 2 ')
  await vi.waitFor(() => expect(document.querySelector('.folder-tree .is-current')?.textContent).toContain('古籍'))
  appEvent.emit('switch-folder', '99')
  await vi.waitFor(() => expect(shownNotice()).toBe('该文件夹已被删除，无法打开'))
})

test('a name from another device reads as it was written, and renaming it can be given up', async () => {
  core.folders = [folder('0', '默认'), folder('5', '1 &lt; 2')]
  await getFolderList()
  await chooseInMenu('1 < 2', '重命名')
  await expect.element(nameBox()).toHaveValue('1 < 2')
  // what a sync brings meanwhile is shown afterwards
  core.folders = [...core.folders, folder('6', '外婆')]
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(shownFolders()).toEqual(['默认', '1 < 2', '外婆']))
  expect(fakeBridge.coreCalls.map(({ route }) => route)).not.toContain('/dir/rename')

  await chooseInMenu('1 < 2', '批量导出', 0)
  await vi.waitFor(() => expect(fakeBridge.sentOn('new_window').at(-1)).toMatchObject({ folderName: '1 < 2' }))
})

test('the list has a place again after the recycle bin, and after its folder was deleted elsewhere', async () => {
  fakeBridge.onCore('/recycle/listInRecycle', () => [])
  await userEvent.click(page.getByText('家里'))
  await vi.waitFor(() => expect(heading()).toBe('家里'))
  await userEvent.click(page.getByRole('button', { name: '回收站' }))
  await vi.waitFor(() => expect(heading()).toBe('回收站'))
  // as at a start in the bin, the tree is drawn for the first time
  noteListState.folderKey += 1
  await nextTick()
  await nextTick()
  expect(chosenRows()).toEqual([])
  await userEvent.click(page.getByRole('navigation').getByText('笔记', { exact: true }))
  await vi.waitFor(() => expect([heading(), chosenRows()]).toEqual(['家里', ['家里']]))
  core.folders = FOLDERS.slice(0, 3)
  await getFolderList()
  await vi.waitFor(() => expect([heading(), chosenRows()]).toEqual(['全部', ['全部']]))
})

test("a folder's menu makes a note also while the recycle bin is shown", async () => {
  fakeBridge.onCore('/recycle/listInRecycle', () => [])
  fakeBridge.onCore('/note/createNote', () => ({ code: 500, msg: '' }))
  await mainRouter.push('/layout/recycle')
  await chooseInMenu('家里', '新建笔记', 0)
  const asked = () => fakeBridge.coreCalls.find(({ route }) => route === '/note/createNote')?.params
  await vi.waitFor(() => expect(asked()).toMatchObject({ dirId: '3' }))
  expect(heading()).toBe('家里')
})

test('a folder is exported with its transcripts as the user has them shown, also right after a start', async () => {
  localStorage.setItem('roleSettings', JSON.stringify({ showTime: false }))
  await chooseInMenu('家里', '批量导出', 0)
  const request = { name: 'export', id: '3', params: { showRole: true, showTime: false, textIndent: true } }
  await vi.waitFor(() => expect(fakeBridge.sentOn('new_window').at(-1)).toMatchObject(request))
})
