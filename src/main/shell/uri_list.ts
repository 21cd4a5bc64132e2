/** Lists of files as programs hand them to each other: one address a line. */
import { fileURLToPath, pathToFileURL } from 'node:url'

export const uriList = (paths: readonly string[]): string =>
  paths.map((path) => `${pathToFileURL(path).href}\r\n`).join('')

export function filesOf(list: string): string[] {
  const lines = list.split(/\r?\n/)
  return lines.filter((line) => line.startsWith('file:')).map((line) => fileURLToPath(line))
}
