import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteSyncResult } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { editorHost } from '../hosts.ts'
import { endConflicts } from '../open/conflict_copy.ts'
import { leaveRecord } from '../open/leave_record.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { setEditorNoteId, writeEditorContent } from './editor_content.ts'
import { editorEdits } from './editor_edits.ts'
import { blurEditor, hideEditorOutline, hideEditorTools, showStatusBar } from './editor_panels.ts'
import { setOcrRegions } from './editor_setup.ts'
import { heldSessions, linkedText, linkedTextNoteId } from './linked_text.ts'
import { saveLinkedTextNote } from './linked_text_save.ts'
import { readExtContent } from './note_style.ts'
import { loadRichNoteThings } from './note_things.ts'
import { keepReadingPlace } from './reading_place.ts'
import { richDrafts } from './rich_drafts.ts'
import {
  beginRichEditorSession,
  endRichEditorSession,
  isRichEditorSessionActive,
  type RichEditorSession,
  type RichEditorSource,
} from './rich_editor_session.ts'
import { pointPicturesAtFiles } from './stored_text.ts'
import { setDoubleModeStyle } from './style_modes.ts'

/** A note's own pages stand on one side, and the window's editor shows a text that belongs to it on the other. */

const [OWN_VIEW, DOUBLE_VIEW] = [1, 2]
const NO_RELATION = 3

let wasSidebarShown: number | undefined

/** Looks up the text note of one sort that was made from a note. Without one, the view forgets the former. */
export async function loadRelationDetail(noteId: string, textNoteSource: number, isWanted = () => true) {
  const { code, data } = await coreApi.getNoteRelationDetail(noteId, textNoteSource)
  if (!isSameNoteIdentity(noteId, noteListState.noteId) || !isWanted()) return undefined
  if (code !== 200 || !data) {
    resetRelationInfo()
    return undefined
  }
  endConflicts(data.richId)
  // a queued draft is newer than whatever the core answers
  const draft = richDrafts.unsaved(data.richId)
  linkedText.relationInfo = { textNoteId: data.richId, textNoteSource }
  linkedText.relationRichDetail = draft
    ? { ...data.richDetail, html: draft.html, extContent: draft.extContent }
    : data.richDetail
  linkedText.relationRichItem = data.richItem
  linkedText.revision = draft?.revision ?? data.revision ?? ''
  return data
}

/** Shows the editor beside the pages. Without a linked text it is empty, and nobody can write in it. */
export function enterDoubleView(locked = false): void {
  const textNoteId = linkedTextNoteId()
  if (textNoteId) ensureSession('mixture-relation', textNoteId)
  else writeEditorContent(takeEditor('mixture-relation'), '')
  hideEditorTools()
  setDoubleModeStyle(true, locked || !textNoteId)
  appEvent.emit('show-mce')
  blurEditor()
  hideEditorOutline()
  wasSidebarShown ??= Number(appStore.sidebarShow)
  appStore.updateSidebarNoteList(0)
  showStatusBar(false)
}

/** Shows the linked text, and remembers for the note that it was shown. */
export function openLinkedTextNote(locked = false): void {
  enterDoubleView(locked)
  linkedText.linkedNoteLocked = linkedText.relationRichItem?.isEncrypt === 1
  if (linkedText.relationRichDetail) writeLinkedTextNote()
  persistViewMode(noteListState.noteId, DOUBLE_VIEW)
}

/**
 * Shows what another device has written in the linked text. While something is written here that is not stored yet, it
 * stays, and goes into a conflict copy.
 */
async function followPull({ type, noteId }: NoteSyncResult): Promise<void> {
  const { relationInfo } = linkedText
  if (type !== 'update' || !relationInfo || !isSameNoteIdentity(noteId, relationInfo.textNoteId)) return
  const edits = editorEdits()
  const isUntouched = () =>
    linkedText.relationInfo === relationInfo &&
    isRichEditorSessionActive(heldSessions['mixture-relation']) &&
    editorEdits() === edits &&
    !window.JSHook?.getIsChanged?.()
  if (!isUntouched() || richDrafts.unsaved(noteId)) return
  if (!(await loadRelationDetail(noteListState.noteId, relationInfo.textNoteSource, isUntouched))) return
  const returnToPlace = keepReadingPlace()
  writeLinkedTextNote()
  returnToPlace()
}
ipcClient.on('pull_note_result', (result) => void followPull(result))

