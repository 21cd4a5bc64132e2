/** A Markdown file that is read and edited beside the chat, without harm to what the editor cannot keep. */
import { renderReplyHtmlForExport } from '../messages/reply_html.ts'

export interface MarkdownFile {
  readonly path: string
  /** The whole file as it was last read or written. */
  readonly text: string
  /** Kept aside and written back as it is: skill files need it. */
  readonly frontMatter: string
  readonly body: string
}

const FRONT_MATTER = /^---\r?\n[^]*?\r?\n---[ \t]*(?:\r?\n|$)/

export function splitMarkdownFile(path: string, text: string): MarkdownFile {
  const [frontMatter = ''] = FRONT_MATTER.exec(text) ?? []
  return { path, text, frontMatter, body: text.slice(frontMatter.length) }
}

/** Whether the file would read the same if the editor wrote it back. One that is not UTF-8 would not. */
export const isKeptByEditor = ({ body }: MarkdownFile, written: string): boolean =>
  !body.includes('\uFFFD') && !hasIndentedCode(body) && looksOf(body) === looksOf(written)

type FileSave =
  | { readonly kind: 'saved'; readonly file: MarkdownFile }
  | { readonly kind: 'unchanged' }
  | { readonly kind: 'refused'; readonly reason: string }

interface Files {
  existsSync(path: string): boolean
  readFileSync(path: string): string | undefined
  writeFileSync(path: string, text: string): void
}

/** A file that no longer holds what was read is not overwritten. */
export function saveEditedMarkdownFile(file: MarkdownFile, markdown: string, files: Files): FileSave {
  if (markdown.trim() === file.body.trim()) return { kind: 'unchanged' }
  if (!files.existsSync(file.path)) return { kind: 'refused', reason: 'Markdown 文件不存在，无法保存' }
  if (files.readFileSync(file.path) !== file.text)
    return { kind: 'refused', reason: '文件已在别处修改，未覆盖；改动仍在右侧窗格中' }
  const text = `${file.frontMatter}${markdown.trimEnd()}\n`
  files.writeFileSync(file.path, text)
  return { kind: 'saved', file: splitMarkdownFile(file.path, text) }
}

const looksOf = (markdown: string): string =>
  renderReplyHtmlForExport(markdown)
    .replace(/ data-start-line="\d+"/g, '')
    .replace(/\s+/g, ' ')
    .trim()

/** The editor writes it back without its indentation. */
const hasIndentedCode = (text: string): boolean => /(?:^|\n)\r?\n(?: {4}|\t)\S/.test(text)
