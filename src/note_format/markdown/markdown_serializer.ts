import type { DomElement, DomNode } from '../dom.ts'
import { isElement, isText } from '../dom.ts'
import { protectReferences } from './inline/escape_html.ts'
import { writeStars } from './inline/marks.ts'
import { StyledTextRule } from './inline/styled_text_rule.ts'
import type { MarkdownConverterOptions } from './options.ts'
import { FileUriRule } from './rules/file_uri_rule.ts'
import { HeadingRule, HorizontalLineRule, ParagraphRule, QuoteRule } from './rules/line_rules.ts'
import { BulletListRule, NumberedListRule, TaskListRule } from './rules/list_rules.ts'
import { ImageRule, MultimodalRule } from './rules/object_rules.ts'
import { isList, isWrapper } from './rules/written_lists.ts'
import type { FrontMatter, MarkdownBlockRule, Written } from './tokens.ts'

/** Groups the nodes of one block of a text that is still being received. */
export const GROUP_TYPE = { PREVIEW: 'incrementalPreview', RENDERED: 'incrementalRenderGroup' } as const

const TABLE_ELEMENTS = new Set(['TABLE', 'THEAD', 'TBODY', 'TFOOT', 'TR', 'TH', 'TD'])
const LIST_ELEMENTS = new Set(['OL', 'UL', 'LI'])

type InlineSerializer = (element: DomElement, childrenText: string) => Written | undefined

/** Writes the editor's elements as text. Elements that no rule knows give the text of their children. */
export class MarkdownSerializer {
  protected readonly options: MarkdownConverterOptions
  private readonly objectRules = [new ImageRule(), new MultimodalRule()]
  private readonly tagRules: readonly MarkdownBlockRule[]
  private readonly blockRules: readonly MarkdownBlockRule[]
  private readonly serializeInline: InlineSerializer

  constructor(options: MarkdownConverterOptions = {}) {
    this.options = options
    this.tagRules = this.createTagRules()
    this.blockRules = [
      new HeadingRule(options),
      new BulletListRule(),
      new NumberedListRule(options),
      new TaskListRule(),
      new QuoteRule(),
      new ParagraphRule(options),
    ]
    this.serializeInline = this.createInlineSerializer()
  }

  serializeContent(root: DomElement): string {
    const text = Array.from(root.children, (element) =>
      this.isTransparentRenderGroup(element)
        ? Array.from(element.childNodes, (node) => this.serializeTopLevelNode(node)).join('')
        : this.serializeTopLevelElement(element),
    ).join('')
    return this.finish(text)
  }

  serializeText(element: DomElement): string {
    const nested: string[] = []
    const hasWords = element.tagName === 'LI' && !isWrapper(element)
    const text = Array.from(element.childNodes, (node) => {
      if (!isElement(node)) return isText(node) && !this.isLayout(node, element) ? this.writeText(node) : ''
      if (node.tagName === 'BR') return writeBreak(node)
      if (node.tagName === 'IMG') return this.serializeObject(node)
      const inner = this.serializeText(node)
      if (hasWords && isList(node)) {
        nested.push(inner)
        return ''
      }
      return this.serializeInline(node, inner)?.text ?? inner
    }).join('')
    return (firstWritten(this.blockRules, element, text) ?? text) + nested.join('')
  }

  serializeFront(info: FrontMatter | null): string {
    if (!info) return ''
    const lines = ['---', ...Array.from(info, ([key, value]) => `${key}:${value}`)]
    return `${lines.join('\n').trim()}\n---\n`
  }

  /** Writes what only the whole line decides. */
  protected finish(text: string): string {
    return writeStars(text)
  }

  protected createTagRules(): MarkdownBlockRule[] {
    return [new FileUriRule(), new HorizontalLineRule()]
  }

  protected createInlineSerializer(): InlineSerializer {
    const rule = new StyledTextRule(this.options)
    return (element, text) => rule.serialize(element, text)
  }

  protected isTransparentRenderGroup(element: DomElement): boolean {
    const type = element.getAttribute('data-mce-type')
    return type === GROUP_TYPE.PREVIEW || type === GROUP_TYPE.RENDERED
  }

  /** Blank text that only lays out the HTML. */
  protected isLayout(node: DomNode, parent: DomElement): boolean {
    if (node.textContent?.trim()) return false
    return TABLE_ELEMENTS.has(parent.tagName) || standsByList(node)
  }

  protected writeText(node: DomNode): string {
    return protectReferences((node.textContent ?? '').replaceAll('\u200B', ''))
  }

  /** Pictures and the like take a line of their own, also where words stand beside them. */
  private serializeObject(image: DomElement): string {
    if (!image.closest('p') || image.closest('td,th,li')) return ''
    const line = firstWritten(this.objectRules, image, '')
    return line ? `\n${line}` : ''
  }

  private serializeTopLevelNode(node: DomNode): string {
    if (isElement(node)) return this.serializeTopLevelElement(node)
    return isText(node) ? (node.textContent ?? '') : ''
  }

  private serializeTopLevelElement(element: DomElement): string {
    return firstWritten(this.tagRules, element, '') ?? this.serializeText(element)
  }
}

/** A cell and an item are one line, and the last break in them only gives an empty one its height. */
function writeBreak(node: DomElement): string {
  if (!node.closest('td,th,li')) return '\n'
  return node.nextSibling ? ' ' : ''
}

export function standsByList(node: DomNode): boolean {
  return [node.previousSibling, node.nextSibling].some((beside) => beside && LIST_ELEMENTS.has(beside.nodeName))
}

function firstWritten(rules: readonly MarkdownBlockRule[], element: DomElement, text: string): string | undefined {
  for (const rule of rules) {
    const written = rule.serialize?.(element, text)
    if (written) return written.text
  }
  return undefined
}
