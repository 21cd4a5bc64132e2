/** A Markdown file that is read and edited beside the chat, without harm to what the editor cannot keep. */
import { keepBlanks } from '../../../base/utils/string_utils.ts'
import { isTableLine } from '../../../note_format/markdown/rules/strict_table.ts'
import { markdownToNote, noteToMarkdown } from '../../editor/model/markdown.ts'
import { hideLiterals, hideText, showLiterals } from '../../editor/model/pasted_markdown.ts'
import {
  fenceAfter,
  type FileLine,
  fileLines,
  followEdit,
  isSameLine,
  partsOf,
  shownLines,
  TABLE_RULE,
  textOfLines,
} from './markdown_lines.ts'

export interface MarkdownFile {
  /** Kept aside and written back as it is: skill files need it. */
  readonly frontMatter: string
  readonly lines: readonly FileLine[]
}

const FRONT_MATTER = /^\uFEFF?(?:---\r?\n[^]*?\r?\n---[ \t]*(?:\r?\n|$))?/
/** Nothing in it can be a mark. */
const HARMLESS = /^[\p{L}\p{N}\s.,;:!?'"()，。；：！？、“”‘’（）《》/%-]*$/u

/**
 * Shows the file's text with `show`, which answers the editor's HTML. Undefined when the editor has lost something of
 * it: an edit would then damage the file.
 */
export function showMarkdownFile(text: string, show: (html: string) => string): MarkdownFile | undefined {
  const [frontMatter = ''] = FRONT_MATTER.exec(text) ?? []
  const body = text.slice(frontMatter.length)
  const own = fileLines(body)
  const plain = new Set<number>()
  const lostLines = () => {
    const shown = shownLines(toMarkdown(show(toHtml(body, plain))))
    const lines = own.map((line, i) => ({ ...line, shown: shown[i] ?? '' }))
    const lost = lines.flatMap((line, i) => (isSameLine(line.text, line.shown) ? [] : [i]))
    return { lines, lost, isWhole: !lost.length && shown.length === own.length }
  }
  let result = lostLines()
  if (!result.isWhole) {
    for (const i of result.lost) plain.add(i)
    result = lostLines()
  }
  return result.isWhole ? { frontMatter, lines: result.lines } : undefined
}

/** The file after an edit; the same one when nothing has changed. */
export function editMarkdownFile(file: MarkdownFile, html: string): MarkdownFile {
  const lines = followEdit(file.lines, toMarkdown(html))
  return lines === file.lines ? file : { ...file, lines }
}

export const textOfFile = ({ frontMatter, lines }: MarkdownFile): string => frontMatter + textOfLines(lines)

/** The editor keeps the head of a table among the other rows, where no rule is written below it. */
function toMarkdown(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const table of body.querySelectorAll('table')) table.createTHead().append(...Array.from(table.rows).slice(0, 1))
  return noteToMarkdown(body.innerHTML)
}

/** Each line of the file becomes one of the editor's. Code, and the lines in `plain`, show every sign as it stands. */
function toHtml(body: string, plain: ReadonlySet<number>): string {
  const own = fileLines(body)
  const isRow = (i: number) => !plain.has(i) && isTableLine(own[i]?.text ?? '')
  let fence = ''
  let rows = 0
  const lines = own.map(({ text }, i) => {
    const isCode = fence !== ''
    fence = fenceAfter(fence, text)
    const isText = isCode || fence || plain.has(i)
    // the editor's dialect takes rows without a rule for a table, too, and knows the rule by three dashes
    const isInTable = !isText && isRow(i) && (rows > 0 || (isRow(i + 1) && TABLE_RULE.test(own[i + 1]?.text ?? '')))
    rows = isInTable ? rows + 1 : 0
    if (isInTable) return rows === 2 ? text.replace(/-+/g, '---') : prepareRow(text)
    return isText ? hideText(keepBlanks(text)) : prepareLine(text)
  })
  return showLiterals(markdownToNote(lines.join('\n')))
}

/** In code, the editor's dialect takes "[…]" for handwriting and hides it. A border stays one, escaped or not. */
const prepareRow = (row: string): string =>
  hideLiterals(row.trimStart(), true)
    .replaceAll(hideText(String.raw`\|`), String.raw`\|`)
    .replaceAll(hideText('|'), '|')

/** The editor's dialect reads something else in some lines: those keep their marks in sight. */
function prepareLine(line: string): string {
  const { kind, indent, mark, text } = partsOf(line)
  if (kind === 'rule') return '---'
  // the editor's dialect has one mark for each kind of list
  const dialectMark = mark.replace(/^[*+]/, '-').replace(/^(\d+)\)/, '$1.')
  const start = (kind === 'text' ? hideText(keepBlanks(indent)) : indent) + dialectMark
  if (HARMLESS.test(text)) return start + text
  const kept = [start + hideLiterals(text), start + hideText(text)].find((prepared) => {
    const html = markdownToNote(prepared)
    // the editor takes a link out of its heading, and no line below would be at its place
    if (kind === 'heading' && html.includes('<a ')) return false
    const back = shownLines(noteToMarkdown(showLiterals(html)))
    return back.length === 1 && isSameLine(line, back[0] ?? '')
  })
  return kept ?? hideText(keepBlanks(line))
}
