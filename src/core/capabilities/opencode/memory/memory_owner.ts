import { mkdir, rename } from 'node:fs/promises'
import { join } from 'node:path'
import { readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { bareName } from '../../../../base/outside_names.ts'
import { resolveOpencodeRuntimeRoot } from '../common/path/strivo_paths.ts'
import { MEMORY_FOLDER } from './memory_files.ts'

/**
 * What somebody has told the assistant is no business of the next account on this computer: it is put aside until that
 * user comes back. A memory that bears no name yet is the present user's.
 */
export async function bringMemoryOf(userId: string): Promise<void> {
  const folder = join(resolveOpencodeRuntimeRoot(), MEMORY_FOLDER)
  const asideOf = (user: string) => `${folder}-of-${bareName(user)}`
  const mark = join(folder, 'owner')
  const owner = (await readWholeFile(mark))?.toString('utf8')
  if (owner === userId) return
  if (owner) await rename(folder, asideOf(owner))
  // there is none of a user who is new here
  await rename(asideOf(userId), folder).catch(() => {})
  await mkdir(folder, { recursive: true })
  await writeWholeFile(mark, userId)
}
