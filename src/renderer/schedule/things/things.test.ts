import 'element-plus/dist/index.css'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createApp } from 'vue'
import type { MenuItem } from '../../../base/bridge_types.ts'
import { LAST_SAVE_EVENT } from '../../../base/last_save.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { localDay, localMinute, timeOn } from '../../../base/utils/local_days.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { closeMainWindow, openMainWindow, shownNotice } from '../../pages/main/testing.ts'
import { restoreDrafts } from '../../notes/open/drafts.ts'
import { keepComposingKeys } from '../../shared/composing_keys.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { dragOnto } from '../../shared/testing/drag_onto.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord } from '../../shared/testing/input_method.ts'
import '../../shared/theme/tokens.css'
import { refreshTodos } from '../../things/things_state.ts'
// Loaded beforehand: the note list's own start would overtake a navigation that waits for them.
import '../schedule_page.vue'
import './things.vue'
import { createFromGrid, shownItem } from '../calendar/calendar_edits.ts'
import { CALENDAR_VIEWS, changeView } from '../calendar_state.ts'
import ThingsInput from './things_input.vue'

const DAY_MS = 86_400_000
let todos: ThingsRecord[] = []
/** The reason for which the core refuses all changes. */
let refusal = ''

const todo = (id: string, fields: Partial<ThingsRecord> = {}) =>
  ({ id, title: id, localId: 'a', doneFlag: 0, isTop: 0, createTime: 1, ...fields }) as ThingsRecord
const list = (localId: string, name: string) => {
  const own = todos.filter((one) => one.localId === localId)
  return { localId, name, length: own.length, doneLength: own.filter(({ doneFlag }) => doneFlag).length }
}
const change = (id: unknown, fields: object) => {
  if (refusal) return { code: 500, msg: refusal }
  todos = todos.map((one) => (one.id === id ? { ...one, ...fields } : one))
  return { code: 200, msg: '', data: undefined }
}
function deleteList(): void {
  todos = [todo('交电费', { localId: 'b', expireTime: Date.now() })]
  fakeBridge.onCore(
    '/things/getDirListV2',
    () => [{ ...list('tody', '今天'), length: 0 }, list('0', '收集箱'), list('b', '家里')] as never,
  )
}
/** From top to bottom, whatever their order in the document. */
const rows = () =>
  [...document.querySelectorAll('.things-page :is(.group-head, .m-things-item)')]
    .toSorted((one, other) => one.getBoundingClientRect().top - other.getBoundingClientRect().top)
    .map((row) => row.textContent.trim())
const row = (title: string) => page.getByText(title, { exact: true })
const sent = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).map(({ params }) => params)

async function openList(): Promise<void> {
  refusal = ''
  todos = [todo('买茶叶'), todo('印照片', { expireTime: Date.now() - DAY_MS }), todo('订票', { doneFlag: 1 })]
  await openMainWindow([], [{ noteId: 'n1', noteName: '桥', type: '10', createTime: 1 }])
  await expect.element(page.getByText('桥', { exact: true })).toBeVisible()
  fakeBridge.onCore(
    '/things/getDirListV2',
    () => [{ ...list('tody', '今天'), length: 1 }, list('0', '收集箱'), list('a', '进山'), list('b', '家里')] as never,
  )
  fakeBridge.onCore('/things/list', ({ localId }) => todos.filter((one) => !localId || one.localId === localId))
  fakeBridge.onCore('/schedule/getScheduleList', () => [])
  fakeBridge.onCore('/schedule/getScheduleDate', () => [])
  fakeBridge.onCore('/sync/syncSchedule', () => true as const)
  fakeBridge.onCore('/things/todayList', () => todos.filter((one) => one.expireTime && !one.doneFlag))
  fakeBridge.onCore('/things/add', ({ title, localId }) => {
    if (refusal) return { code: 500, msg: refusal } as never
    todos = [todo(title, { localId }), ...todos]
    return title
  })
  fakeBridge.onCore('/things/setIsDone', ({ id, isDone }) => change(id, { doneFlag: Number(isDone) }) as never)
  fakeBridge.onCore(
    '/things/updateThings',
    ({ id, ...fields }) =>
      change(id, { ...fields, ...('expireTime' in fields && { expireTime: Number(fields['expireTime']) }) }) as never,
  )
  fakeBridge.onCore('/things/moveFolder', ({ id, localId }) => change(id, { localId }) as never)
  await refreshTodos()
  await mainRouter.push('/layout/schedule/things/a/买茶叶')
  await expect.element(row('买茶叶')).toBeVisible()
}
afterEach(closeMainWindow)

