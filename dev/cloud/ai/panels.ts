/*
 * Works in two steps: an HTTP call registers a run and returns its sid, then a socket opened with
 * that sid receives the text in timed pieces. The text is composed when the socket connects, from
 * the run's parameters or from a stored transcript, according to the command and type. An empty
 * text means there was nothing to write from and ends the run as failed. The composing functions
 * rely on this and return an empty string instead of a bare heading.
 */
import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { delay } from '../../../src/base/async.ts'
import { isRecord } from '../../../src/base/is_record.ts'
import { WS_API_KEY } from '../../../src/base/settings.ts'
import type { Accounts } from '../account/accounts.ts'
import type { Objects } from '../notes/objects.ts'
import { newId } from '../notes/notes.ts'
import { type Call, type Json, recordField, Refusal, type Routes, text, textField } from '../server/call.ts'
import type { Faults } from '../server/faults.ts'
import { readTurns, type Turn } from './transcript_summary.ts'

/** Below the gateway; the client names its run there. */
export const PANEL_STREAM_PATH = '/tavik-gateway/stream'

/**
 * Codes of the closing message: FAILED goes with a reason, DONE with an empty one.
 */
const [DONE, FAILED] = [0, -3]
/** A long text comes in larger pieces: no answer takes longer than some seconds. */
const [PIECES, SHORTEST_PIECE, PIECE_MS] = [120, 8, 30]

interface Run {
  readonly userId: string
  readonly command: string
  readonly params: Json
}

/** The service that writes into notes: minutes, arranged handwriting and reports, each made of what it was given. */
export class AiPanels {
  private readonly accounts: Accounts
  private readonly objects: Objects
  private readonly faults: Faults
  /**
   * Filled by the generate route and read by stream, so a sid is unknown until that route has
   * answered.
   */
  private readonly runs = new Map<string, Run>()

  constructor(accounts: Accounts, objects: Objects, faults: Faults) {
    this.accounts = accounts
    this.objects = objects
    this.faults = faults
  }

  routes(): Routes {
    return {
      '/tavik-api/generate': {
        open: true,
        // Checks the caller and stores the request; nothing is composed yet, so missing material
        // shows up only in the stream.
        handle: (call: Call) => {
          if (textField(call, 'appKey') !== WS_API_KEY || !textField(call, 'sign')) throw new Refusal(403, '签名错误')
          const userId = textField(call, 'userId')
          if (!this.accounts.all().some((account) => account.userId === userId)) throw new Refusal(406, '用户不存在')
          const sid = newId()
          this.runs.set(sid, { userId, command: textField(call, 'command'), params: recordField(call, 'params') })
          return { sid }
        },
      },
    }
  }

  /** Sends a run's text. The fault `cut` breaks it off half-way, `silent` sends nothing, `code` ends it so. */
  async stream(socket: WebSocket, request: IncomingMessage): Promise<void> {
    // The request holds only a path and query, and the URL parser needs some base to accept it.
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://127.0.0.1')
    const fault = this.faults.take(pathname)
    let isStopped = false
    socket.on('close', () => (isStopped = true))
    socket.on('error', () => socket.terminate())
    // Once set, the flag stays set: later messages cannot resume a cancelled run.
    socket.on('message', (data) => (isStopped ||= String(data as Buffer).includes('"cancel"')))
    const send = (message: object) => socket.send(JSON.stringify(message))
    const end = (code: number, msg = '') => {
      send({ end: true, code, msg })
      socket.close()
    }
    if (fault?.silent) return
    if (fault?.delay) await delay(fault.delay)
    const run = this.runs.get(searchParams.get('sid') ?? '')
    // Stays undefined for an unknown sid, which then fails in the same way as an empty text.
    const written = run && (await this.write(run))
    if (fault?.code) return end(fault.code, '开发云端按要求返回的错误')
    if (!written) return end(FAILED, '没有找到要整理的内容')
    // A text of 2400 characters goes in 120 pieces of 20, about 3.6 seconds of pauses. One of 300
    // would give pieces of 3, which are raised to 8.
    const size = Math.max(SHORTEST_PIECE, Math.ceil(written.length / PIECES))
    for (let at = 0; at < written.length && !isStopped; at += size) {
      // With 20 characters in pieces of 8, those at 0 and 8 are sent, and at 16, past the middle,
      // the socket breaks. A text that fits in one piece is not cut.
      if (fault?.cut && at > written.length / 2) return socket.terminate()
      send({ text: written.slice(at, at + size) })
      await delay(PIECE_MS)
    }
    // A cancelled run gets no closing message.
    if (!isStopped) end(DONE)
  }

