/** The texts of a recording. Short ones stand in its content itself, in the place of a file's name. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { type RecordSummaryTab, summaryText } from '../../../../base/note_export/record_summary_tabs.ts'
import { listOf, parseJson, textOf } from '../../../../base/read_values.ts'
import type { TextFiles } from './note_resources.ts'

/** What was said, one segment after the other. */
export async function transcriptOf(content: unknown, texts: TextFiles): Promise<readonly unknown[]> {
  const stored = textOf(fieldsOf(fieldsOf(content)['text'])['onlineTransferTextPath']).trim()
  if (!stored || stored.endsWith('.txt')) return listOf(await texts.readJson(stored))
  const items = parseJson(stored)
  return Array.isArray(items) ? items : [{ content: stored }]
}

/** What the assistant wrote on this tab, as HTML. */
export async function summaryOf(tab: RecordSummaryTab, texts: TextFiles): Promise<string> {
  const stored = textOf(tab.content).trim()
  // one whose file has not come is missing; a short text may end like a name too
  const isFile = stored.endsWith('.txt') || texts.has(stored)
  return summaryText(tab, isFile ? await texts.read(stored) : stored)
}
