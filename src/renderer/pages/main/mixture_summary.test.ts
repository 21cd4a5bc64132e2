/** A mixture note with a text that a model writes of it beside its pages. */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { IpcEnvelope } from '../../../base/ipc/envelope.ts'
import type { MixturePage } from '../../../base/model/mixture_note_model.ts'
import type { GenRichRequest } from '../../../base/note_generation.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { editorHost } from '../../notes/hosts.ts'
import { PageInfoModule } from '../../notes/mixture/page_info.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { openNote } from '../../notes/open/detail_views.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { closeNoteAndGoHome, listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, shownNotice } from './testing.ts'
import { openWithNotes, textNote, textOf } from './testing_editor.ts'

const note = textNote('m1', { type: '20', noteName: '纸样' })
const [DONE, FAILED, CANCELLED] = [0, -3, -100]

let pages: MixturePage[]
let revision: string
let savedMinutes: string[]
/** What the editor's panels were asked for. */
let requests: { objectName?: string; params?: { content: string; pages: number } }[]
let end: (code: number, msg?: string) => void

/** The panels write what the test says, in place of the maker's service. */
function replacePanels(): void {
  const editor = theEditor()!
  const start = (type: string) => (_ui: unknown, request: (typeof requests)[number]) => {
    requests.push(request)
    editor.execCommand('JmqMdRenderStart', false, { md: '' })
    end = (code, msg = '') => {
      end = () => {}
      editor.execCommand('JmqMdRenderEnd', false, { md: '' })
      window.MCEAPI?.aiModuleGenerateCallback?.({ type, code, sid: '', msg } as never)
    }
  }
  editor.addCommand('JmqShowMeetingSummary', start('meetingsummary') as never)
  editor.addCommand('JmqShowCustomAiChat', start('write_text') as never)
  editor.addCommand('JmqCancelMeetingSummary', () => end(CANCELLED))
}
const write = (md: string) => theEditor()!.execCommand('JmqMdRenderMiddle', false, { md })

beforeEach(async () => {
  pages = [{ id: 1, index: 0, src: { 'page.bin': 'page' }, hwCount: 2, pageState: 0 } as unknown as MixturePage]
  revision = 'read'
  savedMinutes = []
  requests = []
  end = () => {}
  await openWithNotes([note, textNote('other')])
  fakeBridge.files.set(notePicturePath('m1', 'page'), '四种纸样')
  const detail = () => ({
    prop: note,
    note: { type: '20', content: { source: 'K9', pages, audioSrc: { 'audio.json': 'audio' }, noteSrc: {} } },
    revision,
  })
  fakeBridge.onCore('/note/getDetail', detail as never)
  fakeBridge.onCore('/list/updateNoteViewMode', () => true as const)
  fakeBridge.onCore('/sync/pushOneNote', () => ({ code: 200, msg: '成功' }))
  fakeBridge.onCore('/things/getDirListV2', () => [])
  fakeBridge.onCore('/things/todayList', () => [])
  fakeBridge.onCore('/note/saveMeetingsummary', ({ content, revision: read }) =>
    read && read !== revision ? { code: STALE_REVISION, msg: '笔记内容冲突' } : savedMinutes.push(content),
  )
  fakeBridge.onCore('/note/addMixtureNote', async () => {
    await userEvent.keyboard('又')
    pages = [...pages, { ...pages[0], id: 2, index: 1, src: {} } as MixturePage]
    return detail() as never
  })
  fakeBridge.onCore('/note/saveRichMixtureNote', ({ index, content }) => {
    fakeBridge.files.set(notePicturePath('m1', `page${index}`), content)
    pages = pages.map((one) => (one.index === Number(index) ? { ...one, src: { 'page.bin': `page${index}` } } : one))
    return detail() as never
  })
})
afterEach(async () => {
  noteListState.aiGeneratingNoteId = ''
  await closeNoteAndGoHome()
  await flushDrafts()
  closeMainWindow()
})

async function open(html = ''): Promise<void> {
  const record = { html, duration: 9000, recordFragmentList: [{ bg: 0, ed: 9, type: 0, content: '看纸' }] }
  fakeBridge.files.set(notePicturePath('m1', 'audio'), JSON.stringify(record))
  await listClick(note, true)
  await expect.poll(() => PageInfoModule.audioRecord?.html).toBe(html)
  await expect.poll(() => theEditor()?.initialized).toBe(true)
  replacePanels()
}
const button = (name: string) => page.getByRole('button', { name, exact: true })
const choose = async (label: string) => {
  await button('Mentra').click()
  await page.getByRole('menuitem', { name: label }).click()
}
const shownText = () => theEditor()!.getBody().textContent
const asked = () =>
  fakeBridge
    .sentOn('CENTRE_MSG_REQUEST_CLIENT')
    .map((message) => message as IpcEnvelope)
    .filter(({ event }) => event === 'gen_rich')
    .map(({ data }) => (data as GenRichRequest).params)

test('minutes are kept, also when a sync changes the note meanwhile; the next time they are there at once', async () => {
  await open()
  await choose('会议纪要')
  await expect.poll(() => requests).toMatchObject([{ objectName: 'audio' }])
  expect([noteListState.aiGeneratingNoteId, editorHost.aiTaskRunning]).toEqual(['m1', true])
  write('# 定纸\n选乙')
  await expect.poll(shownText).toBe('定纸选乙')
  expect([theEditor()!.mode.isReadOnly(), editorHost.aiTaskRunning]).toEqual([true, false])
  revision = 'pulled'
  end(DONE)
  await expect.poll(() => savedMinutes).toEqual([expect.stringContaining('选乙')])
  // they are sent at once, or the notebook's next change would make a conflict copy
  const lastCall = (route: string) => fakeBridge.coreCalls.findLastIndex((call) => call.route === route)
  await expect.poll(() => lastCall('/sync/pushOneNote')).toBeGreaterThan(lastCall('/note/saveMeetingsummary'))
  await button('会议纪要').click()
  await choose('会议纪要')
  await expect.poll(shownText).toBe('定纸选乙')
  expect(requests).toHaveLength(1)
})

