import type { FloatingMenu, MenuEntry } from '../menus/floating_menu.ts'
import { openFloatingMenu } from '../menus/floating_menu.ts'
import { caretPlace, mayEdit } from '../menus/places.ts'
import { quickEntries } from '../menus/quick_entries.ts'
import { menuRegistry } from '../menus/ui_registry.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'

/** With Chinese punctuation, many input methods write "、" for the same key; no word begins with it. */
const CALL = /^[/、]$/

/** "/" at the start of a word opens a menu at the caret; what is typed on narrows it. */
export function quickMenuPlugin(editor: NoteEditor, profile: EditorProfile): void {
  editor.options.register('quickmenu', { processor: 'string', default: '' })
  const registry = menuRegistry(editor)
  for (const [name, entry] of Object.entries(quickEntries(editor, profile))) registry.addQuickMenu(name, entry)

  let menu: FloatingMenu | undefined
  /** The text in which the call stands, and where. */
  let call: { text: Text; at: number } | undefined

  const typed = (): string | undefined => {
    const range = editor.selection.getRng()
    if (!call || range.startContainer !== call.text || !CALL.test(call.text.data.charAt(call.at))) return undefined
    const words = call.text.data.slice(call.at + 1, range.startOffset)
    return range.startOffset > call.at && !/\s/.test(words) ? words : undefined
  }
  const run = (entry: MenuEntry) => {
    const words = typed()
    editor.undoManager.transact(() => {
      // The entry means this line, but a list can come as one block. The call goes only then, since parting a list drops
      // an empty line that has deeper ones.
      if (editor.dom.getParent(editor.selection.getStart(), 'li')) editor.execCommand('UpdateListStore')
      if (call && words !== undefined) removeCall(editor, call.text, call.at, words.length + 1)
      entry.onAction?.()
    })
  }
  const open = () => {
    const range = editor.selection.getRng()
    const text = range.startContainer
    const at = range.startOffset - 1
    if (text.nodeType !== Node.TEXT_NODE || !range.collapsed || !mayEdit(editor)) return
    const { data } = text as Text
    if (!CALL.test(data.charAt(at)) || !/^[\s\u200B\uFEFF]*$/.test(data.slice(Math.max(0, at - 1), at))) return
    if (editor.dom.getParent(text, '[data-mce-type="codeList"],[data-mce-type="code"],a')) return
    call = { text: text as Text, at }
    editor.dispatch('contexttoolbar-hide', { toolbarKey: 'quickblock' })
    menu = openFloatingMenu(editor, caretPlace(editor), run, () => (menu = undefined))
    menu.show(entriesOf(editor))
  }
  editor.on('input compositionend', (event: InputEvent) => {
    // the letters of a word that is still being composed say nothing yet
    if (event.isComposing) return
    if (menu) {
      const words = typed()
      const found = words === undefined ? [] : matching(editor, words)
      if (found.length) menu.show(found)
      else menu.close()
    } else if (CALL.test(event.data ?? '')) open()
  })
  editor.on('SetContent', () => menu?.close())
}

/** The host's choice, in its groups. */
export function entriesOf(editor: NoteEditor): MenuEntry[][] {
  const { quickMenus } = menuRegistry(editor).getAll()
  const groups = String(editor.options.get('quickmenu')).split('|')
  return groups.map((names) =>
    names
      .trim()
      .split(/\s+/)
      .flatMap((name) => quickMenus[name.toLowerCase()] ?? []),
  )
}

/** By the shown name, or by the English one. */
function matching(editor: NoteEditor, words: string): MenuEntry[][] {
  const wanted = words.toLowerCase()
  const fits = ({ text, icon }: MenuEntry) =>
    [editor.translate(text), text, icon].some((name) => name.toLowerCase().includes(wanted))
  return entriesOf(editor)
    .map((group) => group.filter(fits))
    .filter(({ length }) => length)
}

function removeCall(editor: NoteEditor, text: Text, at: number, length: number) {
  text.deleteData(at, length)
  const block = text.parentElement
  if (text.data || !block) return editor.selection.setCursorLocation(text, at)
  if (!block.textContent) block.replaceChildren(editor.dom.create('br', { 'data-mce-bogus': '1' }))
  editor.selection.setCursorLocation(block, 0)
}
