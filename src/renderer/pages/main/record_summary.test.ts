/** The texts that a model writes of a recording, on the tabs of its page. */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import {
  activateNoteDetailView,
  closeNoteAndGoHome,
  listClick,
  noteListState,
} from '../../notes/state/note_list_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, shownNotice } from './testing.ts'
import { openWithNotes, textNote, textOf } from './testing_editor.ts'

const note = textNote('r1', { type: '2', noteName: '编前会' })
const [DONE, FAILED] = [0, -3]
const OTHER_TAB = { tabId: '7', title: '大纲', content: '<p>三章</p>', sid: 's7' }

let content: { summaryContent: { aiMapData: object[] }; [more: string]: unknown }
let requests: { params: { type: string; noteV2: Record<string, unknown> } }[]
let savedExcerpts: unknown[]
let end: (code: number) => void

/** The panel writes what the test says, in place of the maker's service. */
function replacePanel(): void {
  const editor = theEditor()!
  editor.addCommand('JmqShowCustomAiChat', ((_ui: unknown, request: (typeof requests)[number]) => {
    requests.push(request)
    editor.execCommand('JmqMdRenderStart', false, { md: '' })
    end = (code) => {
      end = () => {}
      editor.execCommand('JmqMdRenderEnd', false, { md: '' })
      window.MCEAPI?.aiModuleGenerateCallback?.({ type: request.params.type, code, sid: 'new', msg: '' } as never)
    }
  }) as never)
  editor.addCommand('JmqCancelMeetingSummary', () => end(-100))
}
const write = (md: string) => theEditor()!.execCommand('JmqMdRenderMiddle', false, { md })
const shownText = () => theEditor()!.getBody().textContent
const tab = (name: string) => page.getByRole('tab', { name, exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })
const toolbarButton = (title: string) =>
  theEditor()!.getDoc().querySelector<HTMLButtonElement>(`.record-summary-toolbar [title="${title}"]`)
const stored = () =>
  (content.summaryContent.aiMapData as { tabId: string; content: string }[]).map(
    ({ tabId, content: name }) =>
      `${tabId}: ${textOf(String(fakeBridge.files.get(notePicturePath('r1', name)) ?? name))}`,
  )

beforeEach(async () => {
  content = { text: { onlineTransferTextPath: 't.txt' }, summaryContent: { aiMapData: [OTHER_TAB] } }
  requests = []
  savedExcerpts = []
  end = () => {}
  await openWithNotes([note, textNote('other')])
  const item = { beginTimeMills: 0, endTimeMills: 9, type: 1, content: '人齐了' }
  fakeBridge.files.set(notePicturePath('r1', 't.txt'), JSON.stringify([item]))
  fakeBridge.onCore('/note/getDetail', (() => ({ prop: note, note: { type: '2', content } })) as never)
  fakeBridge.onCore('/sync/pushOneNote', () => ({ code: 200, msg: '成功' }))
  let files = 0
  fakeBridge.onCore('/note/addChange', ({ data }) => {
    const name = `summary${(files += 1)}.txt`
    fakeBridge.files.set(notePicturePath('r1', name), data)
    return name
  })
  fakeBridge.onCore('/note/saveRecordContent', ({ content: json, summary }) => {
    savedExcerpts.push(summary)
    content = JSON.parse(json) as typeof content
    return 7
  })
})
afterEach(async () => {
  noteListState.aiGeneratingNoteId = ''
  await closeNoteAndGoHome()
  await flushDrafts()
  closeMainWindow()
})

async function open(): Promise<void> {
  await listClick(note, true)
  await expect.element(tab('纪要')).toBeVisible()
  await expect.poll(() => theEditor()?.initialized).toBe(true)
  replacePanel()
}

