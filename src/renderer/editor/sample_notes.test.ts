import { afterAll, beforeAll, expect, test } from 'vitest'
import { richText } from '../../../dev/cloud/seed/rich_text.ts'
import { SAMPLE_TEXTS } from '../../../dev/cloud/seed/material/sample_texts.ts'
import { openEditor } from './testing.ts'
import type { NoteEditor } from './types.ts'

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
afterAll(() => editor.remove())

test('a stored note that is only opened is saved to the letter as it was', () => {
  const stored = SAMPLE_TEXTS.map(({ text }) => richText(text, String).html)
  const savedAgain = stored.map((html) => {
    editor.setContent(html)
    return editor.getContent()
  })
  expect(savedAgain).toEqual(stored)
})
