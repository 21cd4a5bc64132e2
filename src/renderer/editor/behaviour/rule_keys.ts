import { INPUT_METHOD_KEY } from '../../shared/composing_keys.ts'
import { filler } from '../model/list_blocks.ts'
import { hasContent } from '../model/normalise.ts'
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

  // the core would drop a letter, and put a composed word in the place of the rule
  const writeBehind = () => {
    const rule = editor.selection.getNode()
    if (rule.nodeName !== 'HR') return
    const next = rule.nextElementSibling
    if (next?.tagName === 'P' && !hasContent(next)) editor.selection.setCursorLocation(next, 0)
    else editor.undoManager.transact(() => addParagraph(editor, rule))
  }
  editor.on('compositionstart', writeBehind)
  editor.on('keydown', (event) => {
    const isLetter = event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey
    // the first key of a composed word moves nothing, or the input method would end the word
    if (isLetter && event.keyCode !== INPUT_METHOD_KEY && !event.isDefaultPrevented()) writeBehind()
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
