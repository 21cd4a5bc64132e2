import { expect, test } from 'vitest'
import { encodeCopiedHtml, htmlToPlainText } from '../../editor/model/clipboard_html.ts'
import { pasteWordsIntoFields } from './one_line_paste.ts'

pasteWordsIntoFields()

test.each([
  ['a task', '<ul class="vizevid-task-container"><li class="vizevid-task-item active">回信</li></ul>', '问回信？'],
  ['items', '<ol start="3"><li>扫雪</li></ol><ul><li>a &lt; b</li></ul>', '问扫雪 a < b？'],
  ['a line that begins like an item', '<p>1. 章</p>', '问1. 章？'],
])('a field takes the words of a copy out of a note: %s', (_case, copied, expected) => {
  document.body.innerHTML = '<input value="问？">'
  const field = document.querySelector('input')!
  field.focus()
  field.setSelectionRange(1, 1)
  const html = encodeCopiedHtml(copied)
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/html', html)
  clipboardData.setData('text/plain', htmlToPlainText(html))
  field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(field.value).toBe(expected)
})
