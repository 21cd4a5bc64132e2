import { isAbsolute, relative, sep } from 'node:path'

/** Whether the path is the folder itself, or lies somewhere below it. Links are not followed. */
export function isSameOrInsidePath(path: string, folder: string): boolean {
  const way = relative(folder, path)
  return way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way)
}
