import { createHash } from 'node:crypto'
import { link, mkdir, readFile, realpath, stat } from 'node:fs/promises'
import { resolve } from 'node:path'
import { errorMessage } from '../../../../base/error_message.ts'
import type { NoteHistoryResourceRef } from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { detectSafeHistoryImageMime } from '../../../../base/node/note_history/image_format.ts'
import { isPlainWebAddress } from '../../../../base/node/note_history/remote_image_loader.ts'
import { isSameOrInsidePath } from '../../../../base/node/path_inside.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import type { NoteHistoryRepository } from './repository.ts'

interface ResourceStoreOptions {
  /** The web address of a picture whose file is missing. */
  readonly resolveRemoteImageUrl?: (objectName: string) => Promise<string> | string
}

type StoredBytes = Required<Pick<NoteHistoryResourceRef, 'contentHash' | 'byteSize' | 'blobName' | 'mimeType'>>

/** Keeps the pictures of versions apart from the note, whose own files change and vanish. */
export class NoteHistoryResourceStore {
  private readonly noteDataRoot: string
  private readonly repository: NoteHistoryRepository
  private readonly resolveRemoteImageUrl: ResourceStoreOptions['resolveRemoteImageUrl']
  /** Pictures that are in the store, by their file: most captures bring no new one. */
  private readonly archived = new Map<string, StoredBytes>()

  /** `noteDataRoot` holds the note folders. */
  constructor(
    noteDataRoot: string,
    repository: NoteHistoryRepository,
    { resolveRemoteImageUrl }: ResourceStoreOptions = {},
  ) {
    this.noteDataRoot = resolve(noteDataRoot)
    this.repository = repository
    this.resolveRemoteImageUrl = resolveRemoteImageUrl
  }

  /** Gives the references as they are stored with the version, in the same order. */
  async archiveResources(
    noteId: string,
    references: readonly NoteHistoryResourceRef[],
  ): Promise<NoteHistoryResourceRef[]> {
    const stored: NoteHistoryResourceRef[] = []
    for (const reference of references) {
      const { kind, source, objectName } = reference
      if (kind === 'remote-image' && !objectName) stored.push({ kind, source: this.validateRemoteImageUrl(source) })
      else stored.push(await this.archiveLocalImage(noteId, reference))
    }
    return stored
  }

  /** The bytes of a version's picture, verified. */
  async readLocalResource({ kind, blobName, contentHash }: NoteHistoryResourceRef): Promise<Buffer> {
    if (kind !== 'local-image' || !blobName || !contentHash) throw missing('历史本地图片引用不完整')
    const bytes = await this.repository.readBlob(blobName)
    if (digest(bytes) !== contentHash) throw missing('历史本地图片校验失败')
    return bytes
  }

  /** Where pages find the picture; empty for one that is not stored here. */
  previewUrl({ kind, blobName }: NoteHistoryResourceRef): string {
    return kind === 'local-image' && blobName ? `strivo-history-resource://blob/${encodeURIComponent(blobName)}` : ''
  }

  private async archiveLocalImage(noteId: string, reference: NoteHistoryResourceRef): Promise<NoteHistoryResourceRef> {
    const { source, objectName, width, height } = reference
    if (!isBareName(objectName)) throw invalid('历史图片附件名称非法')
    const folder = resolve(this.noteDataRoot, noteId, 'res')
    if (!isSameOrInsidePath(folder, this.noteDataRoot)) throw invalid('历史图片所属笔记路径越界')
    const path = resolve(folder, objectName)
    if (!isSameOrInsidePath(path, folder)) throw invalid('历史图片路径越界')
    const found = await Promise.all([realpath(folder), realpath(path), stat(path)]).catch(() => undefined)
    if (!found) {
      const remote = await this.archiveMissingLocalImageAsRemote(reference)
      if (remote) return remote
      throw missing('当前笔记引用的本地图片缺失')
    }
    const [realFolder, realFile, file] = found
    if (!isSameOrInsidePath(realFile, realFolder) || !file.isFile()) throw invalid('历史图片不得借用笔记目录外文件')
    const stamp = `${realFile}:${file.ino}:${file.size}:${file.mtimeMs}`
    const known = this.archived.get(stamp)
    const isThere = known && (await this.repository.blobStamp(known.blobName)) !== undefined
    const stored = isThere ? known : await this.store(realFile, (file.mode & 0o222) === 0)
    this.archived.set(stamp, stored)
    return { kind: 'local-image', source, objectName, width, height, ...stored }
  }

  private async store(path: string, isReadOnly: boolean): Promise<StoredBytes> {
    const bytes = await readFile(path)
    const mimeType = detectSafeHistoryImageMime(bytes)
    if (!mimeType) throw invalid('历史资源不是受支持的安全栅格图片')
    const contentHash = digest(bytes)
    const blobName = `${contentHash}.blob`
    const { paths } = this.repository
    // A file that nobody can change costs no second copy. Where linking fails, or the blob is there, the bytes decide.
    if (isReadOnly) {
      await mkdir(paths.blobsRoot, { recursive: true })
      await link(path, paths.blobPath(blobName)).catch(() => undefined)
    }
    await this.repository.writeBlob(bytes)
    return { contentHash, byteSize: bytes.length, blobName, mimeType }
  }

  private async archiveMissingLocalImageAsRemote({ objectName, source, width, height }: NoteHistoryResourceRef) {
    if (!objectName) return undefined
    const address = (await this.resolvedAddress(objectName)) || this.addressIfValid(source.trim())
    return address ? ({ kind: 'remote-image', source: address, objectName, width, height } as const) : undefined
  }

  private async resolvedAddress(objectName: string): Promise<string> {
    try {
      const address = (await this.resolveRemoteImageUrl?.(objectName))?.trim()
      return address ? this.validateRemoteImageUrl(address) : ''
    } catch (error) {
      LOG_WRN('历史图片本地缺失且远端地址解析失败', objectName, errorMessage(error))
      return ''
    }
  }

  private addressIfValid(address: string): string {
    const url = URL.parse(address)
    return url && isPlainWebAddress(url) ? address : ''
  }

  private validateRemoteImageUrl(address: string): string {
    const url = URL.parse(address)
    if (!url) throw invalid('远程图片 URL 无效')
    if (!isPlainWebAddress(url)) throw invalid('远程图片只允许无凭据 HTTP(S) URL')
    return address
  }
}

const digest = (bytes: Uint8Array): string => createHash('sha256').update(bytes).digest('hex')

const invalid = (message: string): NoteHistoryError => new NoteHistoryError('INVALID_REQUEST', message)
const missing = (message: string): NoteHistoryError => new NoteHistoryError('RESOURCE_MISSING', message)
