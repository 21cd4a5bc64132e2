import { BookController } from '../controllers/book_controller.ts'
import { BookDirController } from '../controllers/book_dir_controller.ts'
import { BookNoteController } from '../controllers/book_note_controller.ts'
import { coreRouter } from './core_router.ts'

export const book_router = coreRouter('/book', Object.assign({}, BookController, BookDirController, BookNoteController))
