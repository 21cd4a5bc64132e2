/** What the cloud's modules found out about a recording, as the sections of a text note. */
import { fieldsOf } from '../../../base/is_record.ts'
import { STORED_CLASS } from '../../../base/stored_html.ts'
import { escapeHtmlEntities } from '../../../base/utils/string_utils.ts'
import { recordTimeFormat } from '../../../base/utils/time_utils.ts'
import { listOf, textOrNumberOf } from '../../../base/read_values.ts'
import { addBlock, addRoleName, addText, addTitle, type TextNote } from './gen_rich_utils.ts'

/** By module. Data from the cloud: what has another shape counts as not there. */
export type ModuleResults = Readonly<Record<string, unknown>>

interface Entry {
  readonly title: string
  readonly summary: string
}

interface Summary {
  readonly keywords: readonly string[]
  readonly summary: string
  readonly wordTotal: string
  readonly preview: readonly Entry[]
  readonly speakers: readonly Entry[]
  readonly attention: readonly Entry[]
  readonly agents: readonly string[]
}

export const hasSummary = (results: ModuleResults): boolean =>
  Object.entries(readSummary(results)).some(([name, value]) => name !== 'wordTotal' && value.length > 0)

/** Sections without data are left out. */
export function writeSummary(note: TextNote, results: ModuleResults): void {
  const { keywords, summary, wordTotal, preview, speakers, attention, agents } = readSummary(results)
  if (keywords.length) {
    addTitle(note, '关键词')
    addText(note, keywords.join('、'))
  }
  if (summary) {
    addTitle(note, `会议总结（全文${wordTotal}字，摘要${summary.length}字）`)
    addText(note, summary)
  }
  addEntries(note, '会议速览', preview)
  addEntries(note, '发言总结', speakers)
  addEntries(note, '重点关注（手写标记的重点内容）', attention)
  if (agents.length) {
    addTitle(note, '会议待办')
    const task = (text: string) =>
      `<li class="${STORED_CLASS.TASK_ITEM}" style="pointer-events: none;" data-mce-type="task">${escapeHtmlEntities(text)}</li>`
    const list = `<ul class="${STORED_CLASS.TASK_LIST}">${agents.map(task).join('')}</ul>`
    addBlock(note, list, agents.join(''))
  }
}

function addEntries(note: TextNote, title: string, entries: readonly Entry[]): void {
  if (entries.length) addTitle(note, title)
  for (const entry of entries) {
    addRoleName(note, entry.title)
    addText(note, entry.summary)
  }
}

function readSummary(results: ModuleResults): Summary {
  const meeting = fieldsOf(results['meetingSummary'])
  const sense = fieldsOf(results['senseAggregate'])
  const titles = listOf(fieldsOf(sense['senseTitleInfo'])['titles'])
  const summaries = listOf(fieldsOf(sense['senseSummaryInfo'])['summarys'])
  return {
    keywords: listOf(fieldsOf(results['keywords'])['keywordInfos']).flatMap(
      (one) => textOrNumberOf(fieldsOf(one)['txt']) || [],
    ),
    summary: textOrNumberOf(fieldsOf(meeting['textSummaryInfo'])['summary']),
    wordTotal: textOrNumberOf(meeting['noteWordTotal']),
    preview: listOf(fieldsOf(sense['senseSplitInfo'])['ps']).map((part, place) => {
      const seconds = Math.trunc((Number(fieldsOf(part)['pg']) || 0) / 1000)
      return {
        title: `${recordTimeFormat(seconds)} ${textOrNumberOf(titles[place])}`,
        summary: textOrNumberOf(summaries[place]),
      }
    }),
    speakers: listOf(results['speechSummary']).map((one) => {
      const { title, textSummaryInfo } = fieldsOf(fieldsOf(one)['data'])
      return { title: textOrNumberOf(title), summary: textOrNumberOf(fieldsOf(textSummaryInfo)['summary']) }
    }),
    attention: listOf(fieldsOf(results['attention'])['summaryInfos']).map((one) => {
      const { keyword, summary } = fieldsOf(one)
      return { title: textOrNumberOf(keyword), summary: textOrNumberOf(summary) }
    }),
    agents: listOf(fieldsOf(sense['meetingAgentInfo'])['meetingAgents']).flatMap((one) => textOrNumberOf(one) || []),
  }
}
