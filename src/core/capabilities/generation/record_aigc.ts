import { randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { fieldsOf } from '../../../base/is_record.ts'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import { removeLeftover, writeWholeFile } from '../../../base/node/whole_file.ts'
import { type AIGCApi, aigcApi } from '../../platform/aigc/aigc_api.ts'
import type { CloudAnswer } from '../../platform/http/cloud_answer.ts'
import { png2Jpg } from '../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import type { OcrResult } from '../../platform/ocr/reorganize_text.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { abortableWait, pollCloudTask, TASK_UNKNOWN } from './cloud_task.ts'
import { orFail, sourceOf } from './gen_rich_helper.ts'
import { storeTextNote, textNoteFor } from './gen_rich_utils.ts'
import { fetchResource, resourcePath } from './note_resources.ts'
import { hasSummary, type ModuleResults, writeSummary } from './summary_text.ts'

const CHECK_MS = 60_000
const MODULES = ['keywords', 'meetingSummary', 'senseAggregate', 'attention', 'speechSummary']

/** The minutes of a recording as a text note, written once every module of the cloud's task is settled. */
export class RecordAigc {
  private readonly noteId: string
  private readonly mceStyle: string | undefined
  private readonly api: AIGCApi
  private readonly pause: typeof abortableWait
  private readonly ending = new AbortController()
  private allModules: readonly string[] = MODULES
  /** Without a result for those that were given up. */
  private readonly settled = new Map<string, unknown>()
  private readonly polls = new Map<string, AbortController>()
  private lastNotice = 0
  private reqId = ''

  constructor(noteId: string, mceStyle?: string, api = aigcApi, pause = abortableWait) {
    this.noteId = noteId
    this.mceStyle = mceStyle
    this.api = api
    this.pause = pause
  }

  /** The words in the named pictures of the note. One that cannot be read is left out. */
  async ocrImgList(names: readonly string[]): Promise<string[]> {
    const words: string[] = []
    for (const name of names) {
      // not named after the picture: that name may be taken in the note
      const copy = resourcePath(this.noteId, `${randomUUID()}.jpg`)
      try {
        const picture = await fetchResource(this.noteId, name, 'image')
        if (!picture) throw new Error('会议纪要转小笔记ocr失败-没有找到jpg地址')
        await png2Jpg(picture, copy)
        const { userId } = UserContext.getInstance()
        const { data: answer } = await this.api.getOcrResult(await readFile(copy, 'base64'), userId)
        if (answer.code !== 200) throw new Error('会议纪要转小笔记ocr失败-网络请求')
        const { pages = [] } = (answer.data ?? {}) as OcrResult
        for (const line of pages.flatMap(({ lines = [] }) => lines))
          words.push(...(line.words ?? []).flatMap(({ content }) => content || []))
      } catch (error) {
        LOG_ERR('会议纪要aigc错误', this.noteId, name, error)
      } finally {
        await removeLeftover(copy)
      }
    }
    return words
  }

  /** Gives the task's id in the cloud, or nothing when it was refused. */
  async createAIGC(text: string, cid: string): Promise<string | undefined> {
    const { noteId } = this
    const { userId } = UserContext.getInstance()
    const file = resourcePath(noteId, 'aigc_ocr.json')
    await writeWholeFile(file, text)
    const answer = await this.api.generateAigcPc({ file, cid, userId, noteId }).finally(() => removeLeftover(file))
    const { code, data } = fieldsOf(answer.code === 0 ? answer.data : undefined)
    const { id } = fieldsOf(data)
    if (this.isEnded || code !== 200 || typeof id !== 'string') return undefined
    this.reqId = id
    void this.checkTask()
    return id
  }

  /** The cloud says that it has finished a module. */
  notice(reqId: string, allModules: string, module: string): void {
    LOG_INF('AIGC-task', this.noteId, allModules, module)
    if (this.isEnded) return
    this.lastNotice = Date.now()
    this.reqId = reqId
    this.allModules = allModules.split(',')
    if (!this.settled.has(module)) void this.execAIGCTASK(module)
  }

  destroy(): void {
    if (this.isEnded) return
    this.ending.abort()
    for (const poll of this.polls.values()) poll.abort()
    LOG_INF('销毁会议纪要定时器 noteId:', this.noteId)
  }

  get isEnded(): boolean {
    return this.ending.signal.aborted
  }

  /** Asks for what no notice has told of. */
  private async checkTask(): Promise<void> {
    while (!this.isEnded) {
      try {
        await this.pause(CHECK_MS, this.ending.signal)
      } catch {
        return // ended
      }
      if (Date.now() - this.lastNotice <= CHECK_MS) continue
      for (const module of this.allModules)
        if (!this.settled.has(module) && !this.polls.has(module)) void this.execAIGCTASK(module)
    }
  }

  /** Replaces a question after the same module that waits. */
  private async execAIGCTASK(module: string): Promise<void> {
    this.polls.get(module)?.abort()
    const poll = new AbortController()
    this.polls.set(module, poll)
    const what = `reqId:${this.reqId},module:${module},noteId:${this.noteId}`
    const ask = async () => (await this.api.getAIGCTask(this.reqId, module)).data
    try {
      const answer = await pollCloudTask(what, ask, poll.signal, this.pause)
      // the answer of a gateway has no code: the next check asks again
      if (!answer || answer.code !== undefined) await this.settle(module, answer, what)
    } catch (error) {
      if (!poll.signal.aborted) LOG_ERR('[aigc] the result could not be asked for', what, error)
    } finally {
      if (this.polls.get(module) === poll) this.polls.delete(module)
    }
  }

  private async settle(module: string, answer: CloudAnswer | undefined, what: string): Promise<void> {
    if (answer?.code === TASK_UNKNOWN) LOG_ERR(`任务不存在${what}`)
    else if (answer && answer.code !== 200) LOG_ERR(`getTask失败的参数${what}`)
    this.settled.set(module, answer?.code === 200 ? fieldsOf(answer.data)['data'] : undefined)
    if (this.isEnded || this.settled.size < this.allModules.length) return
    this.destroy()
    await orFail(this.noteId, '会议纪要转小笔记失败', () => this.createRichNote())
  }

  private async createRichNote(): Promise<void> {
    const results: ModuleResults = Object.fromEntries(this.settled)
    if (!hasSummary(results)) throw new Error('no module has a result')
    const { record } = await sourceOf(this.noteId)
    const model = await textNoteFor(record, NOTE_SOURCE.MEETING_EXTRACT, this.mceStyle)
    writeSummary(model.richNote, results)
    await storeTextNote(model, this.noteId, NOTE_SOURCE.MEETING_EXTRACT)
  }
}
