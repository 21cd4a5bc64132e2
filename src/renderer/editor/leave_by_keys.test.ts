import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openEditor, putCaret, saved } from './testing.ts'

test('Tab indents, and right after Escape it leads out of the text', async () => {
  const editor = await openEditor()
  const after = document.body.appendChild(document.createElement('button'))
  editor.setContent('<p>ab</p>')
  putCaret(editor, 'ab')
  await userEvent.keyboard('{Escape}x{Tab}')
  const indented = saved(editor)
  expect(indented).toMatch(/padding-left: \d+px;">abx</)

  await userEvent.keyboard('{Escape}{Tab}')
  await expect.poll(() => document.activeElement).toBe(after)
  expect(saved(editor)).toBe(indented)
  editor.remove()
})
