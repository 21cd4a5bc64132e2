import 'element-plus/dist/index.css'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { createApp, h, KeepAlive, nextTick } from 'vue'
import { RouterView } from 'vue-router'
import { delay } from '../../../base/async.ts'
import type { MenuItem } from '../../../base/bridge_types.ts'
import type { CoreRoute } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { mainRouter } from '../../shared/main_router.ts'
import '../../shared/theme/tokens.css'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { updateOpenNote } from '../open/open_note_value.ts'
import { noteListState, setLastNoteItem, updateListNoteType, updateListShow } from '../state/list_values.ts'
import { patchNote } from '../state/note_changes.ts'
import '../state/note_list_state.ts'
import { viewState } from '../../shared/store/view_state.ts'
import { changePageModel, clearPageModel } from '../state/sections.ts'
import List from './list.vue'
import { noteDialogs } from './note_menu.ts'
import Note from './note.vue'
import { createNote } from '../actions/new_notes.ts'

const NOTES: StoredNote[] = Array.from({ length: 300 }, (_, place) => ({
  noteId: `n${place}`,
  noteName: place === 1 ? 'a &lt; b' : `note ${place}`,
  summary: place === 2 ? 'the secret' : '1 &lt; 2',
  isEncrypt: place === 2 ? 1 : 0,
  type: '10',
  userId: 'u1',
  dir: place === 3 ? 'd1' : '0',
  updateTime: 10_000 - place,
  isDel: 0,
  appDel: 0,
}))
const PREVIEW = `<p onclick="x()">the secret</p><img src="http://x.invalid/a.png"><script>y</script>`
const FOLDER = { dirId: 'd1', tempId: '', dirName: '廊桥' } as ListedFolder
const session = cdp() as unknown as { send(method: string, params: unknown): Promise<unknown> }

let stored = NOTES
const menus: MenuItem[][] = []
const asked = (route: CoreRoute) => fakeBridge.coreCalls.filter((call) => call.route === route)
const path = () => mainRouter.currentRoute.value.path
const row = (noteId: string) => document.querySelector<HTMLElement>(`[data-note-id="${noteId}"]`)
const choose = (label: string) =>
  menus
    .at(-1)
    ?.find((item) => item.label === label)
    ?.click?.()
const menuOf = (noteId: string) => row(noteId)?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))
const labels = () => menus.at(-1)?.map(({ label }) => label)

function answerCore() {
  fakeBridge.onCore('/list/list', () => structuredClone(stored))
  fakeBridge.onCore('/list/getPreviews', ({ noteIds }) => noteIds.split(',').map(() => PREVIEW))
  fakeBridge.onCore('/dir/list', () => [FOLDER])
  fakeBridge.onCore('/dir/listAll', () => [])
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => {
    const prop = stored.find((one) => one.noteId === noteId)
    return { ...(prop && { prop }), note: { type: '10' }, mindPos: [] }
  })
}

beforeAll(async () => {
  Object.assign(globalThis, { main: { ...main, contextMenu: (entries: MenuItem[]) => menus.push(entries) } })
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  answerCore()
  const children = [
    { path: 'home', component: Note },
    { path: 'rich/:id', component: { render: () => null } },
  ]
  mainRouter.addRoute({ path: '/layout/list', component: List, children })
  mainRouter.addRoute({ path: '/elsewhere', component: { render: () => 'elsewhere' } })
  await mainRouter.push('/layout/list/home')
  const view = () =>
    h(RouterView, null, { default: ({ Component }: { Component: object }) => h(KeepAlive, null, [h(Component)]) })
  const host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'display: flex; height: 600px'
  createApp({ render: view }).use(mainRouter).use(svgIconPlugin).mount(host)
  await vi.waitUntil(() => row('n0'))
})

