import { syncTimeService } from '../note/service/sync_time_service.ts'
import { BookChangeDao } from './repo/book_change_dao.ts'
import { BookDao } from './repo/book_dao.ts'
import { BookDirDao } from './repo/book_dir_dao.ts'
import { BookNoteDao } from './repo/book_note_dao.ts'

/** Comes after the note stores, which keep the sync times. A store that starts over is filled by the cloud again. */
export async function openBookStores(): Promise<void> {
  const books = BookDao.getInstance()
  const [hasBooks, , hasNotes] = await Promise.all([
    books.open(),
    BookDirDao.getInstance().open(),
    BookNoteDao.getInstance().open(),
    BookChangeDao.getInstance().open(),
  ])
  // Each book knows how far its own notes have come.
  const withNotes = hasNotes
    ? []
    : books.getAll(undefined, undefined, undefined, true).filter((one) => one.syncNoteTime)
  await books.updateAll(new Map(withNotes.map(({ localId }) => [localId, { syncNoteTime: 0 }])))
  if ((!hasBooks || !hasNotes) && syncTimeService.getBookSyncTime()) await syncTimeService.setBookSyncTime(0)
}
