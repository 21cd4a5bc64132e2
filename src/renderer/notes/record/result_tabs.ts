/** The texts that a model has made of a recording: one tab each. */
import { isRecord } from '../../../base/is_record.ts'
import { idOf, recordSummaryTabs, titleOf } from '../../../base/note_export/record_summary_tabs.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { textOf } from '../../../base/read_values.ts'
import { readLongNoteText } from '../note_files.ts'
import type { ScrollTab } from './common_scroll_tabs.vue'

/** Those that can be written here. The event is also the name of the editor's panel. */
export const RecordSummaryTabs = [
  { tabId: '3', label: '纪要', eventType: 'record_summary', emptyTitle: '暂无纪要' },
  { tabId: '5', label: '手写重点关注', eventType: 'record_focus', emptyTitle: '暂无内容' },
] as const

export type RecordSummaryTab = (typeof RecordSummaryTabs)[number]

/** The tab of what the notebook found important while it recorded. */
export const KEY_POINTS = '2'

export interface AiMapTab extends ScrollTab {
  readonly tabId: string
  /** The object name of the file that holds the text, or the text itself; empty without one. */
  readonly contentName: string
  /** Names the text in the user's feedback. */
  readonly sid: string
}

export const summaryTabOf = (tabId: string): RecordSummaryTab | undefined =>
  RecordSummaryTabs.find((tab) => tab.tabId === tabId)

/** What the note has, in its order, and then the tabs in which a text can be asked for. */
export function aiMapTabs(content: unknown): AiMapTab[] {
  const tabs = new Map<string, AiMapTab>()
  const add = (key: string, tab: Omit<AiMapTab, 'key'>) => tabs.has(key) || tabs.set(key, { key, ...tab })
  let place = 0
  for (const entry of recordSummaryTabs(content).filter(isRecord)) {
    const { content: stored, sid } = entry as Record<string, unknown>
    const [tabId, contentName] = [idOf(entry), textOf(stored)]
    const summary = summaryTabOf(tabId)
    if (!summary && !contentName.trim()) continue
    add(`aiMap-${tabId || place}`, { label: summary?.label ?? titleOf(entry), tabId, contentName, sid: textOf(sid) })
    place += 1
  }
  for (const { tabId, label } of RecordSummaryTabs) add(`aiMap-${tabId}`, { label, tabId, contentName: '', sid: '' })
  return [...tabs.values()]
}

/** As it is stored; "" when there is none, nothing when its file cannot be had. */
export async function readResult(noteId: string, { contentName }: AiMapTab): Promise<string | undefined> {
  const name = contentName.trim()
  return isBareName(name) ? readLongNoteText(noteId, name) : name
}
