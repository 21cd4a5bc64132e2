import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { limitConcurrency } from '../../../../../base/async.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { NoteDownloadHelper } from './note_download_helper.ts'

/** One entry of a download plan: a file that a note's content names, and how to get it. */
export interface PlannedDownload {
  readonly directory: 'image' | 'attachment' | 'audio' | 'shorthand'
  /** Untrusted: anything but a plain file name is skipped. */
  readonly name: unknown
  /**
   * `fetch` when it is missing, the default; `look` only whether it is here; `grow` for a recording, which may have got
   * new parts; `grow-later` for one that is played all the same while they come.
   */
  readonly how?: 'fetch' | 'look' | 'grow' | 'grow-later'
  /** The note is complete without it when the cloud does not have it either. */
  readonly isExtra?: boolean
}

const AT_ONCE = 6

/** Fetches a note's files side by side. A missing one does not stop the others; true when all of them are here. */
export async function fetchFiles(noteId: string, plan: readonly PlannedDownload[]): Promise<boolean> {
  const files = new NoteDownloadHelper(noteId)
  const named = new Map(plan.filter(({ name }) => isBareName(name)).map((file) => [file.name as string, file]))
  if (named.size) await makeResourceFolder(noteId)
  let isComplete = true
  await limitConcurrency(named, AT_ONCE, async ([name, file]) => {
    if (!(await fetchFile(files, name, file))) isComplete = false
  })
  return isComplete
}

/** Fails for a note whose own folder has gone: it was deleted a moment ago. */
export async function makeResourceFolder(noteId: string): Promise<void> {
  const folder = NoteDao.getInstance().resourcePath(noteId, 'x').slice(0, -2)
  if (!existsSync(folder))
    await mkdir(folder).catch((error: unknown) => {
      if (!existsSync(folder)) throw error
    })
}

async function fetchFile(
  files: NoteDownloadHelper,
  name: string,
  { directory, how = 'fetch', isExtra }: PlannedDownload,
): Promise<boolean> {
  const target = NoteDao.getInstance().resourcePath(files.noteId, name)
  const isHere = existsSync(target)
  if (how === 'look') return isHere
  if (how === 'fetch' && isHere) return true
  const download = files.downloadAttach(directory, name, target, how === 'fetch' ? 0 : 1)
  if (how === 'grow-later' && isHere) return true
  return (await download) || (isExtra === true && files.gone.has(name))
}
