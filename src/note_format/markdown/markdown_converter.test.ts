/*
 * Feeds short texts in the note dialect to a converter and compares the HTML, the tokens or the
 * events that come out. The first groups hand over a text whole, the later ones also cut it into
 * pieces, and there the rule is that the cuts must not show in the result. A helper makes a fresh
 * converter for a whole text, while the tests on pieces keep one converter across their calls,
 * since it remembers what it has received. The last group holds huge repeated input and asks for
 * no more than an end without an exception.
 */
import { expect, test, vi } from 'vitest'
import { RandomText } from '../testing/random_text.ts'
import { MarkdownConverter } from './markdown_converter.ts'
import type { MarkdownConverterOptions } from './options.ts'

/**
 * Neither eableHighlight nor keepsCode is named here, though the inline code rule needs one of
 * them; the code spans expected below rest on the defaults that the converter puts underneath.
 */
const EVERYTHING: MarkdownConverterOptions = {
  eableCode: true,
  eableFileUriLine: true,
  eableFront: true,
  eableHtmlTag: true,
  eableIndexing: true,
  eableNoteItemBlock: true,
  eableQuote: true,
  listsBeautify: true,
}

/**
 * Takes a new converter for each call, so that no tokens or open notes of an earlier text reach
 * the next one.
 */
function render(text: string, options: MarkdownConverterOptions = EVERYTHING): string {
  const converter = new MarkdownConverter(options)
  converter.parse(text)
  return converter.render()
}

test.each([
  ['', '<p data-start-line="0"><br></p>'],
  ['## a **b**', '<h2 data-start-line="0">a b</h2>'],
  ['###### a', '<p data-start-line="0">###### a</p>'],
  ['* * *', '<hr data-start-line="0" contenteditable="false"/>'],
  ['> > a', '<p data-mce-type="quoteList" data-level="1" data-start-line="0" style="--quote-level:1;">a</p>'],
  ['x\n  - a', '<p data-start-line="0">x</p><ul data-mce-type="unorderList" data-start-line="1"><li>a</li></ul>'],
  ['10. a', '<ol start="10" data-mce-type="orderList" data-start-line="0"><li>a</li></ol>'],
  [
    '- [X] a',
    '<ul class="vizevid-task-container" style="list-style-type: none;" data-mce-type="task" data-start-line="0">' +
      '<li class="vizevid-task-item active">a</li></ul>',
  ],
  [
    '|a|b|\n|:-|-:|\n|1||\nx',
    '<table class="mce-item-table" data-start-line="0">' +
      '<thead><tr><th style="text-align: left">a</th><th style="text-align: right">b</th></tr></thead>' +
      '<tbody><tr><td style="text-align: left">1</td><td style="text-align: right"></td></tr></tbody></table>' +
      '<p data-start-line="3">x</p>',
  ],
  ['````md\n```\na\n```\n````', '<pre data-start-line="0"><code class="language-md">```\na\n```\n</code></pre>'],
  ['```js\na < *b*\n```', '<pre data-start-line="0"><code class="language-js">a &lt; <em>b</em>\n</code></pre>'],
  ['![t](a b) x', '<p data-start-line="0"><img data-data="a%20b" data-type="7" data-title="t"/></p>'],
  ['@[t](k)(d)', '<p data-start-line="0"><img data-data="d" data-modal-type="k" data-title="t"/></p>'],
  [
    'see file:///a/b.pdf.',
    '<p data-start-line="0">see</p><div class="file-md-item" data-data="file:///a/b.pdf">b.pdf</div>',
  ],
  [
    'see (`file:///a/b.pdf`)',
    '<p data-start-line="0">see</p><div class="file-md-item" data-data="file:///a/b.pdf">b.pdf</div>',
  ],
  [
    'see [b](file:///a/b.pdf).',
    '<p data-start-line="0">see <a href="file:///a/b.pdf" data-md-link="true" data-md-href="file:///a/b.pdf"' +
      ' target="_blank" rel="noopener noreferrer">b</a>.</p>',
  ],
  ['***a** b* ***c***', '<p data-start-line="0"><em><strong>a</strong> b</em> <strong><em>c</em></strong></p>'],
  [
    '<{color:red}a> <{color:blue}b>',
    '<p data-start-line="0"><span style="color:red">a</span> <span style="color:blue">b</span></p>',
  ],
  ['<B title="x" onclick=y>a <i>b', '<p data-start-line="0"><b title="x">a <i>b</i></b></p>'],
  ['[1,2] [1,]', `<p data-start-line="0"><span class="jmq-index" data-index='1,2'></span> [1,]</p>`],
  [
    '(www.a.cn/b_(c)), <http://d>',
    '<p data-start-line="0">(<a href="https://www.a.cn/b_(c)" target="_blank" rel="noopener noreferrer">www.a.cn/b_(c)</a>), ' +
      '&lt;<a href="http://d" target="_blank" rel="noopener noreferrer">http://d</a>&gt;</p>',
  ],
  [
    '[x](http://a/b*c) `*.d` *e*',
    '<p data-start-line="0"><a href="http://a/b*c" data-md-link="true" data-md-href="http://a/b*c" target="_blank"' +
      ' rel="noopener noreferrer">x</a> <span data-mce-type="code" class="code">*.d</span>&ZeroWidthSpace;<span></span>' +
      ' <em>e</em></p>',
  ],
  [
    '[`a` b](http://c) [d](`e`)',
    '<p data-start-line="0"><a href="http://c" data-md-link="true" data-md-href="http://c" target="_blank"' +
      ' rel="noopener noreferrer"><span data-mce-type="code" class="code">a</span>&ZeroWidthSpace;<span></span> b</a>' +
      ' [d](<span data-mce-type="code" class="code">e</span>&ZeroWidthSpace;<span></span>)</p>',
  ],
  [
    '@@@{noteName:"周报", createTime:"2024-01-02",}\n- a\n@@@',
    '<div class="note-item"><div class="note-item-title">周报</div><div class="note-item-time">2024-01-02 00:00:00</div></div>',
  ],
])('%j', (text, html) => expect(render(text)).toBe(html))

