import { isRecord } from '../../../src/base/is_record.ts'
import { number, numberField, Refusal, text, textField, type Call, type Json, type Routes } from '../server/call.ts'
import { newId, type Notes } from '../notes/notes.ts'
import type { Objects } from '../notes/objects.ts'
import type { Store, Table } from '../server/store.ts'
import { readPicture } from './recognition.ts'
import { readTurns, summaryOf, type Turn } from './transcript_summary.ts'

const [RUNNING, UNKNOWN] = [601001, 601003]
/** How long a task seems to think. */
const WORK_MS = 1500

interface Task {
  readonly id: string
  readonly userId: string
  readonly noteId: string
  readonly module: string
  readonly started: number
  /** Words that the user wrote while recording. */
  readonly keys: readonly string[]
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
        keys: keysIn(call.file),
      }
      this.notes.get(call.userId, task.noteId)
      return { id: this.tasks.set(call.userId, task.id, task).id }
    }
    const result = async (call: Call) => {
      const task = this.tasks.get(call.userId, textField(call, 'reqId'))
      if (!task) throw new Refusal(UNKNOWN, '任务不存在')
      if (this.store.now() - task.started < WORK_MS) throw new Refusal(RUNNING, '任务处理中')
      return summaryOf(await this.turns(task), textField(call, 'module'), task.keys)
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
    return readTurns(this.objects, userId, name)
  }

  private async pageWords(call: Call, pageIndex: number): Promise<string> {
    const noteId = textField(call, 'noteId')
    const content: unknown = JSON.parse(this.notes.contents.get(call.userId, noteId)?.content ?? '{}')
    const pages = isRecord(content) && Array.isArray(content.pages) ? content.pages.filter(isRecord) : []
    const files = pages[pageIndex]?.hwSrc
    const name = isRecord(files) ? text(files, 'hw_total_trans.json') : ''
    if (!name) return this.readTiles(call.userId, isRecord(files) ? files : {})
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

  /** For a page that the notebook has not read. */
  private async readTiles(userId: string, files: Json): Promise<string> {
    const tiles = Object.keys(files).filter((role) => role.includes('_hw.png'))
    const read = tiles.map(async (role) => readPicture(await this.objects.read(userId, 'image', text(files, role))))
    return (await Promise.all(read))
      .flatMap(({ pages }) => pages.flatMap(({ lines }) => lines))
      .map(({ words }) => words.map(({ content }) => content).join(' '))
      .join('\n')
  }
}

function keysIn(file = '{}'): string[] {
  const { keys }: Json = JSON.parse(file) as Json
  return Array.isArray(keys) ? keys.filter((key) => typeof key === 'string') : []
}
