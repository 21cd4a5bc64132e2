/** The folders of the shelf as trees, and what they are called. */
import type { ListedBookFolder } from '../../../base/model/book_model.ts'
import { decodeName } from '../../../base/note_name.ts'

export interface BookFolderNode {
  readonly localId: string
  /** Empty for a folder that only this computer has. */
  readonly cloudId: string
  readonly label: string
  readonly sourceFrom: number
  readonly level: number
  readonly children: readonly BookFolderNode[]
}

const NEW_FOLDER = '新建文件夹'

/** The folders of one side. One whose parent is gone stands on top, and so does a ring of folders. */
export function buildFolderTree(folders: readonly ListedBookFolder[], sourceFrom: number): BookFolderNode[] {
  const own = folders.filter((folder) => (folder.sourceFrom ?? 0) === sourceFrom)
  const known = new Map(own.flatMap((one) => [one.cloudId, one.localId].map((id) => [id, one] as const)))
  const parentOf = ({ parentLocalId, parentFolderId }: ListedBookFolder) =>
    parentFolderId === '0' && !parentLocalId ? undefined : known.get(parentLocalId || parentFolderId)
  const isLoose = (folder: ListedBookFolder) => {
    const seen = new Set([folder])
    for (let one = parentOf(folder); one; one = parentOf(one)) {
      if (one === folder) return true
      if (seen.has(one)) return false
      seen.add(one)
    }
    return !parentOf(folder)
  }
  const top = new Set(own.filter(isLoose))
  const children = Map.groupBy(
    own.filter((folder) => !top.has(folder)),
    parentOf,
  )
  const nodeAt =
    (level: number) =>
    (folder: ListedBookFolder): BookFolderNode => ({
      localId: folder.localId,
      cloudId: folder.cloudId,
      label: decodeName(folder.name),
      sourceFrom,
      level,
      children: (children.get(folder) ?? []).map(nodeAt(level + 1)),
    })
  return [...top].map(nodeAt(0))
}

/** From top to bottom, without what lies in a closed folder. */
export const visibleRows = (tree: readonly BookFolderNode[], expandedIds: readonly string[]): BookFolderNode[] =>
  tree.flatMap((node) =>
    expandedIds.includes(node.localId) ? [node, ...visibleRows(node.children, expandedIds)] : [node],
  )

export const holdsFolder = (node: BookFolderNode, localId: string): boolean =>
  node.localId === localId || node.children.some((child) => holdsFolder(child, localId))

/** Numbered with the smallest number that no folder of the side has yet. */
export function proposeBookFolderName(folders: readonly ListedBookFolder[], sourceFrom: number): string {
  const names = new Set(folders.filter((one) => (one.sourceFrom ?? 0) === sourceFrom).map(({ name }) => name))
  let number = 1
  while (names.has(NEW_FOLDER + number)) number++
  return NEW_FOLDER + number
}