/**
 * With showsPictures the picture rule joins the inline rules, and formulas keep their signs; the
 * cases above run without both.
 */
const ANSWER = { ...EVERYTHING, eableFormula: true, showsPictures: true }
/**
 * Matches from the opening link up to "<img", so what the preview puts inside the picture tag
 * stays open.
 */
const preview = (address: string, name: string) =>
  expect.stringContaining(
    `<a class="file-md-image-preview" href="${address}" data-data="${address}" title="${name}"><img`,
  )
// A local path becomes a file address with its blanks encoded, a web picture becomes a link, and a
// relative address such as "a.png" gives no picture. A formula keeps "*b*" as typed, but "$$" with
// a blank line and no end falls apart into three paragraphs, where "*b*" is emphasis again. Some
// expectations are matchers, hence toEqual and not toBe.
test.each([
  ['![溪*东*](/w/a b(1).png) *好*', preview('file:///w/a%20b(1).png', '溪*东*')],
  ['- 见 ![桥](file:///w/a_b_c.png "桥")', preview('file:///w/a_b_c.png', '桥')],
  [
    '![桥](https://a.cn/x_y_z.png)',
    expect.stringMatching(/^<p[^>]*><a href="https:\/\/a.cn\/x_y_z.png"[^>]*>桥<\/a><\/p>$/),
  ],
  ['`![桥](/w/a.png)` ![桥](a.png)', expect.stringMatching(/^(?!.*<img)/)],
  ['$$\na_1 *b* < c_1\n$$\n后', '<p data-start-line="0">$$\na_1 *b* &lt; c_1\n$$</p><p data-start-line="3">后</p>'],
  ['\\[ a\n*b* \\]', String.raw`<p data-start-line="0">\[ a` + '\n' + String.raw`*b* \]</p>`],
  ['$$\n\n*b*', '<p data-start-line="0">$$</p><p data-start-line="1"><br></p><p data-start-line="2"><em>b</em></p>'],
])('an answer with %j', (text, html) => expect(render(text, ANSWER)).toEqual(html))

