import { TITLE_ID } from '../../editor/model/note_title.ts'
import { isFieldInUse } from '../../shared/field_focus.ts'
import { showFirstWords, takeFirstWords } from '../open/first_words.ts'
import { drawAll } from './gradual_display.ts'
import { isEditorReady, lockEditor, runEditorCommand, switchEditorModules, theEditor } from './editor_instance.ts'
import { setReportModeStyle } from './style_modes.ts'
import { writeFromTitle } from './title_words.ts'

/** What stands around the text: modes, panels and bars of the editor. */

export function setEditorReadOnly(): void {
  hideQuickMenu()
  lockEditor('hidden', true)
}

export function setEditorDesignMode(): void {
  theEditor()?.dispatch('show')
  lockEditor('hidden', false)
}

export function lockEditorBody(): void {
  hideQuickMenu()
  lockEditor('body', true)
}

export function unlockEditorBody(): void {
  hideQuickMenu()
  lockEditor('body', false)
}

export function lockEditorForReport(): void {
  setEditorDesignMode()
  lockEditorBody()
  setReportModeStyle(true)
  runEditorCommand('jmqhideoutline', true)
  switchEditorModules(true)
}

export function unlockEditorFromReport(): void {
  unlockEditorBody()
  setReportModeStyle(false)
  switchEditorModules(false)
}

const BLUR_MS = 10
const FOCUS_MS = 100

export function blurEditor(): void {
  const editor = theEditor()
  if (!editor?.getBody()) return
  const doc = editor.getDoc()
  let isClicked = false
  const onClick = () => (isClicked = true)
  doc.addEventListener('mousedown', onClick, true)
  setTimeout(() => {
    doc.removeEventListener('mousedown', onClick, true)
    // the user has clicked into the text, or is typing already: leave the caret
    const isInUse = isClicked || window.JSHook?.getIsChanged?.() === true
    if (editor.removed || (!editor.mode.isReadOnly() && isInUse)) return
    editor.getBody().blur()
    editor.dispatch('contexttoolbar-hide')
    document.body.tabIndex = -1
    // a field of the page that has taken the focus meanwhile keeps it
    if (document.activeElement === editor.iframeElement) document.body.focus({ preventScroll: true })
    runEditorCommand('hideContextTip')
  }, BLUR_MS)
}

export function focusEditor(): void {
  const editor = theEditor()
  if (!editor?.getBody()) return
  setTimeout(() => {
    if (editor.removed || editor.mode.isReadOnly() || isFieldInUse()) return
    // do not move a focus that the user has put into the title or the text meanwhile; a dialog gives it to the frame alone
    if (!editor.hasFocus() || !editor.getDoc().querySelector(':focus')) editor.focus()
  }, FOCUS_MS)
}

/** Where a new note begins; Enter leads on into its text. */
export function focusTitle(noteId: string): void {
  setTimeout(() => void beginNote(noteId), FOCUS_MS)
}

async function beginNote(noteId: string): Promise<void> {
  const editor = theEditor()
  if (!editor || editor.removed || editor.mode.isReadOnly()) return
  const field = editor.getDoc().querySelector<HTMLTextAreaElement>(`#${TITLE_ID}`)
  if (!field) return
  showFirstWords(noteId, field)
  const first = await takeFirstWords(noteId, () => !editor.removed)
  if (!first) return
  const { paste, takesFocus } = first
  const words = first.words.replaceAll('\t', '\n')
  // the user may have moved on to the text by now
  if (!words && !paste && window.JSHook?.getIsChanged?.() === true) return
  writeFromTitle(editor, field, paste && !words.includes('\n') ? `${words}\n` : words, takesFocus)
  if (paste) editor.getBody().dispatchEvent(paste)
}

export function showStatusBar(show = false): void {
  const bars = theEditor()?.getContainer().querySelectorAll<HTMLElement>('.tox-statusbar') ?? []
  for (const bar of bars) bar.style.display = show ? '' : 'none'
}

export const hideEditorTools = (): void => runEditorCommand('JmqHideTools')
export const toggleEditorTools = (): boolean => runPanelCommand('JmqToggleTools')
export const hideEditorToolsSafely = (): boolean => runPanelCommand('JmqHideTools')
export const showEditorTools = (): boolean => runPanelCommand('JmqShowTools')
export const toggleEditorOutline = (): boolean => runPanelCommand('JmqToggleOutline')
export const hideEditorOutline = (): boolean => runPanelCommand('JmqHideOutline')
export const showEditorOutline = (): boolean => runPanelCommand('JmqShowOutline')
export const toggleEditorHelp = (): boolean => runPanelCommand('JmqToggleHelp')
export const hideEditorHelp = (): boolean => runPanelCommand('JmqHideHelp')

const STYLE_SIDEBAR = 'jmqcustomstyle'
export const showStyleSidebar = (): void => runEditorCommand('ShowSidebar', STYLE_SIDEBAR)
export const hideStyleSidebar = (): void => runEditorCommand('HideSidebar', STYLE_SIDEBAR)
export function showSearchReplace(): void {
  drawAll()
  runEditorCommand('ShowSearchReplace')
}
export const hideSearchReplace = (): void => runEditorCommand('hideSearchReplace')

/** While the restriction is on, tasks that are written stay in the text and become no to-dos. */
export function setTodoAddServer(enabled = true): void {
  try {
    theEditor()?.getBody()?.classList.toggle('todo-add-server', !enabled)
  } catch (error) {
    console.error('disableModule.todoAddServer Error', error)
  }
}

/** Panels look at the selection when they open, so there must be one. */
function runPanelCommand(command: string): boolean {
  const editor = theEditor()
  const skip = (reason: unknown) => {
    shell.logger.warn('[mceditor] jmq ui command skipped', command, reason)
    return false
  }
  try {
    if (!editor || !isEditorReady() || !editor.selection?.getNode()) return skip('no selection')
    editor.execCommand(command)
    return true
  } catch (error) {
    return skip(error)
  }
}

const hideQuickMenu = () => runEditorCommand('hide-jmq-leftquick-menu')
