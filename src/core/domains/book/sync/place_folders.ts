/** Where books and folders stand when a folder has come or gone elsewhere. */
import type { BookFolderRecord, BookRecord } from '../../../../base/model/book_model.ts'
import { TOP_FOLDER } from '../repo/book_dir_dao.ts'

/**
 * The parents that the cloud's folders have here. One that is gone, or that lies below its own child since two
 * computers have moved them, would take a folder out of sight: it comes to the top. Every computer decides the same.
 */
export function parentsOf(folders: readonly BookFolderRecord[]): Map<string, string> {
  const parents = new Map(folders.map(({ cloudId, parentFolderId }) => [cloudId, parentFolderId]))
  const isRoot = (id: string) => id === TOP_FOLDER || !id
  for (const cloudId of [...parents.keys()].toSorted()) {
    const seen = new Set<string>()
    let above = parents.get(cloudId) ?? TOP_FOLDER
    while (!isRoot(above) && parents.has(above) && above !== cloudId && !seen.has(above)) {
      seen.add(above)
      above = parents.get(above) ?? TOP_FOLDER
    }
    const isLost = !isRoot(parents.get(cloudId) ?? '') && !parents.has(parents.get(cloudId) ?? '')
    if (isLost || above === cloudId) parents.set(cloudId, TOP_FOLDER)
  }
  return parents
}

/**
 * The local id of a book's folder. The cloud's word counts, unless the user has moved the book since; a book without a
 * folder stands at the top.
 */
export function folderOf(
  book: Pick<BookRecord, 'localDirId' | 'parentFolderId' | 'localActionV2'>,
  folders: readonly BookFolderRecord[],
): string {
  const own = folders.find((folder) => folder.localId === book.localDirId && !folder.status)
  if (book.localActionV2) return own?.localId ?? TOP_FOLDER
  const byCloud =
    book.parentFolderId && book.parentFolderId !== TOP_FOLDER
      ? folders.find((folder) => folder.cloudId === book.parentFolderId && !folder.status)
      : undefined
  if (byCloud) return byCloud.localId
  // A new folder gets its cloud id with the next push.
  return own && !own.cloudId ? own.localId : TOP_FOLDER
}
