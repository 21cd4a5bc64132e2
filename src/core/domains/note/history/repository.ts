import { createHash, randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readFile, readdir, rm, rmdir, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { NoteHistoryManifest, NoteHistoryVersion } from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { NOTE_HISTORY_TEMP_SUFFIX, NoteHistoryPaths, isBlobName } from '../../../../base/node/note_history/paths.ts'
import { flushFolder, readWholeFile, renameWhenFree, stageWholeFile } from '../../../../base/node/whole_file.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { validateManifest, validatePublishedManifest } from './manifest_checks.ts'

export type NoteHistoryManifestRead =
  | { readonly state: 'missing' }
  | { readonly state: 'empty' | 'ready'; readonly manifest: NoteHistoryManifest }

export interface NoteHistoryPublishedManifest {
  readonly noteId: string
  /** Of the manifest's file. */
  readonly bytes: number
  readonly manifest: NoteHistoryManifest
  readonly versions: readonly Pick<
    NoteHistoryVersion,
    'versionId' | 'versionNumber' | 'createdAt' | 'reason' | 'contentHash'
  >[]
}

export interface NoteHistoryMaintenanceResult {
  readonly removedTemporaryFiles: number
  readonly removedOrphanBlobs: number
}

export interface NoteHistoryUsage {
  readonly totalBytes: number
  readonly manifestBytes: number
  readonly blobBytes: number
}

/** For tests: called between writing a new file and putting it in its place. A throw there fails the write. */
export interface NoteHistoryFaultInjector {
  readonly beforeBlobCommit?: () => unknown
  readonly beforeManifestCommit?: () => unknown
}

/**
 * The history files of one account. Blobs never change, and a manifest is replaced whole, so readers need no lock;
 * whoever writes or cleans up holds the account's.
 */
export class NoteHistoryRepository {
  readonly paths: NoteHistoryPaths
  readonly accountId: string
  private readonly faultInjector: NoteHistoryFaultInjector

  constructor(dataRoot: string, accountId: string, faultInjector: NoteHistoryFaultInjector = {}) {
    this.paths = new NoteHistoryPaths(dataRoot, accountId)
    this.accountId = accountId
    this.faultInjector = faultInjector
  }

  async readManifest(accountId: string, noteId: string): Promise<NoteHistoryManifestRead> {
    const bytes = await readManifestFile(this.paths.manifestPath(noteId))
    if (!bytes) return { state: 'missing' }
    const manifest = validateManifest(parseManifest(bytes), accountId, noteId)
    return { state: manifest.versions.length ? 'ready' : 'empty', manifest }
  }

  /** Gives the name that the bytes have. */
  async writeBlob(bytes: Uint8Array): Promise<string> {
    const name = `${createHash('sha256').update(bytes).digest('hex')}.blob`
    const path = this.paths.blobPath(name)
    // A file of that name with other bytes is damaged, and this is the chance to mend it.
    if ((await readWholeFile(path))?.equals(bytes)) return name
    try {
      await this.atomicWrite(path, bytes, this.faultInjector.beforeBlobCommit)
    } catch (cause) {
      throw new NoteHistoryError('WRITE_FAILED', '历史 blob 写入失败', { cause })
    }
    return name
  }

  async readBlob(blobName: string): Promise<Buffer> {
    try {
      return await readFile(this.paths.blobPath(blobName))
    } catch (cause) {
      throw new NoteHistoryError('HISTORY_CORRUPTED', '历史 blob 缺失或不可读', { cause })
    }
  }

  /** Changes whenever the blob's file does; undefined without a file. */
  async blobStamp(blobName: string): Promise<string | undefined> {
    const found = isBlobName(blobName) ? await stat(this.paths.blobPath(blobName)).catch(() => undefined) : undefined
    return found && `${found.ino}:${found.size}:${found.mtimeMs}`
  }

  async publishManifest(manifest: NoteHistoryManifest): Promise<void> {
    validateManifest(manifest, manifest.accountId, manifest.noteId)
    const path = this.paths.manifestPath(manifest.noteId)
    try {
      await this.atomicWrite(path, JSON.stringify(manifest), this.faultInjector.beforeManifestCommit)
    } catch (cause) {
      if (cause instanceof NoteHistoryError) throw cause
      throw new NoteHistoryError('WRITE_FAILED', '历史 manifest 发布失败', { cause })
    }
  }

  /** To a note without a history. The folder needs no room on the disk; its manifest is rewritten as soon as there is some. */
  async moveNoteStorage(manifest: NoteHistoryManifest, newId: string): Promise<void> {
    await this.removeNoteStorage(newId)
    await renameWhenFree(this.paths.noteRoot(manifest.noteId), this.paths.noteRoot(newId))
    await flushFolder(this.paths.notesRoot)
    await this.publishManifest(validateManifest(manifest, this.accountId, newId)).catch((error: unknown) =>
      LOG_WRN('[note-history] the manifest keeps the id of before', newId, error),
    )
  }

  /** False when the note had no history. */
  async removeNoteStorage(noteId: string): Promise<boolean> {
    const folder = this.paths.noteRoot(noteId)
    if (!existsSync(folder)) return false
    await rm(folder, { recursive: true, force: true })
    return true
  }

  async listPublishedManifests(accountId = this.accountId): Promise<NoteHistoryPublishedManifest[]> {
    if (!accountId) throw new Error('历史账户缺少账号 ID')
    const published: NoteHistoryPublishedManifest[] = []
    for (const folder of await this.noteFolders()) {
      const bytes = await readManifestFile(join(folder, 'manifest.json'))
      if (!bytes) continue
      const manifest = validatePublishedManifest(parseManifest(bytes), accountId)
      const versions = manifest.versions.map(({ versionId, versionNumber, createdAt, reason, contentHash }) => ({
        versionId,
        versionNumber,
        createdAt,
        reason,
        contentHash,
      }))
      published.push({ noteId: manifest.noteId, bytes: bytes.length, manifest, versions })
    }
    return published
  }

  /**
   * Removes what crashes and replaced versions have left. A note whose manifest cannot be understood may need any blob,
   * so then all of them stay.
   */
  async maintain(): Promise<NoteHistoryMaintenanceResult> {
    const needed = new Set<string>()
    let isAllUnderstood = true
    let removedTemporaryFiles = 0
    for (const folder of await this.noteFolders()) {
      removedTemporaryFiles += await removeTemporaryFiles(folder)
      const names = blobsOf(await readFile(join(folder, 'manifest.json'), 'utf8').catch(() => ''))
      if (names) for (const name of names) needed.add(name)
      else {
        isAllUnderstood = false
        // A first version that was cut off leaves its folder; gone if empty, it does not stand in the next run's way.
        await rmdir(folder).catch(() => undefined)
      }
    }
    const { blobsRoot } = this.paths
    await mkdir(blobsRoot, { recursive: true })
    removedTemporaryFiles += await removeTemporaryFiles(blobsRoot)
    let removedOrphanBlobs = 0
    for (const name of isAllUnderstood ? await readdir(blobsRoot) : []) {
      if (!isBlobName(name) || needed.has(name)) continue
      await rm(join(blobsRoot, name), { force: true })
      removedOrphanBlobs++
    }
    return { removedTemporaryFiles, removedOrphanBlobs }
  }

  /** What the history takes on disk, or would take with the proposed manifest. */
  async calculatePublishedUsage(proposed?: NoteHistoryManifest): Promise<NoteHistoryUsage> {
    const manifests = (await this.listPublishedManifests()).filter((one) => one.noteId !== proposed?.noteId)
    let manifestBytes = proposed ? Buffer.byteLength(JSON.stringify(proposed)) : 0
    const names = new Set(proposed ? blobNames(proposed) : [])
    for (const { bytes, manifest } of manifests) {
      manifestBytes += bytes
      for (const name of blobNames(manifest)) names.add(name)
    }
    // One file may have several names.
    const sizes = new Map<string, number>()
    for (const name of names) {
      const { dev, ino, size } = await this.examineBlob(name)
      sizes.set(ino ? `${dev}:${ino}` : name, size)
    }
    const blobBytes = sizes.values().reduce((sum, size) => sum + size, 0)
    return { totalBytes: manifestBytes + blobBytes, manifestBytes, blobBytes }
  }

  private async examineBlob(name: string) {
    try {
      return await stat(this.paths.blobPath(name))
    } catch (cause) {
      throw new NoteHistoryError('HISTORY_CORRUPTED', '已发布历史引用的 blob 缺失', { cause })
    }
  }

  private async atomicWrite(path: string, content: string | Uint8Array, beforeCommit?: () => unknown): Promise<void> {
    const folder = dirname(path)
    await mkdir(folder, { recursive: true })
    const beside = join(folder, `.${basename(path)}.${process.pid}.${randomUUID()}${NOTE_HISTORY_TEMP_SUFFIX}`)
    const file = await stageWholeFile(path, content, { beside, mode: 0o600 })
    try {
      await beforeCommit?.()
      await file.commit()
    } catch (error) {
      // The first failure counts; the next clean-up takes what cannot be removed now.
      await file.discard().catch(() => undefined)
      throw error
    }
  }

  private async noteFolders(): Promise<string[]> {
    const { notesRoot } = this.paths
    await mkdir(notesRoot, { recursive: true })
    const entries = await readdir(notesRoot, { withFileTypes: true })
    return entries.filter((entry) => entry.isDirectory()).map((entry) => join(notesRoot, entry.name))
  }
}

async function readManifestFile(path: string): Promise<Buffer | undefined> {
  try {
    return await readWholeFile(path)
  } catch (cause) {
    throw new NoteHistoryError('WRITE_FAILED', '历史 manifest 读取失败', { cause })
  }
}

function parseManifest(bytes: Buffer): unknown {
  try {
    return JSON.parse(bytes.toString('utf8'))
  } catch (cause) {
    throw new NoteHistoryError('HISTORY_CORRUPTED', '历史 manifest JSON 损坏', { cause })
  }
}

async function removeTemporaryFiles(folder: string): Promise<number> {
  const entries = await readdir(folder, { withFileTypes: true })
  const leftovers = entries.filter((entry) => entry.isFile() && entry.name.endsWith(NOTE_HISTORY_TEMP_SUFFIX))
  await Promise.all(leftovers.map((entry) => rm(join(folder, entry.name), { force: true })))
  return leftovers.length
}

/** What a manifest's text refers to, or undefined when it cannot be told. */
function blobsOf(text: string): string[] | undefined {
  try {
    const manifest = JSON.parse(text) as NoteHistoryManifest
    return manifest.schemaVersion === 1 && Array.isArray(manifest.versions) ? blobNames(manifest) : undefined
  } catch {
    return undefined
  }
}

const blobNames = ({ versions }: NoteHistoryManifest): string[] =>
  versions.flatMap(({ payloadBlob, resourceRefs }) => [
    payloadBlob,
    ...resourceRefs.flatMap((reference) => reference.blobName || []),
  ])
