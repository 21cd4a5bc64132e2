import rendererConfig from '../../base/config.ts'
import { cloudHttpClient } from '../shared/clients/cloud_http_client.ts'
import { filePortApi } from '../shared/clients/file_port_api.ts'
import { webapi } from '../shared/clients/web_api.ts'

const { post } = cloudHttpClient
const { FILE, IMAGE } = rendererConfig

export type CloudId = string | number

/** A file or folder as the cloud lists it. */
export interface CloudFile {
  readonly fileId: CloudId
  readonly fileName: string
  /** "dir", "office", "ebook" or "image" */
  readonly fileType: string
  /** "dir", "word", "pdf" …: chooses the icon and the type's text. */
  readonly docType?: string
  readonly fileExt?: string
  readonly fileSize?: number
  readonly updateTime?: number
  /** The day of it. */
  readonly updateDate?: string
  /** The folder itself, or the one around a file. */
  readonly dirId?: CloudId
  readonly dirName?: string
  readonly url?: string
  readonly fileUrl?: string
  readonly objectName?: string
  readonly thumbnail?: string
}

export interface CloudFolder {
  readonly dirId: CloudId
  readonly dirName: string
  readonly parentId: CloudId
}

/** Lists of ids travel as JSON text. */
export const fileCloudApi = {
  getDocList: async (
    userId: string,
    type: string,
    docType: string,
    name: string,
    orderField: string,
    orderType: string,
    page: number,
    limit: number,
  ) => post(FILE.getDocList, { userId, type, docType, name, orderField, orderType, page, limit }),
  addDoc: filePortApi.addDoc,
  delDoc: async (userId: string, ids: string) => post(FILE.delDoc, { userId, ids }),
  getCloudFileList: webapi.getCloudFileList<{ list?: CloudFile[]; total?: number } | undefined>,
  saveDocDir: async (userId: string, dirName: string, dirId: CloudId) =>
    post<Partial<Record<'dirId' | 'tempId' | 'localId', CloudId>> | undefined>(FILE.saveDocDir, {
      userId,
      dirName,
      dirId,
    }),
  deleteDirFile: async (userId: string, dirList: string, docList: string, ebookList: string, picList: string) =>
    post(FILE.deleteDirFile, { userId, dirList, docList, ebookList, picList }),
  getDocDirList: async (userId: string) => post<CloudFolder[] | undefined>(FILE.getDocDirList, { userId }),
  moveDocDir: async (userId: string, dirId: CloudId, fileIds: string) =>
    post(FILE.moveDocDir, { userId, dirId, fileIds }),
  updateDirFile: async (userId: string, type: string, fileId: CloudId, fileName: string) =>
    post(FILE.updateDirFile, { userId, type, fileId, fileName }),
}

/** A picture as the drive's own list of pictures names it. */
interface CloudPicture {
  readonly id: CloudId
  readonly picName: string
  readonly url: string
  readonly thumbnail: string
  readonly size?: number
}

export const imageCloudApi = {
  getPicList: async (userId: string, page = 0, limit = 9999) =>
    post<{ list?: CloudPicture[] } | undefined>(IMAGE.getPicList, { userId, page, limit }),
  addPic: filePortApi.addPic,
  delPic: async (userId: string, ids: string) => post(IMAGE.delPic, { userId, ids }),
}
