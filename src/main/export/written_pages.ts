import { appFolders } from '../../base/node/app_folders.ts'
import { isSameOrInsidePath } from '../../base/node/path_inside.ts'
import { removeLeftover } from '../../base/node/whole_file.ts'
import { PRINTED_PICTURES } from '../../base/note_export/print_jobs.ts'

/** Deletes a page that the core wrote to be printed: it holds a note's text. Nothing outside the data folder is touched. */
export async function removeWrittenPage(path: string): Promise<void> {
  if (!isSameOrInsidePath(path, appFolders().cacheRoot)) return
  await Promise.all([path, path + PRINTED_PICTURES].map(removeLeftover))
}
