import { computed, shallowRef } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { parseTranscript } from '../../transcript/transcript_item.ts'
import { readLongNoteText } from '../note_files.ts'
import { notePicturePath } from '../note_resources.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { showStored } from '../open/drafts.ts'
import { ensureNoteDownloaded } from '../open/open_note.ts'
import { showSaveResult } from '../open/saved_toast.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { runSummaryCleanupOnEnter } from './keep_summary.ts'
import { readRecordContent } from './record_content.ts'
import type { RecordDetail } from './record_drafts.ts'
import { createRecordHistoryBinding } from './record_history.ts'
import { closeRecordAiMapPreview } from './result_preview.ts'
import { abandonSummaryGeneration } from './summary_run.ts'
import { TranscriptSession } from './transcript_session.ts'
import { isFileHere } from '../../shared/local_files.ts'

/** The open recording: how it comes in, and when its transcript is saved. */

export type TranscriptState =
  | { readonly kind: 'loading' }
  /** The note has a transcript that could not be loaded. Nothing can be saved in its place. */
  | { readonly kind: 'unreadable' }
  | { readonly kind: 'open'; readonly session: TranscriptSession }

/** Null between two notes. `key` differs for each opening. */
export const openRecord = shallowRef<{ readonly key: number; readonly transcript: TranscriptState } | null>(null)

export const recordContent = computed(() => readRecordContent(noteListState.currentNoteDetail?.content))

let openings = 0
/** The opening for which the sound was fetched anew: a recording that stays broken must not be fetched for ever. */
let refetchedFor = 0

export const recordHistory = createRecordHistoryBinding(openSession)

export const recordNoteView: DetailView = {
  type: NOTE_TYPE.RECORD,
  noteId: '',
  save: saveRecordNote,
  beforeRefresh: leaveRecordNote,
  refresh: showRecordNote,
  update: updateRecordNote,
  queueEdits: () => void openSession()?.save({ isSilent: true }),
  moveTo(noteId) {
    recordHistory.coordinator.moveTo(noteId)
    const session = openSession()
    if (session) session.noteId = noteId
  },
  captureHistory: (reason) => recordHistory.coordinator.capture(reason, true),
  editedRevision(noteId) {
    const session = openSession()
    return isSameNoteIdentity(noteId, session?.noteId) ? session?.revision : undefined
  },
}

export function openSession(): TranscriptSession | undefined {
  const transcript = openRecord.value?.transcript
  return transcript?.kind === 'open' ? transcript.session : undefined
}

/** Empties the page. Unsaved words are queued; this does not wait for them. */
export function leaveRecordNote(): void {
  openings += 1
  abandonSummaryGeneration()
  closeRecordAiMapPreview()
  recordHistory.coordinator.leave()
  openSession()?.detach()
  openRecord.value = null
}

/**
 * The sound is missing or cannot be played. The core keeps what the cloud does not have yet. Once for each opening, then
 * only if somebody `wants` to hear it.
 */
export async function refetchRecording(wants = false): Promise<void> {
  const { noteId } = noteListState
  if (openNote.noteDownloading) return
  if (refetchedFor === openings && !wants)
    return DoneMessage.warning('这段录音还没有下载下来，请检查网络和磁盘空间后再点播放')
  const own = (refetchedFor = openings)
  await coreApi.markNoteResErr(noteId).catch((error: unknown) => shell.logger.error('[record_note] no refetch', error))
  if (own === openings) ensureNoteDownloaded(noteId, NOTE_TYPE.RECORD)
}

async function showRecordNote(): Promise<void> {
  leaveRecordNote()
  const key = openings
  const { activeNoteItem: item, currentNoteDetail: detail, noteId } = noteListState
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  const { revision } = openNote
  const audioFile = notePicturePath(noteId, recordContent.value.audioPath)
  if (audioFile && !(await isFileHere(audioFile))) await refetchRecording()
  if (key !== openings) return

  openRecord.value = { key, transcript: { kind: 'loading' } }
  const text = await readRecordTranscript(noteId, detail).catch((error: unknown) => {
    // Not the error itself: a parser's message quotes the text.
    shell.logger.error(`[record_note] the transcript is damaged noteId=${noteId}`, error instanceof Error && error.name)
    return undefined
  })
  if (key !== openings) return
  const transcript: TranscriptState =
    text === undefined ? { kind: 'unreadable' } : { kind: 'open', session: new TranscriptSession(item, revision, text) }
  openRecord.value = { key, transcript }
  if (transcript.kind === 'open') recordHistory.start(transcript.session)
  void runSummaryCleanupOnEnter()
}

/** Another device has changed the recording on screen. */
async function updateRecordNote(newer: RecordDetail, noteId: string): Promise<(() => void) | undefined> {
  const session = openSession()
  const text = session && (await readRecordTranscript(noteId, newer))
  if (!text) return undefined
  return () => {
    recordHistory.coordinator.leave()
    session.update(openNote.revision, text)
    recordHistory.start(session)
    void runSummaryCleanupOnEnter()
  }
}

/** The items as JSON, at least one; nothing if the file cannot be had. Throws if it is damaged. */
async function readRecordTranscript(noteId: string, detail: RecordDetail): Promise<string | undefined> {
  if (detail.unsavedTranscript) return detail.unsavedTranscript
  const { transcript } = readRecordContent(detail.content)
  const isFile = transcript.endsWith('.txt')
  if (!isFile && !Array.isArray(parseJsonOrObject(transcript))) return oneWord(transcript)
  const text = isFile ? await readLongNoteText(noteId, transcript) : transcript
  if (text === undefined) return undefined
  return text.trim() && parseTranscript(text).length > 0 ? text : oneWord('')
}

const oneWord = (content: string): string => JSON.stringify([{ beginTimeMills: 0, endTimeMills: 0, type: 1, content }])

/** A `manual` save shows its success or failure. */
async function saveRecordNote(target = '', manual = false): Promise<void> {
  const session = openSession()
  if (!session || (target && !isSameNoteIdentity(target, session.noteId))) return
  if (manual && session.isSaving) return DoneMessage.warning('正在保存中，请稍后再试')
  if (manual) void recordHistory.coordinator.capture('manual')
  const [words, name] = await Promise.all([session.flush(), manual ? syncRecordNoteName(session.noteId) : undefined])
  if (manual) showSaveResult(words.code === 200 && name ? name : words)
}

/** A note without a name is named after its creation. A typed name is stored by the header. */
async function syncRecordNoteName(noteId: string): Promise<CoreAnswer<unknown> | undefined> {
  const note = noteListState.activeNoteItem
  if (!note || note.noteName?.trim()) return undefined
  const noteName = filterTime(note.createTime ?? 0)
  const answer = await coreApi.saveRecordNoteName(resolveNoteIdAlias(noteId), noteName)
  if (answer.code === 200) showStored(noteId, { noteName, updateTime: answer.data })
  return answer
}
