import config from '../../../base/config.ts'
import { LOG_INF, logLine } from '../logging/core_log.ts'
import type { CloudAnswer, CloudResponse } from '../http/cloud_answer.ts'
import { type CloudClient, cloudClient } from '../http/core_http_client.ts'
import type { UploadFields } from '../http/multipart.ts'
import type { UploadResult } from '../http/webapi.ts'

interface NoteOfUser {
  readonly userId: string
  readonly noteId: string
}

interface Generation extends NoteOfUser {
  /** The path of the text to work on. */
  readonly file: string
  readonly cid: string
}

interface SharedSummary extends NoteOfUser {
  readonly filepath: string
  readonly noteName: string
  readonly deviceVersion: string
  readonly timeLimit: string | number
  readonly needCode: string | number
  readonly modules: string
  readonly createTime: number
}

/** Summaries, recognition and other work that the cloud does on a note. Uploads never fail; they answer code -1. */
export class AIGCApi {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  getOcrResult(imageBase64: string, userId: string, appKey: string = config.APP.APP_KEY): Promise<CloudResponse> {
    return this.client.post(config.URL_COMMON.getOcrResult, { imageBase64, userId, appKey })
  }

  getAIGCTask(reqId: string, module: string): Promise<CloudResponse<{ data?: unknown }>> {
    return this.client.post(config.URL_NOTE.getAIGCTask, { reqId, module })
  }

  /** Code 601001 while the task runs, 601003 when there is none. */
  getNoteModuleTask(reqId: string, module: string): Promise<CloudResponse<{ quickLook?: unknown }>> {
    return this.client.post(config.URL_NOTE.getNoteModuleTask, { reqId, module })
  }

  /** `pages` are page indexes joined by ","; status 0 is running, 1 done. */
  ocrMixNote(
    noteId: string,
    userId: string,
    pages: string,
    ocrLanguage: string,
  ): Promise<CloudResponse<{ ocrId?: string; status?: number }>> {
    return this.client.post(config.URL_NOTE.ocrMixNote, { noteId, userId, pages, ocrLanguage })
  }

  getOcrMixNoteResult(
    noteId: string,
    userId: string,
    ocrId: string,
  ): Promise<CloudResponse<{ status?: number; list?: unknown[] }>> {
    return this.client.post(config.URL_NOTE.getOcrMixNoteResult, { noteId, userId, ocrId })
  }

  async getModuleTaskByNoteId<P extends NoteOfUser & { readonly module: string }>(
    params: P,
  ): Promise<{ code: 0; params: P; data: CloudAnswer } | { code: -1 }> {
    const { userId, noteId, module } = params
    try {
      const { data } = await this.client.post(config.URL_NOTE.getModuleTaskByNoteId, { userId, noteId, module })
      return { code: 0, params, data }
    } catch (error) {
      logLine('network', 'error', `单个模块内容生成失败-- ${String(error)}`)
      return { code: -1 }
    }
  }

  async generateAigcPc<P extends Generation>(params: P): Promise<UploadResult<P, unknown>> {
    const { file, cid, userId, noteId } = params
    const result = await this.upload(
      config.URL_NOTE.generateAigcPc,
      { file: { path: file }, cid, userId, noteId },
      params,
    )
    LOG_INF('[aigc] generateAigcPc', { noteId, code: result.code })
    return result
  }

  generateNoteAigcByModule<P extends Generation & { readonly module: string; readonly type?: number }>(
    params: P,
  ): Promise<UploadResult<P, unknown>> {
    const { file, cid, userId, noteId, module, type = 2 } = params
    const fields = { file: { path: file }, cid, userId, noteId, module, type }
    return this.upload(config.URL_NOTE.generateNoteAigcByModule, fields, params)
  }

  async synNoteAigc<P extends NoteOfUser & { readonly filepath: string; readonly createTime: number }>(
    params: P,
  ): Promise<UploadResult<P>> {
    const { filepath, userId, noteId, createTime } = params
    const fields = { file: { path: filepath }, userId, noteId, createTime, updateTime: Date.now() }
    const result = await this.upload(config.URL_NOTE.synNoteAigc, fields, params)
    LOG_INF('[aigc] synNoteAigc', { noteId, code: result.code })
    return withoutData(result)
  }

  async shareAigcPc<P extends SharedSummary>(params: P): Promise<UploadResult<P>> {
    const { filepath, noteName, userId, noteId, deviceVersion, timeLimit, needCode, modules, createTime } = params
    const result = await this.upload(
      config.URL_NOTE.shareAigc,
      { file: { path: filepath }, noteName, userId, noteId, deviceVersion, timeLimit, needCode, modules, createTime },
      params,
    )
    LOG_INF('[aigc] shareAigcPc', { noteId, code: result.code })
    return withoutData(result)
  }

  private async upload<P>(url: string, fields: UploadFields, params: P): Promise<UploadResult<P, unknown>> {
    const answer = await this.client.requestData(url, fields)
    logLine('network', 'info', `[aigc] upload ${url} code=${answer.code}`)
    return answer.code === 0 ? { code: 0, response: answer.response, params, data: answer.data } : { code: -1 }
  }
}

export const aigcApi = new AIGCApi()

const withoutData = <P>(result: UploadResult<P, unknown>): UploadResult<P> =>
  result.code === 0 ? { code: 0, response: result.response, params: result.params } : result
