import { renameWhenFree } from '../../../../../base/node/whole_file.ts'
import { createReadStream, createWriteStream, existsSync } from 'node:fs'
import { constants, copyFile, rm } from 'node:fs/promises'
import { resolve } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { isBareName } from '../../../../../base/outside_names.ts'
import { downloadFile } from '../../../../platform/http/file_transfer.ts'
import { spareMemory } from '../../../../../base/node/spare_memory.ts'
import { webApi } from '../../../../platform/http/webapi.ts'
import { LOG_ERR, LOG_INF } from '../../../../platform/logging/core_log.ts'
import { shouldSkipResourceDownload } from '../../../../platform/runtime/runtime.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { ChangeDao } from '../../repo/change_dao.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { partListPath, partPath, readPartList, removeParts, removeRecording, writePartList } from './part_list.ts'
import { objectStoreBreaker } from './circuit_breaker.ts'

/** Notes with a text that could not be fetched when it was last wanted. */
export const notesLackingText = new Set<string>()

/** Recordings that are being put together, by their paths. */
const running = new Map<string, Promise<boolean>>()

/** Fetches a note's resource files; one for each note. */
export class NoteDownloadHelper {
  readonly noteId: string
  /** Files that the cloud has said it does not have. */
  readonly gone = new Set<string>()

  constructor(noteId: string) {
    this.noteId = noteId
  }

  /**
   * True when `target` is complete in the end, or when the command-line daemon does without it. A failed download
   * leaves alone what stands there, and throws nothing. With increment 1 the cloud is always asked: a recording gets
   * the parts that it has grown by, and one that the cloud has deleted is removed here.
   */
  async downloadAttach(directory: string, objectName: string, target: string, increment: 0 | 1 = 0): Promise<boolean> {
    const isHere = await this.attempt(directory, objectName, target, () => {
      if (increment === 1) return oneByOne(target, () => this.downloadParts(directory, objectName, target))
      return this.downloadWhole(directory, objectName, target)
    })
    if (!isHere && directory === 'attachment' && !this.gone.has(objectName)) notesLackingText.add(this.noteId)
    return isHere
  }

  /** Fetches a recording anew although it is here. The present one stands until the new one is complete. */
  downloadAttachAgain(directory: string, objectName: string, target: string): Promise<boolean> {
    return this.attempt(directory, objectName, target, async () => {
      // A running download may depend on the stored parts, so it ends first; its own caller handles its failure.
      while (running.has(resolve(target))) await running.get(resolve(target))?.catch(() => false)
      return oneByOne(target, () => this.downloadParts(directory, objectName, target, true))
    })
  }

  /** Fails when the file cannot be had; the target is complete or not there. */
  downloadFile(url: string, target: string): Promise<void> {
    return downloadFile(url, target)
  }

  /** Appends the parts in their order, after fetching those that are not here yet. The target begins as a copy of `former`. */
  async mergeFiles2(urls: readonly string[], target: string, former?: string): Promise<void> {
    const parts = urls.map((url) => partPath(target, this.getlastWords(url)))
    for (const [place, url] of urls.entries()) {
      await this.downloadFile(url, parts[place] ?? '')
    }
    if (former) await copyFile(former, target, constants.COPYFILE_FICLONE)
    for (const part of parts) await this.domergeFile(target, part)
  }

  async domergeFile(target: string, part: string): Promise<void> {
    try {
      if (!existsSync(part)) throw new Error(`Source file not found: ${part}`)
      const pieces = spareMemory(createReadStream(part))
      await pipeline(pieces, createWriteStream(target, { flags: 'a', flush: true }))
    } catch (error) {
      LOG_ERR('file_merge error:', error)
      throw error
    }
  }

  /** What names a part: the last segment of its address. */
  getlastWords(url: string): string {
    return new URL(url).pathname.split('/').at(-1) ?? ''
  }

  async getAttachUrlExist(directory: string, objectName: string, increment: 0 | 1 = 0): Promise<boolean> {
    try {
      return !!(await this.addressesOf(directory, objectName, increment)).urls
    } catch {
      return false // nobody knows now; the caller asks again another time
    }
  }