beforeEach(async () => {
  fakeBridge.reset()
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  stored = NOTES
  answerCore()
  changePageModel('notes')
  updateListShow(1)
  updateListNoteType(0)
  updateOpenNote({ id: '' })
  Object.assign(noteListState, { noteList: NOTES, checkedNoteIds: [], selectedNoteId: '' })
  await mainRouter.push('/layout/list/home')
  document.querySelector('.note-rows .el-scrollbar__wrap')?.scrollTo(0, 0)
  await vi.waitUntil(() => row('n0'))
})

test('only the visible rows exist, names read as they were written, and a locked text is hidden', async () => {
  await expect.poll(() => document.querySelectorAll('.g-list-item').length).toBeLessThan(20)
  expect(row('n1')?.querySelector('.name')?.textContent).toBe('a < b')
  expect(row('n1')?.textContent).toContain('1 < 2')
  expect(row('n2')?.textContent).toContain('此笔记已加密')
  expect(row('n2')?.innerHTML).not.toContain('secret')
})

/** Which notes stand at the upper edge, in the middle and at the lower edge of the list. */
function notesInSight() {
  const { x, top, bottom } = document.querySelector('.note-rows')!.getBoundingClientRect()
  const noteAt = (y: number) =>
    document.elementFromPoint(x + 50, y)?.closest<HTMLElement>('[data-note-id]')?.dataset['noteId']
  return [noteAt(top + 10), noteAt((top + bottom) / 2), noteAt(bottom - 10)]
}

test.each(['small', 'medium', 'large'])('the wheel shows note after note with the text size %s', async (size) => {
  document.documentElement.dataset['fontSize'] = size
  noteListState.noteList = NOTES.map((note, place) => ({ ...note, summary: place % 3 ? 'words' : '' }))
  const list = page.elementLocator(document.querySelector('.note-rows')!)
  for (let turn = 0; turn < 10; turn++) {
    await list.wheel({ delta: { y: 700 } })
    await expect.poll(notesInSight).not.toContain(undefined)
  }
  await list.wheel({ delta: { y: 100_000 } })
  await expect.poll(() => notesInSight()[2]).toBe('n299')
  changePageModel('folder', FOLDER)
  await expect.poll(() => notesInSight()[0]).toBe('n3')
  delete document.documentElement.dataset['fontSize']
})

test.each(['{Tab}', '{Shift>}{Tab}{/Shift}'])(
  'the list stays where it is when the keyboard comes in by %s',
  async (keys) => {
    const area = document.querySelector('.note-rows .el-scrollbar__wrap')!
    area.scrollTo(0, 9000)
    await expect.poll(notesInSight).not.toContain(undefined)
    const button = () => document.createElement('button')
    const [before, behind] = [button(), button()]
    document.querySelector('.note-rows')!.before(before)
    document.querySelector('.note-rows')!.after(behind)
    ;(keys === '{Tab}' ? before : behind).focus()
    await userEvent.keyboard(keys)
    expect(document.activeElement?.matches('.g-list-item')).toBe(true)
    expect(area.scrollTop).toBe(9000)
    for (const added of [before, behind]) added.remove()
  },
)

const OLD_IDS = NOTES.slice(0, 40).map(({ noteId }) => noteId)
test.each([
  ['others arrive', 9000, OLD_IDS.map((noteId) => `new ${noteId}`), []],
  ['an older one is written', 9000, ['n290'], []],
  ['others leave, and the list stands at its end', 100_000, [], OLD_IDS],
])('the notes in sight, but for one that is written, stay in place when %s', async (_case, place, newest, gone) => {
  document.querySelector('.note-rows .el-scrollbar__wrap')!.scrollTo(0, place)
  await expect.poll(notesInSight).not.toContain(undefined)
  const [written = '', held = ''] = notesInSight()
  const y = () => row(held)?.getBoundingClientRect().y
  const before = y()
  const first = [written, ...newest]
  noteListState.noteList = [
    ...first.map((noteId) => ({ ...NOTES[0]!, noteId, updateTime: 20_000 })),
    ...NOTES.filter(({ noteId }) => ![...first, ...gone].includes(noteId)),
  ]
  await nextTick()
  await expect.poll(y).toBe(before)
})

