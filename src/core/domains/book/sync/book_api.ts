import config from '../../../../base/config.ts'
import type { BookFolderRecord, BookNoteRecord, BookRecord } from '../../../../base/model/book_model.ts'
import type { CloudResponse } from '../../../platform/http/cloud_answer.ts'
import { onlyChangedRecords, onlyRecord, onlyRecords } from '../../../platform/http/only_records.ts'
import { type CloudClient, cloudClient } from '../../../platform/http/core_http_client.ts'
import type { UploadResult } from '../../../platform/http/webapi.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

type Answer<T = unknown> = Promise<CloudResponse<T>>

interface NotesUpload {
  readonly userId: string
  readonly bookCloudId: string
  readonly bookSource: number
  readonly extension: string
  readonly file: string
}

const URL = config.BOOK

/** The cloud's bookshelf. */
class BookAPI {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  /** Removed books too. */
  getBookList(userId: string, syncTime: number): Answer<BookRecord[]> {
    return onlyChangedRecords(this.client.post(URL.getBookList, { userId, syncTime, showOffice: 1 }), 'cloudId')
  }

  saveBook(book: BookRecord): Answer<Partial<BookRecord>> {
    const { bookReadInfo: info, userId } = book
    const bookReadInfo = typeof info === 'object' ? JSON.stringify(info) : info
    const fields = { userId, bookFile: JSON.stringify({ ...book, bookReadInfo }) }
    return onlyRecord(this.client.post(URL.saveBook, fields), 'cloudId')
  }

  /** All live folders. */
  getBookGroupList(userId: string): Answer<BookFolderRecord[]> {
    return onlyRecords(this.client.post(URL.getBookGroupList, { userId, syncTime: 0, showOffice: '1' }), 'cloudId')
  }

  saveBookGroupList(userId: string, folders: readonly BookFolderRecord[]): Answer<BookFolderRecord[]> {
    return onlyRecords(
      this.client.post(URL.saveBookGroupList, { userId, bookGroupList: JSON.stringify(folders) }),
      'cloudId',
    )
  }

  getBookNoteCount(userId: string, bookCloudId: string, syncTime = 0): Answer<{ pages?: number }> {
    return onlyRecord(this.client.post(URL.getBookNoteCount, { userId, bookCloudId, syncTime }), 'pages')
  }

  /** `page` counts from 1. */
  getBookNoteList(
    userId: string,
    bookCloudId: string,
    syncTime: number,
    page: number,
  ): Answer<{ list?: BookNoteRecord[] }> {
    return onlyRecords(this.client.post(URL.getBookNoteList, { userId, bookCloudId, syncTime, page }), 'noteCloudId')
  }

  getBookNoteDetail(userId: string, bookCloudId: string, noteCloudId: string): Answer<BookNoteRecord> {
    return onlyRecord(this.client.post(URL.getBookNoteDetail, { userId, bookCloudId, noteCloudId }), 'noteCloudId')
  }

  saveBookNote(note: BookNoteRecord): Answer<Partial<BookNoteRecord>> {
    const fields = { ...note, cloudFileUrls: JSON.stringify(note.cloudFileUrls ?? []) }
    return onlyRecord(this.client.post(URL.saveBookNote, fields), 'noteCloudId')
  }

  saveBookList(userId: string, list: readonly BookRecord[]): Answer {
    return this.client.post(URL.saveBookList, { userId, bookInfoList: JSON.stringify(list) })
  }

  saveBookGroup(folder: BookFolderRecord): Answer {
    return this.client.post(URL.saveBookGroup, { bookGroup: JSON.stringify(folder) })
  }

  async uploadNoteFile(params: NotesUpload): Promise<UploadResult<NotesUpload>> {
    try {
      const fields = { ...params, sn: UserContext.getInstance().sn, file: { path: params.file } }
      const answer = await this.client.requestData(URL.uploadBookNote, fields)
      if (answer.code === 0) return { code: 0, response: answer.response, params }
    } catch (error) {
      LOG_ERR('[book_sync] notes not uploaded', params.bookCloudId, error)
    }
    return { code: -1 }
  }
}

export const bookAPI = new BookAPI()
