import { appEvent } from '../../../base/event/app_event.ts'
import { noteListState } from '../state/list_values.ts'
import { lockEditor } from './editor_instance.ts'

/**
 * Several views share the window's one rich-text editor. A session says which of them owns it: whatever ends late
 * (a picture, a save, a streamed text) compares its copy with the active one and is dropped when that has changed.
 */
export interface RichEditorSession {
  readonly sessionId: string
  readonly source: RichEditorSource
  /** The note whose content is edited; the assistant's workspace begins without one. */
  readonly noteId?: string | undefined
  readonly ownerId: string
  /** Only the page of text notes saves the open note. */
  readonly canSaveRichNote: boolean
  /** Rises when the note gets another id: earlier copies are then inactive. */
  readonly epoch: number
}

export type RichEditorSource =
  | 'rich-note'
  | 'mixture-relation'
  | 'mixture-aigc-field'
  | 'mentra-note-workspace'
  | 'record-preview'
  | 'calendar-report'

type Copy = RichEditorSession | undefined

interface SessionChange {
  readonly reason: 'blur' | 'mouseleave'
  readonly session: Copy
}

declare module '../../../base/event/app_event.ts' {
  interface AppEvents {
    'mce-content-input': [change: { readonly session: Copy }]
    'mce-content-changed': [change: SessionChange]
    'save-rich': [request: { readonly noteId: string | undefined; readonly session: Copy }]
    'mentra-note-workspace-save-request': [change: SessionChange]
  }
}

declare module '../../../base/event/tables/main_window_events.ts' {
  interface MainWindowEvents {
    UPDATE_NOTE_CONTENT: SessionChange
  }
}

let active: Copy
let count = 0
const savers: (() => void)[] = []

/** `save` runs synchronously before another session begins, while the editor still holds the old text. */
export function beforeEditorIsTaken(save: () => void): void {
  savers.push(save)
}

/**
 * Begins a session and invalidates the previous one. The editor is locked until the new owner's text
 * is loaded.
 */
export function beginRichEditorSession(request: {
  source: RichEditorSource
  ownerId: string
  noteId?: string
  canSaveRichNote?: unknown
}): RichEditorSession {
  if (active) for (const save of savers) save()
  lockEditor('loading', true)
  count += 1
  const { source, noteId, ownerId } = request
  const canSaveRichNote = request.canSaveRichNote === true
  active = { sessionId: `mce-session-${Date.now()}-${count}`, source, noteId, ownerId, canSaveRichNote, epoch: 1 }
  return { ...active }
}

/** Releases the editor, unless another session has it by now. */
export function endRichEditorSession(session: Copy): void {
  if (!isRichEditorSessionActive(session)) return
  active = undefined
  lockEditor('loading', true)
}

export const currentRichEditorSession = (): Copy => active && { ...active }

export const isSameRichEditorSession = (a: Copy, b: Copy): boolean =>
  a !== undefined && b !== undefined && a.sessionId === b.sessionId && a.epoch === b.epoch

export const isRichEditorSessionActive = (session: Copy): boolean => isSameRichEditorSession(session, active)

/** Follows a note to its new id. From then on only the returned copy is valid. */
export function retargetRichEditorSession(session: Copy, newNoteId: string): Copy {
  if (!active || !isRichEditorSessionActive(session)) return undefined
  active = { ...active, noteId: newNoteId, epoch: active.epoch + 1 }
  return { ...active }
}

export const currentRichEditorSource = (): RichEditorSource => active?.source ?? 'rich-note'

/** Whether a change in this session saves the open note. */
export function isRichNoteSaveSession({ session }: { readonly session?: Copy }): boolean {
  if (session?.source !== 'rich-note' || !session.canSaveRichNote || !session.noteId) return false
  const isOpen = [noteListState.noteId, noteListState.activeNoteItem?.noteId].every((id) => id === session.noteId)
  return isOpen && isRichEditorSessionActive(session)
}

/** The editor has lost the focus or the pointer while it has unsaved changes. */
export function notifyEditorContentChanged(reason: SessionChange['reason']): void {
  const session = currentRichEditorSession()
  appEvent.emit('mce-content-changed', { reason, session })
  if (session?.source === 'mentra-note-workspace')
    appEvent.emit('mentra-note-workspace-save-request', { reason, session })
  if (session) main.emitEvent('UPDATE_NOTE_CONTENT', { reason, session })
  else shell.logger.info('忽略没有 MCE session 的内容变更事件', reason)
}