test('notes that come back bit by bit are drawn where the list stands', async () => {
  const area = () => document.querySelector('.note-rows .el-scrollbar__wrap')
  area()?.scrollTo(0, 9000)
  await expect.poll(notesInSight).not.toContain(undefined)
  noteListState.noteList = []
  await vi.waitFor(() => expect(area()).toBeNull())
  for (const length of [20, 40, 300]) {
    noteListState.noteList = NOTES.slice(0, length)
    await expect.poll(notesInSight).not.toContain(undefined)
  }
})

test('the arrows lead through the notes, and Tab past all of them', async () => {
  const focused = () => (document.activeElement instanceof HTMLElement ? document.activeElement.dataset['noteId'] : '')
  row('n0')?.focus()
  for (let place = 1; place <= 30; place++) {
    await userEvent.keyboard('{ArrowDown}')
    await expect.poll(focused).toBe(`n${place}`)
  }
  await userEvent.keyboard('{ArrowUp}')
  expect(focused()).toBe('n29')
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement?.closest('.note-rows')).toBeNull()
})

test('cards hide a locked text too, and a preview neither runs nor fetches anything', async () => {
  const text = () => row('n0')?.querySelector('.draft-img__text')?.innerHTML
  updateListShow(0)
  await vi.waitFor(() => expect(text()).toBe('<p>the secret</p><img>'))
  expect(row('n2')?.innerHTML).not.toContain('secret')
  expect(asked('/list/getPreviews').flatMap(({ params }) => String(params['noteIds']).split(','))).not.toContain('n2')
})

test('a card keeps its text until the new one has come', async () => {
  const text = () => row('n0')?.querySelector('.draft-img__text')?.textContent
  updateListShow(0)
  await vi.waitFor(() => expect(text()).toBe('the secret'))
  const answer = Promise.withResolvers<string[]>()
  fakeBridge.onCore('/list/getPreviews', () => answer.promise)
  patchNote('n0', () => ({ noteName: 'another name' }))
  await vi.waitFor(() => expect(row('n0')?.querySelector('.name')?.textContent).toBe('another name'))
  expect(text()).toBe('the secret')
  answer.resolve(['<p>more</p>'])
  await vi.waitFor(() => expect(text()).toBe('more'))
})

test('a card that was drawn without the core has its text once the core answers again', async () => {
  const text = () => row('n0')?.querySelector('.draft-img__text')?.textContent
  stored = structuredClone(NOTES)
  noteListState.noteList = stored // nothing is known of their texts
  fakeBridge.onCore('/list/getPreviews', () => ({ code: 500, msg: '' }) as never)
  updateListShow(0)
  await vi.waitFor(() => expect(text()).toBeDefined())
  expect(text()).not.toBe('the secret')
  answerCore()
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await vi.waitFor(() => expect(text()).toBe('the secret'))
})

test('a reload that brings nothing new redraws nothing', async () => {
  const changes: MutationRecord[] = []
  const observer = new MutationObserver((found) => changes.push(...found))
  observer.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true })
  // until the page has drawn its scrolling and its messages to their end
  await vi.waitUntil(async () => {
    changes.length = 0
    for (let frame = 0; frame < 15; frame++) await new Promise(requestAnimationFrame)
    return !changes.length && !document.querySelector('.el-message') && !document.getAnimations().length
  })
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await vi.waitFor(() => expect(fakeBridge.coreCalls.some(({ route }) => route === '/list/list')).toBe(true))
  await vi.waitFor(() => expect(noteListState.noteListLoading).toBe(false))
  await nextTick()
  changes.push(...observer.takeRecords())
  observer.disconnect()
  expect(changes).toEqual([])
})

test('a click opens the note; coming back opens it again, but never for another account', async () => {
  row('n4')?.click()
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n4'))
  await mainRouter.push('/elsewhere')
  await mainRouter.push('/layout/list/home')
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n4'))
  await mainRouter.push('/elsewhere')
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u2' } }))
  await mainRouter.push('/layout/list/rich/n4')
  await vi.waitFor(() => expect(path()).toBe('/layout/list/home'))
})

