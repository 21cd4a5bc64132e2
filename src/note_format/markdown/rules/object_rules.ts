import { isRecord } from '../../../base/is_record.ts'
import type { DomElement } from '../../dom.ts'
import { escapeAttribute, protectReferences, quoteHtml } from '../inline/escape_html.ts'
import type { ImageToken, MarkdownBlockRule, MultimodalToken, ParsedBlock, Written } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'

/** "![title](data)" */
export class ImageRule implements MarkdownBlockRule<ImageToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<ImageToken> | undefined {
    const line = lines[index] ?? ''
    if (!line.startsWith('![')) return undefined
    const parts = cut(line.slice(2), '](', ')')
    if (!parts) return undefined
    const [text = '', content = ''] = parts
    return { token: { type: MarkdownBlockType.Image, text, content }, index }
  }

  render({ text, content, startLine = 0 }: ImageToken): string {
    const attributes = `data-data="${encodeData(content)}" data-type="7" data-title="${quoteHtml(text)}"`
    return `<p data-start-line="${startLine}"><img ${attributes}/></p>`
  }

  serialize(element: DomElement): Written | undefined {
    const image = imageOf(element)
    if (!image || Number.parseInt(image.getAttribute('data-type') ?? '', 10) !== MarkdownBlockType.Image)
      return undefined
    return { text: `![image](${readData(image)})\n` }
  }
}

/** "@[title](kind)(data)" */
export class MultimodalRule implements MarkdownBlockRule<MultimodalToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<MultimodalToken> | undefined {
    const line = lines[index] ?? ''
    if (!line.startsWith('@[')) return undefined
    const parts = cut(line.slice(2), '](', ')(', ')')
    if (!parts) return undefined
    const [text = '', modalType = '', content = ''] = parts
    return { token: { type: MarkdownBlockType.Multimodal, text, modalType, content }, index }
  }

  render({ text, modalType, content, startLine = 0 }: MultimodalToken): string {
    const attributes =
      `data-data="${encodeData(content)}" data-modal-type="${escapeAttribute(modalType)}"` +
      ` data-title="${quoteHtml(text)}"`
    return `<p data-start-line="${startLine}"><img ${attributes}/></p>`
  }

  serialize(element: DomElement): Written | undefined {
    const image = imageOf(element)
    if (!image || image.getAttribute('data-type') !== null) return undefined
    const title = protectReferences(image.getAttribute('data-title') ?? '')
    return { text: `@[${title}](${image.getAttribute('data-modal-type') ?? ''})(${readData(image)})\n` }
  }
}

/** The pieces before each of the ends, which follow one another. */
function cut(text: string, ...ends: readonly string[]): string[] | undefined {
  const parts: string[] = []
  let start = 0
  for (const end of ends) {
    const found = text.indexOf(end, start)
    if (found < 0) return undefined
    parts.push(text.slice(start, found))
    start = found + end.length
  }
  return parts
}

function imageOf(element: DomElement): DomElement | null {
  if (element.tagName === 'IMG') return element
  return element.tagName === 'P' ? element.querySelector('img') : null
}

function encodeData(content: unknown): string {
  const text = typeof content === 'string' ? content : (JSON.stringify(content) ?? '')
  // a text that is still being received may end within a character
  return encodeURIComponent(text.toWellFormed())
}

/** The object's record with the size that it has on the page; data of another form stays as it is. */
function readData(image: DomElement): string {
  const encoded = image.getAttribute('data-data') ?? ''
  let data = encoded
  try {
    data = decodeURIComponent(encoded)
    const record: unknown = JSON.parse(data)
    if (!isRecord(record)) return data
    const size = Object.fromEntries(
      ['width', 'height'].flatMap((side) => {
        const length = Number.parseInt(image.getAttribute(side) ?? '', 10)
        return Number.isNaN(length) ? [] : [[side, length]]
      }),
    )
    // the first ")" ends the data, so none may stand in a name
    return JSON.stringify({ ...record, ...size }).replaceAll(')', String.raw`\u0029`)
  } catch {
    return data // a plain file name, or a damaged record: nothing to set into it
  }
}
