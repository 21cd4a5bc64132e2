/** A Markdown file that is read and edited beside the chat, without harm to what the editor cannot keep. */
import { keepBlanks } from '../../../base/utils/string_utils.ts'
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
 * Shows the file's text with `show`, which answers the editor's Markdown. Undefined when the editor has lost something
 * of it: an edit would then damage the file.
 */
export function showMarkdownFile(text: string, show: (html: string) => string): MarkdownFile | undefined {
  const [frontMatter = ''] = FRONT_MATTER.exec(text) ?? []
  const body = text.slice(frontMatter.length)
  const own = fileLines(body)
  const plain = new Set<number>()
  const lostLines = () => {
    const shown = shownLines(show(toHtml(body, plain)))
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
export function editMarkdownFile(file: MarkdownFile, markdown: string): MarkdownFile {
  const lines = followEdit(file.lines, markdown)
  return lines === file.lines ? file : { ...file, lines }
}

export const textOfFile = ({ frontMatter, lines }: MarkdownFile): string => frontMatter + textOfLines(lines)

/** Each line of the file becomes one of the editor's. Code, and the lines in `plain`, show every sign as it stands. */
function toHtml(body: string, plain: ReadonlySet<number>): string {
  let fence = ''
  const lines = fileLines(body).map(({ text }, i) => {
    const isCode = fence !== ''
    fence = fenceAfter(fence, text)
    return isCode || fence || plain.has(i) ? hideText(keepBlanks(text)) : prepareLine(text)
  })
  return showLiterals(markdownToNote(lines.join('\n')))
}

/** The editor's dialect reads something else in some lines: those keep their marks in sight. */
function prepareLine(line: string): string {
  const { kind, indent, mark, text } = partsOf(line)
  if (kind === 'rule') return '---'
  // the editor's dialect has one mark for each kind of list
  const dialectMark = mark.replace(/^[*+]/, '-').replace(/^(\d+)\)/, '$1.')
  const start = (kind === 'text' ? hideText(keepBlanks(indent)) : indent) + dialectMark
  // a table is read as a whole
  if (kind === 'table' || HARMLESS.test(text)) return start + text
  const kept = [start + hideLiterals(text), start + hideText(text)].find((prepared) => {
    const back = shownLines(noteToMarkdown(showLiterals(markdownToNote(prepared))))
    return back.length === 1 && isSameLine(line, back[0] ?? '')
  })
  return kept ?? hideText(keepBlanks(line))
}