/** With real mouse events, since only they make the row active. */
function buttonOn(noteId: string) {
  const { x, y } = row(noteId)?.getBoundingClientRect() ?? { x: 0, y: 0 }
  const send = (type: string) =>
    session.send('Input.dispatchMouseEvent', { type, x: x + 60, y: y + 20, button: 'left', clickCount: 1 })
  return { press: () => send('mousePressed'), release: () => send('mouseReleased') }
}

function reportSave(noteId: string) {
  const record = { ...NOTES.find((note) => note.noteId === noteId)!, updateTime: 20_000 }
  fakeBridge.raiseCore('note-changed', { noteId, kind: 'content-saved', source: 'local-save', record })
}

test.each<[string, string, () => unknown]>([
  ['the note that was written in rises', 'n2', () => patchNote('n5', () => ({ updateTime: 20_000 }))],
  [
    'it rises itself',
    'n5',
    async () => {
      reportSave('n5')
      await delay(100) // the list shows it sooner
    },
  ],
])('a row opens its note although %s before the button is released', async (_case, noteId, rise) => {
  const button = buttonOn(noteId)
  await button.press()
  await rise()
  await nextTick()
  await button.release()
  await vi.waitFor(() => expect(path()).toBe(`/layout/list/rich/${noteId}`))
  await vi.waitFor(() => expect(document.querySelector('[data-note-id]')).toBe(row('n5')))
})

test('the list shows what is saved after a row was dragged out of the window', async () => {
  const button = buttonOn('n2')
  await button.press()
  const drag = { bubbles: true, dataTransfer: new DataTransfer() }
  for (const type of ['dragstart', 'dragend']) row('n2')?.dispatchEvent(new DragEvent(type, drag))
  reportSave('n5')
  await vi.waitFor(() => expect(document.querySelector('[data-note-id]')).toBe(row('n5')))
  await button.release()
})

test('the note that was open last opens, also under the id that it had when the window closed', async () => {
  fakeBridge.onCore('/list/getById', ({ noteId }) => (noteId === 'local-old' ? NOTES[4] : undefined))
  await mainRouter.push('/elsewhere')
  setLastNoteItem({ noteId: 'local-old' })
  await mainRouter.push('/layout/list/home')
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n4'))
})

test('a link scrolls to its note, also under the id that the note had before its first sync', async () => {
  fakeBridge.onCore('/list/getById', () => NOTES[250])
  appEvent.emit('note-navigation-scroll-to-note', '10', 'n120')
  await vi.waitFor(() => expect(row('n120')).not.toBeNull())
  appEvent.emit('switch-tabs', '10', 'local-old')
  await vi.waitFor(() => expect(row('n250')).not.toBeNull())
})

test('a new note is scrolled into view', async () => {
  const made = { ...NOTES[0]!, noteId: 'made', updateTime: 20_000 }
  stored = [made, ...NOTES]
  fakeBridge.onCore('/note/createNote', () => ({ code: 200, msg: '', data: made }))
  appEvent.emit('note-navigation-scroll-to-note', '10', 'n120')
  await vi.waitUntil(() => row('n120'))
  await createNote('10')
  await vi.waitFor(() => expect(row('made')).not.toBeNull())
})

test('the window starts at the note that was open, wherever the list has it', async () => {
  clearPageModel()
  await nextTick()
  updateOpenNote({ id: 'n200' })
  changePageModel('notes')
  await vi.waitFor(() => expect(row('n200')).not.toBeNull())
})

