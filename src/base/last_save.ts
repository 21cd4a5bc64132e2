/**
 * Raised on the main page's window just before it goes, at a logout or the program's end. Whoever holds something
 * unsaved adds the saving to the list in `detail`, and the main process waits for its `LastSave`. It is no channel, since a
 * page that is still loading, or has nothing to save, would owe an answer.
 */
export const LAST_SAVE_EVENT = 'strivo-last-save'

/** Whether it is stored. What is "kept" is in the backup, from where another window or the next start stores it. */
export type LastSave = boolean | 'kept'

/** A page or a core that hangs must not keep the program from ending. */
export const LAST_SAVE_MS = 10_000
/** For each thing that a page stores, so that one which hangs does not speak for the others. */
export const LAST_SAVE_PART_MS = 8000
