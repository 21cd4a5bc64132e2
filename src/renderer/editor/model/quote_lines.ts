import { escapeHtmlEntities } from '../../../base/utils/string_utils.ts'

/**
 * Pasted mail: where a line is quoted with ">", it and every later line become paragraphs that begin with "> ". HTML
 * that is more than plain lines, or quotes nothing, comes back as it is.
 */
export function quoteLinesToParagraphs(html: string): string {
  if (!/&gt;|>\s+[^<\s]/.test(html)) return html
  const { body: parsed } = new DOMParser().parseFromString(html, 'text/html')
  if (parsed.querySelector(':not(p,div,br,span,font,blockquote,meta)')) return html
  const lines = quoteLines(linesOf(parsed))
  if (!lines.some((line) => line.startsWith('>'))) return html
  const paragraphs = lines.map((line) => `<p>${escapeHtmlEntities(line) || '<br>'}</p>`).join('')
  const body = /<body[^>]*>.*<\/body>/is.exec(html)?.[0]
  return body === undefined ? paragraphs : html.replace(body, () => `<body>${paragraphs}</body>`)
}

/** A quote goes on to the end; only in it do empty lines count. */
function quoteLines(lines: readonly string[]): string[] {
  const quoted: string[] = []
  let isQuote = false
  for (const line of lines) {
    if (line.startsWith('>')) {
      isQuote = true
      quoted.push(line.replace(/^>\s*/, '> '))
    } else if (line) quoted.push(isQuote ? `> ${line}` : line)
    else if (isQuote) quoted.push('')
  }
  return quoted
}

const BLOCK = /^(?:P|DIV|BLOCKQUOTE)$/
const LINE = /^(?:P|DIV)$/

/** The lines that a reader sees, trimmed. A written "\n" counts as a break. */
function linesOf(body: Element): string[] {
  const lines: string[] = []
  let line: string | undefined
  const end = () => {
    if (line !== undefined) lines.push(line)
    line = undefined
  }
  const visit = (node: Node) => {
    if (node.nodeType === Node.TEXT_NODE) {
      const text = (node.nodeValue ?? '').replace(/\s+/g, ' ')
      if (text.trim() || line !== undefined) line = (line ?? '') + text
      return
    }
    if (node.nodeName === 'BR') {
      lines.push(line ?? '')
      line = undefined
      return
    }
    const isBlock = BLOCK.test(node.nodeName)
    if (isBlock) end()
    const before = lines.length
    for (const child of node.childNodes) visit(child)
    if (!isBlock) return
    if (line === undefined && lines.length === before && LINE.test(node.nodeName)) lines.push('')
    end()
  }
  visit(body)
  end()
  return lines.flatMap((one) => one.replaceAll('\\n', '\n').split(/\r?\n/)).map((one) => one.trim())
}
