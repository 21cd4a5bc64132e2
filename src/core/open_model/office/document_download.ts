import { mkdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { bookLocalFileName } from '../../../base/book_file_name.ts'
import { Constants } from '../../../base/constants.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import { DOCUMENT_ON_ITS_WAY } from '../../../base/open_model_routes.ts'
import { bareName } from '../../../base/outside_names.ts'
import { bookFolder } from '../../domains/book/repo/book_paths.ts'
import { BookService } from '../../domains/book/service/book_service.ts'
import { replaceFile } from '../../platform/http/file_transfer.ts'
import { webApi } from '../../platform/http/webapi.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'

const IDLE_TIMEOUT_MS = 60_000
/** A page may be fetching the same file: both replace it only when they have all of it. */
const SUFFIX = '.reading'

/** Fetches documents whose files only the cloud has. */
export class DocumentDownloads {
  private readonly books = BookService.getInstance()
  private readonly running = new Set<string>()
  private readonly failures = new Map<string, Error>()

  /** Fetches the document in the background. Answers why it can't be read: the last attempt may have failed. */
  start(document: BookRecord): Error {
    const { localId } = document
    const failure = this.failures.get(localId)
    this.failures.delete(localId)
    if (!this.running.has(localId)) void this.run(document)
    return failure ?? new Error(DOCUMENT_ON_ITS_WAY)
  }

  private async run(document: BookRecord): Promise<void> {
    const { localId, name, extension, fileUrl, objectName = '' } = document
    const object = fileUrl || objectName
    this.running.add(localId)
    try {
      const url = await addressOf(object, extension)
      const folder = bookFolder(UserContext.getInstance().booksPath, localId)
      const fileLocalPath = join(folder, bareName(bookLocalFileName(name, object, extension)))
      await mkdir(folder, { recursive: true })
      await replaceFile(url, fileLocalPath, SUFFIX, { idleTimeoutMs: IDLE_TIMEOUT_MS })
      const localFileTime = Math.floor((await stat(fileLocalPath)).mtimeMs)
      const here = { mode: FileMode.Download, transferStatus: BookStatus.Success, localProgress: 100 }
      await this.books.updateById(localId, { ...here, fileLocalPath, localFileTime, localEdit: '0' })
    } catch (error) {
      LOG_ERR(`[open-model-office] document not fetched localId=${localId}`, error)
      this.failures.set(localId, new Error('Office 文档没有下载成功，请检查网络后再读取'))
    }
    this.running.delete(localId)
  }
}

async function addressOf(objectName: string, extension: string): Promise<string> {
  const isPicture = Constants.imgReg.some((one) => one === extension.toLowerCase())
  const { userId } = UserContext.getInstance()
  const { data: answer } = await webApi.getDowloadUrl({ userId, dir: isPicture ? 'image' : 'attachment', objectName })
  const [url] = answer.data?.url ?? []
  if (answer.data?.code !== true || !url) throw new Error(`the cloud has no such object, code ${String(answer.code)}`)
  return url
}