/** The same for a text that the open note itself holds; `writeAiFieldContent` fills it. */
export function openAiFieldView(noteId: string, locked = false): void {
  enterDoubleView(locked)
  linkedText.linkedNoteLocked = false
  persistViewMode(noteId, DOUBLE_VIEW)
}

export function writeAiFieldContent(noteId: string, html: string): boolean {
  if (noteId) return writeEditorContent(ensureSession('mixture-aigc-field', noteId), html)
  shell.logger.info('融合笔记 AI 字段缺少当前笔记 noteId，跳过 MCE 内容写入')
  return false
}

/** Gives the editor back to the open note's own view. */
export function closeDoubleView(showSidebar = false): void {
  const sidebar = showSidebar ? 1 : wasSidebarShown
  resetRelationInfo()
  if (sidebar !== undefined) appStore.updateSidebarShow(sidebar)
  if (showSidebar) appStore.updateSidebarNoteList(1)
}

/** Asks first while a text is still being written; `label` names it. True when the view was left. */
export async function leaveDoubleView(label?: string): Promise<boolean> {
  if (!(await leaveRecord(label))) return false
  closeDoubleView(true)
  persistViewMode(noteListState.noteId, OWN_VIEW)
  return true
}

editorHost.leaveDoubleView = () => void leaveDoubleView()

export function resetRelationInfo(): void {
  void saveLinkedTextNote() // takes the text before the editor is given up
  for (const [source, session] of Object.entries(heldSessions)) {
    endRichEditorSession(session)
    delete heldSessions[source as RichEditorSource]
  }
  const wasShown = editorHost.doubleViewShown
  Object.assign(linkedText, {
    relationInfo: undefined,
    relationRichDetail: undefined,
    relationRichItem: undefined,
    linkedNoteLocked: false,
  })
  if (wasShown) {
    setDoubleModeStyle(false)
    appEvent.emit('hide-mce')
  }
  wasSidebarShown = undefined
  if (noteListState.noteListFilter.show === 1) appStore.updateSidebarNoteList(1)
}

function writeLinkedTextNote(): void {
  const { relationRichDetail: detail } = linkedText
  const noteId = linkedTextNoteId()
  if (!detail) return
  if (!noteId) return shell.logger.info('关联文字笔记缺少 noteId，跳过 MCE 内容写入')
  const session = ensureSession('mixture-relation', noteId)
  setEditorNoteId(noteId)
  const html = typeof detail.html === 'string' ? detail.html : ''
  writeEditorContent(session, pointPicturesAtFiles(html, noteId))
  if (noteListState.activeNoteItem?.type === NOTE_TYPE.COMPLEX)
    setOcrRegions(readExtContent(detail.extContent)['ocrInfo'])
  void loadRichNoteThings()
}

/** The session that the view holds for this note, or a new one in its place. */
function ensureSession(source: RichEditorSource, noteId: string): RichEditorSession {
  const session = heldSessions[source]
  return session?.noteId === noteId && isRichEditorSessionActive(session) ? session : takeEditor(source, noteId)
}

function takeEditor(source: RichEditorSource, noteId?: string): RichEditorSession {
  endRichEditorSession(heldSessions[source])
  const session = beginRichEditorSession({ source, ownerId: `${source}-editor`, ...(noteId && { noteId }) })
  heldSessions[source] = session
  return session
}

function persistViewMode(noteId: string, mode: number): void {
  const viewType = linkedText.relationInfo?.textNoteSource ?? NO_RELATION
  coreApi.updateNoteViewMode(noteId, mode, viewType).catch((error: unknown) => {
    shell.logger.error('[double_view] the view mode was not stored', noteId, error)
  })
}
