import {
  childrenInTree,
  folderId,
  foldersBelow,
  type ListedFolder,
  shownFolderOf,
} from '../../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import type { FolderNode } from '../../../shared/note_folders.ts'

export const isFolder = (folder: Pick<ListedFolder, 'dirId' | 'tempId'>, id: string | undefined): boolean =>
  !!id && (folder.dirId === id || folder.tempId === id)

export const findFolder = (folders: readonly ListedFolder[], id: string | undefined): ListedFolder | undefined =>
  folders.find((folder) => isFolder(folder, id))

/** The folder's id and those of the folders around it, from the inside out. */
export function ancestorChain(folders: readonly ListedFolder[], id: string): string[] {
  const chain: string[] = []
  for (let folder = findFolder(folders, id); folder && !chain.includes(folderId(folder));) {
    chain.push(folderId(folder))
    folder = findFolder(folders, folder.pid === '0' ? '' : folder.pid)
  }
  return chain
}

/** The folder and everything inside it. */
export function withDescendants(folders: readonly ListedFolder[], id: string): Set<ListedFolder> {
  const top = findFolder(folders, id)
  return new Set(top && [top, ...foldersBelow(folderId(top), childrenInTree(folders))])
}

/** The rows of the tree from top to bottom, without those inside a closed folder. */
export function visibleRows(tree: readonly FolderNode[], expandedIds: ReadonlySet<string>): FolderNode[] {
  return tree.flatMap((node) =>
    node.children.length && expandedIds.has(node.id) ? [node, ...visibleRows(node.children, expandedIds)] : [node],
  )
}

/** How many of the notes lie in each folder itself, by folder id. */
export function countNotes(
  notes: readonly Pick<StoredNote, 'dir'>[],
  folders: readonly ListedFolder[],
): ReadonlyMap<string, number> {
  const folderOf = shownFolderOf(folders)
  const counts = new Map<string, number>()
  for (const { dir } of notes) {
    const id = folderOf(dir)
    counts.set(id, (counts.get(id) ?? 0) + 1)
  }
  return counts
}