test('a link opens its list and marks the row; Enter adds to the list, but not while a word is composed', async () => {
  keepComposingKeys()
  await openList()
  await vi.waitFor(() => expect(document.querySelector('.m-things-item.active')?.textContent).toContain('买茶叶'))
  const field = page.getByPlaceholder('新增任务')
  await field.fill('带伞')
  field.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true }))
  await userEvent.keyboard('{Enter}')
  await expect.element(row('带伞')).toBeVisible()
  expect(sent('/things/add')).toMatchObject([{ title: '带伞', localId: 'a' }])
  expect(rows().map((text) => text.slice(0, 3))).toEqual(['带伞', '买茶叶', '印照片', '已完成', '订票'])
  await page.getByText('家里', { exact: true }).click()
  await userEvent.keyboard('买米{Enter}')
  await expect.poll(() => sent('/things/add').at(-1)).toMatchObject({ title: '买米', localId: 'b' })
})

test('another list is shown from its name on', async () => {
  await openList()
  todos = Array.from({ length: 80 }, (_, at) => todo(`第 ${at} 件`, { localId: at % 2 ? 'a' : 'b' }))
  await refreshTodos()
  await expect.element(row('第 1 件')).toBeVisible()
  const view = document.querySelector('.things-view')
  view?.scrollTo(0, 60) // the field for a new one stays in view
  await row('家里').click()
  await expect.element(row('第 0 件')).toBeVisible()
  expect(view?.scrollTop).toBe(0)
})

test('what the core refuses goes back, with its reason', async () => {
  await openList()
  refusal = '磁盘已满'
  await page.getByRole('checkbox', { name: '完成' }).first().click()
  await vi.waitFor(() => expect(shownNotice()).toBe('磁盘已满'))
  await expect.poll(() => rows()[0]).toBe('买茶叶')
  await row('买茶叶').click()
  await userEvent.keyboard('两斤{Enter}')
  await expect.poll(() => rows()[0]).toBe('买茶叶')
  await page.getByPlaceholder('新增任务').fill('带伞')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByPlaceholder('新增任务')).toHaveValue('带伞')
})

test('a new list that the core refuses keeps its name until the lists are read again', async () => {
  await openList()
  fakeBridge.onCore('/things/createDir', () => ({ code: 500, msg: '磁盘已满' }) as never)
  await page.getByTitle('新建清单').click()
  await userEvent.keyboard('露营{Enter}')
  await vi.waitFor(() => expect(shownNotice()).toBe('磁盘已满'))
  await row('露营').click()
  await expect.element(page.getByPlaceholder('输入文件夹名称')).toHaveValue('露营')
  await userEvent.keyboard('{Escape}')
  await refreshTodos()
  await expect.element(row('露营')).not.toBeInTheDocument()
})

test('what is written while the core is started anew is stored once it is there', async () => {
  await openList()
  fakeBridge.isCoreDown = true
  await row('买茶叶').click()
  await userEvent.keyboard('{End}两斤{Enter}')
  await page.getByPlaceholder('新增任务').fill('带伞')
  await userEvent.keyboard('{Enter}买米')
  await expect.poll(() => [...fakeBridge.keptDrafts.values()].flat().length).toBe(2)
  fakeBridge.isCoreDown = false
  await expect
    .poll(() => todos.map(({ title }) => title).toSorted())
    .toEqual(['买茶叶两斤', '印照片', '带伞', '订票'].toSorted())
  await expect.element(page.getByPlaceholder('新增任务')).toHaveValue('买米')
})

