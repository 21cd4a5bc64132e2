import {
  formRecord,
  listField,
  number,
  numberField,
  pick,
  recordField,
  Refusal,
  text,
  textField,
  type Json,
  type Routes,
} from '../server/call.ts'
import { newId } from '../notes/notes.ts'
import type { Store, Table } from '../server/store.ts'

/** All that the cloud stores of a book; paths and states of one computer are none of another's business. */
const BOOK_FIELDS =
  'bookId bookReadInfo bookSource cloudId createTime extension fileMd5 fileSize fileUrl isEncryptedPdf lastModified name parentFolderId progress status syncTime thumb userId filePath fileLastModified isTop topTime sourceFrom sn bookMark'.split(
    ' ',
  )
const FOLDER_FIELDS =
  'cloudId name userId bookSource parentFolderId sourceFrom seq status createTime updateTime lastModified sn'.split(' ')
const NOTES_PER_PAGE = 50

/** Books with their folders and reading notes. */
export class Shelf {
  private readonly store: Store
  private readonly books: Table<Json>
  private readonly folders: Table<Json>
  private readonly bookNotes: Table<Json>
  /** Cloud ids of books by the id that they had on the device that sent them first. */
  private readonly localIds: Table<string>

  constructor(store: Store) {
    this.store = store
    this.books = store.table('books')
    this.folders = store.table('bookFolders')
    this.bookNotes = store.table('bookNotes')
    this.localIds = store.table('localBookIds')
  }

  saveBook(userId: string, sent: Json): Json {
    const localId = text(sent, 'localId')
    const cloudId = text(sent, 'cloudId') || (localId && this.localIds.get(userId, localId)) || newId()
    if (localId) this.localIds.set(userId, localId, cloudId)
    const before = this.books.get(userId, cloudId)
    const syncTime = this.store.stamp()
    return this.books.set(userId, cloudId, { ...before, ...pick(sent, BOOK_FIELDS), cloudId, userId, syncTime })
  }

  /** A folder without a cloud id is the one of that name in its place, if there is one: its first answer was lost. */
  saveFolder(userId: string, sent: Json): Json {
    const known = this.folders.all(userId).find((folder) => !folder.status && isSamePlace(folder, sent))
    const cloudId = text(sent, 'cloudId') || (known ? text(known, 'cloudId') : newId())
    const before = this.folders.get(userId, cloudId)
    const syncTime = this.store.stamp()
    return this.folders.set(userId, cloudId, { ...before, ...pick(sent, FOLDER_FIELDS), cloudId, userId, syncTime })
  }

  saveNote(userId: string, sent: Json): Json {
    const noteCloudId = text(sent, 'noteCloudId') || newId()
    const before = this.bookNotes.get(userId, noteCloudId)
    const { localAction: _localAction, ...kept } = sent
    const syncTime = this.store.stamp()
    // Devices ask for the notes of those books only that are listed as changed.
    const book = this.books.get(userId, text(sent, 'bookCloudId'))
    if (book) this.books.set(userId, text(book, 'cloudId'), { ...book, syncTime: this.store.stamp() })
    return this.bookNotes.set(userId, noteCloudId, { ...before, ...kept, noteCloudId, userId, syncTime })
  }

  routes(): Routes {
    const notesSince = (userId: string, book: string, since: number) =>
      this.bookNotes.all(userId).filter((note) => note.bookCloudId === book && number(note, 'syncTime') > since)
    return {
      '/tavik-api/note/cloudBook/getCloudBookFileList': (call) => {
        call.beside.sysTime = this.store.now()
        return this.books.all(call.userId).filter((book) => number(book, 'syncTime') > numberField(call, 'syncTime'))
      },
      '/tavik-api/note/cloudBook/saveCloudBookFile': (call) =>
        this.saveBook(call.userId, recordField(call, 'bookFile')),
      '/tavik-api/note/cloudBook/getCloudBookGroupList': (call) =>
        this.folders.all(call.userId).filter((folder) => !folder.status),
      '/tavik-api/note/cloudBook/saveCloudBookGroupList': (call) =>
        listField(call, 'bookGroupList').map((sent) => this.saveFolder(call.userId, sent)),
      '/tavik-api/note/cloudBook/getBookNoteCount': (call) => {
        const notes = notesSince(call.userId, textField(call, 'bookCloudId'), numberField(call, 'syncTime'))
        return { pages: Math.ceil(notes.length / NOTES_PER_PAGE) }
      },
      '/tavik-api/note/cloudBook/getBookNoteList': (call) => {
        const notes = notesSince(call.userId, textField(call, 'bookCloudId'), numberField(call, 'syncTime'))
        const start = (Math.max(1, numberField(call, 'page', 1)) - 1) * NOTES_PER_PAGE
        return { list: notes.slice(start, start + NOTES_PER_PAGE) }
      },
      '/tavik-api/note/cloudBook/getBookNoteDetail': (call) => {
        const note = this.bookNotes.get(call.userId, textField(call, 'noteCloudId'))
        if (!note) throw new Refusal(500, '读书笔记不存在')
        return note
      },
      '/tavik-api/note/cloudBook/saveBookNote': (call) => {
        const numbers = ['noteType', 'status', 'modifyTime', 'createTime', 'syncTime', 'localAction']
        const urls: unknown = JSON.parse(textField(call, 'cloudFileUrls') || '[]')
        return this.saveNote(call.userId, {
          ...formRecord(call, { numbers }),
          cloudFileUrls: Array.isArray(urls) ? urls : [],
        })
      },
    }
  }
}

function isSamePlace(a: Json, b: Json): boolean {
  return ['name', 'sourceFrom', 'parentFolderId'].every((name) => text(a, name) === text(b, name))
}
