import { expect, test } from 'vitest'
import { contentList, isListElement, listDepth } from './lists.ts'
import { captureListNeighbours, reconnectOrderedNumbering, renumberOrderedLists } from './numbering.ts'

/** "1" an ordered block of depth 1, "2" of depth 2, "u1" a bulleted one; attributes follow in brackets; else a paragraph. */
function note(lines: string): HTMLElement {
  const body = document.createElement('div')
  body.innerHTML = lines
    .split(' | ')
    .map((line) => {
      const [, kind, depth, attributes = ''] = /^(u?)(\d)(?:\[(.*)\])?$/.exec(line) ?? []
      if (!depth) return `<p>${line}</p>`
      const tag = kind ? 'ul' : 'ol'
      let html = `<${tag} ${attributes}><li>x</li></${tag}>`
      for (let level = 1; level < Number(depth); level++) html = `<${tag}><li data-lw="1">${html}</li></${tag}>`
      return html
    })
    .join('')
  return body
}

const starts = (body: Element) =>
  [...body.children]
    .filter(isListElement)
    .map((list) => contentList(list).getAttribute('start') ?? '-')
    .join(' ')

const MANUAL = 'data-custom-start="7" class="vizevid-custom-start-manual"'

test.each([
  ['a paragraph restarts', '1 | 1 | x | 1', '1 2 1'],
  ['a bullet does not', '1 | u1 | 1', '1 - 2'],
  ['depths count apart', '1 | 2 | 2 | 1 | 2', '1 1 2 2 1'],
  ['a blank line between nested blocks restarts nothing', '1 | 2 |  | 2', '1 1 2'],
  ['a blank line at depth 1 does', '1 |  | 1', '1 1'],
  ['a no-break space is text', '1 | 2 | \u00A0 | 2', '1 1 1'],
  ['a fixed start holds', `1 | 1[${MANUAL}] | 1 | x | 1`, '1 7 8 1'],
  ['a derived start continues across text', '1 | x | 1[data-custom-start="5"]', '1 2'],
  ['a derived start with nothing before it', '1[data-custom-start="4"]', '4'],
  ['no number at all', '1[data-custom-start="x"] | 1[start="9"]', '1 2'],
])('%s', (_case, lines, expected) => {
  const body = note(lines)
  renumberOrderedLists(body)
  expect(starts(body)).toBe(expected)
  const once = body.innerHTML
  renumberOrderedLists(body)
  expect(body.innerHTML).toBe(once)
})

test('a chain of mixed kinds takes the kind of its line', () => {
  const body = document.createElement('div')
  body.innerHTML = `<ul><li data-lw="1" class="vizevid-task-item active"><ol start="3" ${MANUAL} data-id="a"><li>x</li></ol></li></ul>`
  renumberOrderedLists(body)
  expect(body.innerHTML).toBe(
    '<ol start="3" role="presentation"><li data-lw="1" style="list-style-type: none;">' +
      '<ol start="7" data-custom-start="7"><li>x</li></ol></li></ol>',
  )
})

test('what followed a block that left goes on from the block before it', () => {
  const body = note('1 | 1 | x | 1')
  renumberOrderedLists(body)
  const [, second, , last] = body.children
  last!.setAttribute('data-custom-start', '3')
  last!.setAttribute('start', '3')
  const neighbours = captureListNeighbours(second!)
  second!.remove()
  expect(reconnectOrderedNumbering(second!, neighbours)).toBe(true)
  renumberOrderedLists(body)
  expect(starts(body)).toBe('1 2')
  expect(listDepth(last!)).toBe(1)
})
