/** A small file in a book's folder says that the pictures of all its reading notes are here. */
import { existsSync } from 'node:fs'
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { DOWNLOAD_MARK } from '../../../../base/constants.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { bookFolder } from '../repo/book_paths.ts'

const markOf = (localId: string): string =>
  join(bookFolder(UserContext.getInstance().booksPath, localId), DOWNLOAD_MARK)

export const isdownloadMarked = (localId: string): boolean => existsSync(markOf(localId))

/** A mark that is there keeps its time. */
export async function downloadMark(localId: string): Promise<void> {
  if (!isdownloadMarked(localId)) await writeFile(markOf(localId), JSON.stringify({ time: Date.now() }))
}

export const removedownloadMarked = (localId: string): Promise<void> => rm(markOf(localId), { force: true })
