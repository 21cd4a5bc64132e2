import type { BookPlace } from '../shared/bookshelf/book_transfers.ts'
import { currentFolder, currentFolderId, FLAG_ENTRY_ID, targetDirId } from '../shared/bookshelf/files_status.ts'

/** Where books go that are added now. Among the flagged ones they are flagged, too. */
export const currentPlace = (): BookPlace => ({
  parentFolderId: currentFolder.value?.cloudId || '0',
  localDirId: targetDirId.value,
  flagged: currentFolderId.value === FLAG_ENTRY_ID,
})
