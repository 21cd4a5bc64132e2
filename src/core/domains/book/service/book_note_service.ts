import { BOOK_NOTE_ACTION } from '../../../../base/constants.ts'
import type { BookNoteRecord } from '../../../../base/model/book_model.ts'
import { BookNoteDao } from '../repo/book_note_dao.ts'

/** What the notebook wrote in books. Here notes can only lose pictures or be removed. */
export class BookNoteService {
  private static instance?: BookNoteService

  static getInstance(): BookNoteService {
    return (this.instance ??= new BookNoteService())
  }

  private readonly noteDao: BookNoteDao

  constructor(noteDao = BookNoteDao.getInstance()) {
    this.noteDao = noteDao
  }

  createNoteByRemote(cloud: BookNoteRecord): Promise<BookNoteRecord> {
    return this.noteDao.create({ ...cloud, localAction: BOOK_NOTE_ACTION.DEFAULT })
  }

  /** Notes of any status. */
  getAllList = (bookCloudId?: string): readonly BookNoteRecord[] => this.noteDao.getAll(bookCloudId)
  getList = (bookCloudId?: string): BookNoteRecord[] =>
    this.noteDao.getAll(bookCloudId).filter((note) => note.status === 0)
  getBookNoteById = (noteCloudId: string): BookNoteRecord | undefined => this.noteDao.getById(noteCloudId)
  deleteById = (noteCloudId: string): Promise<BookNoteRecord | undefined> => this.noteDao.remove(noteCloudId)
  deleteImg = (noteCloudId: string, objectName: string): Promise<BookNoteRecord | undefined> =>
    this.noteDao.removeImg(noteCloudId, objectName)

  updateByRomoteId(noteCloudId: string, cloud: Partial<BookNoteRecord>): Promise<void> {
    return this.noteDao.updateById(noteCloudId, { ...cloud, localAction: BOOK_NOTE_ACTION.DEFAULT })
  }

  /** Many notes as the cloud has them, new and known ones. */
  storeCloud(notes: readonly BookNoteRecord[]): Promise<void> {
    return this.noteDao.store(notes.map((note) => ({ ...note, localAction: BOOK_NOTE_ACTION.DEFAULT })))
  }

  markUploaded = (sent: BookNoteRecord, cloud: Partial<BookNoteRecord>): Promise<void> =>
    this.noteDao.markUploaded(sent, cloud)
  genContentJson = (folder: string, noteCloudIds: readonly string[]): Promise<string> =>
    this.noteDao.genContentJson(folder, noteCloudIds)
  removeContentJson = (folder: string): Promise<boolean> => this.noteDao.removeContentJson(folder)
}