  private async write({ userId, command, params }: Run): Promise<string> {
    if (command === 'JmqStartWeeklyReport') return report(params)
    if (params.type === 'write_text') return arranged(params)
    // The note's fields may be nested in noteV2 or stand directly among the parameters.
    const note = isRecord(params.noteV2) ? params.noteV2 : params
    const turns = await readTurns(this.objects, userId, text(note, 'objectName'))
    const write = Array.isArray(note.write) ? note.write.filter(isRecord).map((one) => text(one, 'text')) : []
    if (!turns.length) return ''
    return params.type === 'record_focus' ? focus(turns, write) : minutes(turns, write)
  }
}

const said = ({ words }: Turn) => words.join('')

function minutes(turns: readonly Turn[], write: readonly string[]): string {
  const speakers = Map.groupBy(turns, ({ speaker }) => speaker)
  // The longest turn stands for the summary. The sort is stable, so of equally long turns the
  // earliest wins.
  const longest = (list: readonly Turn[]) => list.map(said).toSorted((a, b) => b.length - a.length)[0] ?? ''
  // A turn counts as a task when it contains one of these words; at most four are listed below.
  const tasks = turns.map(said).filter((sentence) => /要|先|打电话|记得/.test(sentence))
  return [
    '# 会议纪要',
    `## 概要\n${longest(turns)}`,
    `## 发言要点\n${[...speakers].map(([name, list]) => `- **${name || '发言人'}**：${longest(list)}`).join('\n')}`,
    ...(write.length ? [`## 手写要点\n${write.map((line) => `- ${line}`).join('\n')}`] : []),
    ...(tasks.length
      ? [
          `## 待办\n${tasks
            .slice(0, 4)
            .map((line) => `- ${line}`)
            .join('\n')}`,
        ]
      : []),
  ].join('\n\n')
}

function focus(turns: readonly Turn[], write: readonly string[]): string {
  const entries = write.map((word) => {
    // The first turn containing the word is quoted, and a word nobody spoke still gets its heading
    // with a remark.
    const sentence = turns.map(said).find((one) => one.includes(word))
    return `## ${word}\n${sentence ?? '录音里没有提到'}`
  })
  return ['# 手写重点关注', ...entries].join('\n\n')
}

/** Sentences of the pages' handwriting and text: each page gets a heading, broken lines are joined. */
function arranged(params: Json): string {
  const content: unknown = JSON.parse(text(params, 'content') || '{}')
  const sentences =
    isRecord(content) && Array.isArray(content.sentenceList) ? content.sentenceList.filter(isRecord) : []
  const parts: string[] = []
  for (const sentence of sentences) {
    const line = text(sentence, 'content').trim()
    const last = parts.at(-1)
    // A line starts a new part at the beginning, after a heading or after a sentence end;
    // otherwise it continues the last part. "买菜" and then "做饭" become "买菜，做饭"; after "买菜，" no
    // second comma is added, and after "买菜。" the line stands alone.
    if (/^第\d+页/.test(line)) parts.push(`## ${line}`)
    else if (last === undefined || last.startsWith('#') || /[。！？.!?]$/.test(last)) parts.push(line)
    else parts[parts.length - 1] = `${last}${/[，、；：,]$/.test(last) ? '' : '，'}${line}`
  }
  return parts.length ? [`# ${text(params, 'noteName') || '规整'}`, ...parts].join('\n\n') : ''
}

/**
 * The keys are the names looked up in the data, and their order here is the order of the sections.
 */
const SECTIONS = { current: '日程', currentTask: '待办', next: '接下来的日程', nextTask: '接下来的待办' }

function report(params: Json): string {
  const data = isRecord(params.data) ? params.data : {}
  const parts = Object.entries(SECTIONS).flatMap(([name, title]) => {
    const items = data[name]
    if (!Array.isArray(items) || !items.length) return []
    const lines = items.filter(isRecord).map((item) => {
      const ids = text(item, 'id')
      // An empty id leaves the link out, since the && then yields the empty string itself.
      return `- ${text(item, 'name')}${ids && ` [会议纪要](#${ids})`}`
    })
    return `## ${title}\n${lines.join('\n')}`
  })
  if (!parts.length) return ''
  return [params.type === 'schedule_report_day' ? '# 日报' : '# 周报', ...parts].join('\n\n')
}
