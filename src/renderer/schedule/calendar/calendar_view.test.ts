/*
 * Drives the calendar page inside the main window in a real browser, with a fake bridge answering
 * in place of the core. A test opens March 2026 with the events it wants stored, works with
 * pointer and keys, and then checks what is on screen or which calls reached the core. The stored
 * events and the refusal switch are shared variables that the answers read at each call, so a test
 * can change them midway and reload. The selected day and the view live in the calendar's state
 * and outlast a window, so tests that leave the month view return to it.
 */
import 'element-plus/dist/index.css'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { type EventChange, timeFields } from '../../../base/schedule/event_changes.ts'
import { timeOn } from '../../../base/utils/local_days.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { openScheduleLink } from '../../pages/main/links/schedule_links.ts'
import { closeMainWindow, openMainWindow } from '../../pages/main/testing.ts'
import { openText, openWithNotes, textNote, textOf, typeText } from '../../pages/main/testing_editor.ts'
import { returnToTextAfterDialogs } from '../../shared/dialog_return.ts'
import { keepDoubleClicksOutOfNewDialogs } from '../../shared/double_click.ts'
import { focusFieldsOfNewDialogs } from '../../shared/field_focus.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { passEscapeOfClosedLists } from '../../shared/select_escape.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import '../../shared/theme/tokens.css'
import {
  CALENDAR_VIEWS,
  MONTH_VIEW,
  calendarDataStatus,
  changeView,
  reloadCalendar,
  setSelectedDay,
} from '../calendar_state.ts'
// Loaded beforehand: the note list's own start would overtake a navigation that waits for them.
import '../schedule_page.vue'
import './calendar.vue'
import { createFromGrid, openNewItem, shownItem } from './calendar_edits.ts'

// Installed once for all tests, which count on them: several type right after a dialog has opened,
// or double-click where a dialog appears under the pointer.
keepDoubleClicksOutOfNewDialogs()
passEscapeOfClosedLists()
focusFieldsOfNewDialogs()
returnToTextAfterDialogs()

/**
 * Read anew by each answer to getScheduleList, so assigning another array changes what the next
 * reload brings.
 */
let events: ScheduleRecord[] = []
/**
 * While true, applyChange is refused with 磁盘已满.
 */
let isFull = false

/**
 * The title follows from the id, as in 会7, and is what the tests look for. `more` comes last and
 * can replace the hour from 09:00.
 */
const event = (id: number, day: string, more: Partial<ScheduleRecord> = {}): ScheduleRecord => ({
  id,
  uuid: String(id),
  delFlag: 0,
  title: `会${id}`,
  configTime: true,
  ...timeFields({ start: timeOn(day, '09:00'), end: timeOn(day, '10:00') }),
  ...more,
})
/**
 * Falls back to the body, so that a cell not yet drawn makes a poll try again instead of throwing.
 */
const cell = (day: string) => document.querySelector(`.calendar-cell[data-date="${day}"]`) ?? document.body
/**
 * Exact, because a name such as 保存 or 编辑 could otherwise match a longer label.
 */
const click = (name: string) => page.getByRole('button', { name, exact: true }).click()
/**
 * The changes sent so far, oldest first, with those that were refused.
 */
const changes = () =>
  fakeBridge.coreCalls
    .filter(({ route }) => route === '/schedule/applyChange')
    .map(({ params }) => JSON.parse(String(params['changeJson'])) as EventChange)

/**
 * Waits for the note in the list before it moves on, since the list's own start would overtake the
 * navigation.
 */
async function openMarch(stored: ScheduleRecord[]): Promise<void> {
  await openMainWindow([], [{ noteId: 'n1', noteName: '桥', type: '10', createTime: 1 }])
  fakeBridge.onCore('/note/getDetail', () => ({ code: 500, msg: '' }))
  await expect.element(page.getByText('桥', { exact: true })).toBeVisible()
  await turnToMarch(stored)
}

/**
 * Sets the answers before it navigates, because opening the page already asks for them. It also
 * takes back a refusal left by an earlier test.
 */
