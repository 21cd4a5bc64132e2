import type { ListedFolder } from '../../../base/model/folder_model.ts'
import { pageStorage } from '../../../base/page_storage.ts'

/** How the user left the folders of the tree, by folder id; it outlives the window. */
const shownFolders = new Map<string, boolean>(stored())

/** Nothing for a folder that was never opened or closed by hand. */
export const isFolderShown = (id: string): boolean | undefined => shownFolders.get(id)

/** Opens a folder of the tree or closes it; without `shown` it changes its state. */
export function handleCollapse({ dirId, tempId }: Pick<ListedFolder, 'dirId' | 'tempId'>, shown?: boolean): void {
  const id = dirId || tempId
  shownFolders.set(id, shown ?? !shownFolders.get(id))
  pageStorage.setJson('folderShowStatus', [...shownFolders])
}

function stored(): [string, boolean][] {
  const pairs = pageStorage.getJson('folderShowStatus')
  return Array.isArray(pairs) ? pairs.filter((pair): pair is [string, boolean] => Array.isArray(pair)) : []
}
