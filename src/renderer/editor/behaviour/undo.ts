import { INPUT_METHOD_KEY } from '../../shared/composing_keys.ts'
import type { NoteEditor } from '../types.ts'
import { setupFastSave } from './fast_save.ts'
import { NoteSnapshots } from './undo_levels.ts'
import { installUndoManager } from './undo_manager.ts'

/** Commands of panels: on the desktop they leave no trace in the undo history. */
const WITHOUT_LEVEL = new Set(['updatemcetitle', 'searchreplace', 'clearfocustask'])

const SHORTCUTS: readonly (readonly [keys: string, command: string, value?: string])[] = [
  ['meta+b', 'Bold'],
  ['meta+i', 'Italic'],
  ['meta+u', 'Underline'],
  ['meta+d', 'strikethrough'],
  ['meta+e', 'JustifyCenter'],
  ['meta+l', 'JustifyLeft'],
  ['meta+r', 'JustifyRight'],
  ['meta+j', 'JustifyFull'],
  ['meta+1', 'FormatBlockH', 'h1'],
  ['meta+2', 'FormatBlockH', 'h2'],
  ['meta+3', 'FormatBlockH', 'h3'],
  ['meta+4', 'FormatBlock', 'p'],
]

/** What the undo history and the keyboard do beyond the core. */
export function setupUndo(editor: NoteEditor): void {
  editor.on('PreInit', () => {
    for (let digit = 1; digit <= 9; digit++) editor.shortcuts.remove(`access+${digit}`)
    for (const [keys, command, value] of SHORTCUTS) editor.shortcuts.add(keys, '', [command, false, value])
    const snapshots = new NoteSnapshots(editor)
    installUndoManager(editor, snapshots)
    setupFastSave(editor, snapshots)
    editor.addCommand('addUndo', () => closeTypingRun(editor))
  })
  editor.on('BeforeAddUndo', (event) => {
    const command = (event.originalEvent as { command?: string } | undefined)?.command?.toLowerCase()
    if (window.deviceType === 'electron' && command && WITHOUT_LEVEL.has(command)) event.preventDefault()
  })
  // A note that was just opened has not changed, and undo never leads back to the one before.
  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    editor.undoManager.reset()
    editor.setDirty(false)
    editor.isChanged = false
  })
  editor.on('keydown', ({ keyCode }) => {
    if (keyCode === INPUT_METHOD_KEY) editor.undoManager.chinese = true
  })
  // Emoji panels, dictation and some input methods press no key. Unless their text begins a typing run, undo loses it.
  editor.on('beforeinput', ({ inputType }) => {
    const { undoManager } = editor
    if (inputType !== 'insertText' || undoManager.typing) return
    undoManager.beforeChange()
    undoManager.add()
    undoManager.typing = true
  })
  if (window.deviceType === 'eink') setupNotebookTyping(editor)
}

function closeTypingRun(editor: NoteEditor) {
  const manager = editor.undoManager
  if (!manager.typing) return
  manager.typing = false
  manager.add({ timestamp: Date.now() - 2000 } as Parameters<typeof manager.add>[0])
}

/** On the notebook undo goes back piece by piece through what an input method has written. */
function setupNotebookTyping(editor: NoteEditor) {
  const level = () => {
    editor.undoManager.beforeChange()
    editor.undoManager.chinese = false
    editor.undoManager.add()
  }
  editor.on('keydown', ({ keyCode }) => {
    if (keyCode === INPUT_METHOD_KEY && editor.undoManager.typing) level()
  })
  editor.on('compositionend', level)
}
