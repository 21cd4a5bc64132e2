/**
 * Raised on the main page's window just before it goes, at a logout or the program's end. Whoever holds something
 * unsaved adds the saving to the list in `detail`, and the main process waits for it. It is no channel, since a page
 * that is still loading, or has nothing to save, would owe an answer.
 */
export const LAST_SAVE_EVENT = 'strivo-last-save'
