import { afterEach, expect, test } from 'vitest'
import { PAGE_LOAD_OPTIONS, PAGE_SAVE_OPTIONS } from '../page_text/page_text_options.ts'
import { PageTextConverter } from '../page_text/page_text_converter.ts'
import { RandomText } from '../testing/random_text.ts'
import { stripIndexAndActionMarkup } from './display_markup.ts'
import { MarkdownConverter } from './markdown_converter.ts'
import type { MarkdownConverterOptions } from './options.ts'
import { RICH_EDITOR_OPTIONS } from './options.ts'
import type { TextConverter } from './text_converter.ts'

const FRESH_SEED = Number((import.meta as unknown as { env: Record<string, string> }).env['VITE_FRESH_SEED'])

const note = () => new MarkdownConverter({ eableFront: true, eableHeadingInline: true, eableQuote: true })

afterEach(() => document.body.replaceChildren())

function write(converter: TextConverter, html: string): string {
  const holder = document.createElement('div')
  holder.innerHTML = converter.formatHtml(html)
  document.body.append(holder)
  const text = converter.seiralize(holder)
  holder.remove()
  return text
}

function there(converter: TextConverter, text: string): string {
  converter.parse(text)
  return write(converter, converter.render())
}

test('random notes come back as they were', () => {
  const seed = FRESH_SEED
  for (let run = seed; run < seed + 300; run++) {
    const text = new RandomText(run).orderly()
    expect(there(note(), text), `seed ${run}`).toBe(text)
  }
})

test('whatever a note holds, a second reading and writing changes nothing', () => {
  const seed = FRESH_SEED
  const page = () => new PageTextConverter({ ...PAGE_LOAD_OPTIONS })
  for (let run = seed; run < seed + 300; run++) {
    const text = new RandomText(run).wild()
    for (const make of [note, page, () => new MarkdownConverter(RICH_EDITOR_OPTIONS)]) {
      const once = there(make(), text)
      expect(there(make(), once), `seed ${run} of ${JSON.stringify(text)}`).toBe(once)
    }
  }
})

test('the rich editor keeps a "|" at the end of a cell, also where a row was too long', () => {
  const rich = () => new MarkdownConverter(RICH_EDITOR_OPTIONS)
  const long = there(rich(), String.raw`|a|b|c|~|1|||2|\||~`.replaceAll('~', '\n'))
  const typed = write(
    rich(),
    '<table><thead><tr><th>a</th><th>b</th><th>c</th></tr></thead>' +
      '<tbody><tr><td>|</td><td>||x|y|</td><td></td></tr></tbody></table>',
  )
  const cells = (text: string) => {
    const holder = document.createElement('div')
    const converter = rich()
    converter.parse(text)
    holder.innerHTML = converter.render()
    return Array.from(holder.querySelectorAll('td'), (cell) => cell.textContent)
  }
  expect([cells(long), cells(typed)]).toEqual([
    ['1', '2', '|'],
    ['|', '||x|y|', ''],
  ])
})

test.each([
  [
    'an item keeps its words beside nested lists',
    '<ul><li>买 <strong>两个</strong> 苹果<ol><li>a</li></ol><ul><li>b</li></ul></li><li>c</li></ul>',
    '- 买 **两个** 苹果\n  1. a\n  - b\n- c\n',
  ],
  [
    'a bullet between numbered levels',
    '<ol><li>a<ul><li>b<ol start="3"><li>c</li></ol></li></ul></li><li>d</li></ol>',
    '1. a\n  - b\n    3. c\n2. d\n',
  ],
  [
    'a backslash followed by n goes only between blocks',
    String.raw`<p>C:\notes</p>\n\n<p>\n</p><ul>\n<li>a</li></ul>`,
    String.raw`C:\notes` + '\n' + String.raw`\n` + '\n- a\n',
  ],
  [
    'marks of the editor, also within and beside each other',
    '<p><s>a</s><strike>b</strike> <u></u><span style="color:red">x <u>y</u> &gt; z<em>v&gt;w</em></span><em>c</em><em>d</em></p>',
    '~~ab~~ <{color:red}x ><u><{color:red}y></u><{color:red} >><{color:red} z*v*>><{color:red}*w*>*cd*\n',
  ],
  [
    'pictures and words in one paragraph',
    '<p>a<img data-type="7" width="20" data-data="%7B%22name%22%3A%22b(1).png%22%7D">c<br>d</p>',
    String.raw`![image]({"name":"b(1\u0029.png","width":20})`.replace('![', 'a\n![') + '\nc\nd\n',
  ],
  [
    'a table',
    '<table><thead><tr><th>a</th> <th>b</th></tr></thead><tbody><tr><td>1|2\n3</td><td></td></tr></tbody></table>',
    String.raw`|a|b|~|-|-|~|1\|2 3||~`.replaceAll('~', '\n'),
  ],
  [
    'a character reference that is part of an address',
    '<p><a data-md-link="true" data-md-href="a?b&amp;#62;">x</a></p>',
    '[x](a?b&#38;#62;)\n',
  ],
  ['empty headings and lines', '<h2><br></h2><p><br></p><h6>a</h6>', '## \n\n##### a\n'],
])('writes %s', (_case, html, text) => expect(write(note(), html)).toBe(text))