async function turnToMarch(stored: ScheduleRecord[]): Promise<void> {
  ;[events, isFull] = [stored, false]
  fakeBridge.onCore('/schedule/getScheduleList', () => events)
  fakeBridge.onCore('/schedule/getScheduleDate', () => [])
  fakeBridge.onCore('/things/list', () => [])
  fakeBridge.onCore('/sync/syncSchedule', () => true as const)
  fakeBridge.onCore('/schedule/applyChange', () => (isFull ? { code: 500, msg: '磁盘已满' } : event(99, '2026-03-01')))
  await mainRouter.push('/layout/schedule/calendar/2026-03-02')
  await expect.element(page.getByRole('heading', { name: '2026年3月' })).toBeVisible()
  // The heading may stand before the grid does; the tests need the cells.
  await expect.poll(() => document.querySelector('.calendar-cell[data-date="2026-03-11"]')).not.toBeNull()
}

// Every change ends with a reload, which must not reach the next test's core.
afterEach(async () => {
  // A route that was never called gives -1, so a test without changes passes at once.
  const lastCall = (route: string) => fakeBridge.coreCalls.findLastIndex((call) => call.route === route)
  await vi.waitFor(() => {
    // All three reads have to come after the last change. With a change at index 12 and reads at
    // 13, 14 and 9, the smallest is 9 and the wait goes on.
    const reload = ['/schedule/getScheduleList', '/schedule/getScheduleDate', '/things/list'].map(lastCall)
    const change = ['/schedule/applyChange', '/things/add', '/things/updateThings'].map(lastCall)
    if (Math.min(...reload) < Math.max(...change)) throw new Error('no reload has followed the last change')
  })
  closeMainWindow()
})

// The first save is refused and the second goes through, so the form has to survive the refusal
// with its title, time and linked note intact.
test('a double click makes an event on that day, with what is typed at once; a refusal keeps the form', async () => {
  await openMarch([])
  const day = '2026-03-11'
  await userEvent.dblClick(cell('2026-03-11'))
  // Nothing clicks into the field first, so it must have the focus by itself. The word is still
  // being composed here, and the field has to show it unfinished.
  await composeWord('kan qiao')
  await expect.element(page.getByPlaceholder('添加主题')).toHaveValue('kan qiao')
  await finishWord('看桥')
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('button', { name: '事件' })).toHaveFocus()
  await expect.element(page.getByPlaceholder('添加主题')).toHaveValue('看桥')
  // Typed without a leading zero. The change below carries 07:05 and an end of 08:05, so the end
  // has moved along and kept the hour between them.
  await page.getByPlaceholder('请选择时间').first().fill('7:05')
  await userEvent.keyboard('{Enter}')
  await click('添加关联笔记')
  await page.getByRole('dialog').getByText('桥', { exact: true }).click()
  // Two buttons bear this name while the note picker is open over the form; the last one belongs
  // to the picker.
  await page.getByRole('button', { name: '保存' }).last().click()
  isFull = true
  await click('保存')
  await expect.poll(() => document.body.textContent).toContain('磁盘已满')
  isFull = false
  // The second attempt is made with Enter in the title field, not with the button.
  await page.getByPlaceholder('添加主题').click()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => changes().length).toBe(2)
  // Index 0 is the refused attempt, which was recorded as well.
  expect(changes()[1]).toMatchObject({
    kind: 'create',
    fields: {
      title: '看桥',
      startTimeStr: `${day} 07:05:00`,
      endTimeStr: `${day} 08:05:00`,
      extInfo: '[{"noteId":"n1","noteName":"桥","noteType":10}]',
    },
  })
})