// Depth is dense, whatever the indentation: 0, 4 and 8 blanks halve to 0, 2 and 4 and become
// levels 0, 1 and 2. A tab counts as four blanks. In the last case "c" stands at the margin and
// ends the list, so "d" starts again at 0 in spite of its four blanks.
test.each([
  ['four blanks for a level', '1. a\n    - b\n        - c\n- d', [0, 1, 2, 0]],
  ['blank lines between the items', '1. a\n\n    - b\n\n    - c\n\n2. d', [0, 1, 1, 0]],
  ['a text and code below an item', '1. a\n   b\n   ```\n   c\n   ```\n      - d', [0, 1]],
  ['tabs', '- a\n\t- b\n\t\t1. c\n\t- d', [0, 1, 2, 1]],
  ['a text between two lists', '- a\n  - b\n\nc\n    - d', [0, 1, 0]],
])('the levels of a list with %s, at once and in pieces', (_case, text, levels) => {
  const options = { ...ANSWER, isFromModel: true }
  const converter = new MarkdownConverter(options)
  // Tokens without a level give an empty list, which flatMap drops, so blank lines, texts and code
  // leave no gap in the levels.
  expect(converter.parse(text).flatMap((token) => ('level' in token ? token.level : []))).toEqual(levels)
  const whole = converter.render()
  // The same converter goes on with the pieces, so it must first forget the whole text; otherwise
  // the signs would be added behind it. The last result of renderAppend is the HTML of all that
  // was received.
  converter.clean()
  let received = ''
  for (const sign of text) received = converter.renderAppend(sign)
  expect(received).toBe(whole)
})

// One table and three rows, the header among them, make the four matches; the separator line gives
// no row. A table begun anew for a later piece would raise the count. The text behind the blank
// line ends the table, so that all of it is among the finished parts.
test.each([{ isRichEditor: true }, EVERYTHING])('a table that is received in pieces stays one table: %j', (options) => {
  const text = '| 日 | 桥 |\n| --- | --- |\n| 六 | 济川 |\n| 日 | 北涧 |\n\n完'
  const converter = new MarkdownConverter(options)
  const pieces = Array.from(text, (sign) => converter.renderPiece(sign))
  expect(
    pieces
      .map(({ finished }) => finished)
      .join('')
      .match(/<table|<tr/g),
  ).toHaveLength(4)
})

test('a note begins with what its front matter says', () => {
  const converter = new MarkdownConverter(EVERYTHING)
  converter.parse('---\nversion:2\nupdateTime:12:30\n---\n---')
  // The time keeps its own colon, so an entry is split at the first one. An absent note info gives
  // an empty list here, and the comparison fails instead of the spread.
  expect([...(converter.getNoteInfo() ?? [])]).toEqual([
    ['version', '2'],
    ['updateTime', '12:30'],
  ])
  expect(converter.render()).toBe('<hr data-start-line="4" contenteditable="false"/>')
})

// The header has two columns. Bars within a pair of backticks join their pieces into one cell
// again; where there is no code, as in "1 | 2 | 3 | 4", the surplus goes into the last cell. A
// lone backtick joins nothing.
test.each([
  ['| x | `a | b` |', ['x', '`a | b`']],
  ['| `a || b` | x |', ['`a || b`', 'x']],
  ['| `a|b` | `c|d` |', ['`a|b`', '`c|d`']],
  ['| 1 | 2 | 3 | 4 |', ['1', '2 | 3 | 4']],
  ['| ` | x |', ['`', 'x']],
])('a row that is longer than the header loses no cell: %s', (line, cells) => {
  const [table] = new MarkdownConverter({ isRichEditor: true }).parse(`|a|b|\n|---|---|\n${line}`)
  expect(table).toMatchObject({ content: { rows: [cells] } })
})

// The first text has no separator line: both columns fall back to left, and the empty array
// demands that there are no rows. In the second, "|1||2|" has three cells for two columns, and the
// empty one goes.
test('the editor reads back the tables that it writes, with escaped pipes and short rows', () => {
  const [table] = new MarkdownConverter({ isRichEditor: true }).parse(String.raw`|a\|b|c|` + '\n|1|\n|1|2|\n|x||y|')
  expect(table).toMatchObject({ content: { header: ['a|b', 'c'], align: ['left', 'left'], rows: [] } })
  const [other] = new MarkdownConverter({ isRichEditor: true }).parse('|a|b|\n|---|:---:|\n|1||2|\n|1|2|')
  expect(other).toMatchObject({
    content: {
      align: ['left', 'center'],
      rows: [
        ['1', '2'],
        ['1', '2'],
      ],
    },
  })
})

