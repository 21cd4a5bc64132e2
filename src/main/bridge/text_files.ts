/** The user's own text files, which pages edit. Other programs write them too. */
import { access, constants, realpath, stat } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import type { EditedFile, SavedText } from '../../base/bridge_calls.ts'
import { readWholeFile, writeWholeFile } from '../../base/node/whole_file.ts'
import { freeName } from '../../base/utils/free_name.ts'

/** Of a copy of a copy, the original's name counts. */
const COPY_MARK = /（冲突副本）(?:\(\d+\))*$/

/** What cannot be written back as it was is for reading only. */
export async function readTextFile(path: string): Promise<EditedFile | undefined> {
  const bytes = await readWholeFile(path)
  if (!bytes) return undefined
  const text = bytes.toString('utf8')
  const canWrite = async () => {
    await access(await placeOf(path), constants.W_OK)
    return true
  }
  return { text, isWritable: bytes.equals(Buffer.from(text)) && (await canWrite().catch(() => false)) }
}

/**
 * Stores an edit of `before`. When the file no longer holds that, or is gone, the edit goes into a copy beside it.
 * Storing the same edit twice is harmless.
 */
export async function saveTextFile(path: string, before: string, text: string): Promise<SavedText> {
  const wanted = Buffer.from(text)
  const now = await readWholeFile(path)
  if (now?.equals(wanted)) return { path }
  if (!now?.equals(Buffer.from(before))) return { path: await saveCopy(path, wanted) }
  const place = await placeOf(path)
  await access(place, constants.W_OK)
  const { mode } = await stat(place)
  await writeWholeFile(place, wanted, { mode: mode & 0o777, isShared: true })
  return { path }
}

async function saveCopy(path: string, wanted: Buffer): Promise<string> {
  const folder = dirname(path)
  const ending = extname(path)
  const stem = `${basename(path, ending).replace(COPY_MARK, '')}（冲突副本）`
  const taken = new Set<string>()
  for (;;) {
    const name = freeName(stem, ending, (one) => taken.has(one))
    const copy = join(folder, name)
    const bytes = await readWholeFile(copy)
    if (!bytes) await writeWholeFile(copy, wanted, { isShared: true })
    if (!bytes || bytes.equals(wanted)) return copy
    taken.add(name)
  }
}

/** The file itself, where `path` is a link. One that leads out of its folder is not followed: nobody has opened that. */
async function placeOf(path: string): Promise<string> {
  const [place, folder] = await Promise.all([realpath(path), realpath(dirname(path))])
  if (dirname(place) !== folder) throw new Error('the file is a link into another folder')
  return place
}
