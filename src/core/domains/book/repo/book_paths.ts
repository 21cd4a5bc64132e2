import { isAbsolute, join, relative, resolve, sep } from 'node:path'
import { bareName, isBareName } from '../../../../base/outside_names.ts'

/** Where all files of a book lie. Throws for an id that is no file name. */
export const bookFolder = (booksPath: string, localId: string): string => join(booksPath, bareName(localId))

/** Pages may store any path in a record; only files in the book's own folder are ours to delete. */
export function isInBookFolder(booksPath: string, localId: string, path: string): boolean {
  if (!isBareName(localId)) return false
  const inside = relative(bookFolder(booksPath, localId), resolve(path))
  return inside !== '' && !isAbsolute(inside) && inside.split(sep)[0] !== '..'
}
