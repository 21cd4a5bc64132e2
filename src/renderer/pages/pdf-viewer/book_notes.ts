/** Asks the shelf for the notes of this window's book, and has it delete them. */
import { reactive } from 'vue'
import { fieldsOf } from '../../../base/is_record.ts'
import type { BookNoteRecord } from '../../../base/model/book_model.ts'
import { bareName } from '../../../base/outside_names.ts'
import type { ReaderNotices } from '../../../base/page_notices.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { withoutImage } from '../../pdf/note_views.ts'
import type { ShownDocument, ViewerEvents } from '../../pdf/page_globals.ts'
import { userBookFolder } from '../../shared/bookshelf/book_files.ts'
import { getShell } from '../../shared/page_shell.ts'
import { toNoteViews } from './read_notes.ts'

/** The document does not wait longer; notes that come later are drawn then. */
const NOTES_WAIT_MS = 3000

interface Book {
  readonly localId: string
  readonly cloudId?: string
  readonly bookMarkInfo?: unknown
}

/** What the user is asked to confirm. */
export const deletion = reactive({ isAsked: false, run: () => undefined as void })

/**
 * Replaced by `loadNotes`; the requests and the folder of the pictures take their ids from it.
 */
let book: Book = { localId: '' }
let viewer: ShownDocument | undefined
let notesLoaded = Promise.withResolvers<void>()

/**
 * Does nothing until `followViewer` has set the viewer. Notes that come earlier stay in `noteData`
 * and are drawn from there.
 */
const tellViewer = <K extends keyof ViewerEvents>(event: K, data: ViewerEvents[K]): void =>
  viewer?.eventBus.dispatch(event, data)

export async function loadNotes(opened: Book): Promise<void> {
  book = opened
  const { localId, cloudId: bookCloudId, bookMarkInfo } = book
  // Both globals are set before the early return, so a book without a cloud id still has lists, if
  // empty ones.
  globalThis.noteData = []
  globalThis.bookMarks = Array.isArray(bookMarkInfo) ? bookMarkInfo : []
  if (!bookCloudId) return
  notesLoaded = Promise.withResolvers<void>()
  // Listens before it asks, so that the answer cannot be missed. Answers about other books are
  // passed over by their `localId`.
  shell.on('notify_reader', (_record, answer) => {
    if (answer.localId === localId) hear(answer.event, fieldsOf(fieldsOf(answer)['res']))
  })
  askShelf('getBookNoteList', { bookCloudId, localId })
  // A timeout also fulfils the promise, so a silent shelf delays the document but does not stop
  // it.
  await Promise.race([notesLoaded.promise, new Promise((resolve) => setTimeout(resolve, NOTES_WAIT_MS))])
}

/** The viewer shows the book. */
export function followViewer(shown: ShownDocument): void {
  viewer = shown
  tellViewer('resetNoteView', globalThis.noteData ?? []) // some may have come while the document was opened
  shown.eventBus.on('noteDel', ({ id, objectName }: ViewerEvents['noteDel']) => {
    const note = globalThis.noteData?.find((one) => one.id === id)
    // The viewer's `objectName` may be longer than the stored one, such as a whole address that
    // ends in a.png; the request carries the stored name.
    const name = note?.objectNames?.find((one) => objectName.includes(one))
    if (name !== undefined) askFirst('deleteBookNoteImg', { noteCloudId: id, objectName: name })
  })
  shown.eventBus.on('noteContextmenu', ({ id }: ViewerEvents['noteContextmenu']) => {
    getShell<'reader_api'>().contextMenu([
      { label: '删除', click: () => askFirst('deleteBookNote', { noteCloudId: id }) },
    ])
  })
}

/**
 * Sends nothing itself. It opens the question and leaves the request in `deletion.run`, for
 * whoever handles the user's consent.
 */
function askFirst(event: 'deleteBookNote' | 'deleteBookNoteImg', what: object): void {
  const { localId, cloudId: bookCloudId } = book
  deletion.isAsked = true
  deletion.run = () => askShelf(event, { ...what, bookCloudId, localId })
}

const askShelf = (event: 'getBookNoteList' | 'deleteBookNote' | 'deleteBookNoteImg', data: object): void =>
  shell.send('notify_main', { event, data })

/**
 * Applies the shelf's answers. Notes and pictures leave the page here and not when the user
 * confirms, so a refused deletion changes nothing on the screen.
 */
function hear(event: keyof ReaderNotices, { code, data }: Readonly<Record<string, unknown>>): void {
  const isDone = code === 200
  switch (event) {
    case 'res_getBookNoteList':
      if (isDone && Array.isArray(data)) {
        const folder = shell.cacheJoin([userBookFolder(), bareName(book.localId)])
        // The records hold bare file names; this makes addresses in the book's own folder, which
        // the page can load.
        const addressOf = (name: string) => fileAddress(shell.cacheJoin([folder, name]))
        globalThis.noteData = toNoteViews(data as BookNoteRecord[], addressOf)
        tellViewer('resetNoteView', globalThis.noteData)
      }
      // Also reached when the shelf reports a failure, so that the document need not wait out the
      // three seconds.
      notesLoaded.resolve()
      return
    case 'res_deleteBookNote':
      if (isDone) dropNote(fieldsOf(data)['noteCloudId'])
      return
    case 'res_deleteBookNoteImg':
      if (isDone) dropImage(fieldsOf(data))
  }
}

function dropNote(id: unknown): void {
  const removed = globalThis.noteData?.find((note) => note.id === id)
  // Compares with the note found above. For an unknown id that is `undefined`, which equals no
  // note, so the list keeps all its entries.
  globalThis.noteData = globalThis.noteData?.filter((note) => note !== removed) ?? []
  tellViewer('resetNoteView', globalThis.noteData)
  // Has the viewer treat the note's page as drawn anew; a note without a page, or with page 0,
  // skips this.
  if (removed?.readPage) tellViewer('repagerendered', { pageNumber: removed.readPage })
}

function dropImage({ noteCloudId: id, objectName, status }: Readonly<Record<string, unknown>>): void {
  // Status 1 means that the note went with its picture, so the steps for a single picture below do
  // not apply.
  if (status === 1) return dropNote(id)
  if (typeof id !== 'string' || typeof objectName !== 'string') return
  globalThis.noteData = globalThis.noteData?.map((note) => (note.id === id ? withoutImage(note, objectName) : note))
  // The event's name contains the note's id, so a listener hears about its own note alone. The
  // list is already up to date by then.
  viewer?.eventBus.dispatch(`noteDelResult_${id}`, { id, status: 1 })
  tellViewer('removeNoteImg', { id, objectName })
}
