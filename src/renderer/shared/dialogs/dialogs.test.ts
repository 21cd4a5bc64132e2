import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Component, createApp, defineComponent, h, nextTick } from 'vue'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { keepComposingKeys } from '../composing_keys.ts'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import { focusFieldsOfNewDialogs } from '../field_focus.ts'
import { noteFolders } from '../note_folders.ts'
import { leadTabIntoPopovers } from '../popover_tab.ts'
import AiDialog from './ai_dialog.vue'
import AiDialog2 from './ai_dialog2.vue'
import NoteExportOptionCheckbox from './note_export_option_checkbox.vue'
import { exportFormatsOf } from './note_export_formats.ts'
import DeleteDialog from './delete_dialog.vue'
import ExportPop from './export_pop.vue'
import MovePop from './move_pop.vue'
import { useRecordExportContent } from './use_record_export_content.ts'

beforeEach(() => {
  Object.assign(globalThis, {
    shell: {
      cachePath: '/data',
      cacheJoin: (parts: string[]) => parts.join('/'),
      existsSync: (path: string) => path.endsWith('3.html'),
      readFileSync: () => '<p>定了三件事</p>',
    },
  })
})
afterEach(() => document.body.replaceChildren())

async function show(component: Component, props: object) {
  createApp({ render: () => h(component, props) })
    .use(svgIconPlugin)
    .mount(document.body.appendChild(document.createElement('div')))
  await nextTick()
}

const buttons = () => [...document.querySelectorAll<HTMLElement>('.el-dialog button')]
const texts = () => buttons().map((button) => button.textContent?.trim())

test('Escape drops the word that is being composed, and closes the dialog only afterwards', async () => {
  keepComposingKeys()
  const closed: boolean[] = []
  await show(AiDialog, { visible: true, 'onUpdate:visible': (visible: boolean) => closed.push(visible) })
  await expect.poll(() => document.querySelector('.el-dialog')).not.toBeNull()
  const escape = (how: KeyboardEventInit) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { code: 'Escape', key: 'Escape', bubbles: true, ...how }))
  escape({ isComposing: true })
  escape({ key: 'Process', keyCode: 229 }) // so soon that the page has not seen the word yet
  await nextTick()
  expect(closed).toEqual([])
  escape({})
  await expect.poll(() => closed).toEqual([false])
})

test('Enter confirms a dialog at once, also from a box to tick, but not from the button that cancels', async () => {
  leadTabIntoPopovers()
  const heard: string[] = []
  const tell = (what: string) => () => heard.push(what)
  await show(
    defineComponent(
      () => () =>
        h(
          AiDialog2,
          {
            visible: true,
            cancelText: '取消',
            confirmText: '确定',
            onConfirm: tell('confirm'),
            onCancel: tell('cancel'),
          },
          () => h(NoteExportOptionCheckbox, { onToggle: tell('toggle') }),
        ),
    ),
    {},
  )
  await expect.poll(() => document.activeElement?.matches('.el-dialog')).toBe(true)
  await userEvent.keyboard('{Enter}')
  for (const [tabs, keys] of [
    ['{Tab}', ' '],
    ['', '{Enter}'],
    ['{Tab}', '{Enter}'],
  ])
    await userEvent.keyboard(`${tabs}${keys}`)
  expect(heard).toEqual(['confirm', 'toggle', 'confirm', 'cancel'])
})

test("the marked folder is the one that a note moves to, also after a click on the note's own", async () => {
  noteFolders.folderList = ['默认', '会议', '审稿'].map((dirName, id) => ({
    dirId: `${id}`,
    dirName,
    pid: '0',
  })) as ListedFolder[]
  await show(MovePop, { visible: true, itemData: { noteId: 'n1', dir: '2' } })
  for (const name of ['会议', '审稿']) {
    ;(await vi.waitUntil(() => document.querySelector<HTMLElement>(`[title=${name}]`))).click()
    await nextTick()
  }
  expect(document.querySelector('.el-tree-node.is-current')?.textContent).toBe('会议')
})

