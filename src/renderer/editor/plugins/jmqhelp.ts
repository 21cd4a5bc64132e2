import { isMac } from '../../../base/env.ts'
import { iconButton } from '../menus/icons.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'

const NAME = 'jmqhelp'
const KEYS: readonly (readonly [text: string, keys: string])[] = [
  ['Input/call up shortcut menu', '/'],
  ['Heading 1', 'Ctrl+1  # ␣'],
  ['Heading 2', 'Ctrl+2  ## ␣'],
  ['Heading 3', 'Ctrl+3  ### ␣'],
  ['Paragraph', 'Ctrl+4'],
  ['Bullet list', '- ␣'],
  ['Numbered list', '1. ␣'],
  ['Task', '[] ␣'],
  ['Increase indent', 'Tab'],
  ['Decrease indent', 'Shift+Tab'],
  ['Bold', 'Ctrl+B'],
  ['Italic', 'Ctrl+I'],
  ['Underline', 'Ctrl+U'],
  ['Strikethrough', 'Ctrl+D'],
  ['Align left', 'Ctrl+L'],
  ['Align center', 'Ctrl+E'],
  ['Align right', 'Ctrl+R'],
  ['Align justify', 'Ctrl+J'],
  ['Left arrow', '<-- ␣'],
  ['Right arrow', '--> ␣'],
  ['Find in note', 'Ctrl+F'],
  ['Undo', 'Ctrl+Z'],
  ['Redo', 'Ctrl+Y'],
  ['Paste as text', 'Ctrl+Shift+V'],
]

/** The list of shortcuts in the side column. */
export function helpPlugin(editor: NoteEditor, profile: EditorProfile): void {
  editor.ui.registry.addSidebar(NAME, {
    tooltip: 'Shortcut Key List',
    onShow: () => {},
    onHide: () => {
      editor.dispatch('hideHelpSidebar')
    },
    onSetup: (api) => {
      api.element().append(panel(editor, profile))
      return () => api.element().replaceChildren()
    },
  })
  editor.addCommand('JmqshowHelp', () => void editor.execCommand('ShowSidebar', false, NAME))
  editor.addCommand('JmqHideHelp', () => void editor.execCommand('HideSidebar', false, NAME))
  editor.addCommand('JmqToggleHelp', () => void editor.execCommand('ToggleSidebar', false, NAME))
}

function panel(editor: NoteEditor, profile: EditorProfile): HTMLElement {
  const section = document.createElement('section')
  section.className = 'note-tools note-help'
  const title = document.createElement('header')
  title.append(
    editor.translate('Shortcut Key List'),
    iconButton('close', editor.translate('Close'), () => void editor.execCommand('JmqHideHelp')),
  )
  const list = document.createElement('dl')
  for (const [text, keys] of KEYS) {
    // the lines of a page are not aligned
    if (profile.kind === 'pageText' && text.startsWith('Align')) continue
    const name = document.createElement('dt')
    name.textContent = editor.translate(text)
    const value = document.createElement('dd')
    value.textContent = isMac ? keys.replaceAll('Ctrl', '⌘') : keys
    list.append(name, value)
  }
  section.append(title, list)
  return section
}
