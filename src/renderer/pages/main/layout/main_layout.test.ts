/*
 * Runs the main window against a fake bridge and follows notes through links, syncs, clashes and
 * deletions. Events are raised as the core or the page would send them, and the outcome is read
 * from the route, the stores, the document and the recorded calls. Answers that a case holds back
 * by a promise let it place another event in the middle of a reading. Each test starts from one
 * folder and the same five notes.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import config from '../../../../base/config.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { listClick } from '../../../notes/actions/list_click.ts'
import { getRecentList, noteListState, submit } from '../../../notes/state/note_list_state.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { endSync } from '../../../shared/sync/sync_action.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, folder, openMainWindow, shownFolders, shownNotice } from '../testing.ts'

/**
 * The update time of 5 is the mark against which later cases count as newer or older.
 */
const note = (noteId: string, more: Partial<StoredNote> = {}): StoredNote => ({
  noteId,
  noteName: noteId,
  type: '10',
  dir: '0',
  updateTime: 5,
  isDel: 0,
  appDel: 0,
  ...more,
})
/**
 * Covers the states a link can meet: two plain notes, one in the recycle bin, one deleted, and one
 * that the cloud knows under another local id.
 */
const NOTES = [note('n1'), note('n2'), note('old', { appDel: 1 }), note('gone', { isDel: 1 }), note('cloud3')]

beforeEach(async () => {
  await openMainWindow([folder('0', '默认')], NOTES)
  // An id without a record is answered with `note: null` and no `prop`, which is how a note that
  // is not here yet looks.
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => {
    const prop = core.notes.find((one) => one.noteId === noteId)
    return { ...(prop && { prop }), note: prop ? { type: '10', html: '' } : null, mindPos: [] }
  })
  // Only local3 has a cloud id; every other local id gets an empty one.
  fakeBridge.onCloud(config.URL_NOTE.getNoteIdByLocalId, ({ localId }) => ({
    code: 200,
    data: localId === 'local3' ? 'cloud3' : '',
  }))
})
afterEach(closeMainWindow)

const follow = (id: unknown) =>
  fakeBridge.raise('notify_main', { event: 'open-note__detail', data: { id: id as string, url: '' } })
const shownNote = () => mainRouter.currentRoute.value.params['id']

// Undefined, an object, an empty string and a notice without data must open nothing and not hold
// up the rest. The link to local3 needs a question to the cloud first, yet it still has to open
// before n2.
test('links open their notes in the order in which they came', async () => {
  const opened: unknown[] = []
  const stop = mainRouter.afterEach(({ params }) => {
    if (params['id']) opened.push(params['id'])
  })
  for (const id of [undefined, {}, '', 'n1', 'local3', 'n2']) follow(id)
  fakeBridge.raise('notify_main', { event: 'open-note__detail' })
  await vi.waitFor(() => expect(opened).toEqual(['n1', 'cloud3', 'n2']))
  stop()
})

// Only the unknown note may still arrive, so this case alone asks for a sync; for the other two,
// waiting would change nothing.
test.each([
  ['old', '该笔记已在回收站，无法打开', false],
  ['gone', '该笔记已被删除，无法打开', false],
  ['unknown', '数据同步中，请稍后再试', true],
])('a link to the note %s says why it does not open', async (id, text, asksForSync) => {
  follow(id)
  await vi.waitFor(() => expect(shownNotice()).toBe(text))
  const syncs = fakeBridge
    .sentOn('CENTRE_MSG_REQUEST_CLIENT')
    .filter(({ data }) => (data as { source?: string } | undefined)?.source === 'manual')
  expect(syncs.map(({ data }) => data)).toEqual(asksForSync ? [{ event: 'notes', source: 'manual' }] : [])
  expect(shownNote()).toBeUndefined()
})

// The menu is set to another view beforehand, so a switch made before the note was checked would
// show up here.
test('what refers to a deleted note says so and leaves the view as it is', async () => {
  appStore.updateActiveMenu('mentra')
  for (const [id, text] of [
    ['old', '该笔记已在回收站，无法打开'],
    ['gone', '该笔记已被删除，无法打开'],
  ] as const) {
    appEvent.emit('switch-tabs', '10', id)
    await vi.waitFor(() => expect(shownNotice()).toBe(text))
  }
  expect([appStore.activeMenu, shownNote()]).toEqual(['mentra', undefined])
  appEvent.emit('switch-tabs', '10', 'n1')
  await vi.waitFor(() => expect([appStore.activeMenu, shownNote()]).toEqual(['notes', 'n1']))
})

