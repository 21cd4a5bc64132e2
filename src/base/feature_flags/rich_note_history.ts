/** Whether the version here is kept before one from the cloud takes its place. */
export const RICH_NOTE_HISTORY_ENABLED = true

export const isRichNoteHistoryEnabled = (): boolean => RICH_NOTE_HISTORY_ENABLED
