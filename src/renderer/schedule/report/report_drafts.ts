import { coreApi } from '../../shared/clients/core_api.ts'
import { defineOtherDrafts } from '../../notes/open/drafts.ts'

/** What is written in reports, until it is stored. */

/** The stored text in which a report is edited. Its drafts share it: each is based on what the one before has stored. */
interface ReportBase {
  html: string
}

interface ReportDraft {
  readonly reportDate: string
  readonly html: string
  readonly type: number
  readonly base: ReportBase
}

/** By the report's date. */
const bases = new Map<string, ReportBase>()

const drafts = defineOtherDrafts<ReportDraft>({
  type: 'report',
  async store(_key, { reportDate, html, type, base }) {
    const answer = await coreApi.createReportLocal(reportDate, html, type, base.html)
    if (answer.code !== 200) return answer
    base.html = html
    bases.set(reportDate, base)
    return answer
  },
  async follow({ reportDate, base }, { html }) {
    const answer = await coreApi.getScheduleReportInfo(reportDate)
    if (answer.data?.html === html) base.html = html
    return answer
  },
})

const keyOf = (reportDate: string): string => `report:${reportDate}`

export const unsavedReport = (reportDate: string): ReportDraft | undefined => drafts.unsaved(keyOf(reportDate))

/** The stored text that the editor shows, or shows with what was written since. */
export const reportBase = (reportDate: string): string | undefined => bases.get(reportDate)?.html

/** The text was just read; what is written from now on is based on it, unless an earlier draft still waits. */
export function beginReport(reportDate: string, html: string): void {
  if (!unsavedReport(reportDate)) bases.set(reportDate, { html })
}

export function saveReport(reportDate: string, html: string, type: number): ReturnType<typeof drafts.save> {
  const base = unsavedReport(reportDate)?.base ?? bases.get(reportDate) ?? { html: '' }
  return drafts.save(keyOf(reportDate), { reportDate, html, type, base })
}

export const reportSettled = (reportDate: string): Promise<void> => drafts.settled(keyOf(reportDate))
