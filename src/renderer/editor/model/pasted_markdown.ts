import { escapeHtmlEntities, keepBlanks } from '../../../base/utils/string_utils.ts'

/** A heading, an item, the line below the head of a table, or bold words. */
const MARKED_UP =
  /^(?:#{1,3} |[-*] |\d{1,3}\. |\|(?:\s*:?-+:?\s*\|)+\s*$)|(?<![\w)\]*])\*\*(?=[^\s*])[^*\n]*[^\s*]\*\*(?!\*)/m
const FENCED = /^(```|~~~).*\n(?:[^]*?\n)?(?:\1.*$|(?![^]))/gm
const INDENTED = /^[ \t]+(?![-*] |\d+\. |[ \t])\S.*$/gm
/** A line that opens a block of a program, or ends its statement, before an indented one. */
const PROGRAM = /[;,:{([|][ \t]*\n+[ \t]+(?![-*] |\d+\. )\S/
/** No program has these at the beginning of a line: a table, a fence, a task. Nor links. */
const WRITTEN = /^(?:\|(?:\s*:?-+:?\s*\|)+\s*$|```|~~~|[-*] \[[ x]\] )|\]\(https?:/m

export const isMarkdown = (text: string): boolean => MARKED_UP.test(text) && (WRITTEN.test(text) || !PROGRAM.test(text))

const HIDDEN = 0xf0000
const LITERAL_SIGNS = /[!-~\u00A0]/g
/** A note takes no pictures from a text; what names one stays to be read. */
const PICTURE = /!\[[^\]\n]*\]\([^)\n]*\)/g
/** Stars and their like between digits are no marks: 3*4*5. */
const CALCULATION = /\d+(?:(?:[*_~^=]+| [*_~^=]+ )\d+)+/g

/** The mark of a footnote, whose words would else become an address that nobody sees. */
const FOOTNOTE = /\[\^[^\]\s]+\]/g

const CODE = /(?<!`)(`+)(?!`)([^\n]+?)(?<!`)\1(?!`)/g

/**
 * What is no markup though it looks like it, in characters that the converter does not know. Only the marks around
 * code within a line stay where a note has such code.
 */
export const hideLiterals = (text: string, hasCode = false): string =>
  text
    .replace(FENCED, (block) => block.split('\n').map(hideLine).join('\n'))
    .replace(INDENTED, hideLine)
    .replace(CODE, (all, _marks, code: string) => (hasCode ? `\`${hideText(code)}\`` : hideText(all)))
    .replace(PICTURE, hideText)
    .replace(FOOTNOTE, hideText)
    .replace(CALCULATION, hideText)

export const showLiterals = (html: string): string =>
  html.replace(/[\u{F0000}-\u{F00FF}]/gu, (sign) =>
    escapeHtmlEntities(String.fromCharCode((sign.codePointAt(0) ?? 0) - HIDDEN)),
  )

const hideLine = (line: string): string => hideText(keepBlanks(line || ' '))
/** Text that is to be shown as it stands; `showLiterals` brings it back. */
export const hideText = (text: string): string =>
  text.replace(LITERAL_SIGNS, (sign) => String.fromCodePoint(HIDDEN + sign.charCodeAt(0)))
