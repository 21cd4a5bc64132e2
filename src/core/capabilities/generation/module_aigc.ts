import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { removeLeftover, writeWholeFile } from '../../../base/node/whole_file.ts'
import { RecordNoteService } from '../../domains/note/service/record_note_service.ts'
import { type AIGCApi, aigcApi } from '../../platform/aigc/aigc_api.ts'
import type { CloudAnswer } from '../../platform/http/cloud_answer.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { abortableWait, pollCloudTask, TASK_RUNNING, TASK_UNKNOWN } from './cloud_task.ts'
import { resourcePath } from './note_resources.ts'

/** When no notice has come by then, the task asks by itself. */
const NOTICE_MS = 30_000

/** One generated part of a recording's summary: the overview of its chapters. Ended, it neither tells nor stores. */
export class ModuleAigc {
  private readonly noteId: string
  private module: string
  private readonly api: AIGCApi
  private readonly pause: typeof abortableWait
  private readonly ending = new AbortController()
  /** Ends the wait for the next question; a notice asks at once. */
  private polling = new AbortController()
  private reqId = ''

  constructor(noteId: string, module: string, api = aigcApi, pause = abortableWait) {
    this.noteId = noteId
    this.module = module
    this.api = api
    this.pause = pause
  }

  /** Starts the task, or joins the one that runs in the cloud. Without `force` an existing result is taken. */
  async getModuleTaskByNoteId(content: string, cid: string, force = false): Promise<void> {
    const { noteId, module } = this
    const { userId } = UserContext.getInstance()
    const answer = await this.api.getModuleTaskByNoteId({ userId, noteId, module })
    if (this.isEnded) return
    if (answer.code !== 0) return this.fail()
    const { code, data } = answer.data
    const { quickLook, reqId } = fieldsOf(data)
    if (code === TASK_RUNNING) {
      this.reqId = String(reqId as string)
      await this.execAIGCTASK()
    } else if (code === 200 && quickLook && !force) await this.success(quickLook)
    else await this.createAIGC(content, cid)
  }

  /** The cloud says that it has finished something for this note. */
  notice(reqId: string, module: string): void {
    if (this.isEnded) return
    this.reqId = reqId
    this.module = module
    void this.execAIGCTASK()
  }

  destroy(): void {
    if (this.isEnded) return
    this.ending.abort()
    this.polling.abort()
    LOG_INF('销毁会议纪要定时器 noteId:', this.noteId)
  }

  private get isEnded(): boolean {
    return this.ending.signal.aborted
  }

  private async createAIGC(content: string, cid: string): Promise<void> {
    const { noteId, module } = this
    const { userId } = UserContext.getInstance()
    const file = resourcePath(noteId, 'aigc_content_temp.json')
    await writeWholeFile(file, content)
    const answer = await this.api
      .generateNoteAigcByModule({ file, cid, userId, noteId, module, type: 2 })
      .finally(() => removeLeftover(file))
    if (this.isEnded) return
    const { code, data } = fieldsOf(answer.code === 0 ? answer.data : undefined)
    if (code !== 200) return this.fail()
    this.reqId = String(fieldsOf(data)['id'] as string)
    const { signal } = this.polling
    await this.pause(NOTICE_MS, signal).then(() => this.execAIGCTASK(), ignoreAbort)
  }

  /** Replaces a question that waits. */
  private async execAIGCTASK(): Promise<void> {
    this.polling.abort()
    const polling = new AbortController()
    this.polling = polling
    const { reqId, module, noteId } = this
    const what = `reqId:${reqId},module:${module},noteId:${noteId}`
    const ask = async () => (await this.api.getNoteModuleTask(reqId, module)).data
    let answer: CloudAnswer | undefined
    try {
      answer = await pollCloudTask(what, ask, polling.signal, this.pause)
    } catch (error) {
      if (polling.signal.aborted) return
      LOG_ERR('[aigc] the result could not be asked for', what, error)
      return this.fail()
    }
    if (answer?.code === 200) {
      this.destroy()
      const { quickLook } = fieldsOf(answer.data)
      return quickLook ? this.success(quickLook) : this.fail()
    }
    if (answer?.code === TASK_UNKNOWN) LOG_ERR(`任务不存在${what}`)
    else if (answer) LOG_ERR(`getTask失败的参数${what}`)
    this.fail()
  }

  private async success(quickLook: unknown): Promise<void> {
    try {
      await RecordNoteService.getInstance().updateNoteQuickLook(this.noteId, this.reqId, quickLook)
    } catch (error) {
      LOG_ERR('[aigc] the overview was not stored', this.noteId, error)
      return this.fail()
    }
    ipcServer.send('aimodule_success', { noteId: this.noteId, data: quickLook, msg: '完成' })
  }

  private fail(): void {
    ipcServer.send('aimodule_failure', { noteId: this.noteId, msg: '记录章节速览转小笔记' })
  }
}

function ignoreAbort(error: unknown): void {
  if (!(error instanceof Error && error.name === 'AbortError')) throw error
}