test('a note that is opened for its minutes shows them', async () => {
  openNote.pendingMeetingSummaryOpen = 'm1'
  await open('<p>旧</p>')
  await expect.poll(shownText).toBe('旧')
  expect([requests, openNote.pendingMeetingSummaryOpen]).toEqual([[], ''])
})

test.each([
  ['stopped before the first word', '旧', '', 'stop', '旧', []],
  ['stopped half-way', '旧', '新的一半', 'stop', '新的一半', ['新的一半']],
  ['broken off', '旧', '新的一半', 'fail', '旧', []],
  ['broken off, the first time', '', '新的一半', 'fail', '新的一半', ['新的一半']],
])('%s: the note has the text that it should', async (_case, before, written, how, after, saved) => {
  await open(before && `<p>${before}</p>`)
  await choose('会议纪要')
  if (before) {
    await button('重新生成').click()
    await button('立即生成').click()
  }
  await expect.poll(() => requests).toHaveLength(1)
  expect(shownText()).toBe('')
  if (written) write(written)
  if (how === 'stop') await button('停止生成').click()
  else end(FAILED, '网络中断')
  const isBroken = how === 'fail'
  await expect.poll(() => isBroken && shownNotice()).toBe(isBroken && '生成会议纪要失败，请重新生成')
  await expect.poll(shownText).toBe(after)
  await expect.element(button('重新生成')).toBeVisible()
  await expect.poll(() => savedMinutes.map((html) => textOf(html))).toEqual(saved)
  expect([noteListState.aiGeneratingNoteId, editorHost.aiTaskRunning]).toEqual(['', false])
})

test('without a text a failure gives the pages back, and nothing that comes later opens the text again', async () => {
  await open()
  await choose('OCR规整')
  await expect.poll(() => asked()).toMatchObject([{ textNoteSource: 206, isOcrPrompt: true }])
  fakeBridge.raiseCore('mixture_ocr_failure', { noteId: 'm1', msg: '无有效内容' })
  await expect.poll(shownNotice).toBe('无有效内容')
  await expect.poll(() => editorHost.doubleViewShown).toBe(false)
  fakeBridge.files.set('/organised.json', '{}')
  fakeBridge.raiseCore('mixture_ocr_success', { noteId: 'm1', data: { updateTime: 5, filepath: '/organised.json' } })
  await expect.element(button('Mentra')).toBeVisible()
  expect(requests).toEqual([])
})

test('the arranged pages are kept, and become the last page with what is typed meanwhile', async () => {
  await open()
  await choose('OCR规整')
  await expect.poll(() => asked()).toHaveLength(1)
  fakeBridge.files.set('/organised.json', '{\n  "sentenceList": [{ "content": "90 克" }]\n}')
  fakeBridge.raiseCore('mixture_ocr_success', { noteId: 'm1', data: { updateTime: 5, filepath: '/organised.json' } })
  await expect
    .poll(() => requests[0]?.params)
    .toMatchObject({ content: '{"sentenceList":[{"content":"90 克"}]}', pages: 1 })
  write('## 第1页\n90 克')
  end(DONE)
  await expect.poll(() => asked()[1]?.contentText).toContain('90 克')
  fakeBridge.raiseCore('gen_mixture_success', { noteId: 'm1', msg: '', data: { updateTime: 6 } })
  await button('插入笔记').dblClick()
  await expect.poll(() => PageInfoModule.renderer?.getEditor()?.getBody().textContent).toBe('又第1页90 克')
  await expect.poll(() => editorHost.doubleViewShown).toBe(false)
  expect(PageInfoModule.currentPageIndex).toBe(1)
  expect(fakeBridge.files.get(notePicturePath('m1', 'page1'))).toContain('第1页\n90 克')
  expect(fakeBridge.files.get(notePicturePath('m1', 'page'))).toBe('四种纸样')
})

test('a text that cannot become a page says why, or at least what has failed', async () => {
  await open('<p>纪要</p>')
  await choose('会议纪要')
  for (const msg of ['磁盘已满', '']) {
    fakeBridge.onCore('/note/addMixtureNote', () => ({ code: 500, msg }))
    await button('插入笔记').click()
    await expect.poll(shownNotice).toBe(msg || '创建融合笔记失败')
  }
})

test('whoever goes on in a conflict copy sees its pages, not the minutes that stood beside them', async () => {
  await open('<p>纪要</p>')
  await choose('会议纪要')
  await expect.poll(shownText).toBe('纪要')
  const copy = textNote('copy', { type: '20', oldNoteId: 'm1' })
  core.notes = [...core.notes, copy]
  fakeBridge.files.set(notePicturePath('copy', 'page'), '四种纸样')
  fakeBridge.raiseCore('sync_clash', { ...copy, oldNoteId: 'm1' })
  await button('确认').click()
  await expect.poll(() => mainRouter.currentRoute.value.params['id']).toBe('copy')
  expect(document.querySelector('#editor-container')?.checkVisibility()).toBe(false)
})
