import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { isBareName } from '../../../../../base/outside_names.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { NoteDownloadHelper } from './note_download_helper.ts'

/** A file that a note's content names. */
export interface FileWish {
  readonly directory: 'image' | 'attachment' | 'audio' | 'shorthand'
  /** Data from outside: a name that can be none of a file is left out. */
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

/** Fetches a note's files side by side. A missing one does not keep the others; true when all of them are here. */
export async function fetchFiles(noteId: string, wishes: readonly FileWish[]): Promise<boolean> {
  const files = new NoteDownloadHelper(noteId)
  const named = new Map(wishes.filter(({ name }) => isBareName(name)).map((wish) => [wish.name as string, wish]))
  if (named.size) await makeResourceFolder(noteId)
  const waiting = named.entries()
  let isComplete = true
  const lane = async () => {
    for (const [name, wish] of waiting) {
      // oxlint-disable-next-line no-await-in-loop -- a lane fetches one file after the other
      if (!(await grant(files, name, wish))) isComplete = false
    }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, lane))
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

async function grant(
  files: NoteDownloadHelper,
  name: string,
  { directory, how = 'fetch', isExtra }: FileWish,
): Promise<boolean> {
  const target = NoteDao.getInstance().resourcePath(files.noteId, name)
  const isHere = existsSync(target)
  if (how === 'look') return isHere
  if (how === 'fetch' && isHere) return true
  const download = files.downloadAttach(directory, name, target, how === 'fetch' ? 0 : 1)
  if (how === 'grow-later' && isHere) return true
  return (await download) || (isExtra === true && files.gone.has(name))
}
