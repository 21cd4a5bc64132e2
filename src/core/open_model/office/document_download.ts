import { mkdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { bookLocalFileName } from '../../../base/book_file_name.ts'
import { Constants } from '../../../base/constants.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import { bareName } from '../../../base/outside_names.ts'
import { bookFolder } from '../../domains/book/repo/book_paths.ts'
import { BookService } from '../../domains/book/service/book_service.ts'
import { replaceFile } from '../../platform/http/file_transfer.ts'
import { webApi } from '../../platform/http/webapi.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'

/** Callers give up after two minutes without an answer. */
const LONGEST_WAIT_MS = 90_000
const IDLE_TIMEOUT_MS = 60_000
/** A page may be fetching the same file: both replace it only when they have all of it. */
const SUFFIX = '.reading'

/** Fetches documents whose files only the cloud has. */
export class DocumentDownloads {
  private readonly books = BookService.getInstance()
  private readonly running = new Map<string, Promise<void>>()
  private readonly longestWaitMs: number

  constructor(longestWaitMs = LONGEST_WAIT_MS) {
    this.longestWaitMs = longestWaitMs
  }

  /** Fulfilled when the file is here. What takes longer goes on without the caller. */
  async fetch(document: BookRecord): Promise<void> {
    const download = this.running.get(document.localId) ?? this.begin(document)
    const timeout = Promise.withResolvers<'late'>()
    const timer = setTimeout(() => timeout.resolve('late'), this.longestWaitMs)
    try {
      if ((await Promise.race([download, timeout.promise])) === 'late')
        throw new Error('Office 文档尚未下载完成，请等待下载进度结束后再读取')
    } finally {
      clearTimeout(timer)
    }
  }

  private begin(document: BookRecord): Promise<void> {
    const { localId } = document
    const download = this.run(document).finally(() => this.running.delete(localId))
    // who no longer waits hears of a failure with the next request, which tries again
    download.catch(() => {})
    this.running.set(localId, download)
    return download
  }

  private async run(document: BookRecord): Promise<void> {
    const { localId, name, extension, fileUrl, objectName = '' } = document
    const object = fileUrl || objectName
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
      throw new Error('Office 文档没有下载成功，请检查网络后再读取', { cause: error })
    }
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
