import { generateId } from '../model/ids.ts'
import { filler } from '../model/list_blocks.ts'
import type { NoteEditor } from '../types.ts'
import { rootBlockName } from './new_block.ts'

/** Before and behind a table the caret stands in no line, so one is made where somebody wants to write. */
export function setupTableEdges(editor: NoteEditor): void {
  // not with its first key: the input method would end the word there
  editor.on('compositionstart', () => void lineBesideTable(editor))
  // the core goes to whichever side of the table is nearer, and on the left that is the line above
  editor.on('click', ({ clientY, target }) => {
    const last = editor.getBody().lastElementChild
    if (last?.nodeName !== 'TABLE' || last.contains(target as Node)) return
    if (editor.selection.isCollapsed() && clientY > last.getBoundingClientRect().bottom)
      editor.selection.setCursorLocation(editor.getBody(), editor.getBody().childNodes.length)
  })
  editor.on('ExecCommand', ({ command }) => {
    if (command.toLowerCase() !== 'mceinserttable') return
    const table = editor.dom.getParent(editor.selection.getStart(), 'table')
    if (table && !table.nextElementSibling) editor.undoManager.amend(() => table.after(emptyLine(editor)))
  })
}

export function lineBesideTable(editor: NoteEditor): HTMLElement | undefined {
  const { startContainer: body, startOffset, collapsed } = editor.selection.getRng()
  const [before, behind] = [body.childNodes[startOffset - 1], body.childNodes[startOffset]]
  if (!collapsed || body !== editor.getBody() || ![before, behind].some((node) => node?.nodeName === 'TABLE'))
    return undefined
  const line = emptyLine(editor)
  body.insertBefore(line, behind ?? null)
  editor.selection.setCursorLocation(line, 0)
  return line
}

export function emptyLine(editor: NoteEditor): HTMLElement {
  const line = editor.dom.create(rootBlockName(editor), { 'data-id': generateId() })
  line.append(filler(line.ownerDocument))
  return line
}