test('a new to-do that was begun waits for the next login of its account', async () => {
  const field = page.getByPlaceholder('新增任务')
  const signIn = (userId: string) => {
    localStorage.setItem('userInfo', JSON.stringify({ detail: { userId } }))
    document.body.replaceChildren(document.createElement('main'))
    createApp(ThingsInput).use(svgIconPlugin).mount('main')
  }
  signIn('u1')
  await field.fill('带伞')
  signIn('u2')
  await expect.element(field).toHaveValue('')
  signIn('u1')
  await expect.element(field).toHaveValue('带伞')
  await userEvent.keyboard('{Enter}')
  signIn('u1')
  await expect.element(field).toHaveValue('')
})

test('a row that is being edited is stored before the program ends, the unfinished word too', async () => {
  await openList()
  await row('买茶叶').click()
  await composeWord('两斤')
  const saves: Promise<unknown>[] = []
  window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail: saves }))
  await Promise.all(saves)
  expect(todos.map(({ title }) => title)).toContain('买茶叶两斤')
})

test('a new to-do that the core refuses as the program ends is told, and waits for the next start', async () => {
  await openList()
  const answer = Promise.withResolvers<void>()
  fakeBridge.onCore('/things/add', () => answer.promise.then(() => ({ code: 500, msg: '磁盘已满' })))
  const field = page.getByPlaceholder('新增任务')
  await field.fill('带伞')
  await userEvent.keyboard('{Enter}')
  const saves: Promise<unknown>[] = []
  window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail: saves }))
  answer.resolve()
  expect(await Promise.all(saves)).toContain(false)
  expect(field.element()).toHaveValue('带伞')
})

test('what is typed while the core hangs stays on the disk until the core has it', async () => {
  await openList()
  const answer = Promise.withResolvers<void>()
  fakeBridge.onCore('/things/add', () => answer.promise.then(() => ''))
  fakeBridge.onCore('/things/updateThings', () => answer.promise.then(() => undefined))
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  await page.getByPlaceholder('新增任务').fill('带伞')
  await userEvent.keyboard('{Enter}')
  await expect.poll(kept).toMatchObject([{ content: { fields: { title: '带伞', localId: 'a' }, isNew: true } }])
  await row('买茶叶').click()
  await userEvent.keyboard('{End}两斤')
  const edited = { content: { fields: { id: '买茶叶', title: '买茶叶两斤' }, isNew: false } }
  await expect.poll(kept).toMatchObject([edited, {}])
  await userEvent.keyboard('{Enter}')
  answer.resolve()
  await expect.poll(kept).toEqual([])
})

test("a list's new name shows at once, and is on the disk until the core has it", async () => {
  await openList()
  const { promise: hangs, resolve } = Promise.withResolvers<true>()
  fakeBridge.onCore('/things/renameDir', () => hangs)
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  await row('进山').first().click()
  await userEvent.keyboard('{End}要带的')
  const draft = { type: 'todo-list-name', content: { noteId: 'a', name: '进山要带的', former: ['进山'] } }
  await expect.poll(kept).toMatchObject([draft])
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => row('进山要带的').elements()).toHaveLength(2)
  expect(kept()).toMatchObject([draft])
  resolve(true)
  await expect.poll(kept).toEqual([])
})

test('a list that is renamed elsewhere while its name is open here, but not changed, keeps its new one', async () => {
  await openList()
  await row('进山').first().click()
  fakeBridge.onCore(
    '/things/getDirListV2',
    () => [list('tody', '今天'), list('0', '收集箱'), list('a', '出山')] as never,
  )
  await refreshTodos()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => row('出山').elements()).toHaveLength(2)
  expect(sent('/things/renameDir')).toEqual([])
})

test('what an earlier run has left of a to-do shows at once, and stays when nobody has changed it', async () => {
  await openList()
  const triedParts: string[] = []
  fakeBridge.onCore('/sync/status', () => ({ triedParts }) as never)
  fakeBridge.onCore('/things/listAll', () => todos)
  const content = { fields: { id: '买茶叶', title: '买茶叶两斤' }, isNew: false, former: [todos[0]] }
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'todo:买茶叶', type: 'todo', content }])
  await restoreDrafts(async () => undefined)
  await refreshTodos()
  await expect.element(row('买茶叶两斤')).toBeVisible()
  change('买茶叶', { title: '买红茶' })
  await refreshTodos()
  await expect.element(row('买红茶')).toBeVisible()
  change('买茶叶', { title: '买茶叶' })
  triedParts.push('things')
  await expect.poll(() => todos[0]?.title).toBe('买茶叶两斤')
})

