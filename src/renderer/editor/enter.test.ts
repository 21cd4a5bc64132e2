import { afterAll, beforeAll, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openEditor, putCaret, saved, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
afterAll(() => editor.remove())

const QUOTE = (level: number, text: string) =>
  `<p data-mce-type="quoteList" data-level="${level}" style="--quote-level: ${level};">${text}</p>`
const TASK = (text: string, done = '') =>
  `<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item${done}" data-thing-id="7">${text}</li></ul>`
const CELL = (content: string) => `<table><tbody><tr><td>${content}</td></tr></tbody></table>`
const NESTED = '<ol><li>a</li></ol><ol><li data-lw="1"><ol><li>b</li></ol></li></ol>'

test.each([
  ['end of a paragraph', '<p>ab</p>', 'ab', 2, '{Enter}x', '<p>ab</p><p>x</p>'],
  ['middle of a paragraph', '<p>ab</p>', 'ab', 1, '{Enter}x', '<p>a</p><p>xb</p>'],
  ['start of a paragraph', '<p>ab</p>', 'ab', 0, '{Enter}x', '<p><br></p><p>xab</p>'],
  ['end of a heading', '<h2>ab</h2>', 'ab', 2, '{Enter}x', '<h2>ab</h2><p>x</p>'],
  [
    'a list goes on',
    '<ol><li>a</li></ol>',
    'a',
    1,
    '{Enter}x{Enter}y',
    '<ol><li>a</li></ol><ol><li>x</li></ol><ol><li>y</li></ol>',
  ],
  ['an empty item leaves the list', '<ol><li>a</li></ol>', 'a', 1, '{Enter}{Enter}x', '<ol><li>a</li></ol><p>x</p>'],
  [
    'an empty item between others of one list goes',
    '<ol><li>a</li><li>b</li><li>c</li></ol>',
    'b',
    1,
    '{Backspace}{Enter}x',
    '<ol><li>a</li><li>xc</li></ol>',
  ],
  [
    'an empty deeper item leaves one level',
    NESTED,
    'b',
    1,
    '{Enter}{Enter}x',
    '<ol><li>a</li></ol><ol><li><ol><li>b</li></ol></li></ol><ol><li>x</li></ol>',
  ],
  [
    'a new task is open and has no to-do',
    TASK('ab', ' active'),
    'ab',
    1,
    '{Enter}',
    '<ul class="task-container"><li class="task-item active" data-thing-id="7">a</li></ul><ul class="task-container"><li class="task-item">b</li></ul>',
  ],
  [
    'colour runs on, emphasis does not',
    '<p><span style="color: red; text-decoration: underline;"><strong>a</strong></span></p>',
    'a',
    1,
    '{Enter}x',
    '<p><span style="color: red; text-decoration: underline;"><strong>a</strong></span></p><p><span style="color: red;">x</span></p>',
  ],
  [
    'before a link',
    '<p>a<a href="https://a.b/">l</a></p>',
    'a',
    1,
    '{Enter}x',
    '<p>a</p><p>x<a href="https://a.b/">l</a></p>',
  ],
  [
    'start of a numbered heading',
    '<h1><samp>1.</samp>ab</h1>',
    'ab',
    0,
    '{Enter}x',
    '<h1><br></h1><h1><samp>1.</samp>xab</h1>',
  ],
  ['within a cell', CELL('ab'), 'ab', 1, '{Enter}x', CELL('<p>a</p><p>xb</p>')],
  [
    'an item that holds a deeper list',
    '<ul><li>a<ul><li>b</li></ul></li></ul>',
    'a',
    1,
    '{Enter}x',
    '<ul><li>a</li></ul><ul><li>x</li></ul><ul><li><ul><li>b</li></ul></li></ul>',
  ],
  ['a code line ends at once', '<p data-mce-type="codeList">a</p>', 'a', 1, '{Enter}{Enter}x', '<p>a</p><p>x</p>'],
])('Enter: %s', async (_case, html, text, offset, keys, expected) => {
  editor.setContent(html)
  putCaret(editor, text, offset)
  await userEvent.keyboard(keys)
  expect(shape(editor)).toBe(expected)
})

test('Enter with the caret in a list but before its item keeps the item', async () => {
  editor.setContent('<ol><li>a</li></ol>')
  editor.focus()
  editor.selection.setCursorLocation(editor.getBody().firstElementChild!, 0)
  await userEvent.keyboard('{Enter}')
  expect(shape(editor)).toBe('<ol><li><br></li></ol><ol><li>a</li></ol>')
})

test.each([
  ['the next item', '<ol><li>a</li></ol><ol><li>b</li></ol>', '<ol><li>axb</li></ol>'],
  ['a deeper item', NESTED, '<ol><li>axb</li></ol>'],
  ['a done task', `<p>a</p>${TASK('b', ' active')}`, '<p>axb</p>'],
  ['a numbered heading', '<p>a</p><h1><samp>1.</samp>b</h1>', '<p>axb</p>'],
])('Delete at the end of a line brings up the words of %s', async (_case, html, expected) => {
  editor.setContent(html)
  putCaret(editor, 'a')
  await userEvent.keyboard('{Delete}x')
  expect(shape(editor)).toBe(expected)
})

test('an empty quote line rises level by level and ends as a paragraph', async () => {
  editor.setContent(QUOTE(1, 'a'))
  putCaret(editor, 'a')
  const levels = []
  for (let press = 0; press < 4; press++) {
    await userEvent.keyboard('{Enter}')
    const line = editor.getBody().lastElementChild!
    levels.push(line.getAttribute('data-level'))
  }
  expect(levels).toEqual(['1', '0', null, null])
  expect(editor.getBody().querySelectorAll('[data-mce-type="quoteList"]')).toHaveLength(1)
})

test('new blocks have ids of their own and are announced; one undo takes one Enter back', async () => {
  const announced: Element[] = []
  editor.setContent('<p data-id="strivo-aaaaaaaaaaaaaaaa">ab</p>', { isNoteInit: true })
  editor.on('NewBlock', ({ newBlock }) => void announced.push(newBlock))
  putCaret(editor, 'ab', 1)
  await userEvent.keyboard('{Enter}')
  const [first, second] = editor.getBody().children
  expect(announced).toEqual([second])
  expect(second!.getAttribute('data-id')).toMatch(/^strivo-.{16}$/)
  expect(second!.getAttribute('data-id')).not.toBe(first!.getAttribute('data-id'))
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(saved(editor)).toBe('<p data-id="strivo-aaaaaaaaaaaaaaaa">ab</p>')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(saved(editor)).toBe('<p data-id="strivo-aaaaaaaaaaaaaaaa">ab</p>')
})
