import { isRecord } from '../../../src/base/is_record.ts'
import { number, numberField, Refusal, text, textField, type Call, type Json, type Routes } from '../server/call.ts'
import { newId, type Notes } from '../notes/notes.ts'
import type { Objects } from '../notes/objects.ts'
import type { Store, Table } from '../server/store.ts'

const [RUNNING, UNKNOWN] = [601001, 601003]
/** How long a task seems to think. */
const WORK_MS = 1500

interface Task {
  readonly id: string
  readonly userId: string
  readonly noteId: string
  readonly module: string
  readonly started: number
}

/** What was said without a break by one person. */
interface Turn {
  readonly speaker: string
  readonly begin: number
  readonly words: readonly string[]
}

/** Summaries of recordings, made of the transcript's own sentences: no model works here. */
export class AiTasks {
  private readonly store: Store
  private readonly notes: Notes
  private readonly objects: Objects
  private readonly tasks: Table<Task>
  private readonly results: Table<Json>

  constructor(store: Store, notes: Notes, objects: Objects) {
    this.store = store
    this.notes = notes
    this.objects = objects
    this.tasks = store.table('aiTasks')
    this.results = store.table('aiResults')
  }

  routes(): Routes {
    const start = (call: Call) => {
      const task = {
        id: newId(),
        userId: call.userId,
        noteId: textField(call, 'noteId'),
        module: textField(call, 'module'),
        started: this.store.stamp(),
      }
      this.notes.get(call.userId, task.noteId)
      return { id: this.tasks.set(call.userId, task.id, task).id }
    }
    const result = async (call: Call) => {
      const task = this.tasks.get(call.userId, textField(call, 'reqId'))
      if (!task) throw new Refusal(UNKNOWN, '任务不存在')
      if (this.store.now() - task.started < WORK_MS) throw new Refusal(RUNNING, '任务处理中')
      return summaryOf(await this.turns(task), textField(call, 'module'))
    }
    const page = (call: Call) => ({ ocrId: textField(call, 'ocrId') || `${textField(call, 'pages')}/${newId()}` })
    return {
      '/tavik-webserver/generateAigcPc': start,
      '/tavik-webserver/generateNoteAigcByModule': start,
      '/tavik-webserver/synNoteAigc': (call) => {
        const createTime = numberField(call, 'createTime')
        this.results.set(call.userId, textField(call, 'noteId'), { createTime, content: call.file ?? '' })
      },
      '/tavik-api/note/ai/getTask': async (call) => ({ data: await result(call) }),
      '/tavik-api/note/ai/getNoteModuleTask': result,
      '/tavik-api/note/ai/getModuleTaskByNoteId': async (call) => {
        const [noteId, module] = [textField(call, 'noteId'), textField(call, 'module')]
        const task = this.tasks.all(call.userId).findLast((one) => one.noteId === noteId && one.module === module)
        if (!task) throw new Refusal(UNKNOWN, '任务不存在')
        if (this.store.now() - task.started < WORK_MS) throw new Refusal(RUNNING, '任务处理中', { reqId: task.id })
        return summaryOf(await this.turns(task), module)
      },

      // The notebook has read the handwriting of its pages already; the answer is what it found.
      '/tavik-api/note/share/ocrMixNote': (call) => ({ ...page(call), status: 1 }),
      '/tavik-api/note/share/getOcrMixNoteResult': async (call) => {
        const pages = page(call).ocrId.split('/')[0]?.split(',').map(Number) ?? []
        const list = pages.map(async (pageIndex) => ({ pageIndex, ocr: await this.pageWords(call, pageIndex) }))
        return { status: 1, list: await Promise.all(list) }
      },
    }
  }

  private async turns({ userId, noteId }: Task): Promise<Turn[]> {
    const content: unknown = JSON.parse(this.notes.contents.get(userId, noteId)?.content ?? '{}')
    const place = isRecord(content) ? (content.text ?? content.audioSrc) : undefined
    const name = isRecord(place) ? text(place, 'onlineTransferTextPath') || text(place, 'audio.json') : ''
    if (!this.objects.has(userId, 'attachment', name)) return []
    const stored: unknown = JSON.parse((await this.objects.read(userId, 'attachment', name)).toString('utf8'))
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

  private async pageWords(call: Call, pageIndex: number): Promise<string> {
    const noteId = textField(call, 'noteId')
    const content: unknown = JSON.parse(this.notes.contents.get(call.userId, noteId)?.content ?? '{}')
    const pages = isRecord(content) && Array.isArray(content.pages) ? content.pages.filter(isRecord) : []
    const files = pages[pageIndex]?.hwSrc
    const name = isRecord(files) ? text(files, 'hw_total_trans.json') : ''
    if (!name) return ''
    const stored: unknown = JSON.parse((await this.objects.read(call.userId, 'attachment', name)).toString('utf8'))
    const words = isRecord(stored) && Array.isArray(stored.words) ? stored.words.filter(isRecord) : []
    let bottom = 0
    return words
      .map((word) => {
        const box = isRecord(word.rectF) ? word.rectF : {}
        const isNewLine = number(box, 'top') > bottom && bottom > 0
        bottom = number(box, 'bottom')
        return (isNewLine ? '\n' : '') + text(word, 'content')
      })
      .join('')
  }
}

const SPEAKER_NAME = 536870912

/** A module's result in the form that the program reads. */
function summaryOf(turns: readonly Turn[], module: string): unknown {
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
        summaryInfos: frequentWords(turns)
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
