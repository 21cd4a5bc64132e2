import { shallowReactive } from 'vue'
import { childrenInTree, folderId, type ListedFolder } from '../../base/model/folder_model.ts'
import { decodeName } from '../../base/note_name.ts'

/**
 * The folders as the core lists them. Everything on a page that shows or changes folders shares this list; whoever
 * changes it replaces it, for thousands of watched records are slow to read.
 */
export const noteFolders = shallowReactive({
  folderList: [] as ListedFolder[],
  /** The folder made last; it stands first until the list is loaded anew. */
  newAddId: '',
})

export interface FolderNode {
  /** The name as it is shown. */
  label: string
  /** The name as it is stored. */
  name: string
  /** Empty for the default entry as long as the list has no folder "0". */
  id: string
  pid: string
  type: 'Folder' | 'Note'
  /** How many notes the folder holds itself. */
  len: number
  /** 0 at the top. */
  level: number
  children: FolderNode[]
}

/** Sorted by name, the default folder first. A folder whose parent is gone stands on top. */
export function buildFolderTree(
  folders: readonly ListedFolder[] = noteFolders.folderList,
  newAddId = noteFolders.newAddId,
): FolderNode[] {
  const sorted = folders.toSorted((a, b) => compareNames(a.dirName, b.dirName))
  const added = newAddId ? sorted.findIndex(({ tempId }) => tempId === newAddId) : -1
  if (added > 0) sorted.unshift(...sorted.splice(added, 1))

  const root = sorted.find((folder) => folderId(folder) === '0')
  const first: FolderNode = root
    ? nodeOf(root, 0)
    : { ...EMPTY_NODE, label: '默认', name: '默认', type: 'Note', children: [] }
  const byParent = childrenInTree(sorted.filter((folder) => folder !== root))
  const nodesIn = (id: string, level: number): FolderNode[] =>
    (byParent.get(id) ?? []).map((folder) => {
      const node = nodeOf(folder, level)
      return { ...node, children: nodesIn(node.id, level + 1) }
    })
  return [first, ...nodesIn('0', 0)]
}

const EMPTY_NODE = { id: '', pid: '', len: 0, level: 0 } as const

function nodeOf(folder: ListedFolder, level: number): FolderNode {
  const { dirName, length, pid } = folder
  return {
    label: decodeName(dirName),
    name: dirName,
    id: folderId(folder),
    pid: pid || '0',
    type: 'Folder',
    len: length,
    level,
    children: [],
  }
}

const DIGIT = /\d/
const LETTER = /\p{L}/u
const CHINESE = /[一-龥]/
const chineseOrder = new Intl.Collator('zh-CN')

/** Names as people order them: 2 before 10, marks before letters, Latin before Chinese, Chinese by its sound. */
export function compareNames(a: string, b: string): number {
  let [i, j] = [0, 0]
  while (i < a.length && j < b.length) {
    const [left = '', right = ''] = [a[i], b[j]]
    if (DIGIT.test(left) && DIGIT.test(right)) {
      const [run = ''] = /^\d+/.exec(a.slice(i)) ?? []
      const [other = ''] = /^\d+/.exec(b.slice(j)) ?? []
      const order = compareNumbers(run, other)
      if (order) return order
      i += run.length
      j += other.length
      continue
    }
    const order = rank(left) - rank(right) || compareLetters(left, right)
    if (order) return order
    i += 1
    j += 1
  }
  return a.length - i - (b.length - j)
}

function compareNumbers(a: string, b: string): number {
  const [left, right] = [a.replace(/^0+/, ''), b.replace(/^0+/, '')]
  if (left.length !== right.length) return left.length - right.length
  if (left !== right) return left < right ? -1 : 1
  return b.length - a.length
}

function rank(character: string): number {
  return DIGIT.test(character) ? 0 : LETTER.test(character) ? 2 : 1
}

function compareLetters(a: string, b: string): number {
  if (a === b) return 0
  if (CHINESE.test(a) && CHINESE.test(b)) return chineseOrder.compare(a, b)
  return a.toLowerCase().charCodeAt(0) - b.toLowerCase().charCodeAt(0)
}
