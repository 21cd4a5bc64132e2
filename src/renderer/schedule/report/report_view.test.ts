import 'element-plus/dist/index.css'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { appEvent } from '../../../base/event/app_event.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { timeFields } from '../../../base/schedule/event_changes.ts'
import { timeOn } from '../../../base/utils/local_days.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { closeMainWindow, shownNotice } from '../../pages/main/testing.ts'
import { openWithNotes, textNote, textOf } from '../../pages/main/testing_editor.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import '../../shared/theme/tokens.css'
import { CALENDAR_VIEWS, MONTH_VIEW, changeView } from '../calendar_state.ts'
// Loaded beforehand: the note list's own start would overtake a navigation that waits for them.
import '../schedule_page.vue'
import '../calendar/calendar.vue'

const stored = new Map<string, string>()
const based = vi.fn<(html?: string) => void>()
const asked = vi.fn<(request: unknown) => void>()

async function openDay(report = ''): Promise<void> {
  stored.clear()
  asked.mockClear()
  if (report) stored.set('2026-03-02', report)
  await openWithNotes([textNote('n9')])
  const minutes = (tabId: string) => ({ summaryContent: { aiMapData: [{ tabId, content: '纪要' }] } })
  const contents: Record<string, object> = { r1: minutes('3'), r2: minutes('2') }
  fakeBridge.onCore(
    '/note/getDetail',
    ({ noteId }) => ({ prop: { noteId, type: '2' }, note: { content: contents[noteId] } }) as never,
  )
  const extInfo = JSON.stringify([{ noteId: 'r1', noteType: 2 }, { noteId: 'r2', noteType: 2 }, { noteId: 'n9' }])
  const times = timeFields({ start: timeOn('2026-03-02', '09:00'), end: timeOn('2026-03-02', '10:00') })
  const meeting = { uuid: 'e1', delFlag: 0, title: '选题会', extInfo, ...times } as ScheduleRecord
  const task = { id: 't1', title: '订票', doneFlag: 1, expireTime: timeOn('2026-03-03') } as ThingsRecord
  fakeBridge.onCore('/schedule/getScheduleList', () => [meeting])
  fakeBridge.onCore('/schedule/getScheduleDate', () => [])
  fakeBridge.onCore('/things/list', () => [task])
  fakeBridge.onCore('/sync/syncSchedule', () => true as const)
  fakeBridge.onCore('/schedule/dayAllSchedule', ({ day }) => (day === '2026-03-02' ? [meeting] : []))
  fakeBridge.onCore('/things/getTheDayAll', ({ day }) => (day === '2026-03-03' ? [task] : []))
  fakeBridge.onCore('/scheduleReport/getReportDetailByReportDate', ({ reportDate }) =>
    stored.has(reportDate) ? ({ reportDate, html: stored.get(reportDate) } as never) : null,
  )
  fakeBridge.onCore('/scheduleReport/createReportLocal', ({ reportDate, html, basedOn }) => {
    based(basedOn)
    stored.set(reportDate, html)
    return null as never
  })
  await mainRouter.push('/layout/schedule/calendar/2026-03-02')
  await expect.poll(() => theEditor()?.initialized).toBe(true)
  theEditor()?.addCommand('JmqStartWeeklyReport', (_ui: boolean, request: unknown) => asked(request))
}
afterEach(closeMainWindow)

function write(markdown: string, code: number): void {
  const editor = theEditor()
  editor?.execCommand('JmqMdRenderStart', false, { md: markdown })
  editor?.execCommand('JmqMdRenderEnd', false, { md: '' })
  appEvent.emit('weekly-report-generate-result', { code, sid: '', msg: code ? '服务忙' : '' })
}
const shown = () => theEditor()?.getBody()?.textContent
const click = (name: string) => page.getByRole('button', { name, exact: true }).click()

async function writeAnew(): Promise<void> {
  const before = asked.mock.calls.length
  await page.getByTitle('重新生成', { exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: '重新生成', exact: true }).click()
  await expect.poll(() => asked.mock.calls.length).toBe(before + 1)
}

/** Opens a report of one letter, with the caret behind it. */
async function editReport() {
  await openDay('<p>一</p>')
  await click('2026-03-02日报')
  await expect.poll(shown).toBe('一')
  const editor = theEditor()!
  editor.focus()
  editor.selection.setCursorLocation(editor.getBody().querySelector('p')!.firstChild!, 1)
  return editor
}

