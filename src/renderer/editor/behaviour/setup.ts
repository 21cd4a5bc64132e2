import type { Editor } from 'hugerte'
import type { EditorProfile } from '../profiles/profile.ts'
import type { DisableModule, NoteEditor, NoteEditorManager, NoteUndoManager } from '../types.ts'
import { generateId } from '../model/ids.ts'
import { installHook } from '../plugins/jmqapi.ts'
import { preparePlugins } from '../plugins/index.ts'
import { setupCaretRestriction } from './caret_restriction.ts'
import { setupCellCaret } from './cell_caret.ts'
import { setupCommands } from './commands.ts'
import { setupComposition } from './composition.ts'
import { setupCopy } from './copy.ts'
import { setupDeleteMarked } from './delete_marked.ts'
import { setupDropHandling } from './drop.ts'
import { setupEnter } from './enter.ts'
import { setupFastOpening } from './fast_open.ts'
import { setupFileDrop } from './file_drop.ts'
import { setupFormats } from './formats.ts'
import { setupImages } from './images.ts'
import { setupInAppStart } from './in_app_start.ts'
import { setupJoinLines } from './join_lines.ts'
import { setupLeavingByKeys } from './leave_by_keys.ts'
import { setupLinkTyping } from './link_typing.ts'
import { setupLists } from './lists.ts'
import { setupLocalPictures } from './local_pictures.ts'
import { setupMarked } from './marked.ts'
import { setupPasteHandling } from './paste.ts'
import { setupPatterns } from './patterns.ts'
import { setupResize } from './resize.ts'
import { setupHorizontalRuleKeys } from './rule_keys.ts'
import { setupStoredForm } from './stored_form.ts'
import { setupTableColumns } from './table_columns.ts'
import { setupTableEdges } from './table_edges.ts'
import { setupTheme } from './theme.ts'
import { setupUndo } from './undo.ts'
import { NoteSnapshots } from './undo_levels.ts'
import { installUndoManager } from './undo_manager.ts'
import { setupWholeFont } from './whole_font.ts'

const ALL_ON: DisableModule = {
  jmqLeftQuickMenu: false,
  numberListNumnerEvent: false,
  quickSelectionMenu: false,
  tableSelection: false,
  taskEvent: false,
  imageDrag: false,
  enterNextLineEvent: false,
  searchReplace: false,
  deleteBackspaceEvent: false,
}

/** Puts this system's behaviour onto an editor of the core, before the host's own `setup` runs. */
export function setupEditor(core: Editor, profile: EditorProfile): void {
  const editor = core as NoteEditor
  editor.disableModule = { ...ALL_ON }
  editor.isChanged = false
  editor.inDrag = false
  setupInAppStart(editor)
  keepEarlyContent(editor)
  keepPlaceOnFocus(editor)
  setupCommands(editor)
  preparePlugins(editor, profile)
  setupLeavingByKeys(editor)
  setupStoredForm(editor, profile)
  setupCaretRestriction(editor)
  setupHorizontalRuleKeys(editor)
  setupCellCaret(editor)
  setupMarked(editor)
  setupDeleteMarked(editor)
  setupComposition(editor)
  setupLinkTyping(editor)
  setupPatterns(editor)
  setupEnter(editor)
  setupTableColumns(editor)
  setupTableEdges(editor)
  setupLists(editor, profile)
  setupJoinLines(editor)
  setupFormats(editor, profile)
  setupUndo(editor)
  setupFastOpening(editor)
  setupWholeFont(editor)
  setupCopy(editor, profile)
  setupPasteHandling(editor, profile)
  setupDropHandling(editor, profile)
  setupFileDrop(editor, profile)
  setupImages(editor, profile)
  setupLocalPictures(editor, profile)
  setupResize(editor, profile)
  setupTheme(editor)
  installHook(editor, profile)
}

/** What the manager offers plug-ins beyond that of the core. */
export function extendManager(manager: NoteEditorManager): void {
  Object.assign(manager.util.Tools, { generateId })
  const makeUndoManager = manager.UndoManager
  manager.UndoManager = (editor) => {
    const made = makeUndoManager(editor) as NoteUndoManager
    installUndoManager(editor as NoteEditor, new NoteSnapshots(editor), made)
    return made
  }
}

/** The core focuses the text as a whole, which would scroll a note that nobody has clicked to its beginning. */
function keepPlaceOnFocus(editor: NoteEditor) {
  editor.on('init', () => {
    const body = editor.getBody()
    const focus = body.focus.bind(body)
    body.focus = () => focus({ preventScroll: true })
  })
}

/** The editor takes content only once it has started. Until then the latest content waits. */
function keepEarlyContent(editor: NoteEditor) {
  const setContent = editor.setContent.bind(editor)
  let early: (() => void) | undefined
  const orLater = (content: string, args?: Parameters<typeof setContent>[1]) => {
    // The core's own first content comes with `initial` or `load`.
    const isOwn = args && ('initial' in args || 'load' in args)
    if (editor.initialized || isOwn) return setContent(content, args)
    early = () => void setContent(content, args)
    return content
  }
  editor.setContent = orLater as typeof editor.setContent
  editor.on('init', () => early?.())
}
