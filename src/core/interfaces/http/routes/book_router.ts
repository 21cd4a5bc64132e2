import { BookController as Books } from '../controllers/book_controller.ts'
import { BookDirController as Folders } from '../controllers/book_dir_controller.ts'
import { BookNoteController as Notes } from '../controllers/book_note_controller.ts'
import { coreRouter } from './core_router.ts'

export const book_router = coreRouter('/book', {
  '/list': Books.list,
  '/listV2': Books.listV2,
  '/listAll': Books.listAll,
  '/add': Books.add,
  '/update': Books.update,
  '/addBookMapping': Books.addBookMapping,
  '/updateTop': Books.updateTop,
  '/updateStatus': Books.updateStatus,
  '/moveFolder': Books.moveFolder,
  '/remove': Books.remove,
  '/getBook': Books.getBook,
  '/cleanCache': Books.cleanCache,
  '/getDirListAll': Folders.getDirListAll,
  '/getDirList': Folders.getDirList,
  '/createDir': Folders.createDir,
  '/renameDir': Folders.renameDir,
  '/updatePid': Folders.updatePid,
  '/deleteDir': Folders.deleteDir,
  '/getDir': Folders.getDir,
  '/getBookNoteList': Notes.getBookNoteList,
  '/deleteBookNote': Notes.deleteBookNote,
  '/deleteBookNoteImg': Notes.deleteBookNoteImg,
})
