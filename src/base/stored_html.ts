/**
 * The marks of stored note HTML. Editor, note format, previews and exports all read them, and so does the notebook:
 * they never change.
 */
const CLASS_PREFIX = 'vizevid-'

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

/** The text without the ticks of its linked to-dos: those belong to the to-dos, wherever they were ticked. */
export const withoutTicks = (html: string): string =>
  html.replace(/<li\b[^>]*\sdata-thing-id=[^>]*>/g, (line) => line.replace(TICK, ''))

/** The text without the invisible character that holds a place for the caret behind inline code. */
export const withoutCaretSpaces = (html: string): string => html.replace(/(<\/span>)(?:\u200B|&ZeroWidthSpace;)/g, '$1')

const TICK = new RegExp(String.raw`\s*(?<![\w-])${STORED_CLASS.DONE}(?![\w-])`, 'g')
const BLOCK_TAG = /^<\/?(?:p|div|h[1-6]|hr|[ou]l|li|table|caption|t(?:head|body|foot|[rdh])|blockquote)[\s/>]/i
const LINE_START = /^<(?:p|div|h[1-6]|li|caption|t[dh]|blockquote)[\s>]/i

/**
 * Some notes were stored with escaped quotes and line breaks. They are undone where they can only be that: quotes
 * inside tags, line breaks between blocks. In the text, as in C:\notes, the same signs are the user's.
 */
export const unescapeStoredHtml = (html: string): string =>
  dropEscapedLineBreaks(html.replace(/<[^<>]*\\"[^<>]*>/g, (tag) => tag.replaceAll('\\"', '"')).replace(/\\\\\n/g, ''))

/**
 * Some notes were stored with escaped line breaks. Between two blocks a backslash and an n are removed when nothing
 * else is there; in a line, as in C:\notes or all by themselves, they are the user's.
 */
export function dropEscapedLineBreaks(html: string): string {
  if (!html.includes('\\n')) return html
  return html.replace(/(^|<[^<>]*>)(?:\s*\\n)+\s*(?=(<[^<>]*>|$))/g, (all, before: string, after: string) => {
    const isBetweenBlocks = [before, after].every((tag) => !tag || BLOCK_TAG.test(tag))
    const isWholeLine = LINE_START.test(before) && (!after || after.startsWith('</'))
    return isBetweenBlocks && !isWholeLine ? before : all
  })
}
