/** Has the editor's panel write minutes of the open recording, or what its handwriting stresses. One text at a time. */
import { shallowRef } from 'vue'
import { delay } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { AiResult } from '../../../base/event/tables/editor_events.ts'
import { AI_CODE } from '../../editor/plugins/ai_service.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { cancelMeetingSummary, onceTextArrives, showCustomAiChatV2 } from '../editor_host/editor_ai_panels.ts'
import { editorHost } from '../hosts.ts'
import { setWriting } from '../open/leave_record.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { pushOneNoteSilent } from '../open/open_note.ts'
import { noteListState } from '../state/list_values.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { collectHandwritingOcrWords } from './handwriting_words.ts'
import { saveSummaryResult } from './keep_summary.ts'
import { readRecordContent } from './record_content.ts'
import { beginWritingIntoPreview, lockRecordAiMapPreview, takeWrittenPreview } from './result_preview.ts'
import { RecordSummaryTabs, type RecordSummaryTab } from './result_tabs.ts'

/** The service finds a file a moment after it was sent. */
const CLOUD_MS = 1000
const RECORDING = 12
const FAILURE = '生成失败，请重新生成'

interface Run {
  readonly noteId: string
  readonly tab: RecordSummaryTab
}

/** What is being written. An answer to an earlier run changes nothing. */
export const summaryRun = shallowRef<Run>()

/** `storeTranscript` brings the last words of the transcript into the note. */
export async function startSummaryGeneration(
  tab: RecordSummaryTab,
  storeTranscript: () => Promise<unknown>,
): Promise<void> {
  const { noteId, activeNoteItem: note } = noteListState
  if (summaryRun.value || noteListState.aiGeneratingNoteId || !note) return
  const run = { noteId, tab }
  const isCurrent = () => summaryRun.value === run
  summaryRun.value = run
  setWriting(noteId)
  try {
    beginWritingIntoPreview()
    await storeTranscript()
    if (!isCurrent()) return
    const { transcript, imageList } = readRecordContent(noteListState.currentNoteDetail?.content)
    if (!transcript.endsWith('.txt')) return fail(run, '暂无可生成纪要的转写内容')
    const id = resolveNoteIdAlias(noteId)
    await pushOneNoteSilent(id)
    if (isCurrent()) await delay(CLOUD_MS)
    const write = await collectHandwritingOcrWords(id, imageList, isCurrent)
    if (!isCurrent()) return
    onceTextArrives(() => {
      if (isCurrent()) editorHost.aiTaskRunning = false
    })
    showCustomAiChatV2(tab.eventType, {
      noteId: id,
      createTime: Number(note.createTime) || Date.now(),
      type: RECORDING,
      objectName: transcript,
      write,
      promptId: tab.tabId,
    })
  } catch (error) {
    shell.logger.error('[record_note] no summary', noteId, error)
    if (isCurrent()) fail(run, FAILURE, errorMessage(error))
  }
}

/** The note or the tab is left. What still comes for it is dropped. */
export function abandonSummaryGeneration(): void {
  const run = summaryRun.value
  if (!run) return
  end(run)
  cancelMeetingSummary()
  ipcClient.send('cancel_aigc_module', { noteId: resolveNoteIdAlias(run.noteId) })
}

for (const tab of RecordSummaryTabs) appEvent.on(tab.eventType, (result) => void handleSummaryResult(tab, result))

async function handleSummaryResult(tab: RecordSummaryTab, result: AiResult): Promise<void> {
  const run = summaryRun.value
  if (run?.tab !== tab) return
  const { code, msg, sid } = result
  if (code === AI_CODE.CANCELLED) return fail(run, '', '生成已取消')
  if (code !== AI_CODE.DONE) return fail(run, (code !== AI_CODE.FAILED && msg) || FAILURE)
  const html = takeWrittenPreview()
  if (!html) return fail(run, FAILURE)
  // it is written: whoever leaves now loses nothing
  noteListState.aiGeneratingNoteId = ''
  const isSaved = await saveSummaryResult(run.noteId, tab, html, sid).catch((error: unknown) => {
    shell.logger.error('[record_note] a summary was not stored', run.noteId, error)
    return false
  })
  if (!isSaved) return fail(run, '保存AI结果失败，请稍后重试', '保存纪要结果失败')
  if (tab.tabId === '3') trackMinutesGenerate(true)
  if (summaryRun.value !== run) return
  end(run)
  lockRecordAiMapPreview()
}

/** The tab shows the former text again, or that there is none. */
function fail(run: Run, notice: string, reason = notice): void {
  if (notice) DoneMessage.warning(notice)
  if (run.tab.tabId === '3') trackMinutesGenerate(false, reason)
  end(run)
}

function end(run: Run): void {
  if (summaryRun.value !== run) return
  summaryRun.value = undefined
  setWriting('')
}

function trackMinutesGenerate(isSuccess: boolean, reason = ''): void {
  const fail_reason = isSuccess ? '' : reason.trim() || 'unknown'
  const fields = { llm_model: '', is_success: String(isSuccess), fail_reason }
  reportNoteEvent('record_note_minutes_generate', fields, 'record_note')
}
