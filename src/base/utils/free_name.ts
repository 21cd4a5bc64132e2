import { cutText, pathFormat } from './string_utils.ts'

/** A name that no file bears yet, for several files of one title in one folder. `ending` begins with the dot. */
export function freeName(stem: string, ending: string, isTaken: (name: string) => boolean): string {
  let free = stem
  while (isTaken(free + ending)) free += '(1)'
  return free + ending
}

/**
 * The title of a note or folder as the name of a file, without its ending. File systems take 255 bytes, and nobody finds
 * a file whose name is empty or begins with its ending.
 */
export function fileTitle(title: string): string {
  const name = cutText(
    pathFormat(title)
      .replaceAll(/\p{Cc}+/gu, ' ')
      .trim(),
    64,
  )
  return /^\.*$/.test(name) ? '未命名' : name
}

/** The file that a save dialog proposes. Some titles are names of files already. */
export function proposedName(title: string, extension: string): string {
  const ending = `.${extension}`
  return fileTitle(title.endsWith(ending) ? title.slice(0, -ending.length) : title) + ending
}