test('the words typed into a row are stored when another list is shown, but for Escape', async () => {
  await openList()
  await row('买茶叶').click()
  await userEvent.keyboard('{End}两斤')
  await row('家里').click()
  await expect.poll(() => todos[0]?.title).toBe('买茶叶两斤')
  await row('进山').click()
  await row('印照片').click()
  await userEvent.keyboard('{End}十张{Escape}')
  await row('买茶叶两斤').click()
  await userEvent.keyboard('{End}!{Enter}')
  await expect.poll(() => todos.map(({ title }) => title)).toEqual(['买茶叶两斤!', '印照片', '订票'])
})

test('a row takes back nothing that was changed elsewhere while it was open', async () => {
  await openList()
  await row('买茶叶').click()
  change('买茶叶', { title: '买红茶' })
  await refreshTodos()
  await page.getByPlaceholder('新增任务').first().click()
  await expect.element(row('买红茶')).toBeVisible()
  expect(sent('/things/updateThings')).toEqual([])
})

test.each<[string, () => unknown, string[]]>([
  ['ticks the one above', () => change('买茶叶', { doneFlag: 1 }), ['', '已完成1', '买茶叶']],
  ['ticks it', () => change('买米', { doneFlag: 1 }), ['买茶叶', '']],
  ['deletes it', () => (todos = [todo('带伞'), todo('买茶叶')]), ['带伞', '', '买茶叶']],
  ['deletes all', () => (todos = []), ['']],
  ['deletes its list', deleteList, ['交电费今天', '']],
])(
  'a row stays while somebody types in it, and all else follows at once: another computer %s',
  async (_case, act, shown) => {
    await openList()
    todos = [todo('买茶叶'), todo('买米')]
    await refreshTodos()
    await row('买米').click()
    await userEvent.keyboard('{End}两')
    act()
    await refreshTodos()
    await expect.poll(rows).toEqual(shown)
    await userEvent.keyboard('斤{Enter}')
    await expect.poll(() => sent('/things/updateThings')).toEqual([{ id: '买米', title: '买米两斤' }])
    await expect.poll(() => document.querySelector('.m-things-item input')).toBeNull()
  },
)

test('what is chosen in the menu of an open row is done at once, after its words are stored', async () => {
  await openList()
  await row('买茶叶').click()
  await userEvent.keyboard('{End}两斤')
  const choose = (entries: MenuItem[]) => entries.find(({ label }) => label === '完成')?.click?.()
  Object.assign(globalThis, { main: { ...main, contextMenu: choose } })
  await page.getByPlaceholder('新增任务').nth(1).click({ button: 'right' })
  await expect.poll(() => rows().slice(1)).toEqual(['已完成2', '买茶叶两斤', '订票'])
  await expect.poll(() => todos[0]).toMatchObject({ title: '买茶叶两斤', doneFlag: 1 })
})

test('a slow click on another row counts, though the open one is left before its end', async () => {
  await openList()
  todos = [todo('买茶叶'), todo('买米'), todo('带伞')]
  await refreshTodos()
  await row('买米').click()
  await expect.element(page.getByPlaceholder('新增任务').nth(1)).toBeVisible()
  await page.getByRole('checkbox', { name: '完成' }).last().click({ delay: 400 })
  await expect.poll(() => sent('/things/setIsDone')).toEqual([{ id: '买茶叶', isDone: '1' }])
})

test('a double click ticks one to-do, also when the next one moves up or its list is left', async () => {
  await openList()
  const box = () => page.getByRole('checkbox', { name: '完成' }).first()
  await box().dblClick()
  await expect.poll(() => sent('/things/setIsDone')).toEqual([{ id: '买茶叶', isDone: '1' }])
  await expect.poll(() => rows()[0]?.slice(0, 3)).toBe('印照片')
  // the list answers faster than the pointer
  box()
    .element()
    .dispatchEvent(new MouseEvent('click', { detail: 2, bubbles: true }))
  await box().click()
  await row('家里').click()
  await expect.poll(() => sent('/things/setIsDone').map(({ id }) => id)).toEqual(['买茶叶', '印照片'])
})

