import { EDITOR_STYLE_PROPERTIES, type EditorStyleMap } from '../../../base/editor_style.ts'
import { isFieldInUse } from '../../shared/field_focus.ts'
import { focusedTitle } from '../model/note_title.ts'
import type { NoteEditor } from '../types.ts'

/** The formatting commands that menus offer. */
export const EditorCommandTable = Object.fromEntries(
  (
    'inserttask insertorderedlist insertunorderedlist bold italic underline indent outdent jmqcrossline justifyleft ' +
    'justifycenter justifyright justifyfull formatblockh fontsize removeformat strikethrough mceremovetextcolor ' +
    'mceapplytextcolor hilitecolor forecolor'
  )
    .split(' ')
    .map((name) => [name, name]),
)

/** Commands that leave the focus where it is: they only set state or hide panels. */
const SHARED_IGNORE =
  'JmqEnterMiniMode,JmqLeaveMiniMode,JmqSetAllEditorStyle,JmqUpdateMceStyle,JmqHideTools,SetNoteId,jmqhideoutline,' +
  'hidesidebar,jmqh1fontsize,jmqh2fontsize,jmqh3fontsize,jmqlineheight,jmqlinewidth,jmqmarginnum,jmqpfontsize,' +
  'jmqsetfontfamily,jmqtextindent,jmqheadercolor,setthingcachedata,updatemcetitle,hide-jmq-leftquick-menu,' +
  'hidesearchreplace,hidecontexttip'
const STATE_COMMANDS = new Set(SHARED_IGNORE.toLowerCase().split(','))
export const editorIgnoreFocusCommands = `${SHARED_IGNORE},mceLink,mceUnLink`
export const fusionEditorIgnoreFocusCommands = `${SHARED_IGNORE},mceAutoResize,jmqhidehelp`

/** Panels beside the text: with the focus, the note would jump back to its caret. */
const PANEL_COMMAND = /^(?:show|hide|toggle)sidebar$|^jmq(?:show|hide|toggle)(?:tools|outline)$|^jmqhidehelp$/

/** Texts begin seconds after they were asked for: whoever types in another field by then, be it the title, goes on there. */
const LATE_COMMAND = /^jmq(?:(?:show|cancel)meetingsummary|showcustomaichat|(?:start|cancel)weeklyreport)$/

export function setupCommands(editor: NoteEditor): void {
  editor.options.register('extra_ignore_focus_commands', { processor: 'string', default: '' })
  const quiet = new Set((editor.options.get('extra_ignore_focus_commands') as string).toLowerCase().split(','))
  const run = editor.execCommand.bind(editor)
  editor.execCommand = (command, ui, value, args) => {
    const name = command.toLowerCase()
    // Such a command may come while the editor is starting; the core's own listeners cannot take it then.
    if (!editor.initialized && STATE_COMMANDS.has(name)) {
      editor.once('init', () => void editor.execCommand(command, ui, value, args))
      return true
    }
    let isDone = false
    const isLate = LATE_COMMAND.test(name) && (isFieldInUse() || !!focusedTitle(editor))
    // a picture sees to the focus itself
    const isQuiet = quiet.has(name) || PANEL_COMMAND.test(name) || isLate || name === 'jmqupdateimage'
    const runIt = () => void (isDone = run(command, ui, value, isQuiet ? { ...args, skip_focus: true } : args))
    // What changes no text is no change of the note. A typing run still ends here, with a level of its own.
    if (STATE_COMMANDS.has(name) && !editor.undoManager.typing) editor.undoManager.ignore(runIt)
    else runIt()
    return isDone
  }

  editor.on('PreInit', () => {
    for (const key of Object.keys(EDITOR_STYLE_PROPERTIES) as (keyof EditorStyleMap)[])
      editor.addCommand(key, (_ui, value: unknown) => setStyle(editor, key, value))
    editor.addCommand('JmqSetAllEditorStyle', (_ui, styles: Partial<EditorStyleMap> | undefined) => {
      for (const key of Object.keys(EDITOR_STYLE_PROPERTIES) as (keyof EditorStyleMap)[])
        setStyle(editor, key, styles?.[key])
    })
    editor.addCommand('mceUnLink', () => editor.execCommand('unlink'))
    const openSidebar = () => editor.queryCommandValue('ToggleSidebar')
    const toggleSidebar = (name: string) => {
      editor.execCommand('ToggleSidebar', false, name)
      // The core waits for the column to have moved, which never ends when the editor is hidden in the same moment.
      const end = new TransitionEvent('transitionend', { propertyName: 'width', bubbles: true })
      editor.getContainer().querySelector('.tox-sidebar__slider')?.dispatchEvent(end)
    }
    editor.addCommand('ShowSidebar', (_ui, name: string) => {
      if (openSidebar() !== name) toggleSidebar(name)
    })
    editor.addCommand('HideSidebar', (_ui, name: string) => {
      if (openSidebar() === name) toggleSidebar(name)
    })
  })
}

/** Without a value the note's own style sheet decides. */
function setStyle(editor: NoteEditor, key: keyof EditorStyleMap, value: unknown) {
  const [property, read] = EDITOR_STYLE_PROPERTIES[key]
  // the title, which stands beside the body, is as wide as the text
  const { style } = key === 'JmqLinewidth' ? editor.getDoc().documentElement : editor.getBody()
  if (value === undefined || value === null || value === '') style.removeProperty(property)
  else style.setProperty(property, read(String(value as string | number)))
}
