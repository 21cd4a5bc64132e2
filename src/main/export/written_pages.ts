import { rm } from 'node:fs/promises'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { isSameOrInsidePath } from '../../base/node/path_inside.ts'
import { PRINTED_PICTURES } from '../../base/note_export/print_jobs.ts'

/** Deletes a page that the core wrote to be printed: it holds a note's text. Nothing outside the data folder is touched. */
export async function removeWrittenPage(path: string): Promise<void> {
  if (!isSameOrInsidePath(path, appFolders().cacheRoot)) return
  try {
    await rm(path, { force: true })
    await rm(path + PRINTED_PICTURES, { recursive: true, force: true })
  } catch (error) {
    logger.warn('[export] a page was left behind', error)
  }
}
