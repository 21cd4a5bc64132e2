import { shallowReactive } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import type { AiResult } from '../../../base/event/tables/editor_events.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import { AI_CODE } from '../../editor/plugins/ai_service.ts'
import { cancelWeeklyReport, startWeeklyReport } from '../../notes/editor_host/editor_ai_panels.ts'
import { resetEditorUndo, takeEditorSnapshot, writeEditorContent } from '../../notes/editor_host/editor_content.ts'
import { theEditor, whenEditorStarts } from '../../notes/editor_host/editor_instance.ts'
import { hideEditorOutline, setTodoAddServer, showStatusBar } from '../../notes/editor_host/editor_panels.ts'
import {
  beforeEditorIsTaken,
  beginRichEditorSession,
  endRichEditorSession,
  isRichEditorSessionActive,
  type RichEditorSession,
} from '../../notes/editor_host/rich_editor_session.ts'
import { setReportModeStyle } from '../../notes/editor_host/style_modes.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { beforeWindowEnds } from '../../shared/last_save.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { calendarDataStatus as state, selectedRange } from '../calendar_state.ts'
import { track } from '../pc_analytics.ts'
import { beginReport, reportBase, reportSettled, saveReport, unsavedReport } from './report_drafts.ts'
import { collectMaterial } from './report_material.ts'
import { reportTitleOf, reportDateOf, type ReportPeriod, reportTypeOf } from './report_period.ts'

/** The report in the window's editor: shown, written by the service, and stored as the user changes it. */

interface OpenReport {
  readonly session: RichEditorSession
  readonly days: ReportPeriod
  /** As it was stored or shown last. */
  html: string
}

interface Run {
  readonly report: OpenReport
  readonly counts: { readonly schedule_count: number; readonly related_note_count: number }
}

/** From the click until the text has come or failed. */
export const reportWriting = shallowReactive({ isOn: false })

const REPLACE = {
  title: '重新生成报告',
  question: '现在的报告会被替换，包括你写下的内容',
  hint: '生成后可以撤销',
  action: '重新生成',
}

let open: OpenReport | undefined
let run: Run | undefined

/** Runs while somebody types. A text from elsewhere waits for its end: it would take the caret away in mid-word. */
let typing: number | undefined
/** Runs from the first change until it is stored, however long somebody types on. */
let saving: number | undefined
const PAUSE_MS = 1000

beforeEditorIsTaken(keepEdits)
// they become a draft, and the window waits for all drafts
beforeWindowEnds(() => {
  keepEdits()
  return true
})

/** The stored report of these days; one that is still being stored counts. */
export async function loadReportInfo(days: ReportPeriod): Promise<typeof state.reportInfo> {
  const reportDate = reportDateOf(days)
  const { code, data } = await coreApi.getScheduleReportInfo(reportDate)
  return unsavedReport(reportDate) ?? (code === 200 && data ? data : undefined)
}

/** Shows the report of the selected period; without one, it is written. */
export function openReport(): void {
  const session = beginRichEditorSession({ source: 'calendar-report', ownerId: 'calendar-report-editor' })
  const own: OpenReport = { session, days: selectedRange.value, html: '' }
  open = own
  state.reportEmpty = false
  appEvent.emit('show-mce')
  whenEditorStarts(() => void fill(own))
}

async function fill(own: OpenReport): Promise<void> {
  if (own !== open) return
  setReportModeStyle(true)
  hideEditorOutline()
  showStatusBar(false)
  setTodoAddServer()
  show(own, '')
  const stored = await loadReportInfo(own.days)
  if (own !== open) return
  state.reportInfo = stored
  if (stored) showStored(own, stored.html ?? '')
  else await writeReport()
}

/** What the sync or another window has changed meanwhile; not while the user writes, whose text then takes it in. */
export async function followStoredReport(): Promise<void> {
  const own = open
  if (!own) return
  const reportDate = reportDateOf(own.days)
  const { code, data } = await coreApi.getScheduleReportInfo(reportDate)
  const isIdle = own === open && !run && typing === undefined && !unsavedReport(reportDate)
  const html = code === 200 ? data?.html : undefined
  if (!isIdle || html === undefined || html === reportBase(reportDate)) return
  const editor = theEditor()
  if (editor?.composing || takeEditorSnapshot(own.session)?.html !== own.html) return
  state.reportInfo = data ?? undefined
  const caret = editor?.hasFocus() ? editor.selection.getBookmark(2, true) : undefined
  showStored(own, html)
  if (caret) editor?.selection.moveToBookmark(caret)
}