test("a report is made of two days' records, keeps what the user changes, and survives a failed new one", async () => {
  await openDay()
  await click('生成日报')
  await expect
    .poll(() => asked.mock.lastCall?.[0])
    .toMatchObject({
      type: 'schedule_report_day',
      data: {
        current: [{ name: '选题会', id: 'r1' }],
        next: [],
        currentTask: [],
        nextTask: [{ name: '订票【已完成】', id: '' }],
      },
    })
  write('选题会开完了', 0)
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toBe('选题会开完了')

  theEditor()?.getDoc().execCommand('insertText', false, '补：')
  await click('返回日历')
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toContain('补：')
  const edited = textOf(stored.get('2026-03-02'))

  await click('2026-03-02日报')
  await expect.poll(shown).toBe(edited)
  await writeAnew()
  write('半句', -3)
  await expect.poll(shownNotice).toBe('服务忙')
  expect(shown()).toBe(edited)
  await click('返回日历')
  expect([...stored.keys()]).toEqual(['2026-03-02'])
  expect(textOf(stored.get('2026-03-02'))).toBe(edited)
})

test('a weekly report has an event over three days once, and each occurrence of a series', async () => {
  await openDay()
  const [trip, swim] = [
    { uuid: 'e2', title: '进山' } as ScheduleRecord,
    { uuid: 'e3', title: '游泳', repeatDays: '2,5' },
  ]
  fakeBridge.onCore('/schedule/getScheduleAllByRange', (range) =>
    Number(range.startDay) > timeOn('2026-03-08')
      ? []
      : [swim as ScheduleRecord, trip, trip, trip, swim as ScheduleRecord],
  )
  fakeBridge.onCore('/things/getThingAllByRange', () => [])
  changeView(CALENDAR_VIEWS[1])
  await click('生成周报')
  const current = ['游泳', '进山', '游泳'].map((name) => ({ name, id: '' }))
  await expect
    .poll(() => asked.mock.lastCall?.[0])
    .toMatchObject({ type: 'schedule_report_week', data: { current, next: [] } })
  await expect.element(page.getByRole('heading', { name: '2026-03-02-2026-03-08周报' })).toBeVisible()
  changeView(MONTH_VIEW)
})

test('a report is written anew only when that is wanted, and undo brings back what was typed', async () => {
  const editor = await editReport()
  editor.getDoc().execCommand('insertText', false, '二')
  await page.getByTitle('重新生成', { exact: true }).click()
  await click('取消')
  await expect.poll(() => page.getByRole('dialog').elements()).toEqual([])
  expect([shown(), asked.mock.calls.length]).toEqual(['一二', 0])
  await writeAnew()
  write('新的', 0)
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toBe('新的')
  editor.focus()
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(shown).toBe('一二')
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toBe('一二')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(shown()).toBe('一二')
  await click('返回日历')
})

test('a report that the sync has changed shows at once, and the next edit goes on from it', async () => {
  const editor = await editReport()
  stored.set('2026-03-02', '<p>一二</p>')
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'calendar', source: 'silent' })
  await expect.poll(shown).toBe('一二')
  editor.getDoc().execCommand('insertText', false, '零')
  await click('返回日历')
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toBe('一零二')
  expect(based.mock.lastCall).toEqual(['<p>一二</p>'])
})

test('what is typed without a pause is stored meanwhile, and stays together when the sync changes the report', async () => {
  const editor = await editReport()
  let typed = '一'
  const type = () => {
    editor.execCommand('mceInsertContent', false, '字')
    typed += '字'
  }
  const typing = setInterval(type, 200)
  try {
    await expect.poll(() => textOf(stored.get('2026-03-02'))).toContain('字')
    const before = typed
    stored.set('2026-03-02', '<p>二</p>')
    fakeBridge.raiseCore('sync_done', { msg: '', event: 'calendar', source: 'silent' })
    await expect.poll(() => typed.length).toBeGreaterThan(before.length + 1)
  } finally {
    clearInterval(typing)
  }
  expect(shown()).toBe(typed)
  await click('返回日历')
})

test('a word that is being composed stays whole when the sync changes the report', async () => {
  await editReport()
  await composeWord('ni')
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toBe('一ni')
  stored.set('2026-03-02', '<p>一ni</p><p>二</p>')
  const readings = () => fakeBridge.coreCalls.filter(({ route }) => route.includes('getReportDetail')).length
  const before = readings()
  const sync = () => fakeBridge.raiseCore('sync_done', { msg: '', event: 'calendar', source: 'silent' })
  await expect.poll(() => (sync(), readings())).toBeGreaterThan(before + 2)
  await finishWord('你')
  await expect.poll(() => textOf(stored.get('2026-03-02'))).toBe('一你')
  expect(shown()).toBe('一你')
  await click('返回日历')
})
