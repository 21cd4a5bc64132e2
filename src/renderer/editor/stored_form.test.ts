import { afterAll, beforeAll, expect, test } from 'vitest'
import { openEditor, saved } from './testing.ts'
import type { NoteEditor } from './types.ts'

let rich: NoteEditor
let pageText: NoteEditor
beforeAll(async () => {
  rich = await openEditor()
  pageText = await openEditor('pageText')
})
afterAll(() => {
  rich.remove()
  pageText.remove()
})

const NUMBERED =
  '<ol class="vizevid-custom-start-manual" data-mce-type="orderList" start="3" data-custom-start="3"><li>c</li></ol>'

test.each([
  ['quote line', '<p style="--quote-level: 1;" data-level="1" data-mce-type="quoteList">a</p>'],
  ['code line and inline code', '<p data-mce-type="codeList">a</p><p>b <span data-mce-type="code">c</span></p>'],
  [
    'task list with a done item and a to-do',
    '<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item active" data-thing-id="7">a</li></ul>',
  ],
  ['manual start', NUMBERED],
  [
    'nested block',
    '<ol><li style="list-style-type: none;" data-lw="1"><ol data-mce-type="orderList" start="2"><li>b</li></ol></li></ol>',
  ],
  [
    'pictures side by side',
    '<p><picture style="--jmq-inline-ratio: 2;"><img src="a.png" data-mce-jmq-id="a.png"></picture></p>',
  ],
  ['empty line', '<p>a</p><p><br></p><p>b</p>'],
  ['numbered heading', '<h2><samp contenteditable="false">1.</samp>a</h2>'],
  ['table', '<table border="1"><tbody><tr><td>a</td><td><br></td></tr></tbody></table>'],
  [
    'rule, link and marks',
    '<hr contenteditable="false"><p><a contenteditable="false" href="strivo://note/1">x</a> <u><s>y</s></u></p>',
  ],
])('%s comes back as stored', (_case, html) => {
  rich.setContent(html)
  expect(saved(rich)).toBe(html)
})

test.each([
  [
    'other names',
    '<h5>a</h5><div><b>b</b><i>c</i><del>d</del></div>',
    '<h3>a</h3><p><strong>b</strong><em>c</em><s>d</s></p>',
  ],
  ['a form whose fields hide its members', '<form><input name=attributes><input id=childNodes>a</form>', '<p>a</p>'],
  ['a break ends a line', '<p>a<br>b<br><br>c</p>', '<p>a</p><p>b</p><p><br></p><p>c</p>'],
  [
    'colours run on behind a break',
    '<p><span style="color: red;">a<br>b</span></p>',
    '<p><span style="color: red;">a</span></p><p><span style="color: red;">b</span></p>',
  ],
  ['words of a list item stay apart', '<ul><li>ab<br>cd<br></li></ul>', '<ul><li>ab cd</li></ul>'],
  [
    'pictures behind their list, in order',
    '<ul><li>a<img src="1.png"></li><li><img src="2.png">b</li></ul>',
    '<ul><li>a</li><li>b</li></ul><p><img src="1.png"></p><p><img src="2.png"></p>',
  ],
  ['a list that held only a picture', '<ul><li><img src="1.png"></li></ul>', '<p><img src="1.png"></p>'],
  ['a picture in a heading', '<h2>a<img src="1.png"></h2>', '<h2>a</h2><p><img src="1.png"></p>'],
  [
    'a doubled colour',
    '<p><span style="color: red;"><em><span style="color: red;">a</span></em></span></p>',
    '<p><em><span style="color: red;">a</span></em></p>',
  ],
  [
    'the head and the foot of a table',
    '<table><thead><tr><th>a</th></tr></thead><tfoot><tr><td>c</td></tr></tfoot><tbody><tr><td>b</td></tr></tbody></table>',
    '<table><tbody><tr><th>a</th></tr><tr><td>b</td></tr><tr><td>c</td></tr></tbody></table>',
  ],
  ['working elements', '<p>a<span data-temp="false">b</span></p>', '<p>a</p>'],
  [
    'loose words and foreign classes',
    '<span style="color: red;">a</span><p class="x active">b</p>',
    '<p><span style="color: red;">a</span></p><p class="active">b</p>',
  ],
])('%s', (_case, html, stored) => {
  rich.setContent(html)
  expect(saved(rich)).toBe(stored)
  rich.setContent(stored)
  expect(saved(rich)).toBe(stored)
})