test('what is only for the screen goes from rendered HTML, with a parser and without', () => {
  const text = '|**待办**|x|\n|-|-|\n|a [1,2]|b|\n'
  const converter = new MarkdownConverter({ eableIndexing: true, eableTableSchedule: true })
  converter.parse(text)
  const html = converter.render()
  expect(html).toContain('jmq-action-btn')
  const plain = new MarkdownConverter()
  plain.parse(text.replace('[1,2]', ''))
  const expected = plain.render().replace('a</td>', 'a </td>')
  expect(converter.filterExtraData(html)).toBe(expected)
  expect(stripIndexAndActionMarkup(html)).toBe(expected)
})

test('a page is saved with its indentation, quotes and tables, and needs no header of its own', () => {
  const html =
    '<p style="padding-left: 237.99999px">a</p><p data-mce-type="quoteList" data-level="1">b</p><hr>' +
    '<table><thead><tr><th>c</th></tr></thead></table>'
  expect(write(new PageTextConverter(PAGE_SAVE_OPTIONS), html)).toBe('\t\ta\n>> b\n---\n|c|\n|-|\n')
  expect(there(new PageTextConverter(PAGE_SAVE_OPTIONS), '---\nversion:0\n---\n* a\n')).toBe(
    '---\nversion:0\n---\n* a\n',
  )
})

test('a received text hands out each finished block once, and the open end when asked', () => {
  const options = { eableCode: true, eableCode2Quote: true, eableNoteItemBlock: true, eableQuote: true }
  const seed = FRESH_SEED
  for (let run = seed; run < seed + 60; run++) {
    const random = new RandomText(run)
    const text = `${random.wild()}\`\`\`\na\nb\n`
    const converter = new MarkdownConverter(options)
    const shown = document.createElement('div')
    let last: Node[] = []
    for (let start = 0; start < text.length; start += 7) {
      for (const node of last) node.parentNode?.removeChild(node)
      shown.append(...converter.renderAppendByDom(text.slice(start, start + 7)))
      last = converter.renderAppendByDomGetLast()
      shown.append(...last)
    }
    for (const group of shown.querySelectorAll('[data-mce-type^=incremental]')) group.replaceWith(...group.childNodes)
    const whole = new MarkdownConverter(options)
    whole.parse(text)
    const expected = document.createElement('div')
    expected.innerHTML = whole.render()
    expect(shown.innerHTML, `seed ${run}`).toBe(expected.innerHTML)
  }
})

const ATTACKS = [
  '<script>alert(1)</script>',
  '<img src=x onerror=alert(1)>',
  '<b title="x" onclick="alert(1)">x</b>',
  "<b title='\"><img src=x onerror=alert(1)>'>x</b>",
  '&#60;img src=x onerror=alert(1)&#62;',
  '[x](javascript:alert(1))',
  '[x](JaVa\tScript:alert(1))',
  '[x](&#106;avascript:alert(1))',
  '[x](\u0001javascript:alert(1))',
  '[x](data:text/html,<script>alert(1)</script>)',
  '[x](http://a"onmouseover="alert(1))',
  'http://a/"onmouseover="alert(1)',
  '`[<b title="x">*]http://a/onclick=alert(1)//*`',
  '<{x" onclick="alert(1)}x>',
  '<{<b title="}x>" http://a/onclick=alert(1)//',
  '![" onerror="alert(1)](x)',
  '@[x](" onerror="alert(1))(x)',
  '```" onclick="alert(1)',
  'file:///a.png?"onerror="alert(1)',
  '@@@{"noteName":"<img src=x onerror=alert(1)>"}',
]

test('nothing in a text runs', () => {
  const seed = FRESH_SEED
  const attack = new RandomText(seed)
  const everything: MarkdownConverterOptions = {
    eableCode: true,
    eableFileUriLine: true,
    eableHeadingInline: true,
    eableHtmlTag: true,
    eableIndexing: true,
    eableNoteItemBlock: true,
    eableNoteItemBlockFullRender: true,
    eableQuote: true,
  }
  const mixed = Array.from({ length: 2000 }, () => {
    const [a, b, cut] = [attack.pick(ATTACKS), attack.pick(ATTACKS), attack.below(30)]
    return attack.pick(['', '|a|', '# ', '- ', '`', '**']) + a.slice(0, cut) + b + a.slice(cut)
  })
  for (const text of [...ATTACKS, ...mixed]) {
    for (const converter of [new MarkdownConverter(everything), new PageTextConverter({ eableCode: true })]) {
      converter.parse(text)
      const { body } = new DOMParser().parseFromString(converter.render(), 'text/html')
      const live = [...body.querySelectorAll('*')].filter(
        (element) =>
          element.matches('script,iframe,object,embed,style,svg') ||
          (element instanceof HTMLAnchorElement && /^(?:javascript|vbscript|data):/.test(element.protocol)) ||
          element
            .getAttributeNames()
            .some((name) => name.startsWith('on') && !element.matches('.file-md-image-preview__image')),
      )
      expect(live, `seed ${seed}: ${text}`).toEqual([])
    }
  }
})
