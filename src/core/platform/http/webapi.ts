import { stat } from 'node:fs/promises'
import config from '../../../base/config.ts'
import { logLine } from '../logging/core_log.ts'
import type { CloudResponse } from './cloud_answer.ts'
import { type CloudClient, cloudClient } from './core_http_client.ts'
import { putFile } from './file_transfer.ts'

const DAY_S = 86_400

/** One object of a user's storage. */
interface CloudObject {
  readonly userId: string
  readonly dir: string
  readonly objectName: string
  /** 1 for an object that is kept in parts, as growing recordings are. */
  readonly increment?: number
  /** How long the address holds, in seconds. */
  readonly expiration?: number
}

/** `params` is what the caller gave. */
export type UploadResult<P, D = never> =
  | { readonly code: 0; readonly response: string; readonly params: P; readonly data?: D }
  | { readonly code: -1 }

/** The object store: addresses that open one object for a while, and the upload to such an address. */
export class WebApi {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  getNoteModuleTask(reqId: string, module: string): Promise<CloudResponse<{ quickLook?: unknown }>> {
    return this.client.post(config.URL_NOTE.getNoteModuleTask, { reqId, module })
  }

  getUploadUrl(object: CloudObject & { readonly size: number }): Promise<CloudResponse<{ url?: string }>> {
    const { userId, dir, objectName, size, increment = 0, expiration = DAY_S } = object
    const fields = { userId, dir, objectName, size, expiration, increment }
    return this.client.post(config.URL_COMMON.get_upload_url, fields)
  }

  /** `data.code` tells whether there is such an object. */
  async getDowloadUrl(object: CloudObject): Promise<CloudResponse<{ code?: boolean; url?: string[] }>> {
    const { userId, dir, objectName, increment = 0, expiration = DAY_S } = object
    const address = config.URL_COMMON.get_download_url
    const fields = { userId, dir, objectName, expiration, increment }
    const response = await this.client.post<{ code?: boolean; url?: string[] }>(address, fields)
    const { data } = response.data
    if (!address.startsWith('https://') || !Array.isArray(data?.url)) return response
    const url = data.url.map((one) => one.replace(/^http:\/\//, 'https://'))
    return { ...response, data: { ...response.data, data: { ...data, url } } }
  }

  /** Never fails; anything but a success of the store is code -1. */
  async uploadFile<P extends { readonly file: string; readonly url: string }>(params: P): Promise<UploadResult<P>> {
    try {
      if (!(await stat(params.file).catch(() => undefined))) return { code: -1 }
      const { status, text } = await putFile(params.url, params.file)
      if (status >= 200 && status < 300) return { code: 0, response: text, params }
      logLine('network', 'error', `uploadFile ${params.url} ${status}`)
    } catch (error) {
      logLine('network', 'error', `uploadFile ${params.url} ${String(error)}`)
    }
    return { code: -1 }
  }
}

export const webApi = new WebApi()
