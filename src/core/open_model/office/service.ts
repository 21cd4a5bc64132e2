import { readFile, stat } from 'node:fs/promises'
import { type BookFolderRecord, type BookRecord, FolderSourceFrom } from '../../../base/model/book_model.ts'
import { OPEN_MODEL_OFFICE_ROUTES, type OpenModelHealth } from '../../../base/open_model_routes.ts'
import { emitBookChanged } from '../../domains/book/events/book_changed.ts'
import { BookDirService } from '../../domains/book/service/book_dir_service.ts'
import { BookService } from '../../domains/book/service/book_service.ts'
import { SyncManager } from '../../domains/sync/sync_manager.ts'
import { LOG_WRN } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { accepted } from '../handler.ts'
import { capabilitiesOf, featureHealth } from '../health.ts'
import { DocumentDownloads } from './document_download.ts'
import {
  OFFICE_ROOT_ALIAS_ID,
  OFFICE_ROOT_ID,
  folderTree,
  isChildFolder,
  isFileHere,
  isFiledIn,
  isInOffice,
  toDocumentNode,
  toFolderNode,
} from './nodes.ts'

const TEXT_EXTENSIONS = new Set(['txt', 'md', 'csv', 'json', 'xml', 'html', 'js', 'ts', 'css'])
const MAX_TEXT_BYTES = 10 * 1024 * 1024

/** The office side of the shelf. A change is answered when it is stored; its push goes on after that. */
export class OpenModelOfficeService {
  private static instance?: OpenModelOfficeService

  static getInstance(): OpenModelOfficeService {
    return (this.instance ??= new OpenModelOfficeService())
  }

  private readonly books = BookService.getInstance()
  private readonly dirs = BookDirService.getInstance()
  private readonly downloads = new DocumentDownloads()

  getHealth(): OpenModelHealth {
    const capabilities = capabilitiesOf(OPEN_MODEL_OFFICE_ROUTES)
    return featureHealth('office', capabilities, capabilities.slice(0, 2))
  }

  /** The root lists everything, at any depth. */
  list(parentId = '', keyword = '') {
    const parent = this.parentFolder(parentId)
    const isWanted = ({ name }: { name: string }) => name.toLowerCase().includes(keyword.trim().toLowerCase())
    const folders = this.folders().filter((folder) => !parent || isChildFolder(folder, parent))
    const documents = this.documents().filter((document) => !parent || isFiledIn(document, parent))
    return {
      folders: folders.map(toFolderNode).filter(isWanted),
      documents: documents.map(toDocumentNode).filter(isWanted),
    }
  }

  /** Text comes with the answer; any other file the caller reads at `localPath`. Fetches what only the cloud has. */
  async readDocument(localId: string) {
    const document = this.document(localId)
    if (!isFileHere(document)) throw this.downloads.start(document)
    const node = toDocumentNode(document)
    if (!node.localPath) throw new Error('Office 文档的文件不在本机')
    const isText = TEXT_EXTENSIONS.has(node.extension.toLowerCase().replace(/^\./, ''))
    if (!isText || (await stat(node.localPath)).size > MAX_TEXT_BYTES) return { ...node, contentType: 'file' }
    return { ...node, contentType: 'text', content: await readFile(node.localPath, 'utf8') }
  }

  async renameDocument(id: string, name: string) {
    const { localId } = this.document(id)
    if (!name.trim()) throw new Error('文档名称不能为空')
    await this.books.updateById(localId, { name: name.trim(), lastModified: Date.now() })
    return this.pushedDocument(localId, '同步 Office 文档重命名失败')
  }

  async moveDocument(id: string, parentId: string) {
    const { localId } = this.document(id)
    await this.books.updateDirId(localId, this.parentFolder(parentId)?.localId ?? OFFICE_ROOT_ALIAS_ID)
    return this.pushedDocument(localId, '同步 Office 文档移动失败')
  }

  async deleteDocument(id: string): Promise<true> {
    const { localId } = this.document(id)
    await this.books.remove(localId)
    // The command-line daemon answers this event with a push of the book.
    if (UserContext.getInstance().sessionScope === 'cli')
      emitBookChanged({ localId, kind: 'deleted', source: 'open-model-office' })
    else pushFolders('同步 Office 文档删除失败')
    return true
  }

  async createFolder(name: string, parentId: string) {
    const parent = this.parentFolder(parentId)?.localId ?? OFFICE_ROOT_ID
    const folder = accepted(await this.dirs.createLocalDir(name.trim(), FolderSourceFrom.Office, parent))
    pushFolders('同步 Office 文件夹创建失败')
    return toFolderNode(folder)
  }

  async renameFolder(id: string, name: string) {
    accepted(await this.dirs.renameByDirId(this.folder(id).localId, name.trim()))
    pushFolders('同步 Office 文件夹重命名失败')
    return toFolderNode(this.folder(id))
  }

  async moveFolder(id: string, parentId: string) {
    const [folder, target] = [this.folder(id), this.parentFolder(parentId)]
    if (folderTree(this.folders(), folder).some(({ localId }) => localId === target?.localId))
      throw new Error('Office 文件夹不能移动到自身')
    // Shelf and cloud nest by cloud id; the folder push replaces a local id once the target has its cloud id.
    await this.dirs.updatePid(folder.localId, target ? target.cloudId || target.localId : OFFICE_ROOT_ID)
    pushFolders('同步 Office 文件夹移动失败')
    return toFolderNode(this.folder(id))
  }

  /** With everything in it, the deepest folders first: cut off in the middle, nothing is left without its parent. */
  async deleteFolder(id: string): Promise<true> {
    for (const folder of folderTree(this.folders(), this.folder(id)).toReversed()) {
      const documents = this.documents().filter((document) => isFiledIn(document, folder))
      if (documents.length) await this.books.remove(documents.map(({ localId }) => localId).join(','))
      await this.dirs.deleteById(folder.localId)
    }
    pushFolders('同步 Office 文件夹删除失败')
    return true
  }

  private pushedDocument(localId: string, failure: string) {
    const document = this.document(localId)
    SyncManager.getInstance()
      .pushOneBook(document)
      .catch((error: unknown) => LOG_WRN(failure, localId, error))
    return toDocumentNode(document)
  }

  private folders(): BookFolderRecord[] {
    return this.dirs.getDirList(true).filter(isInOffice)
  }

  private documents(): BookRecord[] {
    return this.books.getAll().filter(isInOffice)
  }

  /** Undefined for the root. */
  private parentFolder(id: string): BookFolderRecord | undefined {
    return ['', OFFICE_ROOT_ID, OFFICE_ROOT_ALIAS_ID].includes(id.trim()) ? undefined : this.folder(id)
  }

  private folder(id: string): BookFolderRecord {
    const folder = this.dirs.getDirById(id.trim())
    if (!folder || !isInOffice(folder)) throw new Error('Office 文件夹不存在或不属于 Office 中心')
    return folder
  }

  private document(id: string): BookRecord {
    const book = this.books.getById(id.trim())
    if (!book || !isInOffice(book)) throw new Error('Office 文档不存在或不属于 Office 中心')
    return book
  }
}

function pushFolders(failure: string): void {
  SyncManager.getInstance()
    .pushOneBookDir()
    .catch((error: unknown) => LOG_WRN(failure, error))
}