test('page texts know fewer marks', () => {
  pageText.setContent(`${NUMBERED}<p style="--quote-level: 1;" data-level="1" data-mce-type="quoteList">a</p>`)
  expect(saved(pageText)).toBe(
    '<ol data-mce-type="orderList" start="3" data-custom-start="3"><li>c</li></ol><p data-level="1" data-mce-type="quoteList">a</p>',
  )
})

test('what page texts cannot hold is not done to them', () => {
  pageText.setContent('<h2>a</h2>')
  pageText.selection.setCursorLocation(pageText.getBody().firstElementChild!, 0)
  for (const command of ['JustifyCenter', 'Indent']) pageText.execCommand(command)
  expect(pageText.getBody().querySelector('[style]')).toBeNull()

  const clipboardData = new DataTransfer()
  const rows = '<tr><td><p>b</p></td><td>c <b>d</b></td></tr>\n<tr><td></td><td>e</td></tr>'
  clipboardData.setData('text/html', `<table>${rows}</table>`)
  pageText.setContent('<p><br></p>')
  pageText.selection.setCursorLocation(pageText.getBody().firstElementChild!, 0)
  pageText.getBody().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(saved(pageText).replace(/ data-id="[^"]*"/g, '')).toBe('<p>|b|c d|</p><p>||e|</p>')
})

test.each([
  ['paragraphs everywhere', '<blockquote><p>d</p><p>e</p></blockquote>'],
  ['a comment around paragraphs', '<!-- <p>d</p><p>e</p> -->'],
  ['paragraphs in an attribute', '<p><img src="a.png" alt="<p>d</p><p>e</p>"></p>'],
  ['paragraphs in a list and a quote', '<ul><li><p>d</p><p>e</p></li></ul><div><p>d</p><p>e</p></div>'],
  ['foreign scripts', '<p onclick="x()">d</p><script>x()</script><p data-id="1" onclick="x()">e</p>'],
])('a long note is read like a short one: %s', (_case, odd) => {
  const cell = '<table><tbody><tr><td><p>f</p><p>g</p></td></tr></tbody></table>'
  const part = `<p data-id="a-1">a “b” é</p>\n<p>c</p>\n${odd}\n<p>x  y</p><p> z</p>\n<p>&lt;b&gt;</p>${cell}\n<ul><li>h</li></ul>\n`
  rich.setContent(part)
  const short = rich.getBody().innerHTML
  rich.setContent(part.repeat(500))
  expect(rich.getBody().innerHTML === short.repeat(500)).toBe(true)
})

test('a block of a long note is read as it is in a short one', () => {
  const item = '<li data-id="strivo-aaaaaaaaaaaaaaaa">a <strong>b</strong></li>'
  const blocks = [
    '<p style="text-align: center;">a <span style="color: red;"><em>b</em></span> &lt;c&gt;</p>',
    '<p><br></p>',
    '<h2 data-id="a-1">a</h2>',
    '<h3>a <em>b</em></h3><p><em>a</em>b <u>c</u> d</p><p> <em>b</em> c</p>',
    '<p style="--quote-level: 1;" data-level="1" data-mce-type="quoteList">a</p>',
    `<ol data-mce-type="orderList" start="2">${item}</ol>`,
    '<ol class="vizevid-custom-start-manual" data-mce-type="orderList" start="2" data-custom-start="2"><li>a</li></ol>',
    `<ol role="presentation"><li style="list-style-type: none;" data-lw="1"><ol>${item}</ol></li></ol>`,
    '<ol>\n<li>a</li>\n<li>b</li>\n</ol>\n<ul><li>a</li><li>b</li></ul>',
    '<ul class="vizevid-task-container x"><li>a</li></ul>',
    '<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item active" data-thing-id="t">a</li></ul>',
    '<ul><li>a<ul><li>b</li></ul><ol><li>c</li></ol></li></ul>',
    '<ul><li>a</li></ul><ul onclick="alert(1)"><li>a</li></ul>',
    '<p> a  <b>b</b>\n c <span>d</span><em></em></p>',
    '<p><a href="javascript:alert(1)">a</a></p>',
    '<table><tbody><tr><td><ul><li>a</li></ul><ul><li>b</li></ul></td></tr></tbody></table>',
  ]
  const part = [...blocks, ...blocks.toReversed()].join('\n')
  rich.setContent(part)
  const short = rich.getBody().innerHTML
  rich.setContent(part.repeat(50))
  expect(rich.getBody().innerHTML === short.repeat(50)).toBe(true)
})
