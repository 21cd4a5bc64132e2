/** The events of `main.emitEvent` and `main.onEvent`, each with its payload. */
export interface MainWindowEvents extends FolderEvents, NoteCommands, SectionEvents {}

type JsonText = string

interface FolderEvents {
  CREATE_FOLDER: undefined
  MOVE_FOLDER: JsonText
  REFRESH_BAR: undefined
}

interface NoteCommands {
  /** These three name the folder, unless it is the current one. */
  CREATE_NOTE: JsonText | undefined
  CREATE_MIND: JsonText | undefined
  CREATE_MIXTURE: JsonText | undefined
  COPY_NOTE: JsonText
  SET_STAR: JsonText | undefined
  SET_ENCRYPT: JsonText | undefined
  REMOVE_TO_RECYCLE: JsonText | undefined
  RESTORE_NOTE: JsonText
  CLEAR_RECYCLE: undefined
}

/** Leads the calendar, the to-dos or the bookshelf to an entry. */
interface SectionEvents {
  'change-calendar-mode': 'calendar' | 'things'
  selectEvent: { date: Date; id: string | number }
  THINGS_CHANGE_DIR: string
  THINGS_SEARCH: { dirId: string; id: string }
  BOOK_CHANGE_DIR: string
}

export type MainWindowEvent = keyof MainWindowEvents

/** A payload that may be undefined may be left out. */
export type PayloadOf<K extends MainWindowEvent> = undefined extends MainWindowEvents[K]
  ? [payload?: MainWindowEvents[K]]
  : [payload: MainWindowEvents[K]]
