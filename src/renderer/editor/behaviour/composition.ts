import type { NoteEditor } from '../types.ts'

/**
 * The browser cannot compose over a selection that begins at the end of a line: it loses the word after its first
 * letter, which then stays in the text. So a selection of several lines is deleted before the word begins.
 */
export function setupComposition(editor: NoteEditor): void {
  editor.on('compositionstart', () => {
    const { dom, selection } = editor
    const { collapsed, startContainer, endContainer } = selection.getRng()
    const lineAround = (node: Node) => dom.getParent(node, dom.isBlock as (node: Node) => boolean)
    if (collapsed || lineAround(startContainer) === lineAround(endContainer)) return
    deleteBeforeTyping(editor)
  })
}

/** The deletion belongs to the typing run, which a command would end: one undo takes back both. */
export function deleteBeforeTyping(editor: NoteEditor): void {
  const { undoManager } = editor
  const { typing } = undoManager
  undoManager.ignore(() => editor.execCommand('Delete'))
  undoManager.typing = typing
}
