import { afterEach, expect, test } from 'vitest'
import { escapeHtmlEntities } from '../../base/utils/string_utils.ts'
import { RandomText } from '../testing/random_text.ts'
import { PageTextConverter } from './page_text_converter.ts'
import { PAGE_LOAD_OPTIONS, PAGE_SAVE_OPTIONS } from './page_text_options.ts'

afterEach(() => document.body.replaceChildren())

function write(html: string): string {
  const converter = new PageTextConverter({ ...PAGE_SAVE_OPTIONS, eableFront: false })
  const holder = document.createElement('div')
  holder.innerHTML = converter.formatHtml(html)
  document.body.append(holder)
  return converter.seiralize(holder).replace(/\n$/, '')
}

function read(text: string): string {
  const converter = new PageTextConverter(PAGE_LOAD_OPTIONS)
  converter.parse(text)
  const { body } = new DOMParser().parseFromString(converter.render(), 'text/html')
  return seen(body)
}

const SAME_MARK = { STRIKE: 'S', DEL: 'S' } as Readonly<Record<string, string>>

/** The words of each block, each with the marks around it. */
function seen(root: Element): string {
  return Array.from(root.children, (block) => {
    const letters = document.createTreeWalker(block, NodeFilter.SHOW_TEXT)
    let words = ''
    let before = ''
    while (letters.nextNode()) {
      const marks = []
      for (let node = letters.currentNode.parentElement; node && node !== block; node = node.parentElement)
        if (/^(?:STRONG|EM|U|S|STRIKE|DEL)$/.test(node.tagName)) marks.push(SAME_MARK[node.tagName] ?? node.tagName)
      for (const sign of letters.currentNode.textContent ?? '') {
        // a blank looks the same in bold
        const now = /\s/.test(sign) ? before : marks.toSorted().join()
        words += now === before ? sign : `(${now})${sign}`
        before = now
      }
    }
    return `${block.getAttribute('data-mce-type') ?? block.tagName} ${words.trim()}`
  }).join('\n')
}

/** As other readers of the dialect take a line: any two markers belong together. */
function readPlainly(line: string): string {
  const html = escapeHtmlEntities(line.replace(/&#(\d+);/g, (_all, code: string) => String.fromCodePoint(Number(code))))
    .replace(/&lt;\{([^}]*)\}((?:(?!&lt;\{|&gt;).)*)&gt;/g, '<span style="$1">$2</span>')
    .replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')
    .replace(/\*(.+?)\*/g, '<em>$1</em>')
    .replace(/&lt;u&gt;(.+?)&lt;\/u&gt;/g, '<u>$1</u>')
    .replace(/~~(.+?)~~/g, '<del>$1</del>')
  const { body } = new DOMParser().parseFromString(`<p>${html}</p>`, 'text/html')
  return seen(body)
}

const WORDS = [
  '价 5*3*2 止',
  '/* x */ a * b * c',
  '长*宽*高 *',
  '**重点** 和 *x*',
  'f(*a, **b) ***c*** 2**3**4',
  '~~删~~ 好的~~~',
  '<{color:red}x> <u>x</u> <b>',
  '`a` 「b」 [[c]] [d](http://e.f) [1,2] |g|',
  String.raw`C:\notes\new \n`,
  '&amp; &#42;a&#42; &lt;',
  '😀👨‍👩‍👧 *é* مرحبا *٥* بك',
]
const STARTS = [
  '# a',
  '1. a',
  '- a',
  '- -',
  '---',
  '***',
  '* a',
  '-[x] a',
  '[ ] a',
  '![a](b)',
  '@[a](b)(c)',
  '> a',
  '_ _ _',
  '  - a',
]
const BLOCKS = [
  (words: string) => `<p>${words}</p>`,
  (words: string) => `<h2>${words}</h2>`,
  (words: string) => `<ul data-mce-type="unorderList"><li>${words}</li></ul>`,
  (words: string) => `<ol data-mce-type="orderList" start="2"><li>${words}</li></ol>`,
  (words: string) => `<ul data-mce-type="task"><li class="vizevid-task-item">${words}</li></ul>`,
]

test.each([...WORDS, ...STARTS])('typed signs are read as they were typed: %s', (words) => {
  for (const block of BLOCKS) {
    const html = block(escapeHtmlEntities(words))
    expect(read(write(html))).toBe(shown(html))
  }
  const html = `<p>${escapeHtmlEntities(words)}</p>`
  expect(readPlainly(write(html))).toBe(shown(html).replace(/^\S+/, 'P'))
})

const shown = (html: string): string => seen(new DOMParser().parseFromString(html, 'text/html').body)

test.each([
  ['un<strong>believ</strong>able', 'un**believ**able'],
  ['un<em>believ</em>able', 'un<{}>*believ*<{}>able'],
  ['第3<em>重点</em>a', '第3*重点*a'],
  ['3<em><strong>a</strong></em>b', '3***a***b'],
  ['<strong>a </strong>b<em> c</em>', '**a** b *c*'],
  ['3*4 <em>5</em>', '3<{\u2028}*><{\u2028}>4 *5*'],
])('marks hold also beside and within words: %s', (words, text) => {
  expect([write(`<p>${words}</p>`), read(write(`<p>${words}</p>`))]).toEqual([text, shown(`<p>${words}</p>`)])
  expect(readPlainly(write(`<p>${words}</p>`))).toBe(shown(`<p>${words}</p>`))
})

test('random words with random marks come back', () => {
  const seed = Number((import.meta as unknown as { env: Record<string, string> }).env['VITE_FRESH_SEED'])
  const PIECES = [...'*~<>{}#-.![]()@_&;|\\`u/1a字 '.split(''), '**', '~~', '<u>', '</u>', '<{a}', '&#42;', '1. ']
  const MARKS = ['strong', 'em', 'u', 's']
  for (let run = seed; run < seed + 500; run++) {
    const random = new RandomText(run)
    const words = () =>
      escapeHtmlEntities(Array.from({ length: 1 + random.below(8) }, () => random.pick(PIECES)).join(''))
    const marked = (depth: number, free: readonly string[]): string =>
      Array.from({ length: 1 + random.below(3) }, () => {
        const mark = depth ? free[random.below(free.length * 2)] : undefined
        return mark
          ? `<${mark}>${marked(
              depth - 1,
              free.filter((other) => other !== mark),
            )}</${mark}>`
          : words()
      }).join('')
    const html = random.pick(BLOCKS)(`字${marked(2, MARKS)}字`)
    expect(read(write(html)), `seed ${run}: ${html}\n${write(html)}`).toBe(shown(html))
  }
})
