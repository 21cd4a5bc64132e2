import { setBlockFormat } from '../behaviour/headings.ts'
import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { keepBarInSight } from './bar_in_sight.ts'
import { openFloatingMenu } from './floating_menu.ts'
import { iconSvg } from './icons.ts'
import { caretPlace, mayEdit } from './places.ts'
import { setupPictureTools } from './picture_tools.ts'
import { colorEntries } from './quick_entries.ts'
import { setupTableProperties } from './table_properties.ts'

/** The core's names of icons, and our drawings for them. */
const ICONS = {
  image: 'image',
  table: 'table',
  bold: 'bold',
  italic: 'italic',
  underline: 'underline',
  'strike-through': 'strike',
  'align-left': 'left',
  'align-center': 'center',
  'align-right': 'right',
  'align-justify': 'justify',
  'text-color': 'color',
  'chevron-down': 'down',
  checkmark: 'check',
} as const

const HEADINGS = { h1: 'Heading 1', h2: 'Heading 2', h3: 'Heading 3', p: 'Paragraph' } as const

/** The bars that the core shows over a selection, a picture or an empty line, with this system's looks and commands. */
export function setupToolbars(editor: NoteEditor, profile: EditorProfile): void {
  const { registry } = editor.ui
  const addContextToolbar = registry.addContextToolbar.bind(registry)
  registry.addContextToolbar = (name, spec) => {
    const { predicate = () => false } = spec
    const isWanted = (node: Element) => mayEdit(editor) && !editor.disableModule.quickSelectionMenu && predicate(node)
    addContextToolbar(name, { ...spec, predicate: isWanted })
  }
  // Plug-ins and the core register theirs first, and the last one counts.
  editor.on('PreInit', () => {
    for (const [name, drawing] of Object.entries(ICONS)) registry.addIcon(name, iconSvg(drawing))
    const level = () => {
      const block = editor.dom.getParent(editor.selection.getStart(), 'h1,h2,h3')
      return (block?.nodeName.toLowerCase() ?? 'p') as keyof typeof HEADINGS
    }
    registry.addMenuButton('blocks', {
      text: editor.translate(HEADINGS.p),
      fetch: (done) =>
        done(
          Object.entries(HEADINGS).map(([name, text]) => ({
            type: 'togglemenuitem' as const,
            text: editor.translate(text),
            active: level() === name,
            onAction: () => setBlockFormat(editor, name),
          })),
        ),
      onSetup: (api) => {
        const show = () => api.setText(editor.translate(HEADINGS[level()]))
        show()
        editor.on('NodeChange', show)
        return () => editor.off('NodeChange', show)
      },
    })
    registry.addButton('allColor', {
      icon: 'text-color',
      tooltip: 'All color',
      onAction: () => {
        const menu = openFloatingMenu(editor, caretPlace(editor), (entry) => entry.onAction?.())
        menu.show(colorEntries(editor))
      },
    })
    // The core's own would put the file's bytes into the text.
    registry.addButton('quickimage', {
      icon: 'image',
      tooltip: 'Insert image',
      onAction: () => {
        if (profile.kind === 'pageText') editor.dispatch('pickImage')
        else hostOf(profile).pickImage?.()
      },
    })
  })
  // The core looks again at each keyup, and letters that go to an input method have none. During a drag a bar would lie
  // over the text and take the drop.
  editor.on('compositionstart dragstart', () => editor.dispatch('contexttoolbar-hide'))
  // Until the core looks again, the bar would lie over the new text and take its clicks.
  editor.on('SetContent', ({ selection }) => {
    if (!selection) editor.dispatch('contexttoolbar-hide')
  })
  // The core looks at the editor's height only, and a panel that opens beside the text makes it narrower.
  editor.on('init', () => editor.dom.bind(editor.getWin(), 'resize', () => void editor.dispatch('ScrollWindow')))
  keepBarInSight(editor)
  keepFocusInText(editor)
  setupPictureTools(editor, profile)
  setupTableProperties(editor)
}

/**
 * The core gives the focus to the button of a menu that Escape has closed. Whoever writes on then presses it with the
 * next space, and the one after that makes a heading of what was selected. A press between the buttons, or on the
 * status bar, takes the focus too, and what is typed then is lost.
 */
function keepFocusInText(editor: NoteEditor): void {
  let hasLeftMenu = false
  const pressKey = ({ key, target }: KeyboardEvent) => {
    hasLeftMenu = key === 'Escape' && target instanceof Element && !!target.closest('.tox-menu')
  }
  const takeFocus = ({ target }: FocusEvent) => {
    if (!hasLeftMenu || !(target instanceof Element) || !target.closest('.tox-pop')) return
    hasLeftMenu = false
    setTimeout(() => editor.removed || editor.focus())
  }
  const pressBar = (event: MouseEvent) => {
    hasLeftMenu = false
    const { target } = event
    if (!(target instanceof Element)) return
    const isBetweenButtons = target.closest('.tox-pop') && !target.closest('button, input')
    if (isBetweenButtons || target.closest('.tox-statusbar')) event.preventDefault()
  }
  document.addEventListener('keydown', pressKey, true)
  document.addEventListener('focusin', takeFocus)
  document.addEventListener('mousedown', pressBar, true)
  editor.on('remove', () => {
    document.removeEventListener('keydown', pressKey, true)
    document.removeEventListener('focusin', takeFocus)
    document.removeEventListener('mousedown', pressBar, true)
  })
}