test('minutes are written, kept beside what the sync has brought meanwhile, and shown at the next opening', async () => {
  await open()
  await tab('纪要').click()
  await button('立即生成').click()
  await expect.poll(() => requests).toHaveLength(1)
  expect(requests[0]?.params).toMatchObject({ type: 'record_summary', noteV2: { objectName: 't.txt', promptId: '3' } })
  write('# 结论\n先扫地')
  await expect.poll(shownText).toBe('结论先扫地')
  content = { ...content, record: { pageList: ['a synced page'] } }
  end(DONE)
  await expect.poll(stored).toEqual(['7: 三章', '3: 结论先扫地'])
  expect([content['record'], savedExcerpts]).toEqual([{ pageList: ['a synced page'] }, [note.summary]])
  await expect.poll(() => toolbarButton('重新生成')).toBeTruthy()
  await tab('大纲').click()
  await expect.poll(shownText).toBe('三章')
  expect(toolbarButton('重新生成')).toBeNull()
  await tab('纪要').click()
  await expect.poll(shownText).toBe('结论先扫地')
})

test('a failure brings the former text back, and leaving asks and keeps nothing of a text that is half there', async () => {
  content.summaryContent.aiMapData = [{ tabId: '3', title: '纪要', content: '<p>旧的</p>' }]
  await open()
  await tab('纪要').click()
  await expect.poll(shownText).toBe('旧的')
  const regenerate = async () => {
    await expect.poll(() => toolbarButton('重新生成')).toBeTruthy()
    toolbarButton('重新生成')?.click()
    await button('确认').click()
  }
  await regenerate()
  await expect.poll(() => requests).toHaveLength(1)
  write('新的一半')
  end(FAILED)
  await expect.poll(shownNotice).toBe('生成失败，请重新生成')
  await expect.poll(shownText).toBe('旧的')
  await regenerate()
  await expect.poll(() => requests).toHaveLength(2)
  write('新的一半')
  await tab('转写').click()
  await button('继续生成').click()
  await expect.poll(shownText).toBe('新的一半')
  await tab('转写').click()
  await button('立即退出').click()
  await expect.element(tab('转写')).toHaveAttribute('aria-selected', 'true')
  expect([stored(), noteListState.aiGeneratingNoteId]).toEqual([['3: 旧的'], ''])
})

test('the question whether to leave a text that is being written goes when it is there', async () => {
  await open()
  await tab('纪要').click()
  await button('立即生成').click()
  await expect.poll(() => requests).toHaveLength(1)
  write('先扫地')
  await tab('转写').click()
  await expect.element(button('继续生成')).toBeVisible()
  end(DONE)
  await expect.element(button('继续生成')).not.toBeInTheDocument()
  await expect.element(tab('转写')).toHaveAttribute('aria-selected', 'true')
  await expect.poll(stored).toEqual(['7: 三章', '3: 先扫地'])
})

test('a transcript inside the content gets a file first, and a sync meanwhile does not end it', async () => {
  const item = { beginTimeMills: 0, endTimeMills: 9, type: 1, content: '先扫地' }
  content = { ...content, text: { onlineTransferTextPath: JSON.stringify([item]) } }
  fakeBridge.onCore('/note/saveRecordNote', ({ content: transcript }) => {
    fakeBridge.files.set(notePicturePath('r1', 'own.txt'), transcript)
    content = { ...content, text: { onlineTransferTextPath: 'own.txt' } }
    return { updateTime: 6, name: 'own.txt' }
  })
  await open()
  await tab('纪要').click()
  await button('立即生成').click()
  await expect.poll(() => requests).toHaveLength(1)
  expect(requests[0]?.params.noteV2['objectName']).toBe('own.txt')
  expect(JSON.parse(String(fakeBridge.files.get(notePicturePath('r1', 'own.txt'))))).toEqual([item])

  const data = JSON.stringify({ code: 0, data: { updateTime: Date.now() } })
  fakeBridge.raiseCore('pull_note_result', { type: 'update', noteId: 'r1', data })
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  write('扫地')
  await expect.poll(shownText).toBe('扫地')
  end(DONE)
  await expect.poll(stored).toEqual(['7: 三章', '3: 扫地'])
  await expect.poll(shownText).toBe('扫地')

  // as after a version was restored
  const shownAnew = activateNoteDetailView()
  expect(shownText()).toBe('')
  await shownAnew
  await expect.poll(shownText).toBe('扫地')
})
