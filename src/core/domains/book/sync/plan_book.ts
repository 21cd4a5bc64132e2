/** What the sync does with a book that the cloud has changed. */
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import { type BookFolderRecord, type BookRecord, BookStatus, FileMode } from '../../../../base/model/book_model.ts'
import { asInCloud } from '../../../platform/dao/own_changes.ts'
import { TOP_FOLDER } from '../repo/book_dir_dao.ts'
import { readInfoOf } from '../service/book_service.ts'

/** `clash`: the cloud has another file than the book here, and the user decides. `wait`: the change here goes up. */
type BookStep = 'skip' | 'create' | 'update' | 'remove' | 'clash' | 'wait'

export function planBook(local: BookRecord | undefined, cloud: BookRecord): BookStep {
  const isRemoved = !!Number(cloud.status)
  if (!local) return isRemoved ? 'skip' : 'create'
  if (!isNews(local, cloud)) return 'skip'
  if (local.status) return local.localActionV2 || isRemoved ? 'skip' : 'create'
  // A removal counts more than a page that was turned here, but not more than a file that only this computer has.
  if (isRemoved) {
    const isReplacedHere = local.ownChanges?.includes('fileUrl') && hasOtherFile(local, cloud)
    return local.localEdit === '1' || isReplacedHere ? 'wait' : 'remove'
  }
  if (hasOtherFile(local, cloud)) return 'clash'
  return local.localActionV2 ? 'wait' : 'update'
}

/** Whoever removed the book did not know its newest file, or that it had left the folder that he deleted. */
export function isRemovedUnknowingly(
  local: BookRecord,
  cloud: BookRecord,
  folders: readonly BookFolderRecord[],
): boolean {
  if (!local.status || Number(cloud.status) || !isNews(local, cloud)) return false
  const { parentFolderId } = local
  const isFolderGone =
    !!parentFolderId &&
    parentFolderId !== TOP_FOLDER &&
    !folders.some(({ cloudId, status }) => cloudId === parentFolderId && !status)
  const isMovedThere = ![parentFolderId, asInCloud(local).parentFolderId].includes(cloud.parentFolderId)
  return hasOtherFile(local, cloud) || (isFolderGone && isMovedThere)
}

/** Neither known here nor already put before the user. */
export function isNews(local: BookRecord, cloud: BookRecord): boolean {
  return timeOf(cloud) > Math.max(timeOf(local), timeOf(parsedClash(local.remoteClashData)))
}

/** The reading place that was reached last holds, wherever that was. */
export function withNewestPlace(local: BookRecord, cloud: BookRecord | undefined): BookRecord {
  const [own, other] = [readInfoOf(local.bookReadInfo), readInfoOf(cloud?.bookReadInfo)]
  if (!cloud || !other || Number(other.lastModified ?? 0) <= Number(own?.lastModified ?? 0)) return local
  const bookReadInfo = JSON.stringify({ ...other, bookName: local.name })
  return { ...local, bookReadInfo, ...(cloud.progress === undefined ? {} : { progress: cloud.progress }) }
}

/** An imported book goes to the cloud after its file, and then by itself. */
export const isWaitingForFile = (book: BookRecord): boolean =>
  !book.status &&
  !book.cloudId &&
  (book.localActionV2 === NOTE_ACTION_V2.CREATE ||
    (book.mode === FileMode.Upload && !!book.fileUrl && book.transferStatus !== BookStatus.Success))

const hasOtherFile = (local: BookRecord, cloud: BookRecord): boolean => (cloud.fileUrl || '') !== (local.fileUrl || '')

const timeOf = (book: { syncTime?: number } | undefined): number => Number(book?.syncTime ?? 0)

function parsedClash(text: string | undefined): { syncTime?: number } | undefined {
  try {
    return text ? (JSON.parse(text) as { syncTime?: number }) : undefined
  } catch {
    return undefined
  }
}
