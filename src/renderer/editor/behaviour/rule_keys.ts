import { filler } from '../model/list_blocks.ts'
import type { NoteEditor } from '../types.ts'
import { lettersIn } from './level_bookmark.ts'
import { applyRootAttributes, rootBlockName } from './new_block.ts'
import { CARET } from './undo_levels.ts'

/** A horizontal rule is selected whole; the caret never stands beside it. */
export function setupHorizontalRuleKeys(editor: NoteEditor): void {
  editor.caretRestriction?.register({
    id: 'core-hr-restriction',
    predicate: (element, side) => element.tagName === 'HR' && side !== 'both',
    position: 'both',
    allowObjectSelection: true,
    fallback: (element) => {
      setTimeout(() => {
        if (editor.removed || element.tagName !== 'HR' || !element.isConnected) return
        if (editor.selection.getNode() !== element) editor.selection.select(element)
      })
      return undefined
    },
  })

  editor.on('BeforeExecCommand', ({ command }) => {
    if (command.toLowerCase() === 'inserthorizontalrule') endWaitingMarks(editor)
  })

  editor.on('keydown', (event) => {
    if (event.isDefaultPrevented() || !['Enter', 'Delete', 'Backspace'].includes(event.key)) return
    const rule = editor.selection.getNode()
    if (rule.nodeName !== 'HR') return
    event.preventDefault()
    editor.undoManager.transact(() => {
      if (event.key === 'Enter') addParagraph(editor, rule)
      else removeRule(editor, rule)
      editor.nodeChanged()
    })
  })
}

/** A rule would cut marks that wait at the caret in two, and the core fails at such halves. */
function endWaitingMarks({ dom, selection }: NoteEditor) {
  for (const mark of dom.select(`[data-mce-type="${CARET}"]`)) {
    const { startContainer, startOffset } = selection.getRng()
    if (lettersIn(mark)) {
      dom.remove(mark, true)
      selection.setCursorLocation(startContainer, startOffset)
    } else if (mark.parentNode?.childNodes.length === 1) mark.replaceWith(filler(mark.ownerDocument))
    else mark.remove()
  }
}

function addParagraph(editor: NoteEditor, rule?: Element) {
  const paragraph = editor.dom.create(rootBlockName(editor))
  applyRootAttributes(editor, paragraph)
  paragraph.append(filler(paragraph.ownerDocument))
  if (rule) rule.after(paragraph)
  else editor.getBody().append(paragraph)
  editor.selection.setCursorLocation(paragraph, 0)
}

function removeRule(editor: NoteEditor, rule: Element) {
  const { nextElementSibling: next, previousElementSibling: previous } = rule
  rule.remove()
  if (next) {
    editor.selection.select(next, true)
    editor.selection.collapse(true)
  } else if (previous) {
    editor.selection.select(previous, true)
    editor.selection.collapse(false)
  } else {
    addParagraph(editor)
  }
}
