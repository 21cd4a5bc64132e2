/** The summaries that the assistant made of a recording, one on each tab. */
import { textOf } from '../read_values.ts'

export interface RecordSummaryTab {
  readonly tabId?: string | number
  readonly title?: string
  readonly tabName?: string
  /** The text itself, or the name of the file that holds it. */
  readonly content?: string
}

interface RecordContent {
  readonly summaryContent?: { readonly aiMapData?: unknown }
}

export function recordSummaryTabs(content: unknown): readonly RecordSummaryTab[] {
  const tabs = (content as RecordContent | undefined)?.summaryContent?.aiMapData
  return Array.isArray(tabs) ? (tabs as readonly RecordSummaryTab[]) : []
}

export const idOf = (tab: RecordSummaryTab): string => String(tab.tabId ?? '').trim()

/** Some results have no title. */
export const titleOf = (tab: RecordSummaryTab): string =>
  textOf(tab.title).trim() || textOf(tab.tabName).trim() || `模板${idOf(tab)}`

/** The HTML in what a tab stores; some versions wrapped that of the key points in JSON. */
export function summaryText(tab: RecordSummaryTab, stored: string): string {
  if (idOf(tab) !== '2') return stored
  try {
    const { content } = JSON.parse(stored) as { content?: unknown }
    return typeof content === 'string' ? content : stored
  } catch {
    return stored // not every version wrapped it
  }
}

/** Tags and blanks alone show nothing; a picture or a table does. */
export function isVisibleHtml(html: string): boolean {
  if (/<(img|svg|canvas|table|video|audio|iframe)\b/i.test(html)) return true
  return !!html
    .replaceAll(/<[^>]*>/g, '')
    .replaceAll('&nbsp;', ' ')
    .trim()
}
