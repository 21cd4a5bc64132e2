import { isMac } from '../../../base/env.ts'
import { loadRichEditor } from '../../editor/manager.ts'
import type { DisableModule, NoteEditor } from '../../editor/types.ts'

/** The window's one rich-text editor; nothing before it has been created. */
export const theEditor = (): NoteEditor | undefined =>
  (window.mceditorJmq?.get('editor') ?? undefined) as NoteEditor | undefined

export const isEditorReady = (): boolean => theEditor()?.initialized === true

/** What is written as a task becomes a to-do once its line is left. While the editor starts it has no line. */
export function leaveLine(): void {
  if (isEditorReady()) theEditor()?.dispatch('blur', { focusedEditor: null })
}

export const editorId = (): string | undefined => theEditor()?.id

type Action = () => void

/** Calls that are queued until the editor has started. */
const pendingActions: Action[] = []

export function whenEditorStarts(action: Action): void {
  if (isEditorReady()) action()
  else pendingActions.push(action)
}

/** Creates the editor in the element that the selector names. The page's own parts join in at `setup` and `onStart`. */
export async function startEditor(selector: string, config: object, onStart: Action): Promise<void> {
  // read by the editor's plug-ins
  window.deviceType = 'electron'
  const manager = await loadRichEditor()
  await manager.init({ ...config, selector, ...(isMac && { body_class: 'mac' }) })
  applyLocks()
  onStart()
  for (const action of pendingActions.splice(0)) action()
}

/**
 * The reasons for which the editor is locked. Each is set and cleared separately, so that no view unlocks what
 * another one has locked.
 */
type Lock = 'hidden' | 'loading' | 'body' | 'module'
const locks = new Set<Lock>(['loading'])

export function lockEditor(reason: Lock, isLocked: boolean): void {
  if (isLocked) locks.add(reason)
  else locks.delete(reason)
  applyLocks()
}

function applyLocks(): void {
  const editor = theEditor()
  const mode = locks.size ? 'readonly' : 'design'
  if (editor?.initialized && editor.mode.get() !== mode) editor.mode.set(mode)
}

/**
 * Content that is set in a read-only editor gets read-only attributes, so the flag is lifted for a moment. The mode
 * stays: each change of it has the browser lay out the whole text.
 */
export function whileOpen(write: Action): void {
  const editor = theEditor()
  if (!editor) return
  const { readonly } = editor
  editor.readonly = false
  try {
    write()
  } finally {
    editor.readonly = readonly
  }
}

/** The editor's own behaviours, all off or all on. */
export function switchEditorModules(isOff: boolean): void {
  const editor = theEditor()
  if (editor) editor.disableModule = allModules(isOff)
}

/** The handle beside a block alone; `switchEditorModules` brings it back. */
export function removeBlockHandle(): void {
  const editor = theEditor()
  if (editor) editor.disableModule = { ...editor.disableModule, jmqLeftQuickMenu: true }
}

const allModules = (isOff: boolean): DisableModule => ({
  jmqLeftQuickMenu: isOff,
  numberListNumnerEvent: isOff,
  quickSelectionMenu: isOff,
  tableSelection: isOff,
  taskEvent: isOff,
  imageDrag: isOff,
  enterNextLineEvent: isOff,
  searchReplace: isOff,
  deleteBackspaceEvent: isOff,
})

export function runEditorCommand(command: string, value?: unknown): void {
  theEditor()?.execCommand(command, false, value)
}
