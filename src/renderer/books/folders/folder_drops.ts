/** What happens when books or folders are dropped on the folder pane. */
import { type BookFolderNode, holdsFolder } from '../../shared/bookshelf/book_folders.ts'
import {
  bookById,
  filesStatus,
  FLAG_ENTRY_ID,
  folderTree,
  reloadBookDirList,
} from '../../shared/bookshelf/files_status.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { moveTo, setFlag } from '../shelf_actions.ts'

export type DropPlace = 'before' | 'inside' | 'after'

/** A ticked book takes the other ticked ones along. `target` is a folder, or the entry of a side or of the flags. */
export async function dropBook(localId: string, target: { readonly localId: string; readonly label: string }) {
  if (!bookById(localId)) return
  const { batchMode, checkedBookIds, kind } = filesStatus
  const localIds = batchMode && checkedBookIds.includes(localId) ? checkedBookIds : [localId]
  if (target.localId !== FLAG_ENTRY_ID) return moveTo(localIds, { ...target, sourceFrom: kind })
  const others = localIds.filter((id) => bookById(id)?.isTop !== 1)
  if (!others.length || (await setFlag(others, 1))) DoneMessage.success('已移动至 旗标')
}

/** Whether the pointer is over a row's edge or its middle. */
export function placeInRow(event: DragEvent): DropPlace {
  const { top, height } = (event.currentTarget as HTMLElement).getBoundingClientRect()
  const part = (event.clientY - top) / height
  return part < 0.25 ? 'before' : part > 0.75 ? 'after' : 'inside'
}

/** Moves a folder beside another one or into it; one cannot go into itself. */
export async function dropFolder(localId: string, target: BookFolderNode, place: DropPlace): Promise<void> {
  const moved = findNode(folderTree.value, localId)
  if (!moved || holdsFolder(moved, target.localId)) return
  const parent = place === 'inside' ? target : parentOf(folderTree.value, target.localId)
  const siblings = (parent ? parent.children : folderTree.value).filter((one) => one.localId !== localId)
  const at = siblings.findIndex((one) => one.localId === target.localId)
  const seq = place === 'inside' ? siblings.length : place === 'before' ? at : at + 1
  // a folder that the cloud does not know yet goes by its local id, which the sync replaces
  const parentFolderId = parent ? parent.cloudId || parent.localId : '0'
  const answer = await coreApi.updateBookDirPId({ localId, parentFolderId, seq })
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  if (parent) filesStatus.expandedFolderIds = [...new Set([...filesStatus.expandedFolderIds, parent.localId])]
  await reloadBookDirList()
}

function findNode(nodes: readonly BookFolderNode[], localId: string): BookFolderNode | undefined {
  for (const node of nodes) {
    const found = node.localId === localId ? node : findNode(node.children, localId)
    if (found) return found
  }
  return undefined
}

function parentOf(nodes: readonly BookFolderNode[], localId: string): BookFolderNode | undefined {
  for (const node of nodes) {
    const found = node.children.some((one) => one.localId === localId) ? node : parentOf(node.children, localId)
    if (found) return found
  }
  return undefined
}