test('a text received in any pieces shows at each moment what the whole text would', () => {
  const seed = Number(process.env['VITE_FRESH_SEED'])
  // the blank start of a line behind a table may still become a row
  const shown = (html: string) => html.replace(/(<\/table>)<p data-start-line="\d+"><br><\/p>$/, '$1')
  // There are 150 runs, each with its own seed, which the failure message names together with the
  // text received so far. The 1 in the step moves the end on even when the random number is 0.
  for (let run = seed; run < seed + 150; run++) {
    const random = new RandomText(run)
    const text = random.wild()
    const converter = new MarkdownConverter(EVERYTHING)
    for (let end = 0; end < text.length;) {
      const start = end
      end = Math.min(text.length, start + 1 + random.below(12))
      const html = converter.renderAppend(text.slice(start, end))
      // Each beginning of the text is compared with a fresh converter that gets it at once, so an
      // early block that should have changed later is caught at the very piece where it differs.
      expect(shown(html), `seed ${run}: ${JSON.stringify(text.slice(0, end))}`).toBe(shown(render(text.slice(0, end))))
    }
  }
})

/**
 * The list is returned empty and fills as events arrive, so this must be called before the text is
 * fed in.
 */
function follow(converter: MarkdownConverter): unknown[][] {
  const events: unknown[][] = []
  converter.on('note-item-start', ({ metadata }) => events.push(['start', metadata['noteName']]))
  converter.on('note-item-delta', ({ delta }) => events.push(['delta', delta]))
  converter.on('note-item-end', ({ content, closedByMarker }) => events.push(['end', content, closedByMarker]))
  return events
}

// The start waits until the metadata is complete. The "@" at the end of the second piece is held
// back, as it may begin the closing marker. The deltas together keep the line end before that
// marker, while the content of the end event drops it.
test('a note within an answer is told from its start to its end, without its markers', () => {
  const converter = new MarkdownConverter(EVERYTHING)
  const events = follow(converter)
  for (const piece of ['好的@@@{"noteName"', ':"周报"}\n第一', '行\n第二行\n@', '@', '@\n再见'])
    converter.renderAppend(piece)
  expect(events).toEqual([
    ['start', '周报'],
    ['delta', '第一'],
    ['delta', '行\n第二行\n'],
    ['end', '第一行\n第二行', true],
  ])
})

test('an answer that breaks off ends its note, and a listener that fails stops nothing', () => {
  const converter = new MarkdownConverter(EVERYTHING)
  // Registered ahead of the recording listeners, so that the start event they receive shows that
  // later listeners are still served.
  converter.on('note-item-start', () => {
    throw new Error('listener')
  })
  const events = follow(converter)
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // A note without metadata has no name yet, so its marker still shows as text; the line "a" then
  // names it. The unfinished "@@" reaches no event, and clean ends the note with closedByMarker
  // false.
  expect(converter.renderAppend('@@@\n\n')).toContain('@@@')
  converter.renderAppend('a\n@@')
  converter.clean()
  expect(log).toHaveBeenCalledOnce()
  expect(events).toEqual([
    ['start', 'a'],
    ['delta', '\na\n'],
    ['end', '\na\n', false],
  ])
})

// work that is not linear would take minutes here, and recursion would end in an exception
test.each([
  '[',
  '](',
  '*',
  '**a',
  '<{a}',
  '<{a}b>',
  '`[',
  '~~a',
  '<u>',
  '<b>',
  '<!--',
  '&#',
  '|',
  '> ',
  '@@@{}\n',
  "'\\",
])('a flood of %j is no danger', (unit) => {
  // The repeat count is cut to a whole number: a unit of three signs comes 66,666 times, for about
  // 200,000 signs in all.
  const flood = unit.repeat(200_000 / unit.length)
  // The flood stands alone, within bold markers and within the metadata of a note, as other code
  // reads it in each place.
  for (const text of [flood, `**${flood}**`, `@@@{${flood}}`]) expect(render(text).length).toBeGreaterThan(0)
})
