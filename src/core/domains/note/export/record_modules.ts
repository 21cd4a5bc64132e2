/** Which parts of a recording an export takes: "trans", "handwrite", "audio", and "ai_tab_" with the id of a summary. */
import type { ExportParams } from '../../../../base/note_export/export_messages.ts'

export const AI_TAB = 'ai_tab_'

/** Each part once, in the order given: a JSON list, or names joined by commas. */
export function parseRecordModules(modules = ''): string[] {
  const keys = parseList(modules.trim()) ?? modules.split(',').map((key) => key.replace(/[[\]"]/g, ''))
  return [...new Set(keys.map((key) => (typeof key === 'string' ? key.trim() : '')).filter(Boolean))]
}

/** The places of the chosen pages, from 0; none when nothing was chosen. */
export function parseRecordPageIndexes(params: ExportParams): number[] {
  const chosen = params.pages ?? params.pageIndexes ?? params.pageIndexs ?? params.pagesNumbers ?? []
  const list: unknown[] = Array.isArray(chosen)
    ? chosen
    : String(chosen as string | number)
        .split(',')
        .map((part) => part.trim() || Number.NaN)
  const places = list.map((place) => Math.trunc(Number(place))).filter((place) => place >= 0 && Number.isFinite(place))
  return [...new Set(places.map((place) => place + 0))].toSorted((a, b) => a - b)
}

/** The chosen pages, or all when none was chosen. */
export function chosenRecordPages<Page>(pages: readonly Page[], params: ExportParams): readonly Page[] {
  const places = parseRecordPageIndexes(params)
  return places.length ? pages.filter((_page, place) => places.includes(place)) : pages
}

function parseList(text: string): unknown[] | undefined {
  if (!text.startsWith('[') || !text.endsWith(']')) return undefined
  try {
    const list: unknown = JSON.parse(text)
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined // names in brackets, without their quotes
  }
}
