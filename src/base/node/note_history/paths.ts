import { createHash } from 'node:crypto'
import { join, resolve, sep } from 'node:path'

export const NOTE_HISTORY_TEMP_SUFFIX = '.tmp'

const BLOB_NAME = /^[a-f0-9]{64}\.blob$/

/** Where an account's history lies. Ids name folders by their digests only, so that none can lead elsewhere. */
export class NoteHistoryPaths {
  readonly root: string
  readonly accountRoot: string
  readonly notesRoot: string
  /** Texts and pictures by their digests, shared by all notes of the account. */
  readonly blobsRoot: string

  /** `dataRoot` holds the user's stores and notes. */
  constructor(dataRoot: string, accountId: string) {
    if (!dataRoot || !accountId) throw new Error('历史路径缺少数据根目录或账号')
    this.root = resolve(dataRoot, '.note-history')
    this.accountRoot = join(this.root, digest(accountId))
    this.notesRoot = join(this.accountRoot, 'notes')
    this.blobsRoot = join(this.accountRoot, 'blobs')
  }

  noteRoot(noteId: string): string {
    return join(this.notesRoot, digest(noteId))
  }

  manifestPath(noteId: string): string {
    return join(this.noteRoot(noteId), 'manifest.json')
  }

  blobPath(blobName: string): string {
    if (!isBlobName(blobName)) throw new Error('历史 blob 名称非法')
    const path = resolve(this.blobsRoot, blobName)
    if (!path.startsWith(this.blobsRoot + sep)) throw new Error('历史 blob 路径越界')
    return path
  }
}

export const isBlobName = (name: string): boolean => BLOB_NAME.test(name)

const digest = (id: string): string => createHash('sha256').update(id, 'utf8').digest('hex')