test('deleting something that repeats asks which ones, the first choice in red', async () => {
  const chosen: unknown[] = []
  const btnGroup = [{ value: '仅删除此事件' }, { value: '全部删除' }]
  await show(DeleteDialog, {
    modelValue: true,
    msgTitle: '删除该日程',
    delRepeat: '1',
    btnGroup,
    onHandleDelete: (...event: unknown[]) => chosen.push(event),
  })
  expect(document.body.textContent).toContain('你确定要删除该日程吗此任务为重复任务')
  expect(texts()).toEqual(['仅删除此事件', '全部删除', '取消'])
  expect(buttons().map((button) => button.classList.contains('strivo-button--danger'))).toEqual([true, false, false])
  buttons()[1]?.click()
  expect(chosen).toEqual([[btnGroup[1], 'schedule']])
})

test.each(['', '1'])('Enter refuses to delete for good, repeating or not (%j)', async (delRepeat) => {
  focusFieldsOfNewDialogs()
  const heard: unknown[] = []
  await show(DeleteDialog, {
    modelValue: true,
    delRepeat,
    btnGroup: [{ value: '全部删除' }],
    onHandleDelete: () => heard.push('deleted'),
    'onUpdate:modelValue': (isOpen: boolean) => heard.push(isOpen),
  })
  await expect.poll(() => document.activeElement?.textContent?.trim()).toBe('取消')
  await userEvent.keyboard('{Enter}')
  expect(heard).toEqual([false])
})

test.each([
  ['1', ['word', 'mp3', 'opus']],
  ['21', ['md', 'image']],
  ['99', []],
])('on Linux a note of kind %s is exported without PDF', (kind, values) => {
  expect(exportFormatsOf(kind, true).map(({ value }) => value)).toEqual(values)
})

test('a recording is exported as sound at once', async () => {
  const itemData = { type: '2', noteId: 'n1' }
  const events: unknown[][] = []
  await show(ExportPop, { visible: true, itemData, onExportFILE: (...event: unknown[]) => events.push(event) })
  buttons()[texts().indexOf('音频（MP3）')]?.click()
  expect(events).toEqual([['mp3', itemData]])
})

const page = { pngPath: 'p.png' }
const recording = {
  record: { pageList: [page, page, page, page] },
  summaryContent: {
    aiMapData: [
      { tabId: 3, content: '3.html' },
      { tabId: 7, title: '客户', content: '<p>&nbsp;</p>' },
      { tabId: 5, content: '<img src="a.png">' },
    ],
  },
}

test('the content of a recording: all is chosen at first, then what was exported last in that format', async () => {
  const sent: unknown[] = []
  const answer = { code: 200, msg: '', data: { note: { content: recording } } }
  const content = useRecordExportContent(
    (...event) => sent.push(event),
    new Map(),
    (async () => answer) as unknown as Parameters<typeof useRecordExportContent>[2],
  )
  expect(await content.open('pdf', { noteId: 'n1' })).toBe(true)
  expect(content.options.value.map(({ label }) => label)).toEqual(['手写笔记', '纪要', '手写重点关注'])
  expect(content.pageRangeText.value).toBe('全部')
  for (const { key } of content.options.value) content.toggle(key)
  expect(content.confirmDisabled.value).toBe(true)
  content.confirm()
  content.toggle('ai_tab_5')
  content.toggle('handwrite')
  content.choosePages([3, 1, 2])
  expect(content.pageRangeText.value).toBe('部分')
  content.confirm()
  expect(sent).toEqual([
    ['pdf', { modules: '["handwrite","ai_tab_5"]', params: { pages: '1,2,3', summaryTabIds: ['5'] } }],
  ])
  await content.open('word', { noteId: 'n1' })
  expect([content.state.modules.length, content.pageRangeText.value]).toEqual([3, '全部'])
  await content.open('pdf', { noteId: 'n1' })
  expect([content.state.modules, content.state.selectedPages]).toEqual([
    ['handwrite', 'ai_tab_5'],
    [1, 2, 3],
  ])
})
