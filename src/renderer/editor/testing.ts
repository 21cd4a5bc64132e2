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