test('a new note goes where the user is, and no filter hides it', async () => {
  fakeBridge.onCore('/note/createNote', () => {
    stored = [{ noteId: 'new', type: '10', noteName: '', userId: 'u1' }, ...NOTES]
    return stored[0] as never
  })
  const made = () => fakeBridge.coreCalls.findLast(({ route }) => route === '/note/createNote')?.params
  updateListNoteType(21)
  changePageModel('star')
  main.emitEvent('CREATE_NOTE')
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/new'))
  expect(made()).toEqual({ isTop: '1', mceStyle: '2' })
  expect(noteListState.noteListFilter.noteType).toBe(0)
  await mainRouter.push('/layout/list/home')
  main.emitEvent('CREATE_NOTE', JSON.stringify(FOLDER))
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/new'))
  expect(made()).toEqual({ dirId: 'd1', dirName: '廊桥', mceStyle: '2' })
  await mainRouter.push('/layout/list/home')
  changePageModel('folder', FOLDER)
  const pressNew = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'n', ctrlKey: true }))
  const dialog = document.body.appendChild(Object.assign(document.createElement('div'), { ariaModal: 'true' }))
  pressNew()
  dialog.remove()
  expect(fakeBridge.coreCalls.filter(({ route }) => route === '/note/createNote').length).toBe(2)
  pressNew()
  await vi.waitFor(() =>
    expect(fakeBridge.coreCalls.filter(({ route }) => route === '/note/createNote').length).toBe(3),
  )
  expect(made()).toMatchObject({ dirId: 'd1' })
  document.dispatchEvent(new KeyboardEvent('keyup', { key: 'Control' }))
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/new'))
})

test('the menu acts on all checked notes when it opens on one of them, else on that note alone', async () => {
  const recycled: string[] = []
  fakeBridge.onCore('/recycle/recycleNote', ({ noteId }) => {
    recycled.push(noteId)
    return noteId.includes('n6') ? { code: 500, msg: '稍后再试' } : { code: 200, msg: '删除成功' }
  })
  noteListState.checkedNoteIds = ['n5', 'n6']
  menuOf('n3')
  expect(labels()).toEqual(['旗标', '移动', undefined, '导出', '加密', '新建副本', undefined, '删除'])
  menuOf('n5')
  expect(labels()).toEqual(['旗标', '移动', undefined, '删除'])
  choose('删除')
  await vi.waitFor(() => expect(row('n5')).toBeNull())
  expect(recycled).toEqual(['n5,n6', 'n5', 'n6'])
  expect(document.body.textContent).toContain('1 篇笔记没有删除')
  expect(row('n6')).not.toBeNull()
  expect(noteListState.checkedNoteIds).toEqual(['n6'])
})

const inD1 = (ids: readonly string[]) => NOTES.map((note) => ({ ...note, dir: ids.includes(note.noteId) ? 'd1' : '0' }))
const clickWithControl = (noteId: string) =>
  userEvent.click(page.elementLocator(row(noteId)!), { modifiers: ['ControlOrMeta'] })

test.each([
  ['a filter', async () => updateListNoteType(21)],
  ['another folder', async () => changePageModel('folder', FOLDER)],
  [
    'a move on another device',
    async () => {
      noteListState.noteList = inD1(['n5', 'n6', 'n7', 'n8'])
      changePageModel('folder', FOLDER)
      await nextTick()
      noteListState.noteList = inD1(['n7', 'n8'])
    },
  ],
])('no command reaches the chosen notes that %s hides', async (_case, hide) => {
  noteListState.noteList = inD1(['n7', 'n8']).map((note) => (note.dir === 'd1' ? { ...note, type: '21' } : note))
  row('n5')?.click()
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n5'))
  for (const noteId of ['n6', 'n7', 'n8']) await clickWithControl(noteId)
  expect(noteListState.checkedNoteIds).toEqual(['n5', 'n6', 'n7', 'n8'])
  await hide()
  await vi.waitFor(() => expect(row('n6')).toBeNull())
  menuOf('n7')
  choose('移动')
  expect(noteDialogs.noteIds).toEqual(['n7', 'n8'])
  noteDialogs.isMoving = false
  updateListNoteType(0)
  changePageModel('notes')
  await vi.waitFor(() => expect(row('n6')?.getAttribute('aria-selected')).toBe('false'))
})

