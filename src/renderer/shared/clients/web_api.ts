import rendererConfig from '../../../base/config.ts'
import { type CloudReply, cloudHttpClient, isCloudSuccess } from './cloud_http_client.ts'

const { post } = cloudHttpClient
const { FILE, URL_COMMON, URL_NOTE, URL_SETTINGS, URL_USER } = rendererConfig

interface AigcFeedback {
  userId: string
  sid: string
  score: number
  source?: string
  noteId: string
  deviceVersion: string
}

/** The cloud's calls around files: storing, listing, recognising and summarising them. Also its clock, and consents. */
export const webapi = {
  /** The address for one PUT of the object. */
  getUploadUrl: async (
    userId: string,
    dir: string,
    objectName: string,
    size: number,
    increment = 0,
    expiration = 86400,
  ) => {
    const fields = { userId, dir, objectName, size, expiration, increment }
    const reply = await post<{ url: string }>(URL_COMMON.get_upload_url, fields)
    return secured(URL_COMMON.get_upload_url, reply, (data) => ({ ...data, url: toHttps(data.url) }))
  },
  getDowloadUrl: async (userId: string, dir: string, objectName: string, increment = 0, expiration = 86400) => {
    const fields = { userId, dir, objectName: normalizeObjectName(objectName, dir), expiration, increment }
    const reply = await post<{ code: boolean; url: string[] }>(URL_COMMON.get_download_url, fields)
    return secured(URL_COMMON.get_download_url, reply, (data) => ({ ...data, url: data.url?.map(toHttps) }))
  },
  setObjectPublic: async (userId: string, dir: string, objectName: string) =>
    post(URL_COMMON.set_object_public, { userId, dir, objectName }),
  getServerTime: async (userId: string) => post<number>(URL_COMMON.get_server_time, { userId }),
  getCloudFileList: async <T = unknown>(
    userId: string,
    page: number,
    limit: number,
    type: string | number,
    dirId: string | number,
    name: string,
    sortField: string,
    sortType: string,
  ) => post<T>(FILE.getCloudFileList, { userId, page, limit, type, dirId, name, sortField, sortType }),
  getOcrResult: async (imageBase64: string, userId: string, appKey = 'gad-tn') =>
    post(URL_COMMON.getOcrResult, { imageBase64, userId, appKey }),
  getModuleByNoteId: async (noteId: string, userId: string) => post(URL_NOTE.getModuleByNoteId, { noteId, userId }),
  getNoteIdByLocalId: async (userId: string, localId: string) =>
    post<string>(URL_NOTE.getNoteIdByLocalId, { userId, localId }),
  getAIGCTask: async (reqId: string, module: string) => post(URL_NOTE.getAIGCTask, { reqId, module }),
  getNoteAigc: async (noteId: string) => post(URL_NOTE.getNoteAigc, { noteId }),
  getAigcFeedback: async (userId: string, sid: string) =>
    post<{ score: number } | null>(URL_NOTE.getAigcFeedback, { userId, sid }),
  aigcFeedback: async ({ userId, sid, score, source = 'summary', noteId, deviceVersion }: AigcFeedback) =>
    post<{ score?: number } | null>(URL_NOTE.aigcFeedback, { userId, sid, score, source, noteId, deviceVersion }),
  getAgreeProtocols: async (userId: string) => post(URL_SETTINGS.getAgreeProtocols, { userId }),
  agreeProtocol: async (userId: string, module: string, url: string, version: string) =>
    post(URL_SETTINGS.agreeProtocol, { userId, module, url, sn: '', version }),
  getAidePrompt: async (type = 'write_text') => post(URL_NOTE.getAidePrompt, { type }),
  getUserDetail: async (userId: string) =>
    post<{ detail: { userName: string; userPhoto: string; loginMobile?: string } }>(URL_USER.getUserDetail, { userId }),
}

/** The bare name of an object: notes store it quoted, escaped or with the folder that it lies in. */
export function normalizeObjectName(name: unknown, dir: unknown): string {
  let text = trimmed(name)
  for (let round = 0; round < 3; round++) {
    const stripped = text
      .replace(/^\\+/, '')
      .replace(/\\+"/g, '"')
      .trim()
      .replace(/^["']+|["']+$/g, '')
      .trim()
    if (stripped === text) break
    text = stripped
  }
  const folder = trimmed(dir).replace(/\/+$/, '')
  const prefixes = [...(folder ? [`${folder}/`] : []), 'attachment/', 'image/', 'images/']
  const prefix = prefixes.find((one) => text.startsWith(one)) ?? ''
  return text.slice(prefix.length)
}

const trimmed = (value: unknown): string =>
  value === undefined || value === null ? '' : String(value as string).trim()

const toHttps = (url: string): string => url?.replace('http://', 'https://')

/** A cloud that speaks https hands out its storage's addresses as http. */
function secured<T>(endpoint: string, reply: CloudReply<T>, change: (data: T) => T): CloudReply<T> {
  if (!endpoint.startsWith('https://') || !isCloudSuccess(reply) || !reply.data.data) return reply
  return { ...reply, data: { ...reply.data, data: change(reply.data.data) } }
}