// The second change carries 4, which is less than the stored 5, so comparing times alone would
// miss it; its revision has to tell.
test.each([
  ['later', { updateTime: 9 }],
  ['earlier, by a clock that is behind', { updateTime: 4, revision: 'm1' }],
])('a change from elsewhere, made %s, shows in the open note once nobody types', async (_case, change) => {
  const { updateTime } = change
  follow('n1')
  await vi.waitFor(() => expect(document.activeElement?.id).toBe('editor_ifr'))
  // Changes the stored note first and then reports the pull and the end of the sync, so a reading
  // caused by either finds the new name.
  const pull = (noteId: string) => {
    core.notes = core.notes.map((one) => (one.noteId === noteId ? { ...one, updateTime, noteName: '新' } : one))
    const data = JSON.stringify({ code: 0, data: change })
    fakeBridge.raiseCore('pull_note_result', { type: 'update', noteId, data })
    fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  }
  const search = document.createElement('input')
  document.body.append(search)
  onTestFinished(() => search.remove())
  // Moving the focus out of the editor means that nobody types there; at the end it must still be
  // here, as a reload may not take it away.
  search.focus()
  const readings = () => fakeBridge.coreCalls.filter(({ route }) => route === '/note/getDetail').length
  const before = readings()
  pull('n2')
  pull('n1')
  // Two notes were pulled but just the open one is read again, hence one more reading and not two.
  await vi.waitFor(() => expect(readings()).toBe(before + 1))
  await vi.waitFor(() => expect(noteListState.activeNoteItem?.noteName).toBe('新'))
  expect(document.activeElement).toBe(search)
})

// The flag arrives between the request for the note and its answer. The answer still says `isTop:
// 0`, and must not overwrite the newer record in either place.
test('a note that is flagged while it is being read keeps its flag, in the list and above its text', async () => {
  const read = Promise.withResolvers<object>()
  fakeBridge.onCore('/note/getDetail', () => read.promise as never)
  await getRecentList()
  appEvent.emit('list-click', note('n1'))
  await vi.waitFor(() => expect(noteListState.noteId).toBe('n1'))
  const record = note('n1', { isTop: 1 })
  fakeBridge.raiseCore('note-changed', { noteId: 'n1', kind: 'metadata-updated', source: 'local-save', record })
  const listed = () => noteListState.noteList.find(({ noteId }) => noteId === 'n1')
  await vi.waitFor(() => expect(listed()?.isTop).toBe(1))
  read.resolve({ prop: note('n1', { isTop: 0 }), note: { type: '10', html: '' }, mindPos: [] })
  await vi.waitFor(() => expect(shownNote()).toBe('n1'))
  expect([listed()?.isTop, noteListState.activeNoteItem?.isTop]).toEqual([1, 1])
})

// The reading is held open until the menu has changed; its late answer may then no longer navigate
// to the note.
test('a note that is still being read does not call back whoever has gone to another view', async () => {
  const read = Promise.withResolvers<object>()
  fakeBridge.onCore('/note/getDetail', () => read.promise as never)
  const opening = listClick(note('n1'))
  await vi.waitFor(() => expect(noteListState.noteId).toBe('n1'))
  appStore.updateActiveMenu('mentra')
  read.resolve({ prop: note('n1'), note: { type: '10', html: '' }, mindPos: [] })
  await opening
  expect(shownNote()).toBeUndefined()
})

// A newer text and a clash are reported for the same note before the sync ends. Only the question
// about the clash may appear, not the one about reloading, and confirming it leads to n2, where
// the clash has put the other text.
test('two texts of the open note raise one question, which leads to what was written here', async () => {
  follow('n1')
  await vi.waitFor(() => expect(shownNote()).toBe('n1'))
  const data = JSON.stringify({ code: 0, data: { updateTime: Date.now() } })
  fakeBridge.raiseCore('pull_note_result', { type: 'update', noteId: 'n1', data })
  fakeBridge.raiseCore('sync_clash', { noteId: 'n2', oldNoteId: 'n1', type: '10' })
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  const confirm = page.getByRole('button', { name: '确认' })
  await expect.element(confirm).toBeVisible()
  await expect.element(page.getByRole('button', { name: '重新加载' })).not.toBeInTheDocument()
  // no notice repeats the question
  DoneMessage.error('添加页面失败')
  DoneMessage.error('笔记内容冲突，请刷新后继续编辑', false)
  expect([...document.querySelectorAll('.el-message__content')].map((one) => one.textContent)).toEqual(['添加页面失败'])
  await userEvent.click(confirm)
  await vi.waitFor(() => expect(shownNote()).toBe('n2'))
  await expect.element(confirm).not.toBeInTheDocument()
})

