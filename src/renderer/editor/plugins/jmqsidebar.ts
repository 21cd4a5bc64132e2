import { iconButton } from '../menus/icons.ts'
import { Outline, setupSideOutline } from '../menus/outline.ts'
import { colorEntries } from '../menus/quick_entries.ts'
import { openFloatingMenu } from '../menus/floating_menu.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { hostOf } from './host.ts'

const TOOLS = 'jmqtools'
const STYLE = 'jmqcustomstyle'
/** Into this element the host puts its panel of looks. */
const STYLE_HOLDER = 'jmq-custom-style-editor'
const COLUMN_PX = 260
/** The host's tab of looks, beside that of the tools. */
const STYLE_TAB = 2

type Tool = readonly [icon: string, text: string, command: string, value?: string]
const SECTIONS: readonly (readonly [title: string, tools: readonly Tool[]])[] = [
  [
    'Glyph',
    [
      ['H1', 'Heading 1', 'FormatBlockH', 'h1'],
      ['H2', 'Heading 2', 'FormatBlockH', 'h2'],
      ['H3', 'Heading 3', 'FormatBlockH', 'h3'],
      ['bold', 'Bold', 'Bold'],
      ['italic', 'Italic', 'Italic'],
      ['underline', 'Underline', 'Underline'],
      ['strike', 'Strikethrough', 'Strikethrough'],
      ['color', 'All color', ''],
      ['painter', 'Format painter', 'mceToggleFormatPainter'],
      ['clear', 'Clear formatting', 'RemoveFormat'],
    ],
  ],
  [
    'Lists',
    [
      ['bullets', 'Bullet list', 'InsertUnorderedList'],
      ['numbers', 'Numbered list', 'InsertOrderedList'],
      ['task', 'Task', 'inserttask'],
    ],
  ],
  [
    'Indent and Align',
    [
      ['left', 'Align left', 'JustifyLeft'],
      ['center', 'Align center', 'JustifyCenter'],
      ['right', 'Align right', 'JustifyRight'],
      ['outdent', 'Decrease indent', 'Outdent'],
      ['indent', 'Increase indent', 'Indent'],
    ],
  ],
]

/** The outline beside the text, and the side column with the tools or the host's looks. */
export function sidebarPlugin(editor: NoteEditor, profile: EditorProfile): void {
  const outline = setupSideOutline(editor)
  const commands: Readonly<Record<string, () => void>> = {
    JmqShowOutline: () => outline.show(true),
    JmqHideOutline: () => outline.show(false),
    JmqToggleOutline: () => outline.toggle(),
    JmqShowTools: () => editor.execCommand('ShowSidebar', false, TOOLS),
    JmqHideTools: () => editor.execCommand('HideSidebar', false, TOOLS),
    JmqToggleTools: () => editor.execCommand('ToggleSidebar', false, TOOLS),
  }
  for (const [name, act] of Object.entries(commands)) editor.addCommand(name, act)

  editor.ui.registry.addSidebar(TOOLS, {
    tooltip: 'Side toolbar',
    onShow: () => {},
    onHide: () => {},
    onSetup: (api) => {
      api.element().append(toolsPanel(editor, profile))
      return () => api.element().replaceChildren()
    },
  })
  holdLooks(editor)
}

/**
 * The side column keeps the room, and the host's panel lies over it: inside the editor's own frame its styles would
 * reset every control.
 */
function holdLooks(editor: NoteEditor): void {
  const holder = document.createElement('div')
  holder.id = STYLE_HOLDER
  holder.hidden = true
  editor.ui.registry.addSidebar(STYLE, {
    tooltip: 'SiderbarStyle',
    onShow: () => void (holder.hidden = false),
    onHide: () => void (holder.hidden = true),
    onSetup: (api) => {
      api.element().style.width = `${COLUMN_PX}px`
      editor.getContainer().parentElement?.append(holder)
      return () => holder.remove()
    },
  })
}

function toolsPanel(editor: NoteEditor, profile: EditorProfile): HTMLElement {
  const panel = document.createElement('section')
  panel.className = 'note-tools'
  panel.addEventListener('mousedown', (event) => event.preventDefault()) // the cursor stays in the text
  const isPageText = profile.kind === 'pageText'
  if (!isPageText) panel.append(tabs(editor, profile))
  for (const [title, tools] of SECTIONS) {
    const row = document.createElement('div')
    row.className = 'note-tools__row'
    for (const [icon, text, command, value] of tools) {
      // the lines of a page are not aligned
      if (isPageText && command.startsWith('Justify')) continue
      const button = iconButton(icon, editor.translate(text), () => {
        if (command) editor.execCommand(command, false, value)
        else chooseColor(editor, button)
      })
      row.append(button)
      if (/^(?:Bold|Italic|Underline|Strikethrough|Insert|insert|Justify)/.test(command))
        editor.on('NodeChange', () => {
          // A listener that answers false would end the event for all others.
          button.classList.toggle('is-active', editor.queryCommandState(command))
        })
    }
    panel.append(heading(editor, title), row)
  }
  const outline = new Outline(editor, 'is-inside')
  panel.append(heading(editor, 'SiderbarOutline'), outline.element)
  if (editor.initialized) outline.start()
  else editor.on('init', () => outline.start())
  return panel
}

function tabs(editor: NoteEditor, profile: EditorProfile): HTMLElement {
  const nav = document.createElement('nav')
  const tools = document.createElement('button')
  const looks = document.createElement('button')
  for (const button of [tools, looks]) button.type = 'button'
  tools.textContent = editor.translate('SiderbarFormal')
  tools.className = 'is-current'
  tools.ariaCurrent = 'true'
  looks.textContent = editor.translate('SiderbarStyle')
  looks.addEventListener('click', () => hostOf(profile).changeMceStyleTab?.(STYLE_TAB))
  nav.append(tools, looks)
  return nav
}

function heading(editor: NoteEditor, text: string): HTMLElement {
  const title = document.createElement('h3')
  title.textContent = editor.translate(text)
  return title
}

function chooseColor(editor: NoteEditor, button: HTMLElement) {
  const { left: x, top, bottom } = button.getBoundingClientRect()
  openFloatingMenu(editor, { x, top, bottom }, (entry) => entry.onAction?.()).show(colorEntries(editor))
}