test('a row is dragged onto a list; what is overdue is put off together', async () => {
  await openList()
  await dragOnto(row('买茶叶'), row('家里'))
  await expect.poll(() => sent('/things/moveFolder')).toEqual([{ id: '买茶叶', localId: 'b' }])
  await expect.element(row('买茶叶')).not.toBeInTheDocument()
  await row('今天').first().click()
  const onEvent = vi.fn<(...args: unknown[]) => void>()
  globalThis.VexoCollector = { onEvent } as unknown as typeof globalThis.VexoCollector
  await page.getByRole('button', { name: '重新安排' }).first().click()
  await page.getByRole('button', { name: '清除' }).click()
  await expect.poll(() => sent('/things/updateThings')).toEqual([{ id: '印照片', expireTime: '0' }])
  await expect.element(row('暂无任务')).toBeVisible()
  globalThis.VexoCollector = undefined
  const saved = { action_type: 'edit', schedule_type: 'task', has_deadline: 0, is_success: 1 }
  expect(onEvent).toHaveBeenCalledWith('schedule_save', expect.objectContaining(saved), 'schedule')
})

test('what is dropped on 今天 is due at the same time of day', async () => {
  await openList()
  const due = todos.find(({ id }) => id === '印照片')?.expireTime ?? 0
  await dragOnto(row('印照片'), row('今天').first())
  const expireTime = String(timeOn(localDay(Date.now()), localMinute(due)))
  await expect.poll(() => sent('/things/updateThings')).toEqual([{ id: '印照片', expireTime }])
})

test('only the label of its order turns an order, and 重新安排 begins with the day that was chosen last', async () => {
  await openList()
  const order = () => sent('/things/list').at(-1)
  await page.getByRole('button', { name: '排序方式' }).hover()
  await page.getByRole('button', { name: '按截至时间' }).click()
  await expect.poll(order).toMatchObject({ orderBy: 'expireTime', order: 'desc' })
  await page.getByRole('button', { name: '从远到近' }).click()
  await expect.poll(order).toMatchObject({ orderBy: 'expireTime', order: 'asc' })
  await page.getByRole('button', { name: '按截至时间' }).click()
  await expect.poll(order).toMatchObject({ orderBy: 'expireTime', order: 'desc' })
  await row('今天').first().click()
  const postpone = () => page.getByRole('button', { name: '重新安排' }).first().click()
  const month = () => document.querySelector('.ai-calendar-panel__title b')?.textContent
  await postpone()
  await page.getByRole('button', { name: '下个月' }).click()
  const chosen = month()
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => sent('/things/updateThings')).toHaveLength(1)
  change('印照片', { expireTime: Date.now() - DAY_MS })
  await refreshTodos()
  await postpone()
  expect(month()).toBe(chosen)
})

test('each change of page and view is reported; the kind saved last is what a double click makes', async () => {
  await openList()
  const onEvent = vi.fn<(name: string, fields: object, module: string) => void>()
  globalThis.VexoCollector = { onEvent } as unknown as typeof globalThis.VexoCollector
  onTestFinished(() => void (globalThis.VexoCollector = undefined))
  const switches = () => onEvent.mock.calls.flatMap(([name, fields]) => (name.endsWith('_switch') ? [fields] : []))
  await page.getByRole('button', { name: '编辑' }).nth(1).click()
  await page.getByRole('button', { name: '保存' }).click()
  await expect.element(page.getByRole('button', { name: '保存' })).not.toBeInTheDocument()
  changeView(CALENDAR_VIEWS[1])
  main.emitEvent('change-calendar-mode', 'calendar')
  await expect.poll(() => mainRouter.currentRoute.value.name).toBe('calendar')
  await mainRouter.push('/layout/schedule/things')
  await expect.poll(switches).toEqual([
    { view_before: 'month', view_after: 'week' },
    { view_before: 'week', view_after: 'month' },
    { tab_before: 'task', tab_after: 'calendar' },
    { tab_before: 'calendar', tab_after: 'task' },
  ])
  createFromGrid('2026-03-04')
  await expect.poll(() => shownItem.value?.mode).toBe('thing_edit')
  shownItem.value = undefined
})
