/*
 * Registers a command that puts a rule next to the last selected block and sets the caret into the
 * element after it, all in one undo step.
 */
import { generateId } from '../model/ids.ts'
import { filler } from '../model/list_blocks.ts'
import { hasContent } from '../model/normalise.ts'
import { blockContainer, caretToStart, selectedBlocks, wrapLooseText } from '../behaviour/selection.ts'
import type { NoteEditor } from '../types.ts'

/** Draws a line across the note behind the caret's block, and goes on below it. */
export function crossLinePlugin(editor: NoteEditor): void {
  editor.addCommand('jmqcrossline', () => {
    wrapLooseText(editor)
    const block = selectedBlocks(editor, blockContainer(editor)).at(-1)
    if (!block) return
    editor.undoManager.transact(() => {
      const rule = editor.dom.create('hr', { 'data-id': generateId(), contenteditable: 'false' })
      // An empty paragraph moves below the rule and takes the caret, so no blank line stays above.
      if (block.tagName === 'P' && !hasContent(block)) block.before(rule)
      else block.after(rule)
      let next = rule.nextElementSibling
      // At the end of the container, or before another rule, there is no text to go on in, so a
      // new paragraph is made for the caret.
      if (!next || next.tagName === 'HR') {
        next = editor.dom.create('p', { 'data-id': generateId() })
        next.append(filler(next.ownerDocument))
        rule.after(next)
      }
      caretToStart(editor, next)
      editor.execCommand('UpdateListStore')
    })
    editor.nodeChanged()
  })
}
