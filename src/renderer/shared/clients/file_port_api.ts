import rendererConfig from '../../../base/config.ts'
import { cloudHttpClient } from './cloud_http_client.ts'

const { post } = cloudHttpClient
const { FILE, IMAGE, URL_GT, URL_USER } = rendererConfig

type Id = string | number

/** The file station: files that another device has sent here. */
export const filePortApi = {
  deleteFilePort: async (fileId: Id) => post(URL_GT.deleteFilePort, { fileId }),
  deleteFilePortList: async (fileIdList: string, userId: string) =>
    post(URL_GT.deleteFilePortList, { fileIdList, userId }),
  saveFilePortSetting: async (userId: string, fileportExpire: Id) =>
    post(URL_USER.saveFilePortSetting, { userId, fileportExpire }),
  getUserSettings: async (userId: string) => post(URL_USER.getUserSettings, { userId }),
  clearFilePort: async (userId: string) => post(URL_GT.clearFilePort, { userId }),
  getFilePortList: async <T = unknown>(
    userId: string,
    page: number,
    pageSize: number,
    beginTime: number,
    options?: { timeoutMs: number },
  ) => post<T | undefined>(URL_GT.getFilePortList, { userId, page, pageSize, beginTime }, options),
  getFilePortDetail: async <T = unknown>(fileId: Id) => post<T | undefined>(URL_GT.getFilePortDetail, { fileId }),
  saveFilePort: async <T = unknown>(
    fileId: Id,
    userId: string,
    sn: string,
    name: string,
    size: number,
    source: Id,
    serviceIdentifier: string,
    params: string,
  ) => post<T | undefined>(URL_GT.saveFilePort, { fileId, userId, sn, name, size, source, serviceIdentifier, params }),
  addPic: async (userId: string, pic: string, dirId: Id, checkFileExist: unknown) =>
    post(IMAGE.addPic, { userId, pic, dirId, checkFileExist }),
  addDoc: async (userId: string, doc: string, dirId: Id, checkFileExist: unknown) =>
    post(FILE.addDoc, { userId, doc, dirId, checkFileExist }),
}
