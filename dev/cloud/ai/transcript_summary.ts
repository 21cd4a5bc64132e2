import { isRecord } from '../../../src/base/is_record.ts'
import type { Objects } from '../notes/objects.ts'
import { number, Refusal, text } from '../server/call.ts'

/** What was said without a break by one person. */
export interface Turn {
  readonly speaker: string
  readonly begin: number
  readonly words: readonly string[]
}

const UNKNOWN = 601003
const SPEAKER_NAME = 536870912

/** A recording's transcript, or that of a note of pages; empty when there is none. */
export async function readTurns(objects: Objects, userId: string, name: string): Promise<Turn[]> {
  if (!objects.has(userId, 'attachment', name)) return []
  const stored: unknown = JSON.parse((await objects.read(userId, 'attachment', name)).toString('utf8'))
  const items = isRecord(stored) ? stored.recordFragmentList : stored
  const turns: { speaker: string; begin: number; words: string[] }[] = []
  for (const item of Array.isArray(items) ? items.filter(isRecord) : []) {
    const begin = number(item, 'beginTimeMills', number(item, 'bg'))
    const isName = (number(item, 'type') & SPEAKER_NAME) !== 0
    if (isName || !turns.length) turns.push({ speaker: isName ? text(item, 'content') : '', begin, words: [] })
    if (!isName) turns.at(-1)?.words.push(text(item, 'content'))
  }
  return turns
}

/** A module's result in the form that the program reads. */
export function summaryOf(turns: readonly Turn[], module: string, keys: readonly string[] = []): unknown {
  const said = (turn: Turn) => turn.words.join('')
  const longest = (list: readonly Turn[]) => list.map(said).toSorted((a, b) => b.length - a.length)[0] ?? ''
  const size = Math.max(1, Math.ceil(turns.length / 4))
  const chapters = Array.from({ length: Math.ceil(turns.length / size) }, (_, i) =>
    turns.slice(i * size, (i + 1) * size),
  )
  const titles = chapters.map((chapter) => longest(chapter).split(/[，。？]/)[0] ?? '')
  const speakers = Map.groupBy(turns, ({ speaker }) => speaker)
  switch (module) {
    case 'quickLook': {
      const entry = (chapter: readonly Turn[], i: number) => {
        const seconds = Math.floor((chapter[0]?.begin ?? 0) / 1000)
        const time = [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
        return { time, title: titles[i], summary: longest(chapter) }
      }
      return { quickLook: chapters.map(entry) }
    }
    case 'keywords':
      return { keywordInfos: frequentWords(turns).map((txt) => ({ txt })) }
    case 'meetingSummary': {
      const noteWordTotal = turns.reduce((sum, turn) => sum + said(turn).length, 0)
      return { textSummaryInfo: { summary: chapters.map(longest).join('') }, noteWordTotal }
    }
    case 'senseAggregate':
      return {
        meetingAgentInfo: {
          meetingAgents: turns
            .map(said)
            .filter((sentence) => /要|问|打电话|先/.test(sentence))
            .slice(0, 4),
        },
        senseSplitInfo: { ps: chapters.map((chapter) => ({ pg: chapter[0]?.begin ?? 0 })) },
        senseTitleInfo: { titles },
        senseSummaryInfo: { summarys: chapters.map(longest) },
      }
    case 'attention':
      return {
        summaryInfos: (keys.length ? keys : frequentWords(turns))
          .slice(0, 2)
          .map((keyword) => ({ keyword, summary: mentioning(turns, keyword) })),
      }
    case 'speechSummary':
      return [...speakers].map(([title, list]) => ({ data: { title, textSummaryInfo: { summary: longest(list) } } }))
    default:
      throw new Refusal(UNKNOWN, '不支持的模块')
  }
}

const mentioning = (turns: readonly Turn[], word: string) =>
  turns.find(({ words }) => words.includes(word))?.words.join('') ?? ''

function frequentWords(turns: readonly Turn[]): string[] {
  const counts = new Map<string, number>()
  for (const word of turns.flatMap(({ words }) => words))
    if (/^[\u4e00-\u9fa5]{2,}$/.test(word)) counts.set(word, (counts.get(word) ?? 0) + 1)
  return [...counts]
    .toSorted(([, a], [, b]) => b - a)
    .slice(0, 6)
    .map(([word]) => word)
}