// The form is left twice: once the question is answered with 继续填写 and the text stays, once with 放弃
// and the form goes.
test('the menu is used by keys alone; the title stays when the kind is changed, and is not thrown away unasked', async () => {
  await openMarch([])
  await userEvent.click(page.getByRole('button', { name: '新建', exact: true }))
  await expect.element(page.getByRole('menu')).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('menuitem', { name: '事件' })).toHaveFocus()
  // The letters follow Enter in the same call, so they arrive only if the new form takes the focus
  // at once.
  await userEvent.keyboard('{Enter}hello')
  const subject = page.getByPlaceholder('添加主题')
  await expect.element(subject).toHaveValue('hello')
  await userEvent.keyboard('{Escape}')
  await click('继续填写')
  await expect.element(subject).toHaveValue('hello')
  // Turns the event form into a to-do's, which shows in the field 截止时间; the title has to come
  // along.
  await click('任务')
  await expect.element(page.getByText('截止时间')).toBeVisible()
  await expect.element(subject).toHaveValue('hello')
  await userEvent.keyboard('{Escape}')
  await click('放弃')
  await expect.element(subject).not.toBeInTheDocument()
})

test('in a week a click makes an event at that quarter of an hour; what is drawn only marks', async () => {
  await openMarch([event(1, '2026-03-04')])
  changeView(CALENDAR_VIEWS[1])
  await expect.element(page.getByText('会1')).toBeInTheDocument()
  const day = (date: string) => document.querySelector(`.time-grid__day[data-date="${date}"]`) ?? document.body
  // Turns a time into a place in a day's column, whose height stands for 24 hours: at 960 pixels,
  // 13:05 lies at 523. The height is taken from 3 March and used for other days, so the columns
  // have to be equally high.
  const at = (minute: string) => {
    const [hours = 0, minutes = 0] = minute.split(':').map(Number)
    return { x: 60, y: Math.round((day('2026-03-03').clientHeight * (hours + minutes / 60)) / 24) }
  }
  // Both ends widen to whole quarters: 13:05 becomes 13:00 and 14:35 becomes 14:45, hence the
  // height of 1:45 below.
  await userEvent.dragAndDrop(day('2026-03-05'), day('2026-03-05'), {
    sourcePosition: at('13:05'),
    targetPosition: at('14:35'),
  })
  await expect.poll(() => calendarDataStatus.selectedDay).toBe('2026-03-05')
  expect(document.querySelector('.time-grid__selection')?.clientHeight).toBe(at('1:45').y)
  // Drawing selects the day but opens no form.
  expect(shownItem.value).toBeUndefined()
  // The button is released outside the grid. The drawing has to end there too, or the hover below
  // would go on stretching it.
  await userEvent.dragAndDrop(day('2026-03-05'), page.getByRole('button', { name: '向前' }), {
    sourcePosition: at('13:05'),
  })
  const drawn = document.querySelector('.time-grid__selection')?.clientHeight
  await userEvent.hover(day('2026-03-05'), { position: at('15:35') })
  expect(document.querySelector('.time-grid__selection')?.clientHeight).toBe(drawn)
  // 13:50 lies in the quarter that begins at 13:45, and the form starts there.
  await userEvent.click(day('2026-03-03'), { position: at('13:50') })
  await expect.element(page.getByPlaceholder('请选择时间').first()).toHaveValue('13:45')
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => document.querySelector('.time-grid__selection')).toBeNull()
  // The next test opens its window with whatever view the state holds.
  changeView(MONTH_VIEW)
})

// The first click opens the dialog under the pointer, so the second lands in it. It must neither
// press 编辑 nor select a word.
test('a double click on an entry marks and presses nothing in the dialog that its first click opens', async () => {
  await openMarch([event(1, '2026-03-18', { title: '桥头开会带上图纸和木样' })])
  await userEvent.dblClick(page.getByText('桥头开会带上图纸和木样'))
  await expect.element(page.getByRole('button', { name: '编辑' })).toBeVisible()
  expect(String(getSelection())).toBe('')
})

test('a double click on the box of a to-do ticks it', async () => {
  await openMarch([])
  // One object serves as the store: the list returns it and setIsDone writes to it, so a reload
  // shows what was ticked.
  const todo = { id: 't1', title: '订票', localId: '0', doneFlag: 0, expireTime: timeOn('2026-03-18') }
  fakeBridge.onCore('/things/list', () => [todo as ThingsRecord])
  fakeBridge.onCore('/things/setIsDone', ({ isDone }) => void (todo.doneFlag = Number(isDone)))
  await reloadCalendar()
  const box = page.getByRole('checkbox', { name: '完成' })
  await box.click()
  await expect.element(box).toBeChecked()
  // the second click of a slow double click
  box.element().dispatchEvent(new MouseEvent('click', { detail: 2, bubbles: true }))
  await reloadCalendar()
  // A second click that counted would have set this back to 0.
  expect(todo.doneFlag).toBe(1)
})