test('notes are deleted without the open one that a filter hides, and can be taken back together', async () => {
  const sent: string[] = []
  const hear = (route: '/recycle/recycleNote' | '/recycle/recoverNote') =>
    fakeBridge.onCore(route, ({ noteId }) => {
      sent.push(`${route} ${noteId}`)
      return { code: 200, msg: '' }
    })
  hear('/recycle/recycleNote')
  hear('/recycle/recoverNote')
  row('n5')?.click()
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n5'))
  noteListState.noteList = NOTES.map((note) => (['n7', 'n8'].includes(note.noteId) ? { ...note, type: '21' } : note))
  updateListNoteType(21)
  await vi.waitFor(() => expect(row('n6')).toBeNull())
  for (const noteId of ['n7', 'n8']) await clickWithControl(noteId)
  menuOf('n7')
  choose('删除')
  await expect.element(page.getByText(/已将 2 篇笔记移入回收站/)).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: '撤销' }).last())
  await expect.element(page.getByText('已恢复 2 篇笔记')).toBeVisible()
  expect(sent).toEqual(['/recycle/recycleNote n7,n8', '/recycle/recoverNote n7,n8'])
})

test('a copy is there at once, though the cloud does not answer', async () => {
  fakeBridge.onCore('/sync/pushOneNote', () => new Promise(() => {}))
  fakeBridge.onCore('/note/copyRichNote', () => {
    stored = [{ noteId: 'copy', type: '10', noteName: '', userId: 'u1' }, ...NOTES]
    return stored[0] as never
  })
  menuOf('n4')
  choose('新建副本')
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/copy'))
})

test('recycling the open note closes it for good', async () => {
  fakeBridge.onCore('/recycle/recycleNote', () => ({ code: 200, msg: '删除成功' }))
  row('n4')?.click()
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n4'))
  menuOf('n4')
  choose('删除')
  await vi.waitFor(() => expect(path()).toBe('/layout/list/home'))
  expect(localStorage.getItem('lastNoteItem')).toBe('{}')
})

test('the open note is not locked while a text is being written for it, unless the user gives that up', async () => {
  row('n4')?.click()
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n4'))
  const locked: string[] = []
  fakeBridge.onCore('/list/setEncrypt', ({ noteId }) => locked.push(noteId))
  storag.setStorageNotePwd('1234')
  noteListState.aiGeneratingNoteId = 'n4'
  for (const answer of ['继续生成', '立即退出']) {
    expect(locked).toEqual([])
    menuOf('n4')
    choose('加密')
    const button = page.getByRole('button', { name: answer })
    await button.click()
    await expect.element(button).not.toBeInTheDocument()
  }
  await vi.waitFor(() => expect([locked, noteListState.aiGeneratingNoteId]).toEqual([['n4'], '']))
})

test('a click reaches its note while the one before is still being opened', async () => {
  const isReached = () => {
    const { x, y } = row('n1')?.getBoundingClientRect() ?? { x: 0, y: 0 }
    return document.elementFromPoint(x + 20, y + 20)?.closest('[data-note-id]') === row('n1')
  }
  await vi.waitUntil(isReached)
  viewState.routerLoading = true
  await vi.waitUntil(() => document.querySelector('.el-loading-mask'))
  expect(isReached()).toBe(true)
  viewState.routerLoading = false
  await nextTick()
  expect(isReached()).toBe(true)
})

test('a key that was let go in another window adds no note to the menu', async () => {
  row('n4')?.click()
  await vi.waitFor(() => expect(path()).toBe('/layout/list/rich/n4'))
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Shift' }))
  menuOf('n1')
  expect(noteListState.checkedNoteIds).toEqual([])
  expect(labels()).toContain('加密')
})

test('another folder begins at its top', async () => {
  noteListState.noteList = NOTES.map((note, place) => ({ ...note, dir: place % 2 ? 'd1' : 'd2' }))
  changePageModel('folder', FOLDER)
  await nextTick()
  appEvent.emit('note-navigation-scroll-to-note', '10', 'n201')
  await vi.waitUntil(() => row('n201'))
  changePageModel('folder', { ...FOLDER, dirId: 'd2' })
  await vi.waitFor(() => expect(row('n0')).not.toBeNull())
})
