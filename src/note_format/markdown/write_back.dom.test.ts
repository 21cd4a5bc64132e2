import { afterEach, expect, test } from 'vitest'
import { PAGE_LOAD_OPTIONS } from '../page_text/page_text_options.ts'
import { PageTextConverter } from '../page_text/page_text_converter.ts'
import { RandomText } from '../testing/random_text.ts'
import { MarkdownConverter } from './markdown_converter.ts'
import { RICH_EDITOR_OPTIONS } from './options.ts'
import type { TextConverter } from './text_converter.ts'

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
  const seed = Date.now() % 100_000
  for (let run = seed; run < seed + 300; run++) {
    const text = new RandomText(run).orderly()
    expect(there(note(), text), `seed ${run}`).toBe(text)
  }
})

test('whatever a note holds, a second reading and writing changes nothing', () => {
  const seed = Date.now() % 100_000
  const page = () => new PageTextConverter({ ...PAGE_LOAD_OPTIONS })
  for (let run = seed; run < seed + 300; run++) {
    const text = new RandomText(run).wild()
    for (const make of [note, page, () => new MarkdownConverter(RICH_EDITOR_OPTIONS)]) {
      const once = there(make(), text)
      expect(there(make(), once), `seed ${run} of ${JSON.stringify(text)}`).toBe(once)
    }
  }
})
