import type { OwnChanges } from './own_changes.ts'

/** A folder of notes in `dir.json`. Members that only the cloud knows stay in the record. */
export interface NoteFolder extends OwnChanges {
  /** Given by the cloud with the first push, and empty until then; "0" for the default folder. */
  dirId: string
  /** The id before the first push: "local" and a time-based UUID. */
  tempId: string
  dirName: string
  /** The parent's folder id; "0" at the top. */
  pid: string
  createTime: number
  updateTime: number
  userId: string
  /** The cloud's order value. */
  sort: number
  encrypt: number
  isDel: number
  /** The change that waits for its push: a `DIR_ACTION_ENUM` value. */
  localAction: number
  /** The place among the siblings, from 0. */
  dragEndIdx?: number
}

/** An entry of the folder list. */
export interface ListedFolder extends NoteFolder {
  /** How many live notes the folder holds itself. */
  length: number
}

/**
 * Tells the id of the folder that shows a note with that `dir`. A note whose folder is unknown or deleted, as by
 * another device, is shown in the default folder; its record stays as it is, for the folder may still come.
 */
export function shownFolderOf(folders: readonly NoteFolder[]): (dir: string | undefined) => string {
  const live = folders.filter((folder) => Number(folder.isDel) !== 1)
  const ids = new Map(live.flatMap((folder) => [folder.tempId, folder.dirId].map((id) => [id, folderId(folder)])))
  return (dir) => (dir && ids.get(dir)) || '0'
}

/**
 * Tells under which folder another one stands in the tree, "0" at the top. There stands also a folder whose parent is
 * gone, and one whose parents lead back to itself, as after two devices have moved two folders into each other.
 */
function parentInTree(folders: readonly NoteFolder[]): (folder: NoteFolder) => string {
  const byId = new Map(folders.flatMap((folder) => [folder.tempId, folder.dirId].map((id) => [id, folder])))
  const parentOf = ({ pid }: NoteFolder) => (pid && pid !== '0' ? byId.get(pid) : undefined)
  return (folder) => {
    const met = new Set<NoteFolder>()
    for (let outer = parentOf(folder); outer && !met.has(outer); outer = parentOf(outer)) {
      if (outer === folder) return '0'
      met.add(outer)
    }
    const parent = parentOf(folder)
    return parent ? folderId(parent) : '0'
  }
}

/** The folders by the one that they stand in. */
export function childrenInTree<T extends NoteFolder>(folders: readonly T[]): ReadonlyMap<string, T[]> {
  return Map.groupBy(folders, parentInTree(folders))
}

/** All that the tree shows below a folder. */
export function foldersBelow<T extends NoteFolder>(id: string, children: ReadonlyMap<string, T[]>): T[] {
  const direct = (children.get(id) ?? []).filter((folder) => folderId(folder) !== '0')
  return [...direct, ...direct.flatMap((folder) => foldersBelow(folderId(folder), children))]
}

/** What stands in a child's `pid` and in a note's `dir`. */
export function folderId(folder: Pick<NoteFolder, 'dirId' | 'tempId'>): string {
  return folder.dirId || folder.tempId
}

/** The cloud has a folder's place under another name; not every answer of it has the place. */
export const withPlace = <T extends Partial<NoteFolder>>(cloud: T): T =>
  typeof cloud.sort === 'number' ? { ...cloud, dragEndIdx: cloud.sort } : cloud
