import { removeNumberMark } from '../model/headings.ts'
import { hasWords, lineOf, takeWords } from '../model/lines.ts'
import type { NoteEditor } from '../types.ts'
import { caretToStart, selectedBlocks } from './selection.ts'

/**
 * Delete at the end of a line brings the next one up. The browser does that well for two paragraphs only: it leaves
 * two lists apart, keeps the shell of a deeper one, and takes a heading's number and a done task's grey into the text.
 */
export function setupJoinLines(editor: NoteEditor): void {
  editor.on('keydown', (event) => {
    if (event.key !== 'Delete' || event.isDefaultPrevented() || event.shiftKey) return
    if (editor.disableModule.deleteBackspaceEvent || !editor.selection.isCollapsed()) return
    const caret = editor.selection.getRng()
    const block = selectedBlocks(editor)[0]
    const next = block?.nextElementSibling
    const line = block && lineOf(block)
    const nextLine = next && lineOf(next)
    if (!block || !next || !line?.contains(caret.startContainer) || !nextLine) return
    if (block.hasAttribute('data-mce-bogus') || (block.tagName === 'P' && next.tagName === 'P')) return
    const behind = caret.cloneRange()
    behind.setEnd(block, block.childNodes.length)
    if (hasWords(behind.cloneContents()) || behind.cloneContents().querySelector('samp')) return
    event.preventDefault()
    editor.undoManager.transact(() => {
      if (hasWords(line)) {
        joinLines(editor, line, nextLine)
        if (!hasWords(next)) next.remove()
      } else {
        block.remove()
        caretToStart(editor, next)
      }
      editor.execCommand('UpdateListStore')
    })
    editor.dispatch('input', new InputEvent('input', { inputType: 'deleteContentForward' }))
  })
}

export function joinLines(editor: NoteEditor, line: Element, next: Element): void {
  // lists and headings hold no pictures
  if (!hasWords(next) || (line.tagName !== 'P' && next.querySelector('img'))) return
  removeNumberMark(next)
  const { startContainer, startOffset } = editor.selection.getRng()
  if (line.lastChild?.nodeName === 'BR') line.lastChild.remove()
  line.append(...takeWords(next).filter((node) => !/^[OU]L$/.test(node.nodeName)))
  if (next.tagName === 'LI' && next.nextElementSibling) next.remove()
  editor.selection.setCursorLocation(startContainer, startOffset)
}
