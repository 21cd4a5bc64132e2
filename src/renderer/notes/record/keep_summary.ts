/** A text that a model has made of a recording becomes part of the note, or a note of its own. */
import { v1 as timeUuid } from 'uuid'
import { STALE_REVISION } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { idOf, recordSummaryTabs } from '../../../base/note_export/record_summary_tabs.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import { savesSettled, showStored } from '../open/drafts.ts'
import { pushOneNoteSilent } from '../open/open_note.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { RecordSummaryTabs, type RecordSummaryTab } from './result_tabs.ts'

/** Text notes that older versions made of a recording's minutes. */
const MINUTES_RELATION = 4
const MOST_ATTEMPTS = 3

interface Summary {
  readonly tab: RecordSummaryTab
  readonly contentName: string
  readonly sid: string
}

/** The content with this text in the place of the former one, or after the others. */
export function upsertRecordSummaryItem(recordContent: unknown, { tab, contentName, sid }: Summary): object {
  const content = fieldsOf(recordContent)
  const items = [...recordSummaryTabs(content)] as Record<string, unknown>[]
  const place = items.findIndex((item) => idOf(fieldsOf(item)) === tab.tabId)
  const former = items[place] ?? {}
  items[place < 0 ? items.length : place] = {
    ...former,
    tabId: tab.tabId,
    content: contentName,
    title: former['title'] || tab.label,
    aideContent: former['aideContent'] ?? '',
    promptId: former['promptId'] || tab.tabId,
    sysFlag: typeof former['sysFlag'] === 'number' ? former['sysFlag'] : 1,
    sid: sid || former['sid'] || '',
  }
  return { ...content, summaryContent: { ...fieldsOf(content['summaryContent']), aiMapData: items } }
}

/** True when the text is stored. The note may have been left by then. */
export async function saveSummaryResult(
  noteId: string,
  tab: RecordSummaryTab,
  html: string,
  sid: string,
): Promise<boolean> {
  // a transcript on its way gets another file name, which the content must not lose
  await savesSettled(noteId)
  const id = resolveNoteIdAlias(noteId)
  const file = await coreApi.addChange(id, '', html, undefined)
  if (file.code !== 200 || !file.data) return isRefused(noteId, file)
  for (let attempt = 1; ; attempt++) {
    // other pages and the sync may have changed the rest of the content since the note was opened
    const { code, msg, data: detail } = await coreApi.getNoteDetail(id)
    if (code !== 200 || !detail?.note?.content) return isRefused(noteId, { code, msg })
    const stored = parseJsonOrObject(detail.note.content)
    const content = upsertRecordSummaryItem(stored, { tab, contentName: file.data, sid })
    const saved = await coreApi.saveRecordContent(id, JSON.stringify(content), detail.prop?.summary, detail.revision)
    if (saved.code === STALE_REVISION && attempt < MOST_ATTEMPTS) continue
    if (saved.code !== 200) return isRefused(noteId, saved)
    showStored(noteId, saved.data ? { updateTime: saved.data } : {}, { content })
    appEvent.emit('update_note_info', id)
    void pushOneNoteSilent(id)
    return true
  }
}

function isRefused(noteId: string, { code, msg }: { code: number; msg: string }): false {
  shell.logger.error('[record_note] a summary was not stored', noteId, code, msg)
  return false
}

const moving = new Set<string>()

/** Minutes of older notes stand in a text note of their own. They move into their tab once. */
export async function runSummaryCleanupOnEnter(): Promise<void> {
  const { noteId, currentNoteDetail } = noteListState
  const [tab] = RecordSummaryTabs
  const hasMinutes = () =>
    recordSummaryTabs(parseJsonOrObject(noteListState.currentNoteDetail?.content)).some(
      (one) => idOf(one) === tab.tabId,
    )
  if (!currentNoteDetail?.content || moving.has(noteId) || hasMinutes()) return
  moving.add(noteId)
  try {
    const { data } = await coreApi.getNoteRelationDetail(resolveNoteIdAlias(noteId), MINUTES_RELATION)
    const html = data?.richDetail?.html
    if (typeof html !== 'string' || !html || !isSameNoteIdentity(noteId, noteListState.noteId) || hasMinutes()) return
    await saveSummaryResult(noteId, tab, html, timeUuid())
  } catch (error) {
    shell.logger.error('[record_note] older minutes were not moved', noteId, error)
  } finally {
    moving.delete(noteId)
  }
}

export async function createTextNoteFromSummary(label: string, html: string): Promise<void> {
  const { activeNoteItem: source } = noteListState
  const text = removeHtml(html)
  const name = decodeName(source?.noteName) || filterTime(Date.now())
  const place = { dirId: source?.dir ?? '0', dirName: source?.dirName ?? '默认' }
  const failure = '创建文字笔记失败，请重试'
  try {
    const { code, msg, data: note } = await coreApi.createNote({ ...place, noteName: `${label || '纪要'}_${name}` })
    if (code !== 200 || !note?.noteId) return DoneMessage.warning(msg || failure)
    const saved = await coreApi.saveRichNote(note.noteId, text, html, undefined, undefined)
    if (saved.code !== 200) return DoneMessage.warning(saved.msg || '保存文字笔记内容失败')
    main.emitEvent('REFRESH_BAR')
    appEvent.emit('has_new_note', note.noteId)
    DoneMessage.success('已创建文字笔记')
  } catch (error) {
    shell.logger.error('[record_note] no text note was made of a summary', error)
    DoneMessage.warning(failure)
  }
}
