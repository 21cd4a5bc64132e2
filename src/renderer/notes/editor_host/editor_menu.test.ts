import { expect, onTestFinished, test } from 'vitest'
import { openEditor, putCaret, shape } from '../../editor/testing.ts'
import { editorMenu } from './editor_menu.ts'

test('the menu of the text undoes and redoes what was not typed', async () => {
  const editor = await openEditor()
  onTestFinished(() => editor.remove())
  editor.setContent('<p>a</p>', { isNoteInit: true })
  putCaret(editor, 'a')
  editor.execCommand('FormatBlockH', false, 'h1')
  const choose = (label: string) => {
    editorMenu(editor.getBody(), false)
      .find((item) => item.label === label)
      ?.click?.()
    return shape(editor)
  }
  expect([choose('撤销'), choose('重做')]).toEqual(['<p>a</p>', '<h1>a</h1>'])
})
