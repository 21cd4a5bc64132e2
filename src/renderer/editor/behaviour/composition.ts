import { INPUT_METHOD_KEY } from '../../shared/composing_keys.ts'
import { followComposition } from '../../shared/finished_word.ts'
import type { NoteEditor } from '../types.ts'
import { deleteMarked, marksLines } from './delete_marked.ts'
import { lettersIn } from './level_bookmark.ts'
import { padEmptyBlock } from './selection.ts'
import { CARET } from './undo_levels.ts'

/** These act by the browser's own hand and cannot be repeated; Ctrl+N leads out of the word and ends it. */
const PROMPT_SHORTCUT = /^[acnvx]$/i

/** A word that is being composed ends where it stands as soon as a script sets the selection, and loses letters. */
export function setupComposition(editor: NoteEditor): void {
  deleteSelectedLines(editor)
  const beginWord = ({ keyCode }: KeyboardEvent) => {
    if (keyCode === INPUT_METHOD_KEY) clearLeftMarks(editor)
  }
  editor.on('keydown', beginWord, true)
  editor.on('init', () => followComposition(editor.getDoc()))
  delayShortcuts(editor)
}

/**
 * The core clears the marks that Ctrl+B and the like have left elsewhere with the next key, and sets the selection
 * anew. When that key begins a word, nothing may be left for it to clear.
 */
function clearLeftMarks({ dom, selection }: NoteEditor): void {
  const caret = selection.getRng().startContainer
  for (const mark of dom.select(`[data-mce-type="${CARET}"]`)) {
    if (mark.contains(caret)) continue
    const block = dom.getParent(mark, dom.isBlock as (node: Node) => boolean) as Element | null
    if (lettersIn(mark)) {
      const text = mark.ownerDocument.createTreeWalker(mark, NodeFilter.SHOW_TEXT).nextNode() as Text
      if (text.data.startsWith('\uFEFF')) text.deleteData(0, 1)
      dom.remove(mark, true)
    } else mark.remove()
    if (block) padEmptyBlock(block)
  }
}

/**
 * Acts behind the word that is being composed, if there is one: the browser puts the finished word in the place of its
 * letters and of all that has come between them.
 */
export function afterWord(editor: NoteEditor, act: () => void): void {
  if (!editor.composing) return act()
  // once all that follow the word have seen its end
  editor.once('compositionend', () => queueMicrotask(() => editor.removed || act()))
}

/** A shortcut that is pressed inside a word acts behind it. */
function delayShortcuts(editor: NoteEditor): void {
  const delay = (event: KeyboardEvent) => {
    const { key, code, keyCode, ctrlKey, metaKey, shiftKey, altKey, isComposing } = event
    if (!isComposing || !(ctrlKey || metaKey) || key.length !== 1 || PROMPT_SHORTCUT.test(key)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const keys = { key, code, keyCode, ctrlKey, metaKey, shiftKey, altKey }
    const repeated = new KeyboardEvent('keydown', { ...keys, bubbles: true, cancelable: true })
    afterWord(editor, () => editor.getBody().dispatchEvent(repeated))
  }
  editor.on('keydown', delay, true)
}

/**
 * What is typed over several lines takes the place of them alone. The browser would give the rest of the last one the
 * kind of the first, and cannot compose over a selection that begins at the end of a line: it loses the word after its
 * first letter, which then stays in the text.
 */
function deleteSelectedLines(editor: NoteEditor): void {
  editor.on('compositionstart', () => {
    if (marksLines(editor)) deleteBeforeTyping(editor)
  })
  editor.on('keydown', (event) => {
    const { key, keyCode, ctrlKey, metaKey, altKey } = event
    const isLetter = key.length === 1 && keyCode !== INPUT_METHOD_KEY && !ctrlKey && !metaKey && !altKey
    if (!isLetter || event.isDefaultPrevented() || !marksLines(editor)) return
    const { undoManager } = editor
    if (!undoManager.typing) {
      undoManager.beforeChange()
      undoManager.add()
      undoManager.typing = true
    }
    deleteBeforeTyping(editor)
  })
}

/** The deletion belongs to the typing run, which a command would end: one undo takes back both. */
export function deleteBeforeTyping(editor: NoteEditor): void {
  const { undoManager } = editor
  const { typing } = undoManager
  undoManager.ignore(() => deleteMarked(editor))
  undoManager.typing = typing
}
