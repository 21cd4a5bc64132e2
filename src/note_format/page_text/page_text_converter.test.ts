import { expect, test } from 'vitest'
import type { MarkdownConverterOptions } from '../markdown/options.ts'
import { RandomText } from '../testing/random_text.ts'
import { markdownToEditorHtml, PageTextConverter } from './page_text_converter.ts'
import { PAGE_LOAD_OPTIONS, RECORD_NOTE_MARKDOWN_OPTIONS } from './page_text_options.ts'

const CODE = { eableCode: true, eableQuote: true }

function render(text: string, options: MarkdownConverterOptions): string {
  const converter = new PageTextConverter(options)
  converter.parse(text)
  return converter.render().replace(/ data-start-line="\d+"/g, '')
}

test.each<[string, MarkdownConverterOptions, string]>([
  [
    '---\nversion:0\n---\n* a\n> b\n|c|d|\n\t\te `f` http://g',
    PAGE_LOAD_OPTIONS,
    '<p>* a</p><p>&gt; b</p><p>|c|d|</p><p style="padding-left: 238px;">e `f` http://g</p>',
  ],
  ['[] a\n- [X] b', {}, '<p>[] a</p><ul data-mce-type="unorderList"><li>[X] b</li></ul>'],
  ['    a\n\n\tb\nc', CODE, '<pre><code class="language-plaintext">a\n\nb\n</code></pre><p>c</p>'],
  ['\ta', { ...CODE, enableIndent: true }, '<p style="padding-left: 24px;">a</p>'],
  [
    '|a||b|\n|-|-|\n\nc',
    {},
    '<table class="mce-item-table"><thead><tr><th style="text-align: left">a</th><th style="text-align: left">b</th></tr>' +
      '</thead><tbody></tbody></table><p>c</p>',
  ],
  ['a file:///b', { eableFileUriLine: true }, '<p>a file:///b</p>'],
  ['「a」', {}, '<p><span data-mce-type="code" class="code">a</span>&ZeroWidthSpace;<span></span></p>'],
])('%j', (text, options, html) => expect(render(text, options)).toBe(html))

test('a page text received in any pieces shows what the whole text would', () => {
  const seed = Number(process.env['VITE_FRESH_SEED'])
  for (let run = seed; run < seed + 100; run++) {
    const random = new RandomText(run)
    const text = random.wild()
    for (const options of [RECORD_NOTE_MARKDOWN_OPTIONS, CODE]) {
      const converter = new PageTextConverter(options)
      const whole = new PageTextConverter(options)
      for (let end = 0; end < text.length;) {
        const start = end
        end = Math.min(text.length, start + 1 + random.below(12))
        whole.parse(text.slice(0, end))
        expect(converter.renderAppend(text.slice(start, end)), `seed ${run}, ${end}`).toBe(whole.render())
      }
    }
  }
})

test('blank lines of a generated text give no empty paragraphs', () => {
  expect(markdownToEditorHtml('')).toBe('')
  expect(markdownToEditorHtml('a\n\n\u00A0 \n![t](b)\n> **c**')).toBe(
    '<p data-start-line="0">a</p><p data-start-line="3"><img data-data="b" data-type="7" data-title="t"/></p>' +
      '<p data-mce-type="quoteList" data-level="0" data-start-line="4" style="--quote-level:0;"><strong>c</strong></p>',
  )
})
