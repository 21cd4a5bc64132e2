import type { NoteFolder } from '../../../base/model/folder_model.ts'
import { decodeName } from '../../../base/note_name.ts'
import { isInFolder } from '../state/list_order.ts'

const ROOT = '0'

/** The path of the folder `dir`, such as "工作/周报". */
export function folderPath(dir: string | undefined, folders: readonly NoteFolder[]): string {
  const names: string[] = []
  const seen = new Set<NoteFolder>()
  let id = dir || ROOT
  while (id !== ROOT) {
    const folder = folders.find((one) => isInFolder(id, one))
    // one that is unknown, or lies in itself, ends the path
    if (!folder || seen.has(folder)) break
    seen.add(folder)
    names.unshift(decodeName(folder.dirName))
    id = folder.pid || ROOT
  }
  return names.join('/') || '默认'
}
