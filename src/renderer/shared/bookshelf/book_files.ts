/** Where the files of a book lie on this computer. Names come from users and from the cloud. */
import type { BookRecord } from '../../../base/model/book_model.ts'
import { bareName, isBareName } from '../../../base/outside_names.ts'
import storag from '../../../base/utils/storage_utils.ts'

/** The user's folder with one folder for each book. */
export const userBookFolder = (): string => shell.cacheJoin([shell.bookPath(), storag.getUserId()])

const folderOf = (localId: string): string => shell.cacheJoin([userBookFolder(), bareName(localId)])

/** The path in the book's own folder, which is made when it is missing. */
export function bookFilePath(localId: string, fileName: string): string {
  const folder = folderOf(localId)
  shell.mkdirs(folder)
  return shell.cacheJoin([folder, bareName(fileName)])
}

/** The book's file, if it is here. A path that leads out of the book's own folder does not count. */
export function localFileOf({ localId, fileLocalPath: path }: BookRecord): string | undefined {
  if (!path || !isBareName(localId)) return undefined
  return shell.dirname(path) === folderOf(localId) && shell.existsSync(path) ? path : undefined
}

/** The file that the cloud gets: a MOBI book is read here from an EPUB, which lies beside it. */
export function fileForCloud(book: BookRecord): string | undefined {
  const path = localFileOf(book)
  const isConverted = path && /\.epub$/i.test(path) && book.extension.toLowerCase() !== 'epub'
  return isConverted ? path.replace(/epub$/i, book.extension) : path
}
