import type { RawEditorOptions } from 'hugerte'
import { loadPageTextEditor, loadRichEditor } from './manager.ts'
import type { NoteEditor } from './types.ts'

const PLUGINS = 'autoresize image lists advlist wordcount visualblocks searchreplace table autolink link'

/** An editor on a plain page, as a host creates it. */
export async function openEditor(kind: 'rich' | 'pageText' = 'rich', options: RawEditorOptions = {}) {
  window.deviceType = 'electron'
  const manager = kind === 'rich' ? await loadRichEditor() : await loadPageTextEditor()
  const host = document.body.appendChild(document.createElement('div'))
  host.id = kind === 'rich' ? 'editor' : 'fusion-rich-editor'
  const [editor] = await manager.init({ selector: `#${host.id}`, height: 500, plugins: PLUGINS, ...options })
  if (!editor) throw new Error('the editor did not start')
  return editor as NoteEditor
}

/** The saved note without the line breaks between its blocks. */
export function saved(editor: NoteEditor): string {
  return editor.getContent().replaceAll('\n', '')
}

/** Puts the caret into the n-th place where the text stands, behind `offset` of its letters. */
export function putCaret(editor: NoteEditor, text: string, offset = text.length): void {
  const [node, start] = findText(editor, text)
  editor.focus()
  editor.selection.setCursorLocation(node, start + offset)
  editor.nodeChanged()
}

export function selectText(editor: NoteEditor, from: string, to = from): void {
  const range = editor.dom.createRng()
  const [first, start] = findText(editor, from)
  const [last, end] = findText(editor, to)
  range.setStart(first, start)
  range.setEnd(last, end + to.length)
  editor.focus()
  editor.selection.setRng(range)
  editor.nodeChanged()
}

function findText(editor: NoteEditor, text: string): [Node, number] {
  const walker = editor.getDoc().createTreeWalker(editor.getBody(), NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const start = walker.currentNode.nodeValue?.indexOf(text) ?? -1
    if (start >= 0) return [walker.currentNode, start]
  }
  throw new Error(`"${text}" is not in the note`)
}

/** The saved note in short: without ids and marks that only tell kinds apart. */
export function shape(editor: NoteEditor): string {
  return saved(editor)
    .replace(/ (?:data-id|data-mce-type|data-lw|contenteditable|start)="[^"]*"/g, '')
    .replaceAll(' style="list-style-type: none;"', '')
    .replaceAll('vizevid-', '')
}
