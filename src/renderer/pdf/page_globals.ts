/**
 * How the viewer and the page around it meet: the page's address names the document, these lists hold what is drawn
 * into it, and the events below travel over the viewer's event bus.
 */
import type { EventBus } from 'pdfjs-dist/web/pdf_viewer.mjs'
import type { BookNoteView } from './note_views.ts'

export interface ShownDocument {
  currentPageNumber: number
  readonly pagesCount: number
  readonly eventBus: EventBus
}

export interface ViewerEvents {
  /** From the viewer: the user wants to delete a picture of a note. */
  noteDel: { id: string; objectName: string }
  /** From the viewer: a right click on a note. */
  noteContextmenu: { id: string }
  removeNoteImg: { id: string; objectName: string }
  /** The notes have changed, or have only come now. */
  resetNoteView: readonly BookNoteView[]
  repagerendered: { pageNumber: number }
}

declare global {
  var noteData: readonly BookNoteView[] | undefined
  var bookMarks: readonly unknown[] | undefined
  /** Called with the viewer once the start page is on the screen. */
  var initStrivoEvent: ((viewer: ShownDocument) => void) | undefined
}
