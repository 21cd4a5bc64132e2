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

/** `folderIds`: the descendants, breadth first. `lookupIds`: every id of the folder and of its descendants. */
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
