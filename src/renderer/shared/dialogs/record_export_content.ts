/** What a recording offers for export: its transcript, its handwritten pages, and each summary that has something in it. */
import {
  idOf,
  isVisibleHtml,
  type RecordSummaryTab,
  summaryText,
  titleOf,
} from '../../../base/note_export/record_summary_tabs.ts'
import { isBareName } from '../../../base/outside_names.ts'

export interface RecordPageCard {
  readonly pageIndex: number
  readonly pageNumber: number
  /** A file name in the note's resource folder; empty when there is no picture. */
  readonly thumbnail: string
}

export interface RecordExportOption {
  readonly key: string
  readonly label: string
}

export interface RecordSummaryOption extends RecordExportOption {
  readonly tabId: string
}

/** The bridge's direct members. */
interface ResourceFiles {
  cacheJoin(parts: string[]): string
  existsSync(path: string): boolean
  readFileSync(path: string): unknown
}

/** The part of a recording's content that export looks at. */
interface RecordContent {
  readonly record?: { readonly pageList?: unknown }
  readonly text?: { readonly onlineTransferTextPath?: string }
}

interface RecordPage {
  readonly pngPath?: string
  readonly imageList?: readonly { readonly imagePath?: string }[]
}

export function recordPageCards(content: unknown): readonly RecordPageCard[] {
  const pages = (content as RecordContent | undefined)?.record?.pageList
  if (!Array.isArray(pages)) return []
  return (pages as readonly RecordPage[]).map((page, pageIndex) => ({
    pageIndex,
    pageNumber: pageIndex + 1,
    thumbnail: page?.pngPath || page?.imageList?.[0]?.imagePath || '',
  }))
}

export function hasRecordTranscript(content: unknown): boolean {
  return !!(content as RecordContent | undefined)?.text?.onlineTransferTextPath?.trim()
}

export function readRecordSummaryTab(tab: RecordSummaryTab, folder: string, files: ResourceFiles): string {
  const { content = '' } = tab
  if (!content.trim()) return ''
  const text = readFrom(folder, content, files) ?? content
  return summaryText(tab, text)
}

export function recordSummaryOptions(
  tabs: readonly RecordSummaryTab[],
  contents: ReadonlyMap<string, string>,
): readonly RecordSummaryOption[] {
  const ids = [...new Set(tabs.map(idOf))].filter((id) => id && isVisibleHtml(contents.get(id) ?? ''))
  return ids.map((tabId) => ({
    key: `ai_tab_${tabId}`,
    tabId,
    label: labelOf(tabId, tabs.find((tab) => idOf(tab) === tabId) ?? {}),
  }))
}

export function recordExportOptions(
  hasPages: boolean,
  hasTranscript: boolean,
  summaries: readonly RecordSummaryOption[],
): readonly RecordExportOption[] {
  return [
    ...(hasTranscript ? [{ key: 'trans', label: '音频转写' }] : []),
    ...(hasPages ? [{ key: 'handwrite', label: '手写笔记' }] : []),
    ...summaries.map(({ key, label }) => ({ key, label })),
  ]
}

export function orderSelectedModules(
  options: readonly RecordExportOption[],
  chosen: readonly string[],
): readonly string[] {
  return options.map(({ key }) => key).filter((key) => chosen.includes(key))
}

function labelOf(tabId: string, tab: RecordSummaryTab): string {
  if (tabId === '3') return '纪要'
  if (tabId === '5') return '手写重点关注'
  return titleOf(tab)
}

function readFrom(folder: string, name: string, files: ResourceFiles): string | undefined {
  if (!folder || !isBareName(name)) return undefined
  try {
    const path = files.cacheJoin([folder, name])
    return files.existsSync(path) ? String(files.readFileSync(path)) : undefined
  } catch {
    // Most contents are texts, not names; what cannot be read as a file is taken as it is.
    return undefined
  }
}
