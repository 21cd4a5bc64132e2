import { fileAddress } from '../../base/utils/path_text.ts'
import storag from '../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../shared/clients/cloud_http_client.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { webapi } from '../shared/clients/web_api.ts'
import { notePicturePath } from './note_resources.ts'
import { fileSize, isFileHere } from '../shared/local_files.ts'

/**
 * The files of notes: from this computer, else from the cloud, once, into the note's `res`. Recordings come in parts,
 * which only the core joins (`ensureNoteDownloaded`).
 */

export type CloudFolder = 'image' | 'attachment'

interface Download {
  readonly path: string
  readonly folder: CloudFolder
  readonly objectName: string
  /** One for each caller; the download is skipped when none of them wants it any more. */
  readonly wanted: (() => boolean)[]
  readonly result: PromiseWithResolvers<boolean>
}

const AT_ONCE = 4
const AGAIN_MS = 60_000
const LONG_TEXT_BYTES = 200_000

/** By path: those that wait and those that run. */
const downloads = new Map<string, Download>()
const waiting: Download[] = []
const failures = new Map<string, number>()
let running = 0

/** The path of a note's file once it is here; nothing when it cannot be had, or its name is no file name. */
export async function fetchNoteFile(
  noteId: string,
  folder: CloudFolder,
  objectName: string,
  isWanted?: () => boolean,
): Promise<string | undefined> {
  let path = notePicturePath(noteId, objectName)
  if (!path || (await isFileHere(path))) return path || undefined
  if (noteId.startsWith('local')) {
    // A note that has just got its cloud id has moved to that id's folder.
    const answer = await coreApi.getRealId(noteId).catch(() => undefined)
    path = notePicturePath(answer?.data?.noteId ?? noteId, objectName)
    if (await isFileHere(path)) return path
  }
  return (await downloadOnce(path, folder, objectName, isWanted)) ? path : undefined
}

/** The text of a note's file: "" for an empty file, nothing for one that cannot be had or read. */
export async function readNoteText(
  noteId: string,
  objectName: string,
  isWanted?: () => boolean,
): Promise<string | undefined> {
  const path = await fetchNoteFile(noteId, 'attachment', objectName, isWanted)
  if (!path) return undefined
  try {
    // The bridge gives an empty text for a file that it could not read.
    return (await shell.readFile(path)) || ((await fileSize(path)) ? undefined : '')
  } catch (error) {
    // The note has got its cloud id since, and its files have moved.
    if (noteId.startsWith('local') && !(await isFileHere(path))) return readNoteText(noteId, objectName, isWanted)
    shell.logger.error('[note_files] a file was not read', objectName, error)
    return undefined
  }
}

/** For a text that may have megabytes: the browser reads those in a fraction of the time that the bridge needs. */
export async function readLongNoteText(noteId: string, objectName: string): Promise<string | undefined> {
  const path = await fetchNoteFile(noteId, 'attachment', objectName)
  if (!path) return undefined
  try {
    if ((await fileSize(path)) > LONG_TEXT_BYTES)
      return await (await fetch(fileAddress(path), { cache: 'no-store' })).text()
  } catch (error) {
    shell.logger.error('[note_files] a long file is read through the bridge', objectName, error)
  }
  return readNoteText(noteId, objectName)
}

/**
 * Puts the cloud's file at `path`, also over a damaged one, and tells whether it is there. The files asked for last come
 * first: they are on screen now. A picture that could not be had is not asked for again before `retryFailedDownloads`,
 * or for a minute.
 */
export function downloadOnce(
  path: string,
  folder: CloudFolder,
  objectName: string,
  isWanted = () => true,
): Promise<boolean> {
  if (folder === 'image' && Date.now() - (failures.get(path) ?? 0) < AGAIN_MS) return Promise.resolve(false)
  const known = downloads.get(path)
  known?.wanted.push(isWanted)
  if (known) return known.result.promise
  const download = { path, folder, objectName, wanted: [isWanted], result: Promise.withResolvers<boolean>() }
  downloads.set(path, download)
  waiting.push(download)
  void work()
  return download.result.promise
}

export function retryFailedDownloads(): void {
  failures.clear()
}

async function work(): Promise<void> {
  if (running >= AT_ONCE) return
  running += 1
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const isHere = next.wanted.some((isWanted) => isWanted()) && (await download(next))
    downloads.delete(next.path)
    next.result.resolve(isHere)
  }
  running -= 1
}

async function download({ path, folder, objectName }: Download): Promise<boolean> {
  try {
    const reply = await webapi.getDowloadUrl(storag.getUserId(), folder, objectName)
    const address = isCloudSuccess(reply) && reply.data.data.code ? reply.data.data.url[0] : undefined
    if (!address) throw new Error('the cloud does not have it')
    await shell.downloadFile({ download_url: address, filepath: path })
    return true
  } catch (error) {
    failures.set(path, Date.now())
    shell.logger.info('[note_files] a file is missing', objectName, error)
    return false
  }
}