export function followTyping(): void {
  window.clearTimeout(typing)
  typing = window.setTimeout(() => {
    typing = undefined
    void followStoredReport()
  }, PAUSE_MS)
  saving ??= window.setTimeout(() => {
    saving = undefined
    keepEdits()
  }, PAUSE_MS)
}

function showStored(own: OpenReport, html: string): void {
  beginReport(reportDateOf(own.days), html)
  show(own, html)
}

function show(own: OpenReport, html: string): void {
  writeEditorContent(own.session, html)
  resetEditorUndo()
  own.html = takeEditorSnapshot(own.session)?.html ?? ''
}

/** Undo brings the former text back. */
function showOver(own: OpenReport, html: string): void {
  show(own, own.html)
  const editor = theEditor()
  editor?.undoManager.transact(() => void editor.setContent(html))
}

export function leaveReport(): void {
  const own = open
  if (!own) return
  keepEdits()
  window.clearTimeout(typing)
  window.clearTimeout(saving)
  typing = saving = open = run = undefined
  reportWriting.isOn = false
  setReportModeStyle(false)
  if (!isRichEditorSessionActive(own.session)) return
  cancelWeeklyReport()
  writeEditorContent(own.session, '')
  endRichEditorSession(own.session)
  appEvent.emit('hide-mce')
}

/** Stores what the user has changed. Half a text that is being written is no change. */
function keepEdits(): void {
  const html = run ? undefined : takeEditorSnapshot(open?.session)?.html
  if (open && html !== undefined && html !== open.html) void store(open, html)
}

async function store(own: OpenReport, html: string): Promise<boolean> {
  own.html = html
  const reportDate = reportDateOf(own.days)
  if (reportDate === reportDateOf(selectedRange.value)) state.reportInfo = { html }
  const { code, data } = await saveReport(reportDate, html, reportTypeOf(own.days))
  // the core answers with a report that is new, or that holds more than this text
  if (data) await followStoredReport()
  return code === 200
}

/** Has the report written from what the period and the next one hold. What stands there is not replaced unasked. */
export async function writeReport(): Promise<void> {
  const own = open
  if (!own || reportWriting.isOn) return
  if (takeEditorSnapshot(own.session)?.text && !(await confirmDeletion(REPLACE))) return
  if (own !== open) return
  reportWriting.isOn = true
  const material = await collectMaterial(own.days)
  if (own !== open) return
  const items = Object.values(material).flat()
  state.reportHasMaterial = items.length > 0
  state.reportEmpty = !items.length
  appEvent.emit(items.length ? 'show-mce' : 'hide-mce')
  if (!items.length) {
    reportWriting.isOn = false
    return
  }
  keepEdits()
  const { html } = own
  show(own, '')
  own.html = html
  const ids = new Set(items.flatMap(({ id }) => id.split(',').filter(Boolean)))
  run = { report: own, counts: { schedule_count: items.length, related_note_count: ids.size } }
  const { current, next, currentTask, nextTask } = material
  const type = own.days.length > 1 ? 'schedule_report_week' : 'schedule_report_day'
  startWeeklyReport(type, current, next, currentTask, nextTask)
}

/** Only a whole text is stored, under the period for which it was written; otherwise the former one comes back. */
export async function finishReport(result: AiResult): Promise<void> {
  if (!run) return
  const { report, counts } = run
  run = undefined
  reportWriting.isOn = false
  const { code, msg } = result
  const snapshot = takeEditorSnapshot(report.session)
  const isWritten = code === AI_CODE.DONE && !!snapshot?.text
  if (isWritten && snapshot) {
    if (removeHtml(report.html)) showOver(report, snapshot.html)
    else show(report, snapshot.html)
    const isStored = await store(report, snapshot.html)
    return trackResult(counts, isStored ? '' : 'network_error')
  }
  show(report, report.html)
  if (code !== AI_CODE.CANCELLED) DoneMessage.error(msg || '生成失败，请重试')
  trackResult(counts, code === AI_CODE.DONE ? 'empty_content' : 'network_error')
}

function trackResult(counts: Run['counts'], failReason: string): void {
  const reason = failReason && { fail_reason: failReason }
  track('schedule_daily_report_generate', { is_success: Number(!failReason), ...reason, ...counts })
}

/** Opens the export window for the report as it stands in the editor. */
export async function exportReport(type: 'pdf' | 'word'): Promise<void> {
  const days = selectedRange.value
  const reportDate = reportDateOf(days)
  keepEdits()
  await reportSettled(reportDate)
  if (run || !(await loadReportInfo(days))) return DoneMessage.info('尚未生成，请稍后')
  const request = { name: 'export' as const, type, exportType: 0, isEditNote: false, noteId: '' }
  shell.send('new_window', { ...request, reportDate, noteName: reportTitleOf(days, '至') })
}
