import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { openEditor, putCaret, saved, selectText, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
afterAll(() => editor.remove())

const ctrl = (key: string) => `{Control>}${key}{/Control}`
const decorated = (text: string, lines: string) => `<span style="text-decoration: ${lines};">${text}</span>`

test.each([
  [
    'underlined and struck through',
    '<p>ab</p>',
    'ab',
    ctrl('u') + ctrl('d'),
    `<p>${decorated('ab', 'underline line-through')}</p>`,
  ],
  [
    'underline goes, strike stays',
    `<p>${decorated('ab', 'underline line-through')}</p>`,
    'ab',
    ctrl('u'),
    `<p>${decorated('ab', 'line-through')}</p>`,
  ],
  [
    'strike goes, underline stays',
    `<p>${decorated('ab', 'underline line-through')}</p>`,
    'ab',
    ctrl('d'),
    `<p>${decorated('ab', 'underline')}</p>`,
  ],
  ['bold', '<p>ab</p>', 'a', ctrl('b'), '<p><strong>a</strong>b</p>'],
  ['centred', '<p>ab</p>', 'a', ctrl('e'), '<p style="text-align: center;">ab</p>'],
  ['heading', '<p>ab</p>', 'a', ctrl('2'), '<h2>ab</h2>'],
  [
    'heading of a quote',
    '<p data-mce-type="quoteList" data-level="0" style="--quote-level: 0;">ab</p>',
    'a',
    ctrl('1'),
    '<h1>ab</h1>',
  ],
  ['back to a paragraph', '<h2>ab</h2>', 'a', ctrl('4'), '<p>ab</p>'],
  ['paragraph of a list item', '<ul><li>ab</li></ul>', 'a', ctrl('4'), '<p>ab</p>'],
  [
    'a paragraph stays as it is',
    '<p style="text-align: center;">ab</p>',
    'a',
    ctrl('4'),
    '<p style="text-align: center;">ab</p>',
  ],
  [
    'heading in a cell',
    '<table><tbody><tr><td>ab</td></tr></tbody></table>',
    'a',
    ctrl('1'),
    '<table><tbody><tr><td><h1>ab</h1></td></tr></tbody></table>',
  ],
  ['heading of a line with a link', '<p>ab <a href="http://c.example">c</a></p>', 'a', ctrl('1'), '<h1>ab c</h1>'],
  ['address typed in a heading', '<h1>ab</h1>', 'ab', 'www.c.example d', '<h1>www.c.example d</h1>'],
  [
    'coloured words typed over',
    '<p><span style="color: #b03a2e;">ab</span></p>',
    'ab',
    'c',
    '<p><span style="color: #b03a2e;">c</span></p>',
  ],
  ['heading of a bullet', '<ul><li>ab</li></ul>', 'a', ctrl('3'), '<h3>ab</h3>'],
])('%s', async (_case, html, text, keys, expected) => {
  editor.setContent(html)
  selectText(editor, text)
  await userEvent.keyboard(keys)
  expect(shape(editor)).toBe(expected)
})

test('aligning the whole note aligns the lines of its lists', async () => {
  editor.setContent('<p>a</p><ul><li>b</li></ul><table><tbody><tr><td>c</td></tr></tbody></table><p>d</p>')
  editor.focus()
  await userEvent.keyboard(ctrl('a') + ctrl('e'))
  expect(
    saved(editor)
      .match(/<\w+ style="text-align: center;">/g)
      ?.map((tag) => tag.split(' ')[0]),
  ).toEqual(['<p', '<li', '<td', '<p'])
})

test('a line with a link that is deleted up into a heading leaves it whole', async () => {
  editor.setContent('<h1>a</h1><p>b <a href="http://c.example">c</a> d</p>')
  putCaret(editor, 'b', 0)
  await userEvent.keyboard('{Backspace}')
  expect(shape(editor)).toBe('<h1>ab c d</h1>')
})

test.each([
  ['right', 'JustifyRight', '<p style="text-align: right;"><img></p>'],
  ['in the middle', 'JustifyCenter', '<p style="text-align: center;"><img></p>'],
])('a picture that is put %s is still there when the note is opened again', (_case, command, expected) => {
  editor.setContent('<p><img src="https://a.example/b.png" style="margin-left: auto; margin-right: auto;"></p>')
  editor.selection.select(editor.dom.select('img')[0]!)
  editor.execCommand(command)
  expect(saved(editor)).toBe(expected.replace('<img>', '<img src="https://a.example/b.png">'))
})

test('the middle item becomes a heading and the numbers go on behind it', async () => {
  editor.setContent('<ol start="1"><li>a</li><li>b</li><li>c</li></ol>', { isNoteInit: true })
  putCaret(editor, 'b')
  await userEvent.keyboard(ctrl('2'))
  expect(saved(editor).replace(/ data-id="[^"]*"/g, '')).toBe(
    '<ol start="1"><li>a</li></ol><h2>b</h2><ol start="2" data-custom-start="2"><li>c</li></ol>',
  )
  await userEvent.keyboard(ctrl('z'))
  expect(saved(editor)).toBe('<ol start="1"><li>a</li><li>b</li><li>c</li></ol>')
})

test('text around a picture becomes headings, the picture a paragraph', () => {
  editor.setContent('<p>ab<img src="a.png">cd</p>')
  putCaret(editor, 'ab', 1)
  editor.execCommand('FormatBlockH', false, 'h1')
  expect(shape(editor)).toBe('<h1>ab</h1><p><img src="a.png"></p><h1>cd</h1>')
})

test('removing formats leaves lists and numbers of headings; done tasks open', () => {
  const html =
    '<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item active"><strong>a</strong></li></ul>' +
    '<h2 style="text-align: center;"><samp contenteditable="false">1.</samp><span style="color: red;">b</span></h2>'
  editor.setContent(html)
  selectText(editor, 'a', 'b')
  editor.execCommand('RemoveFormat')
  expect(shape(editor)).toBe('<ul class="task-container"><li class="task-item">a</li></ul><h2><samp>1.</samp>b</h2>')
})

test('a highlight ends where it is switched off', async () => {
  editor.setContent('<p><span style="color: red;"><span style="background-color: yellow;">ab</span></span></p>')
  putCaret(editor, 'ab')
  editor.execCommand('HiliteColor', false, 'yellow')
  await userEvent.keyboard('x')
  expect(saved(editor)).toBe(
    '<p><span style="color: red;"><span style="background-color: yellow;">ab</span>x</span></p>',
  )
})

test('a Chinese word begun beside a table gets a line, and none of its Latin letters stay', async () => {
  editor.setContent('<table><tbody><tr><td>a</td></tr></tbody></table>')
  putCaret(editor, 'a', 0)
  await userEvent.keyboard('{ArrowLeft}')
  const session = cdp() as unknown as { send(method: string, params: unknown): Promise<unknown> }
  for (const text of ['n', 'ni']) {
    await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', windowsVirtualKeyCode: 229 })
    await composeWord(text)
    await session.send('Input.dispatchKeyEvent', { type: 'keyUp', windowsVirtualKeyCode: 78 })
  }
  await finishWord('你')
  expect(shape(editor)).toMatch(/^<p>你<\/p><table>/)
})

test('Chinese typed through an input method is text, and one undo takes it back', async () => {
  editor.setContent('<p>今天</p>', { isNoteInit: true })
  putCaret(editor, '今天')
  for (const text of ['t', 'ti', 'tian', 'tian q']) await composeWord(text)
  await finishWord('天气')
  expect(saved(editor)).toBe('<p>今天天气</p>')
  await userEvent.keyboard('{Enter}')
  expect(shape(editor)).toBe('<p>今天天气</p><p><br></p>')
  await userEvent.keyboard(ctrl('z'))
  await userEvent.keyboard(ctrl('z'))
  expect(saved(editor)).toBe('<p>今天</p>')
})

test.each([
  ['a numbered heading', '<h1><samp contenteditable="false">1.</samp>b</h1>', 'a1.xb'],
  ['a link', '<p><a contenteditable="false" href="https://x/">b</a></p>', 'axb'],
])('Tab into a cell that begins with %s leaves a caret that can type', async (_case, cell, text) => {
  editor.setContent(`<table><tbody><tr><td>a</td><td>${cell}</td></tr></tbody></table>`)
  putCaret(editor, 'a')
  await userEvent.keyboard('{Tab}x')
  expect(saved(editor).replace(/<[^>]*>/g, '')).toBe(text)
})

test.each([
  ['bold begins', '<p>今天天气</p>', 'b', '<p>今天<strong>很好</strong>天气</p>'],
  ['bold ends', '<p><strong>今天天气</strong></p>', 'b', '<p><strong>今天</strong>很好<strong>天气</strong></p>'],
  [
    'bold ends where italic has just begun',
    '<p><strong>今天天气</strong></p>',
    'ib',
    '<p><strong>今天</strong><em>很好</em><strong>天气</strong></p>',
  ],
  [
    'of two lines one ends',
    `<p>${decorated('今天天气', 'underline line-through')}</p>`,
    'u',
    `<p>${decorated('今天', 'underline line-through')}${decorated('很好', 'line-through')}${decorated('天气', 'underline line-through')}</p>`,
  ],
  ['an English word is bold as a whole', '<p>weather</p>', 'b', '<p><strong>we很好ather</strong></p>'],
])('a mark set with the caret inside a text is for what is typed next: %s', async (_case, html, keys, expected) => {
  editor.setContent(html, { isNoteInit: true })
  putCaret(editor, html.includes('weather') ? 'weather' : '今天天气', 2)
  for (const key of keys) await userEvent.keyboard(ctrl(key))
  await composeWord('hen hao')
  await finishWord('很好')
  expect(saved(editor)).toBe(expected)
})

test('the character after the caret stays visible', async () => {
  editor.setContent('<p><a href="https://a.b">链接</a></p>', { isNoteInit: true })
  const letter = editor.dom.createRng()
  const text = editor.getBody().querySelector('a')!.firstChild!
  letter.setStart(text, 0)
  letter.setEnd(text, 1)
  const { width } = letter.getBoundingClientRect()
  putCaret(editor, '链接', 1)
  await userEvent.keyboard('{Home}')
  expect(letter.getBoundingClientRect().width).toBe(width)
})

test.each([
  [
    'Tab',
    '{Tab}',
    '<ul class="task-container"><li><ul class="task-container"><li class="task-item">two</li></ul></li></ul>',
  ],
  ['Backspace', '{Home}{Backspace}', '<p>two</p>'],
])('%s acts on the line with the caret in a list that came as one', async (_case, keys, line) => {
  const items = ['one', 'two', 'three'].map((text) => `<li class="vizevid-task-item">${text}</li>`)
  editor.setContent(`<ul class="vizevid-task-container">${items.join('')}</ul>`, { isNoteInit: true })
  putCaret(editor, 'two')
  await userEvent.keyboard(keys)
  const single = (text: string) => `<ul class="task-container"><li class="task-item">${text}</li></ul>`
  expect(shape(editor)).toBe(`${single('one')}${line}${single('three')}`)
})

test('a note is printed in the ink of the day', async () => {
  const frame = editor.getDoc().documentElement
  const color = () => getComputedStyle(editor.getBody()).color
  const byDay = color()
  document.documentElement.setAttribute('data-darkreader-scheme', 'dark')
  await vi.waitFor(() => expect(frame.getAttribute('data-darkreader-scheme')).toBe('dark'))
  const byNight = color()
  editor.getWin().dispatchEvent(new Event('beforeprint'))
  const printed = color()
  editor.getWin().dispatchEvent(new Event('afterprint'))
  expect([printed, color()]).toEqual([byDay, byNight])
  expect(byDay).not.toBe(byNight)
  document.documentElement.removeAttribute('data-darkreader-scheme')
})