test('a restored note that cannot come back says why it is gone', async () => {
  fakeBridge.raiseCore('restoration-failed', { noteId: 'gone' })
  await vi.waitFor(() => expect(shownNotice()).toBe('该笔记已被删除，无法恢复'))
})

// Once the list has been read again without the note, the route has to fall back to the list's
// start page.
test('an open note that has left with its folder leaves no empty page behind', async () => {
  follow('n1')
  await vi.waitFor(() => expect(shownNote()).toBe('n1'))
  fakeBridge.raiseCore('note-changed', { noteId: 'n1', kind: 'deleted', source: 'sync' })
  await submit()
  expect(mainRouter.currentRoute.value.path).toBe('/layout/list/home')
})

test('a list that could not be read counts no notes, and trying again brings the folders too', async () => {
  const all = () => document.querySelector('.note-pane > .sidebar-row .count')?.textContent
  await vi.waitFor(() => expect(shownFolders()).toHaveLength(1))
  // Looked up at each request, so turning it to false later repairs notes and folders together.
  let isDown = true
  fakeBridge.onCore('/list/list', () => (isDown ? { code: 500, msg: '' } : NOTES.slice(0, 2)))
  fakeBridge.onCore('/dir/list', () => (isDown ? { code: 500, msg: '' } : [folder('0', '默认'), folder('1', '家里')]))
  await getRecentList()
  noteListState.noteList = []
  fakeBridge.raise('bridge:changed', { port: 46588 })
  await expect.element(page.getByText('笔记列表没有读出来')).toBeVisible()
  // An empty text and not '0', since a failed reading says nothing about how many notes there are.
  expect(all()).toBe('')
  isDown = false
  await userEvent.click(page.getByRole('button', { name: '重试' }))
  await vi.waitFor(() => expect([all(), shownFolders()]).toEqual(['2', ['默认', '家里']]))
})

// With the sidebar folded, a window of 1500 leaves 1450 for the cards, so 50 are still taken
// beside them.
test('the cards follow the width of the window while the sidebar is folded away', async () => {
  const width = () => document.querySelector<HTMLElement>('.main-content')?.style.getPropertyValue('--main-wrap-width')
  appStore.updateSidebarShow(0)
  // The store outlives the test, so the sidebar is put back for the following ones.
  onTestFinished(() => appStore.updateSidebarShow(1))
  await page.viewport(1500, 700)
  await vi.waitFor(() => expect(width()).toBe('1450px'))
})

test('each navigation first asks for a silent sync of what it shows, also within the notes', async () => {
  await mainRouter.push('/layout/list/rich/n1')
  for (const [target, event] of Object.entries({
    '/layout/list/rich/n2': 'notes',
    '/layout/schedule/things': 'things',
  })) {
    // The number of requests so far is also the index of the next one, so the check below looks at
    // the first request that this navigation caused.
    const asked = fakeBridge.sentOn('set_sync').length
    await mainRouter.push(target)
    expect(fakeBridge.sentOn('set_sync')[asked]).toEqual({ event })
  }
})

// An empty list alone does not prove that there are no notes. The text saying so may appear only
// after `endSync`, with the loading sign until then.
test('until the first sync has ended, an empty list is loading', async () => {
  localStorage.clear()
  await openMainWindow([folder('0', '默认')])
  await getRecentList()
  await expect.element(page.getByLabelText('正在加载')).toBeInTheDocument()
  endSync()
  await expect.element(page.getByText('暂无笔记')).toBeVisible()
})

test('the name beside the picture opens the user menu', async () => {
  await page.getByText('南枝').first().click()
  await expect.element(page.getByText('退出登录')).toBeVisible()
})

test('a start that was meant for the assistant and ends at the notes shows all notes', async () => {
  // The window from the common setup is closed first, because the menu has to point to the
  // assistant before the window opens.
  closeMainWindow()
  appStore.updateActiveMenu('mentra')
  await openMainWindow([folder('0', '默认')], NOTES)
  await vi.waitFor(() => expect(noteListState.pageModel.model).toBe('notes'))
})
