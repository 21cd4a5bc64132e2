import type { NoteEditor } from '../types.ts'

/** Each also as the same keys write it with Chinese punctuation. */
const ARROWS: Readonly<Record<string, string>> = { '-->': '→', '--》': '→', '<--': '←', '《--': '←' }

/** A typed arrow becomes one as soon as a blank follows; undo brings the signs back. */
export function arrowPlugin(editor: NoteEditor): void {
  editor.on('keydown', (event) => {
    if (event.key !== ' ' || event.isDefaultPrevented() || event.isComposing || event.ctrlKey || event.metaKey) return
    const range = editor.selection.getRng()
    const text = range.startContainer as Text
    const at = range.startOffset
    if (!range.collapsed || text.nodeType !== Node.TEXT_NODE) return
    const arrow = ARROWS[text.data.slice(Math.max(0, at - 3), at)]
    if (!arrow || editor.dom.getParent(text, '[data-mce-type="codeList"],[data-mce-type="code"]')) return
    editor.undoManager.add()
    editor.undoManager.transact(() => {
      text.replaceData(at - 3, 3, arrow)
      editor.selection.setCursorLocation(text, at - 2)
    })
  })
}
