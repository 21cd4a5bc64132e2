import { afterAll, beforeAll, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { openEditor, putCaret, selectText, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

const session = cdp() as unknown as { send(method: string, params?: unknown): Promise<unknown> }

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
afterAll(() => editor.remove())

/** Types 笔记 through a pinyin input method. */
async function compose() {
  for (const text of ['b', 'bi', 'bi j', 'bi ji']) {
    await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', windowsVirtualKeyCode: 229 })
    await composeWord(text)
    await session.send('Input.dispatchKeyEvent', { type: 'keyUp', windowsVirtualKeyCode: 66 })
  }
  await finishWord('笔记')
}

test.each([
  ['at the end of a line', '<p>甲乙</p><p>丙</p>', 2, '剪', '<p>甲乙剪笔记</p><p>丙</p>'],
  ['at its start', '<p>甲乙</p><p>丙</p>', 0, '剪', '<p>剪笔记甲乙</p><p>丙</p>'],
  ['of two lines', '<p>甲乙</p><p>丙</p>', 2, '剪\n贴', '<p>甲乙剪</p><p>贴笔记</p><p>丙</p>'],
  ['behind bold words', '<p><b>甲乙</b></p><p>丙</p>', 2, '剪', '<p><strong>甲乙剪笔记</strong></p><p>丙</p>'],
])('Chinese typed right after a paste %s arrives clean', async (_case, html, offset, text, expected) => {
  editor.setContent(html, { isNoteInit: true })
  putCaret(editor, '甲乙', offset)
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  editor.getBody().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  await compose()
  expect(shape(editor)).toBe(expected)
})

test.each([
  ['paragraphs', '<p>甲乙</p><p>丙丁</p><p>戊</p>', 2, '<p>甲乙笔记丁</p><p>戊</p>'],
  ['only the line break', '<p>甲乙</p><p>丙丁</p><p>戊</p>', 1, '<p>甲乙笔记丙丁</p><p>戊</p>'],
  ['a whole line', '<p>甲乙</p><p>丙丁</p><p>戊</p>', 3, '<p>甲乙笔记</p><p>戊</p>'],
  ['list items', '<ul><li>甲乙</li></ul><ul><li>丙丁</li></ul>', 2, '<ul><li>甲乙笔记丁</li></ul>'],
])('Chinese replaces a selection that starts at the end of a line: %s', async (_case, html, steps, expected) => {
  editor.setContent(html, { isNoteInit: true })
  const before = shape(editor)
  putCaret(editor, '甲乙')
  await userEvent.keyboard(`{Shift>}${'{ArrowRight}'.repeat(steps)}{/Shift}`)
  await compose()
  expect(shape(editor)).toBe(expected)
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(shape(editor)).toBe(before)
})

test('Chinese that replaces bold words is bold', async () => {
  editor.setContent('<p>甲<strong>乙</strong>丙</p>', { isNoteInit: true })
  selectText(editor, '乙')
  await compose()
  expect(shape(editor)).toBe('<p>甲<strong>笔记</strong>丙</p>')
})

test('Chinese takes the place of a selected link', async () => {
  editor.setContent('<p>甲<a href="https://a.cn">链接</a>乙</p>', { isNoteInit: true })
  const before = shape(editor)
  putCaret(editor, '甲', 0)
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  await compose()
  expect(shape(editor)).toBe('<p>甲笔记乙</p>')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(shape(editor)).toBe(before)
})
