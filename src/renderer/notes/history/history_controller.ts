import { ref, shallowRef, watch } from 'vue'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { activeDetailView, openNote } from '../open/detail_views.ts'
import { leaveRecord } from '../open/leave_record.ts'
import { activateNoteDetailView, loadOpenNoteDetail, storeOpenNote } from '../open/open_note.ts'
import { getRecentList } from '../state/list_loading.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import type { NoteHistorySession } from './capture_coordinator.ts'
import type { NoteHistoryCapture } from './note_history_capture.ts'

interface ChosenVersion {
  readonly versionId: string
  /** As the list shows it. */
  readonly versionNumber: number
}

/** What a kind of note contributes to its versions dialog. */
interface HistoryKind<P> {
  readonly capture: NoteHistoryCapture<P>
  readonly texts: {
    readonly notReady: string
    readonly consequence: string
    readonly unchanged: string
    readonly restored: string
  }
  /** Called after a restore: what the page still shows must not be saved any more. */
  discardEdits?(): void
  createNote?(noteId: string, noteType: string, versionId: string, number: number): Promise<CoreAnswer<StoredNote>>
}

export type HistoryController<P = unknown> = ReturnType<typeof createHistoryController<P>>

/** The versions dialog of a page, and its two actions. It lives as long as the window. */
export function createHistoryController<P>(kind: HistoryKind<P>) {
  const { capture, texts } = kind
  const { noteType } = capture.source
  /** The note as it was when the dialog opened; nothing while it is closed. */
  const shown = shallowRef<{ session: NoteHistorySession; payload: P; createdAt: number }>()
  /** One action runs at a time. */
  const isBusy = ref(false)
  const close = () => void (shown.value = undefined)

  /** False for a note that was left or locked since the dialog opened. */
  const isCurrent = () =>
    !noteListState.showLock && isSameNoteIdentity(shown.value?.session.noteId, noteListState.noteId)
  watch(isCurrent, (current) => !current && close(), { flush: 'sync' })
  const followSession = (session: NoteHistorySession | undefined) => {
    if (session && shown.value) shown.value = { ...shown.value, session }
  }
  watch(() => capture.getSession(), followSession, { flush: 'sync' })

  function openHistory(): void {
    if (noteListState.showLock) return
    const session = capture.getSession()
    const payload = session && capture.source.getPayload()
    if (!session || payload === undefined) return DoneMessage.error(texts.notReady)
    shown.value = { session, payload, createdAt: Date.now() }
  }

  async function act(failure: string, action: (session: NoteHistorySession) => Promise<void>): Promise<void> {
    if (isBusy.value || !shown.value) return
    const { session } = shown.value
    isBusy.value = true
    try {
      await action(session)
    } catch (error) {
      shell.logger.error(`[note_history] ${failure} noteId=${session.noteId}`, error)
      DoneMessage.error(failure)
    } finally {
      isBusy.value = false
    }
  }

  async function restore(session: NoteHistorySession, versionId: string): Promise<void> {
    const isOpen = () => shown.value?.session === session && capture.getSession() === session
    const question = { title: '确认恢复历史版本？', question: texts.consequence, action: '恢复' }
    if (!(await confirmDeletion(question)) || !(await leaveRecord())) return
    // the note was read anew behind the question
    if (!isOpen()) return shown.value && DoneMessage.error('笔记内容已更新，请重新选择历史版本')
    // A draft that is still being retried would be stored over the restored version.
    if (!(await storeOpenNote())) return DoneMessage.error('当前修改还没有保存，暂时不能恢复')
    const currentPayload = isOpen() ? capture.source.getPayload() : undefined
    if (currentPayload === undefined) return
    const noteId = resolveNoteIdAlias(session.noteId)
    const { sessionId, epoch: sessionEpoch } = session
    const { revision } = openNote
    const request = { noteId, noteType, versionId, sessionId, sessionEpoch, currentPayload, revision }
    const { code, msg, data } = await coreApi.restoreNoteHistory(request)
    if (code !== 200) return DoneMessage.error(msg || '历史版本恢复失败')
    if (!data?.changed) return DoneMessage.success(texts.unchanged)
    if (isSameNoteIdentity(noteId, noteListState.noteId)) await showRestored()
    appEvent.emit('update_note_info', resolveNoteIdAlias(noteId))
    DoneMessage.success(texts.restored)
  }

  /** From the core, since a restore changes more than the payload: name, file names, attachments. */
  async function showRestored(): Promise<void> {
    capture.stop()
    kind.discardEdits?.()
    const returnToPlace = activeDetailView()?.keepPlace?.()
    const isShown = await loadOpenNoteDetail(noteListState.noteId, { staysUnlocked: true })
    if (isShown) await activateNoteDetailView()
    close()
    if (isShown) returnToPlace?.()
  }

  async function create({ noteId }: NoteHistorySession, { versionId, versionNumber }: ChosenVersion): Promise<void> {
    const answer = await kind.createNote?.(resolveNoteIdAlias(noteId), noteType, versionId, versionNumber)
    if (answer?.code !== 200 || !answer.data?.noteId) return DoneMessage.error(answer?.msg || '创建新笔记失败')
    close()
    main.emitEvent('REFRESH_BAR')
    await getRecentList()
    appEvent.emit('switch-tabs', noteType, answer.data.noteId)
    DoneMessage.success(`已创建新笔记：${decodeName(answer.data.noteName) || `版本${versionNumber}`}`)
  }

  return {
    noteType,
    allowCreateNew: kind.createNote !== undefined,
    shown,
    isBusy,
    close,
    openHistory,
    restoreHistoryVersion: (versionId: string) => act('历史版本恢复失败', (session) => restore(session, versionId)),
    createNoteFromHistoryVersion: (version: ChosenVersion) =>
      act('创建新笔记失败', (session) => create(session, version)),
  }
}
