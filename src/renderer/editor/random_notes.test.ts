import { afterAll, beforeAll, expect, test } from 'vitest'
import { randomNote } from './random_html.ts'
import { openEditor } from './testing.ts'
import type { NoteEditor } from './types.ts'

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
afterAll(() => editor.remove())

/** Seeds that once failed, and a new one at each run. */
const SEEDS = [1, 2, 3, Number(import.meta.env['VITE_FRESH_SEED'])]
test('what is saved loads and saves as the same, and no word is lost', () => {
  for (const seed of SEEDS) {
    for (let note = 0; note < 60; note++) {
      const html = randomNote(seed * 1000 + note)
      editor.setContent(html)
      const first = editor.getContent()
      editor.setContent(first)
      const second = editor.getContent()
      expect([seed, note, second]).toEqual([seed, note, first])
      const words = (text: string) => new Set(text.match(/w\d+w/g))
      expect([seed, note, words(first)]).toEqual([seed, note, words(html)])
    }
  }
})

test.each([
  ['4 MB of paragraphs', '<p>桥上的风从北边来 <b>end</b></p>'.repeat(90_000)],
  ['200 nested lists', `${'<ul><li>a'.repeat(200)} end`],
  ['unclosed tags', `${'<b><i><span style="color: red">a'.repeat(3000)} end`],
])('%s lose nothing', (_case, html) => {
  editor.setContent(html)
  const count = (text: string) => text.match(/a|end/g)?.length
  const letters = (text: string) => text.replace(/<[^>]*>/g, '')
  expect(count(letters(editor.getContent()))).toBe(count(letters(html)))
})
