import { cutText, pathFormat } from './string_utils.ts'

/**
 * A name that nothing bears yet, such as for several files of one title in one folder. `ending` begins with the dot;
 * `tried` says how many names of this title are known to be taken.
 */
export function freeName(stem: string, ending: string, isTaken: (name: string) => boolean, tried = 0): string {
  let count = tried
  while (isTaken(numbered(stem, count) + ending)) count += 1
  return numbered(stem, count) + ending
}

/** A long row of marks would soon be more than file systems take. */
const numbered = (stem: string, count: number): string =>
  count < 10 ? stem + '(1)'.repeat(count) : `${stem}(${count})`

/**
 * The title of a note or folder as the name of a file, without its ending. File systems take 255 bytes, nobody finds a
 * file whose name is empty or begins with its ending, and Windows cannot open a folder whose name ends in a dot.
 */
export function fileTitle(title: string): string {
  const name = pathFormat(title)
    .replaceAll(/\p{Cc}+/gu, ' ')
    .trim()
  return cutText(name, 64).replace(/[. ]+$/, '') || '未命名'
}

/** The file that a save dialog proposes. Some titles are names of files already. */
export function proposedName(title: string, extension: string): string {
  const ending = `.${extension}`
  return fileTitle(title.endsWith(ending) ? title.slice(0, -ending.length) : title) + ending
}