// The second half has a link arrive while the form is open. Saving must take away only the link
// that was removed, and not write back the list with which the form was opened.
test('the form of a to-do gives a new one an id of its own, and leaves links alone that have come since', async () => {
  const linked = (...ids: string[]) => JSON.stringify(ids.map((noteId) => ({ noteId, noteName: noteId })))
  const sent = (route: string) =>
    fakeBridge.coreCalls.filter((call) => call.route === route).map(({ params }) => params)
  await openMarch([])
  const todo = { id: 't1', title: '订票', localId: '0', doneFlag: 0, expireTime: timeOn('2026-03-18') }
  // The list's answer reads this at each call, so the assignment further down reaches the page
  // with the next reload.
  let extInfo = linked('a', 'b')
  fakeBridge.onCore('/things/list', () => [{ ...todo, extInfo } as ThingsRecord])
  fakeBridge.onCore('/things/add', () => '')
  fakeBridge.onCore('/things/updateThings', () => undefined)
  openNewItem('thing_edit')
  await page.getByPlaceholder('添加主题').fill('看桥')
  await click('保存')
  // two computers may make one in the same second
  await expect
    .poll(() => sent('/things/add'))
    .toMatchObject([{ title: '看桥', id: expect.stringMatching(/^[\da-f-]{36}$/) }])
  await page.getByText('订票').click()
  await click('编辑')
  // The form was opened with a and b; c comes in behind its back.
  extInfo = linked('a', 'b', 'c')
  await reloadCalendar()
  await page.getByTitle('解除关联').first().click()
  await click('保存')
  // Removing a from a, b and c leaves b and c. toEqual also demands that no unchanged field, such
  // as the title, is sent.
  await expect.poll(() => sent('/things/updateThings')).toEqual([{ id: 't1', extInfo: linked('b', 'c') }])
})

test('a form that was filled in is thrown away by nobody else, neither by key nor by a visit to a linked note', async () => {
  const extInfo = '[{"noteId":"n1","noteName":"桥","noteType":10}]'
  await openMarch([event(1, '2026-03-03', { extInfo })])
  await page.getByText('会1').click()
  await click('编辑')
  const subject = page.getByPlaceholder('添加主题')
  await subject.fill('看桥')
  // The Escape that follows comes after a list inside the form has closed. It has to reach the
  // form and raise the question.
  await userEvent.click(document.querySelector('.edit-dialog .el-select') ?? document.body)
  await page.getByRole('option', { name: '30分钟前提醒' }).click()
  await userEvent.keyboard('{Escape}')
  await click('继续填写')
  await expect.element(subject).toHaveValue('看桥')
  await page.getByRole('dialog').getByText('桥', { exact: true }).click()
  await expect.poll(() => mainRouter.currentRoute.value.path).not.toContain('calendar')
  // Hidden but still in the document, which is how the text lasts through the visit; after 放弃
  // below it is gone altogether.
  await expect.element(subject).not.toBeVisible()
  await mainRouter.push('/layout/schedule/calendar')
  await expect.element(subject).toHaveValue('看桥')
  await userEvent.keyboard('{Escape}')
  await click('放弃')
  await expect.element(subject).not.toBeInTheDocument()
})

// Needs no window: it calls the functions behind the grid and the menu and reads the item they
// share.
test('the menu makes its items on the selected day, at the time that was clicked last', async () => {
  const slotOn = (day: string) => ({ start: timeOn(day, '09:00'), end: timeOn(day, '10:00'), configTime: true })
  createFromGrid('2026-03-04', slotOn('2026-03-04'))
  setSelectedDay('2026-03-06')
  openNewItem('schedule_edit')
  // The hour comes from the click on 4 March, the day from the later selection, so the slot is
  // 09:00 to 10:00 on 6 March.
  await expect.poll(() => shownItem.value).toMatchObject({ day: '2026-03-06', slot: slotOn('2026-03-06') })
  // A click that brings no time makes the menu forget the earlier one.
  createFromGrid('2026-03-04')
  await expect.poll(() => shownItem.value?.slot).toBeUndefined()
  // Shared with the other tests, whose window would otherwise open with this item.
  shownItem.value = undefined
})

