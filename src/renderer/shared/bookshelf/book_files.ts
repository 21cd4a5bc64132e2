/** Where the files of a book lie on this computer. Names come from users and from the cloud. */
import { Constants } from '../../../base/constants.ts'
import type { BookRecord } from '../../../base/model/book_model.ts'
import { bareName, isBareName } from '../../../base/outside_names.ts'
import storag from '../../../base/utils/storage_utils.ts'

/** File systems allow 255 bytes; a download adds its own ending for a while. */
const LONGEST_NAME_BYTES = 240
const REPLACED = /[\\/:*?"<>|\p{Cc}]/gu

const OFFICE_KINDS: readonly string[] = Constants.officeReg

export const isOfficeFile = (extension: string): boolean => OFFICE_KINDS.includes(extension.toLowerCase())

export const extensionOf = (path: string): string => shell.extname(path).slice(1)

/** The user's folder with one folder for each book. */
export const userBookFolder = (): string => shell.cacheJoin([shell.bookPath(), storag.getUserId()])

const folderOf = (localId: string): string => shell.cacheJoin([userBookFolder(), bareName(localId)])

/** The path in the book's own folder, which is made when it is missing. */
export function bookFilePath(localId: string, fileName: string): string {
  const folder = folderOf(localId)
  shell.mkdirs(folder)
  return shell.cacheJoin([folder, bareName(fileName)])
}

/** Office documents keep their names on disk, where other programs show them; books have those of their objects. */
export function bookLocalFileName(name: string, objectName: string, extension: string): string {
  const own = name.trim()
  if (!isOfficeFile(extension) || !own) return diskName(objectName || name)
  // the system chooses the program by the ending, which names from other devices may lack
  const hasEnding = own.toLowerCase().endsWith(`.${extension.toLowerCase()}`)
  return diskName(hasEnding ? own : `${own}.${extension}`)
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

function diskName(name: string): string {
  const safe =
    name
      .trim()
      .replace(REPLACED, '_')
      .replace(/^\.+$/, '_')
      .replace(/[. ]+$/, '') || '_'
  const dot = safe.lastIndexOf('.')
  const ending = dot > 0 && safe.length - dot <= 10 ? safe.slice(dot) : ''
  const stem = Array.from(safe.slice(0, safe.length - ending.length))
  while (new Blob([stem.join(''), ending]).size > LONGEST_NAME_BYTES) stem.pop()
  return stem.join('') + ending
}
