import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { DOWNLOAD_MARK } from '../../../../base/constants.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { noteFolder } from './note_place.ts'

/** The note counts as not downloaded, and its resources are fetched again when somebody opens it. */
export async function removedownloadMarked(
  noteId: string,
  dataFolder = UserContext.getInstance().cachePath,
): Promise<void> {
  const folder = noteFolder(dataFolder, noteId)
  if (folder) await rm(join(folder, DOWNLOAD_MARK), { force: true })
}
