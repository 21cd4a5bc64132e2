/** Marks a note whose resources have all been fetched, by a small file in its folder. Callers map local ids first. */
import { existsSync } from 'node:fs'
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { DOWNLOAD_MARK } from '../../../../base/constants.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { noteFolder, noteFolderToWrite } from './note_paths.ts'

/** Fails when the note has no folder. A mark that is there keeps its time. */
export async function downloadMark(noteId: string): Promise<void> {
  if (isdownloadMarked(noteId)) return
  const folder = noteFolderToWrite(UserContext.getInstance().cachePath, noteId)
  await writeFile(join(folder, DOWNLOAD_MARK), JSON.stringify({ time: Date.now() }))
}

export function isdownloadMarked(noteId: string): boolean {
  const folder = noteFolder(UserContext.getInstance().cachePath, noteId)
  return !!folder && existsSync(join(folder, DOWNLOAD_MARK))
}

/** The note counts as not downloaded, and its resources are fetched again when somebody opens it. */
export async function removedownloadMarked(
  noteId: string,
  dataFolder = UserContext.getInstance().cachePath,
): Promise<void> {
  const folder = noteFolder(dataFolder, noteId)
  if (folder) await rm(join(folder, DOWNLOAD_MARK), { force: true })
}
