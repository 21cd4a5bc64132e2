/** Putting files into a folder that already holds others. */
import { extname } from 'node:path'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { isSameOrInsidePath } from '../../../../../base/node/path_inside.ts'
import { followLinks } from './places.ts'

/** `create` must fail with EEXIST on a taken path; the name then counts on ("-2", "-3"). Answers the path used. */
export async function createUnderFreeName(path: string, create: (path: string) => Promise<void>): Promise<string> {
  const extension = extname(path)
  const stem = path.slice(0, path.length - extension.length)
  for (let count = 1; ; count++) {
    const candidate = count === 1 ? path : `${stem}-${count}${extension}`
    try {
      await create(candidate)
      return candidate
    } catch (error) {
      if (fieldsOf(error).code !== 'EEXIST') throw error
    }
  }
}

/** With links resolved on both sides. Neither needs to exist. */
export const isReallyInside = (path: string, folder: string): boolean =>
  isSameOrInsidePath(followLinks(path), followLinks(folder))
