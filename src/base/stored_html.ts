/**
 * The marks of stored note HTML. Editor, note format, previews and exports all read them, and so does the notebook:
 * they never change.
 */
export const CLASS_PREFIX = 'vizevid-'

export const STORED_CLASS = {
  TASK_LIST: `${CLASS_PREFIX}task-container`,
  TASK_ITEM: `${CLASS_PREFIX}task-item`,
  /** A task item that is done. */
  DONE: 'active',
  /** A list's number that the user fixed. */
  MANUAL_START: `${CLASS_PREFIX}custom-start-manual`,
  /** An item that only carries a nested list; read, not written. */
  LIST_WRAPPER: `${CLASS_PREFIX}list-wrapper`,
} as const

/** Values of `data-mce-type`. */
export const BLOCK_TYPE = {
  ORDERED: 'orderList',
  BULLET: 'unorderList',
  TASK: 'task',
  QUOTE: 'quoteList',
  CODE_LINE: 'codeList',
  INLINE_CODE: 'code',
} as const
