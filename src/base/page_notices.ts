/** The kinds of notice that windows send each other through the main process, with the data of each. */
import type { ReadingPlace } from './model/book_model.ts'

type Event<Kinds> = { [K in keyof Kinds]: { event: K; data?: Kinds[K] } }[keyof Kinds]
type What<Kinds> = { [K in keyof Kinds]: { what: K; data?: Kinds[K] } }[keyof Kinds]

interface LinkNotice {
  id: string
  url?: string
  /** "tessary" when the link was opened from the assistant, "note_detail" or absent otherwise. */
  source_page?: string
}

/** To the main window, `notify_main`. */
export interface MainNotices {
  'dadoz-message': unknown
  'open-note__detail': LinkNotice
  'open-schedule__detail': LinkNotice
  'open-thing__detail': LinkNotice
  'open-mentra-web-article-organize-draft': unknown
  'person-window-ready': undefined
  'update-info': unknown
  'clear-feedback__number': undefined
  'update-feedback__number': undefined
  'refresh-storage': undefined
  theme: string
  'set-mceBase_style': unknown
  'remove-note_pwd': undefined
  'refresh-recent__list': undefined
  'show-docu__number': unknown
  update_things: unknown
  'mentra:skills-updated': unknown
  update_reader_info: unknown
  get_book_cover: unknown
  getBookNoteList: unknown
  deleteBookNote: unknown
  deleteBookNoteImg: unknown
}

/** Older senders name the kind in `what`. */
interface MainWhatNotices {
  docuSuccess: unknown
  docuError: unknown
  updateCloudStorage: undefined
}

/** To the personal centre, `notify_person`. */
interface PersonNotices {
  'refresh-user-info': undefined
  'un-read-count': number
  'get-used-storage': undefined
  'update-pwd': undefined
  'navigate-to-tab': { tabName: string }
}

/** To the main window's file station, `notify_docu`. */
interface DocuNotices {
  handleRetry: { id: string | number }
}

/** To the main window and the cloud drive, `notify_cloud`. */
interface CloudNotices {
  update_file_msg: { type: CloudChange }
  /** `download` counts what waits or runs, in both directions. */
  update_number: { download: number; error: number }
  /** down_filepath.json has new entries. */
  download_done: undefined
}

export type CloudChange = 'upload' | 'delete' | 'refresh' | 'rename'

/** To the main window and the article window, `notify_article`. */
interface ArticleNotices {
  add_article: unknown
}

/** To the reader window of the book `localId`, `notify_reader`. */
export interface ReaderNotices {
  res_getBookNoteList: unknown
  res_deleteBookNote: unknown
  res_deleteBookNoteImg: unknown
  /** Another device has read on: the place that it reached. */
  read_on: ReadingPlace
}

/** Pictures of the cloud for the open note: their names, as the JSON text of a list. */
interface ChosenPictures {
  what: 'add_image2'
  list: string
  data?: undefined
}

export type NotifyMainMessage = Event<MainNotices> | What<MainWhatNotices> | ChosenPictures
export type NotifyPersonMessage = Event<PersonNotices>
export type NotifyDocuMessage = What<DocuNotices>
export type NotifyCloudMessage = Event<CloudNotices> | What<{ updateCloudStorage: undefined }>
export type NotifyArticleMessage = Event<ArticleNotices>
export type NotifyReaderMessage = Event<ReaderNotices> & { localId: string }
/** To the sticky note of `dirId`; a reminder pop-up gets {needNoticeItem}, the item as JSON text. */
export type NotifyMsgMessage = { dirId: string; [field: string]: unknown } | { needNoticeItem: string }

/** The kind of a notice, however old its sender. */
export const noticeKind = (notice: object): string | undefined => {
  const { event, what } = notice as { event?: string; what?: string }
  return event ?? what
}