test('an occurrence is edited and deleted as the one that was opened, with what was changed', async () => {
  const series = event(1, '2026-03-02', { repeatDays: '1', repeatStartTime: timeOn('2026-03-02'), repeatEndTime: 0 })
  await openMarch([series])
  // The series falls on 2, 9 and 16 March, so index 2 is the 16th, the day that both changes have
  // to name.
  await page.getByText('会1').nth(2).click()
  await click('编辑')
  await page.getByPlaceholder('添加主题').fill('新会')
  await click('保存')
  await expect.poll(() => document.querySelector('.edit-dialog')).toBeNull()
  // The stored series has not changed, as the fake only records the edit, so the old title is
  // there again after the reload.
  await page.getByText('会1').nth(2).click()
  await click('删除')
  isFull = true
  await click('仅删除此事件')
  await expect.poll(() => document.body.textContent).toContain('磁盘已满')
  const opened = { event: { id: 1, uuid: '1' } }
  // The edit carries the title alone and holds from that day on, while the deletion touches one
  // day. The refused deletion is listed too, since the call was made.
  expect(changes()).toEqual([
    { kind: 'edit', ...opened, edit: { day: '2026-03-16', scope: 'future', fields: { title: '新会' } } },
    { kind: 'delete', ...opened, deletion: { day: '2026-03-16', scope: 'one' } },
  ])
})

// The event lies months before the period last shown, so the calendar has to turn to November as
// well as open the item.
test('a link opens its event on its own day while the calendar is hidden', async () => {
  await openMarch([event(7, '2025-11-20')])
  await mainRouter.push('/layout/list/home')
  await openScheduleLink('7')
  await expect.element(page.getByText('2025-11-20 09:00:00 - 2025-11-20 10:00:00')).toBeVisible()
  await expect.poll(() => document.querySelector('.item-event.active')?.textContent).toContain('会7')
})

