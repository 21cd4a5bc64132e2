import { delay } from '../../base/async.ts'
import { DOWNLOAD_MARK } from '../../base/constants.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import type { StoredNote } from '../../base/model/note_model.ts'
import storag from '../../base/utils/storage_utils.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { isFileHere } from '../shared/local_files.ts'

const MOST_LOOKS = 11
const LOOK_AGAIN_MS = 1000

/** How often the page has looked for the files of each note. */
const looks = new Map<string, number>()

/**
 * Fetches what is missing of a note's files, and answers whether all are here. After some seconds the note is exported
 * with what there is.
 */
export async function fetchAttachments({ noteId, type = '' }: Pick<StoredNote, 'noteId' | 'type'>): Promise<boolean> {
  // a note that was never uploaded has all its files here, and no mark that says so
  if (noteId.startsWith('local') || (await areHere(noteId))) return true
  let isDone = false
  const notice = Promise.withResolvers<void>()
  const stopHearing = ipcClient.listen('note_downloaded', (downloaded) => {
    if (downloaded.noteId === noteId) notice.resolve()
  })
  coreApi.downloadNoteAttachments(noteId, type).catch((error: unknown) => {
    shell.logger.error('[export] the attachments were not asked for', noteId, error)
  })
  const look = async () => {
    for (let count = looks.get(noteId) ?? 0; count < MOST_LOOKS && !isDone && !(await areHere(noteId)); count++) {
      looks.set(noteId, count + 1)
      await delay(LOOK_AGAIN_MS)
    }
  }
  await Promise.race([notice.promise, look()])
  isDone = true
  stopHearing()
  return areHere(noteId)
}

const areHere = (noteId: string): Promise<boolean> =>
  isFileHere(shell.cacheJoin([shell.cachePath, 'data', storag.getUserId(), noteId, DOWNLOAD_MARK]))
