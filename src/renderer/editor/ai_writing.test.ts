import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { loadRichEditor } from './manager.ts'
import type { AiListener, AiRequest } from './plugins/ai_service.ts'
import { AiWriter } from './plugins/ai_writer.ts'
import { openEditor, putCaret, saved, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'

/** The service as a test plays it. */
let service: AiListener
const cancelled = vi.fn<() => void>()
const reported = vi.fn<(result: unknown) => void>()
const request = { command: 'JmqShowMeetingSummary' } as AiRequest
let editor: NoteEditor
let writer: AiWriter

beforeEach(async () => {
  vi.clearAllMocks()
  editor = await openEditor('rich', { plugins: 'lists jmqmdrender jmqmeetingstyle jmqweeklyreport link' })
  writer = new AiWriter(editor, (_request, listener) => {
    service = listener
    return cancelled
  })
  editor.setContent('', { isNoteInit: true })
})
afterEach(async () => {
  ;(await loadRichEditor()).remove()
  document.body.replaceChildren()
})

test('a text that breaks off half-way stays, and the note can be written in', async () => {
  writer.write('meetingsummary', request, reported)
  service.onText('# 纪要\n\n第一')
  service.onText('段\n- 甲\n- 乙')
  await vi.waitFor(() => expect(editor.getBody().textContent).toContain('乙'))
  service.onEnd({ code: -3, sid: 's1', msg: '网络中断' })
  expect(reported.mock.calls).toEqual([[{ code: -3, sid: 's1', msg: '网络中断' }]])
  expect(shape(editor)).toBe('<h1>纪要</h1><p>第一段</p><ul><li>甲</li></ul><ul><li>乙</li></ul>')
  editor.undoManager.undo()
  expect(editor.getBody().textContent).toBe('')
  editor.undoManager.redo()
  putCaret(editor, '乙')
  await userEvent.keyboard('!')
  expect(saved(editor)).toContain('乙!')
})

test('a stop keeps the words so far and is told once; a new text of the same kind is not taken for its end', () => {
  writer.write('meetingsummary', request, reported)
  writer.write('meetingsummary', request, reported)
  service.onText('开头')
  expect(reported).not.toHaveBeenCalled()
  writer.cancel()
  expect(shape(editor)).toBe('<p>开头</p>')
  expect(reported.mock.calls).toEqual([[expect.objectContaining({ code: -100 })]])
  expect(cancelled).toHaveBeenCalledTimes(2)
})

test('a text ends with its note, and one without a word leaves the note as it was', () => {
  writer.write('meetingsummary', request, reported)
  service.onText('旧')
  editor.setContent('<p>another</p><p><br></p>', { isNoteInit: true })
  expect(cancelled).toHaveBeenCalledTimes(1)
  const before = saved(editor)
  writer.write('meetingsummary', request, reported)
  service.onEnd({ code: -3, sid: '', msg: '' })
  expect(saved(editor)).toBe(before)
  expect(window.JSHook?.getIsChanged?.()).toBe(false)
})

test.each(['a field', 'the title'])('a text begins on the first line, and leaves the keys in %s', async (place) => {
  editor.addCommand('JmqStartWeeklyReport', () => writer.write('weeklyreport', request, reported))
  const title = editor.getDoc().querySelector('textarea')!
  title.focus()
  const field = document.body.appendChild(document.createElement('input'))
  if (place === 'a field') field.focus()
  editor.execCommand('JmqStartWeeklyReport')
  service.onText('种树')
  await userEvent.keyboard('ab')
  service.onEnd({ code: 0, sid: 's1', msg: '' })
  await userEvent.keyboard('c')
  expect([shape(editor), title.value + field.value]).toEqual(['<p>种树</p>', 'abc'])
  field.remove()
  window.JSHook?.setMceTitle?.('')
})

test("a report's line leads to its minutes", async () => {
  const weeklyReportNotifyIds = vi.fn<(ids: unknown) => void>()
  const hostSees = vi.fn<() => void>()
  window.MCEAPI = { weeklyReportNotifyIds }
  editor.on('click', hostSees)
  writer.write('weeklyreport', request, reported)
  service.onText('- 种树 [会议纪要](#n1,n2)')
  service.onEnd({ code: 0, sid: 's1', msg: '' })
  expect(saved(editor)).toContain('data-rep-id="n1,n2"')
  editor.getDoc().querySelector('a')!.click()
  expect(weeklyReportNotifyIds.mock.calls).toEqual([['n1,n2']])
  expect(hostSees).not.toHaveBeenCalled()
})
