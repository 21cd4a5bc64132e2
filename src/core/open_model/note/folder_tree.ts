/** A folder made here keeps its local id beside its cloud id, and notes and child folders may name it by either. */
import { type NoteFolder, folderId } from '../../../base/model/folder_model.ts'

export const ROOT_FOLDER_ID = '0'
export const ROOT_FOLDER_NAME = '默认'

export const getFolderIdAliases = ({ dirId, tempId }: NoteFolder): string[] => [
  ...new Set([dirId, tempId].filter(Boolean)),
]

/** The id itself, then the other id of the folder that it names. */
export function aliasesOf(folders: readonly NoteFolder[], id: string): string[] {
  const folder = folders.find(({ dirId, tempId }) => dirId === id || tempId === id)
  return [...new Set([id, ...(folder ? getFolderIdAliases(folder) : [])])]
}

/** `folderIds`: all below the folder, breadth first. `lookupIds`: these and the folder, also by local id. */
export function collectChildFolderIds(
  folders: readonly NoteFolder[],
  id: string,
): { folderIds: string[]; lookupIds: string[] } {
  const children = Map.groupBy(folders, (folder) => folder.pid || ROOT_FOLDER_ID)
  const folderIds = new Set<string>()
  // A set is walked to its end as it grows, and takes no id twice, so a cycle of parents ends too.
  const lookupIds = new Set(aliasesOf(folders, id))
  for (const parent of lookupIds)
    for (const child of children.get(parent) ?? []) {
      if (folderId(child)) folderIds.add(folderId(child))
      for (const alias of getFolderIdAliases(child)) lookupIds.add(alias)
    }
  return { folderIds: [...folderIds], lookupIds: [...lookupIds] }
}

/** The name under which `moved` can stand in `target`: its own, or that with a counter. */
export function getAvailableFolderName(folders: readonly NoteFolder[], moved: NoteFolder, target: NoteFolder): string {
  const namesIn = (parents: readonly string[]) =>
    folders.filter((one) => folderId(one) !== folderId(moved) && parents.includes(one.pid)).map((one) => one.dirName)
  const inTarget = namesIn(getFolderIdAliases(target))
  // A new name is given before the move, so it must be free at the old place too.
  const atOldPlace = namesIn([moved.pid])
  const isFree = (name: string) => !inTarget.includes(name) && (name === moved.dirName || !atOldPlace.includes(name))
  const base = moved.dirName.trim() || '未命名文件夹'
  let name = base
  for (let counter = 1; !isFree(name); counter++) name = `${base}(${counter})`
  return name
}
