import { existsSync } from 'node:fs'
import { mkdir, readFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { isBareName } from '../../../base/outside_names.ts'
import { noteHooks } from '../../domains/note/shared/note_hooks.ts'
import { getRealId } from '../../domains/note/shared/note_id_map.ts'
import { noteResource } from '../../domains/note/shared/note_paths.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'

/** The place of a file among the note's resources, under the id that the note has now. */
export const resourcePath = (noteId: string, name: string): string =>
  noteResource(UserContext.getInstance().cachePath, getRealId(noteId), name)

/** The file's path; one that is not on this computer yet comes from the cloud. Undefined when there is none. */
export async function fetchResource(
  noteId: string,
  name: unknown,
  folder: 'attachment' | 'image' = 'attachment',
): Promise<string | undefined> {
  if (!isBareName(name)) return undefined
  const path = resourcePath(noteId, name)
  if (existsSync(path)) return path
  await mkdir(dirname(path), { recursive: true })
  const isFetched = await noteHooks.downloadAttach(getRealId(noteId), folder, name, path)
  return isFetched && existsSync(path) ? path : undefined
}

export async function readResourceText(noteId: string, name: unknown): Promise<string | undefined> {
  const path = await fetchResource(noteId, name)
  return path && readFile(path, 'utf8')
}
