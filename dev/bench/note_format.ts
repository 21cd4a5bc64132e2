/**
 * Measures the text dialects in a browser: a long page text as a whole, and long answers that come in small pieces.
 *
 *   npx node dev/bench/note_format.ts
 */
import { execFileSync } from 'node:child_process'
import { resolve } from 'node:path'
import { chromium } from 'playwright'
import { build } from 'rolldown'

const IN_PAGE = `(() => {
  const LINE = '村里**老木匠**说的，<{color:red}小满>想拿来做*书名*，见 https://example.com/a'
  const starts = ['', '', '- ', '  - ', '3. ', '-[ ] ', '## ', '']
  const lines = (count, start = (index) => starts[index % starts.length]) =>
    Array.from({ length: count }, (_none, index) => start(index) + LINE + index).join('\\n')
  const at = (times, share) => times.toSorted((a, b) => a - b)[Math.floor((times.length - 1) * share)].toFixed(1)
  const timed = (work) => { const start = performance.now(); work(); return performance.now() - start }

  const page = lines(5000)
  const wholes = Array.from({ length: 7 }, () => timed(() => {
    const converter = new pageText.PageTextConverter(pageOptions.PAGE_LOAD_OPTIONS)
    converter.parse(page)
    converter.render()
  }))
  const report = ['page text of 5,000 lines: ' + at(wholes, 0.5) + ' ms, the first time ' + wholes[0].toFixed(1) + ' ms']

  const answers = {
    'mixed blocks': lines(2600),
    'one note': '@@@{"noteName":"周报"}\\n' + lines(2600),
    'one code block': '~~~'.replaceAll('~', '\\x60') + '\\n' + lines(2600),
    'one table': '|a|b|\\n|-|-|\\n' + lines(2600, () => '|一|'),
  }
  for (const [name, whole] of Object.entries(answers)) {
    const text = new TextDecoder().decode(new TextEncoder().encode(whole).slice(0, 200_000))
    const converter = new markdown.MarkdownConverter({ eableCode: true, eableQuote: true, eableNoteItemBlock: true })
    const times = []
    for (let start = 0; start < text.length; start += 20) {
      // a block that stays open costs most at its end; its middle is only received
      const isShown = name === 'mixed blocks' || start % 1000 === 0
      const piece = text.slice(start, isShown ? start + 20 : start + 980)
      if (!isShown) { converter.renderAppendByDom(piece); start += 960; continue }
      times.push(timed(() => { converter.renderAppendByDom(piece); converter.renderAppendByDomGetLast() }))
    }
    report.push('200 KB, ' + name + ', a piece of 20 characters: ' + at(times, 0.5) + ' ms, 99 of 100 ' + at(times, 0.99) + ' ms')
  }
  return report
})()`

const MODULES = {
  markdown: 'markdown/markdown_converter.ts',
  pageText: 'page_text/page_text_converter.ts',
  pageOptions: 'page_text/page_text_options.ts',
}

const executablePath = process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()
const browser = await chromium.launch({ executablePath })
try {
  const page = await browser.newPage()
  await Promise.all(
    Object.entries(MODULES).map(async ([name, path]) => {
      const input = resolve(import.meta.dirname, '../../src/note_format', path)
      const { output } = await build({ input, write: false, output: { format: 'iife', name } })
      await page.addScriptTag({ content: output[0].code })
    }),
  )
  console.log((await page.evaluate<string[]>(IN_PAGE)).join('\n'))
} finally {
  await browser.close()
}
