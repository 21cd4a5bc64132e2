import { expect, test } from 'vitest'
import { Random } from '../../../../../dev/bench/random.ts'
import { mergeReports } from './merge_reports.ts'

const text = '<h2>今天</h2><ol start="1"><li>选题会</li><li>取纸样</li></ol><p><br></p>'

test.each([
  ['the same text', text, text, text],
  ['a text and an empty one', text, '', text],
  ['a line more on either side', `${text}<p>甲</p>`, `<p>乙</p>${text}`, `<p>乙</p>${text}<p>甲</p>`],
  [
    'another item of one list',
    text,
    text.replace('</ol>', '<li>改稿</li></ol>'),
    text.replace('</ol>', '<li>改稿</li></ol>'),
  ],
  [
    'one line changed on both sides',
    '<p>会开了</p><p>完</p>',
    '<p>会没开</p><p>完</p>',
    '<p>会开了</p><p>会没开</p><p>完</p>',
  ],
  [
    'other tags around the same words',
    '<p id="a"><b>一</b> 二</p>',
    '<p id="b">一 二</p>',
    '<p id="a"><b>一</b> 二</p>',
  ],
  ['loose words and pictures', '前<img src="1">后', '<img src="1">后<img src="2">', '前<img src="1">后<img src="2">'],
])('%s', (_case, own, other, merged) => {
  expect(mergeReports(own, other)).toBe(merged)
  expect(mergeReports(merged, other)).toBe(merged)
})

const origin = '<h2>今天</h2><ol><li>选题会</li><li>取纸样</li></ol><p>完</p>'

test.each<[string, [string, string], [string, string], string]>([
  [
    'a line changed here, one added there',
    ['取纸样', '取了纸样'],
    ['</ol>', '<li>改稿</li></ol>'],
    '取了纸样</li><li>改稿',
  ],
  ['a line deleted here, one changed there', ['<li>选题会</li>', ''], ['取纸样', '取了纸样'], '<li>取了纸样'],
  ['one line changed on both sides', ['取纸样', '取了纸样'], ['取纸样', '没取纸样'], '取了纸样</li><li>没取纸样'],
])('%s: what both were made from does not come back', (_case, here, there, wanted) => {
  const merged = mergeReports(origin.replace(...here), origin.replace(...there), origin)
  expect(merged).toContain(wanted)
  expect(merged.match(/取/g)).toHaveLength(wanted.match(/取/g)?.length ?? 0)
})

test.each([
  ['changed', '<p>游过了</p><p>开会</p><p>游泳</p>', '<p>游过了</p><p>开会</p><p>游泳</p><p>改稿</p>'],
  ['added', '<p>游泳</p><p>开会</p><p>游泳</p><p>游泳</p>', '<p>游泳</p><p>开会</p><p>游泳</p><p>改稿</p><p>游泳</p>'],
])('of equal lines, one that was %s there counts by itself', (_case, other, merged) => {
  const equal = '<p>游泳</p><p>开会</p><p>游泳</p>'
  expect(mergeReports(`${equal}<p>改稿</p>`, other, equal)).toBe(merged)
})

test('wherever lines are changed, moved, added and deleted on both sides, each that stays is there once', () => {
  const random = new Random(7)
  let last = 0
  const newLine = () => `line-${(last += 1)}-`
  const list = (lines: readonly string[]) => (lines.length ? `<ol><li>${lines.join('</li><li>')}</li></ol>` : '')
  const html = (lists: readonly (readonly string[])[]) =>
    lists.map((lines, place) => `<h2>${place}</h2>${list(lines)}`).join('')
  for (let round = 0; round < 500; round++) {
    const lists = [0, 1].map(() => Array.from({ length: random.below(5) }, newLine))
    const [deleted, added] = [new Set<string>(), new Set<string>()]
    const edited = () => {
      const own = lists.map((lines) => [...lines])
      for (let change = random.below(4); change > 0; change--) {
        const lines = random.pick(own)
        const [line] = lines.splice(random.below(lines.length + 1), 1)
        const isMoved = line !== undefined && random.below(2) === 0
        if (line !== undefined && !isMoved) deleted.add(line)
        const next = isMoved ? line : newLine()
        random.pick(own).push(next)
        added.add(next)
      }
      return html(own)
    }
    const merged = mergeReports(edited(), edited(), html(lists))
    const wanted = [...new Set([...lists.flat(), ...added])].filter((line) => !deleted.has(line))
    expect((merged.match(/line-\d+-/g) ?? []).toSorted(), merged).toEqual(wanted.toSorted())
  }
})