test('a silent sync that ends with a failure fills a day all the same, whose link counts and lists all that does not fit', async () => {
  await openMarch([event(1, '2026-03-03')])
  await expect.element(page.getByText('会1')).toBeVisible()
  events = Array.from({ length: 40 }, (_, id) => event(id + 1, '2026-03-03'))
  fakeBridge.raiseCore('sync_error', { msg: '', event: 'calendar', source: 'silent' })
  // What is seen in the cell plus the number in its link. Without a link the sum is NaN, and the
  // poll tries again.
  const total = () => {
    // Entries that are only made invisible remain in the document, so visibility has to be asked
    // for expressly.
    const shown = [...cell('2026-03-03').querySelectorAll('.item-event')].filter((one) =>
      one.checkVisibility({ visibilityProperty: true }),
    )
    return shown.length + Number(/还有(\d+)项/.exec(cell('2026-03-03').textContent)?.[1])
  }
  await expect.poll(total).toBe(40)
  await page.getByText(/还有\d+项/).click()
  await expect.poll(() => document.querySelectorAll('.calendar-overflow .item-event').length).toBe(40)
  // Tab goes to an entry in the list and the space opens it. After Escape the focus has to be back
  // on the link that started it all.
  await userEvent.keyboard('{Tab} ')
  await expect.element(page.getByRole('button', { name: '编辑' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText(/还有\d+项/)).toHaveFocus()
})

// The middle event runs from 19:30 to 01:30 and so reaches into 4 March, whose own event must
// still be seen.
test('an event that lasts past midnight hides nothing of the next day', async () => {
  const night = timeFields({ start: timeOn('2026-03-03', '19:30'), end: timeOn('2026-03-04', '01:30') })
  await openMarch([event(1, '2026-03-03'), event(2, '2026-03-03', night), event(3, '2026-03-04')])
  await expect.element(page.getByText('会3')).toBeVisible()
})

// 8 March is a Sunday, so the shift crosses from one row of the month into the next and is drawn
// in both cells.
test('where a night shift goes on, it says when it ends and not when it began', async () => {
  const night = timeFields({ start: timeOn('2026-03-08', '23:00'), end: timeOn('2026-03-09', '06:30') })
  await openMarch([event(1, '2026-03-08', night)])
  const times = () =>
    ['2026-03-08', '2026-03-09'].map((day) => cell(day).querySelector('.item-event time')?.textContent)
  await expect.poll(times).toEqual(['23:00', '至06:30'])
})

test('in a week, what lasts several days says on each of them what holds for it, and keeps its title in sight', async () => {
  const trip = timeFields({ start: timeOn('2026-03-03', '08:00'), end: timeOn('2026-03-05', '20:00') })
  await openMarch([event(1, '2026-03-03', trip)])
  changeView(CALENDAR_VIEWS[1])
  const parts = (name: string) => [...document.querySelectorAll<HTMLElement>(`.time-grid__day .item-event ${name}`)]
  // Three days are drawn but only two say a time: the first its start and the last its end. On the
  // 4th it neither begins nor ends.
  await expect.poll(() => parts('time').map((one) => one.textContent)).toEqual(['08:00', '至20:00'])
  const scroller = document.querySelector('.time-grid__scroller')!
  // Halfway down, the top of each column is out of view. The titles have to stay at or below the
  // upper edge in all three parts.
  scroller.scrollTop = scroller.scrollHeight / 2
  const edge = scroller.getBoundingClientRect().top
  await expect
    .poll(() => parts('.cut').map((one) => one.getBoundingClientRect().top >= edge))
    .toEqual([true, true, true])
  changeView(MONTH_VIEW)
})

// The visit to the calendar takes the editor off the screen; it has to come back writable and with
// its text.
test('a note is written in before and after a visit to the calendar, and keeps both', async () => {
  const store = await openWithNotes([textNote('n9', { noteName: '廊桥', createTime: timeOn('2026-03-04', '09:00') })])
  await openText('n9')
  typeText('一')
  await turnToMarch([])
  // The first text has to reach the store before the note is opened again, or the test could not
  // tell whether it was kept.
  await expect.poll(() => textOf(store.texts.get('n9')?.html)).toBe('〔n9〕一')
  await page.elementLocator(cell('2026-03-04')).getByText('廊桥').click()
  await expect.poll(() => theEditor()?.getContainer().checkVisibility({ visibilityProperty: true })).toBe(true)
  // Being visible is not enough, as letters typed while the editor is read-only would be lost.
  await expect.poll(() => theEditor()?.mode.isReadOnly()).toBe(false)
  typeText('二')
  await expect.poll(() => textOf(store.texts.get('n9')?.html)).toBe('〔n9〕一二')
})

test('on a journey the calendar that is open shows the times of the new place', async () => {
  const session = cdp() as unknown as { send(method: string, params: object): Promise<unknown> }
  const travelTo = (timezoneId: string) => session.send('Emulation.setTimezoneOverride', { timezoneId })
  // Registered before the first change of zone, so that the override is lifted even when the test
  // fails.
  onTestFinished(() => travelTo('').then(() => undefined))
  await travelTo('Asia/Shanghai')
  // The event is built after the zone is set, so its 09:00 is Shanghai's.
  await openMarch([event(1, '2026-03-11')])
  await expect.poll(() => cell('2026-03-11').textContent).toContain('会109:00')
  await travelTo('Pacific/Apia')
  // Has the calendar load again without any navigation, as the open page must notice the new zone
  // by itself.
  fakeBridge.raiseCore('sync_events', undefined)
  // 09:00 at UTC+8 is 01:00 UTC, which at UTC+13 is 14:00 on the same day. The title 会1 and the
  // time stand side by side in the text.
  await expect.poll(() => cell('2026-03-11').textContent).toContain('会114:00')
})