  /** Fetches the result of an assistant's task on the note, as far as there is one. */
  async downloadAiModule(noteId: string, reqId: string, module: string): Promise<boolean> {
    try {
      const { data: answer } = await webApi.getNoteModuleTask(reqId, module)
      if (answer.code !== 200) return false
      const quickLook = answer.data?.quickLook
      if (quickLook) await NoteDao.getInstance().saveNoteQuickLook(noteId, quickLook)
      return true
    } catch (error) {
      LOG_ERR('下载AI相关内容出错', UserContext.getInstance().userId, reqId, error)
      return false
    }
  }

  private async attempt(directory: string, objectName: string, target: string, download: () => Promise<boolean>) {
    const { noteId } = this
    if (shouldSkipResourceDownload(directory)) {
      LOG_INF('[CLI 同步] 已跳过二进制资源下载', { noteId, directory, objectName })
      return true
    }
    if (!isBareName(objectName)) return false
    try {
      const isComplete = await download()
      objectStoreBreaker.reset()
      return isComplete
    } catch (error) {
      objectStoreBreaker.recordFailure(error)
      LOG_ERR('downloadFile error', target, error)
      return false
    }
  }

  private async downloadWhole(directory: string, objectName: string, target: string): Promise<boolean> {
    if (existsSync(target)) return true
    const { urls } = await this.addressesOf(directory, objectName, 0)
    if (!urls) return false
    await this.downloadFile(firstOf(urls), target)
    return true
  }

  private async downloadParts(directory: string, objectName: string, target: string, isAnew = false): Promise<boolean> {
    const { urls, isGone } = await this.addressesOf(directory, objectName, 1)
    if (!urls) {
      if (isGone && !isAnew) await this.removeGone(objectName, target)
      return false
    }
    const isHere = existsSync(target)
    const [listed, parts] = [await readPartList(target), urls.map((url) => this.getlastWords(url))]
    const known = isHere && !isAnew ? listed : []
    const isGrown = parts.some((part) => !known.includes(part))
    if (isHere && !isAnew && (!isGrown || (!known.length && parts.length === 1))) return true

    if (!isHere && parts.length < 2) await this.downloadFile(firstOf(urls), target)
    else {
      const beside = `${target}.down`
      // A cloud recording that does not continue the stored one replaces it.
      const goesOn = known.length > 0 && known.every((part, place) => part === parts[place])
      if (isAnew) await removeParts(target, parts)
      try {
        await rm(beside, { force: true })
        await this.mergeFiles2(goesOn ? urls.slice(known.length) : urls, beside, goesOn ? target : undefined)
        // Without the part list the next download starts over, so a crash here neither doubles nor drops a part.
        await rm(partListPath(target), { force: true })
        await renameWhenFree(beside, target)
      } finally {
        await rm(beside, { force: true }).catch(() => undefined) // the next attempt removes it
      }
    }
    await writePartList(target, parts)
    await removeParts(
      target,
      listed.filter((part) => !parts.includes(part)),
    )
    return true
  }

  /** The cloud no longer has the recording. One that it has never had stays. */
  private async removeGone(objectName: string, target: string): Promise<void> {
    const unsent = await new ChangeDao(this.noteId).getAll()
    if (!unsent.some(({ fid }) => fid === objectName)) await removeRecording(target)
  }

  /** Where the object can be fetched now; `isGone` only when the cloud says that there is none. */
  private async addressesOf(directory: string, objectName: string, increment: 0 | 1) {
    if (objectStoreBreaker.isOpen()) throw new Error('the object store does not answer')
    const { userId } = UserContext.getInstance()
    const object = { userId, dir: directory, objectName, increment }
    const { data: answer } = await webApi.getDowloadUrl(object)
    const { code, url } = answer.data ?? {}
    if (answer.code === 200 && code === true && Array.isArray(url)) return { urls: url, isGone: false }
    LOG_ERR('获取下载地址出错,文件不存在', { noteId: this.noteId, directory, objectName, code: answer.code })
    const isGone = answer.code === 200 && code === false
    if (isGone) this.gone.add(objectName)
    return { urls: undefined, isGone }
  }
}

function firstOf(urls: readonly string[]): string {
  const [url] = urls
  if (!url) throw new Error('the cloud gave no address')
  return url
}

/** Callers that want the same recording at the same time share the work. */
function oneByOne(target: string, work: () => Promise<boolean>): Promise<boolean> {
  const key = resolve(target)
  const current = running.get(key)
  if (current) return current
  const started = work().finally(() => running.delete(key))
  running.set(key, started)
  return started
}
