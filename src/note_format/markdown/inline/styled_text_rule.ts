import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import type { DomElement } from '../../dom.ts'
import type { MarkdownConverterOptions } from '../options.ts'
import type { InlineRule, Written } from '../tokens.ts'
import { protectReferences, quoteHtml, unescapeHtml } from './escape_html.ts'
import { serializeMark } from './marks.ts'
import { applyMarkup } from './tags.ts'

interface TextNode {
  readonly type: 'text'
  readonly value: string
}

interface StyleNode {
  readonly type: 'style'
  readonly style: string
  readonly content: StyledText[]
}

type StyledText = TextNode | StyleNode

/**
 * The style of typed signs that would be markup without it. It shows nowhere, and as it ends a line, readers that pair
 * any two markers of a line pair none across it.
 */
export const LITERAL_STYLE = '\u2028'

/** The underline tag of a note: its ">" ends no styled text. */
const UNDERLINE_TAG = /&lt;\/?u&gt;/y

/** "<{css}words>", one within another if need be; and the way back for all inline elements. */
export class StyledTextRule implements InlineRule {
  private readonly options: MarkdownConverterOptions

  constructor(options: MarkdownConverterOptions = {}) {
    this.options = options
  }

  render({ text }: { readonly text: string }): string {
    if (!text.trim()) return ''
    return text.includes('<{') || text.includes('&lt;{')
      ? applyMarkup(text, (html, plain) => renderText(parseNestedTags(html, plain)))
      : text
  }

  serialize(element: DomElement, childrenText: string): Written | undefined {
    const text = childrenText || (element.textContent ?? '')
    const mark = serializeMark(element, text, {
      keepsStyle: this.options.eableFront === true,
      readsCode: this.options.eableHighlight === true,
    })
    if (mark) return mark
    switch (element.tagName) {
      case 'A': {
        const target = element.getAttribute('data-md-link') === 'true' && element.getAttribute('data-md-href')
        return { text: target && text ? `[${text}](${protectReferences(target)})` : text }
      }
      case 'SPAN': {
        if (element.getAttribute('data-mce-type') !== BLOCK_TYPE.INLINE_CODE) return undefined
        const label = element.getAttribute('data-handwrite')
        const code = (label ? `[${protectReferences(label)}]` : '') + text
        return { text: code && `\`${code}\`` }
      }
      case 'TH':
      case 'TD':
        return { text: `|${this.serializeTableCellText(text)}${element.nextElementSibling ? '' : '|\n'}` }
      case 'THEAD': {
        const cells = element.querySelector('tr')?.children.length ?? 0
        // the strict table form takes only three dashes for a separator
        return { text: `${text}${(this.options.isRichEditor ? '|---' : '|-').repeat(cells)}|\n` }
      }
      default:
        return undefined
    }
  }

  serializeTableCellText(text: string): string {
    const words = text
      .replaceAll('\u200B', '')
      .replace(/[\r\n]+/g, ' ')
      .replace(/[ \t]+/g, ' ')
      .trim()
    // the strict form takes an escaped "|" at either end of a cell for an empty cell
    const marked = this.options.isRichEditor ? words.replace(/^\||\|$/g, '&#124;') : words
    const cell = marked.replaceAll('|', String.raw`\|`)
    // else the strict form would take the end of the cell for an escaped "|"
    return this.options.isRichEditor && cell.endsWith('\\') ? `${cell} ` : cell
  }
}

/** Goes through the text once: notes nest these without limit, and a text may hold any number of unclosed ones. */
function parseNestedTags(text: string, plain: string): StyledText[] {
  const root: StyledText[] = []
  const open: { start: number; node: StyleNode; before: number }[] = []
  let into = root
  let done = 0
  let index = 0
  let styleEnd = 0
  const emit = (end: number) => {
    if (end > done) into.push({ type: 'text', value: text.slice(done, end) })
  }
  while (index < text.length) {
    const startLength = getTagStartLength(plain, index)
    if (startLength) {
      if (styleEnd >= 0 && styleEnd <= index) styleEnd = plain.indexOf('}', index)
      if (styleEnd < 0) break
      emit(index)
      const node: StyleNode = { type: 'style', style: text.slice(index + startLength, styleEnd), content: [] }
      open.push({ start: index, node, before: into.length })
      into.push(node)
      into = node.content
      index = done = styleEnd + 1
      continue
    }
    UNDERLINE_TAG.lastIndex = index
    const tag = plain[index] === '&' ? UNDERLINE_TAG.exec(plain)?.[0].length : undefined
    const endLength = tag || !open.length ? 0 : getTagEndLength(plain, index)
    if (endLength) {
      emit(index)
      open.pop()
      into = open.at(-1)?.node.content ?? root
      index = done = index + endLength
    } else {
      index += tag ?? 1
    }
  }
  const unclosed = open[0]
  if (!unclosed) {
    emit(text.length)
    return root
  }
  // what is never closed is text, with all that it holds
  root.length = unclosed.before
  root.push({ type: 'text', value: text.slice(unclosed.start) })
  return root
}

function getTagStartLength(text: string, index: number): number {
  if (text.startsWith('<{', index)) return 2
  return text.startsWith('&lt;{', index) ? 5 : 0
}

function getTagEndLength(text: string, index: number): number {
  if (text[index] === '>') return 1
  return text.startsWith('&gt;', index) ? 4 : 0
}

function renderText(tree: readonly StyledText[]): string {
  const html: string[] = []
  const rest: (StyledText | '</span>')[] = tree.toReversed()
  for (let node = rest.pop(); node; node = rest.pop()) {
    if (node === '</span>') html.push(node)
    else if (node.type === 'text') html.push(node.value)
    else if (isLiteral(node)) html.push(literalHtml(node.content[0]?.value ?? ''))
    else {
      html.push(`<span style="${quoteHtml(node.style)}">`)
      rest.push('</span>')
      for (const inner of node.content.toReversed()) rest.push(inner)
    }
  }
  return html.join('')
}

function isLiteral(node: StyleNode): node is StyleNode & { readonly content: readonly TextNode[] } {
  return node.style === LITERAL_STYLE && node.content.every(({ type }) => type === 'text')
}

/** As references, which the rules to come leave alone. */
const literalHtml = (text: string): string =>
  Array.from(unescapeHtml(text), (sign) => `&#${sign.codePointAt(0)};`).join('')
