/**
 * The one way by which a piece of outside HTML (notes, clipboard, books, articles, model answers) gets into a page.
 * A whole document goes into `sandboxed_frame.vue` instead. `scripts/check_html.ts` refuses other ways.
 */
import DOMPurify, { type UponSanitizeAttributeHookEvent } from 'dompurify'
import type { Directive } from 'vue'

declare const isClean: unique symbol
/** Markup that has passed a cleaner. */
export type CleanHtml = string & { readonly [isClean]: true }

interface CleanerRules {
  /** In place of all harmless tags. */
  readonly onlyTags?: readonly string[]
  /** In place of all harmless attributes and `data-*`. */
  readonly onlyAttributes?: readonly string[]
  /** Such as "style", whose sheet then holds for the whole page and is not searched for addresses. */
  readonly moreTags?: readonly string[]
  readonly moreAttributes?: readonly string[]
  readonly withoutAttributes?: readonly string[]
  /** Keeps SVG and MathML: diagrams and formulas. */
  readonly keepsDrawings?: boolean
  /** For content in a shadow tree, where an id stands in for nothing. */
  readonly keepsIds?: boolean
}

interface CleanOptions {
  /** Whether a picture or link may name this local file; a relative address names one too. None may, when absent. */
  readonly allowsFile?: (address: string, element: Element) => boolean
  /** Changes the cleaned nodes before they are handed out. It must add nothing from outside. */
  readonly edit?: (content: DocumentFragment) => void
}

const FORBIDDEN_TAGS = ['style', 'form', 'input', 'button', 'textarea', 'select', 'audio', 'video', 'source', 'track']
/** An id could stand in for one of the page's own elements; the others load files. */
const FORBIDDEN_ATTRIBUTES = ['id', 'srcset', 'background', 'poster']
const ADDRESS_ATTRIBUTES = new Set(['src', 'href', 'xlink:href', 'poster', 'background'])
const OPEN_SCHEMES = /^(?:https?|mailto|tel|data|blob|strivo(?:-[a-z-]+)?):$/
/** A single letter is a drive of Windows. */
const LOCAL_SCHEMES = /^(?:file|[a-z]):$/
/** A backslash can spell "url" in another way. */
const LOADS_FILE = /url\((?!["']?#)|image-set\(|\\.*\(/is

/** Leaves markup that runs nothing and reads no local file. Make one for each kind of content, and keep it. */
export class HtmlCleaner {
  private readonly purifier = DOMPurify(window)
  private readonly keepsIds: boolean
  private allowsFile: CleanOptions['allowsFile']

  constructor(rules: CleanerRules = {}) {
    const { onlyTags, onlyAttributes, moreTags = [], moreAttributes = [], withoutAttributes = [] } = rules
    const drawings = rules.keepsDrawings ?? false
    this.keepsIds = rules.keepsIds ?? false
    this.purifier.setConfig({
      ...(onlyTags && { ALLOWED_TAGS: [...onlyTags] }),
      ...(onlyAttributes && { ALLOWED_ATTR: [...onlyAttributes], ALLOW_DATA_ATTR: false }),
      ADD_TAGS: [...moreTags],
      ADD_ATTR: [...moreAttributes],
      FORBID_TAGS: [...FORBIDDEN_TAGS.filter((tag) => !moreTags.includes(tag)), ...(drawings ? [] : ['svg', 'math'])],
      FORBID_ATTR: [...FORBIDDEN_ATTRIBUTES.filter((name) => !moreAttributes.includes(name)), ...withoutAttributes],
      // `checkAttribute` judges the schemes; script addresses are refused in any case
      ALLOW_UNKNOWN_PROTOCOLS: true,
      // else the parser moves a leading style sheet into the head
      FORCE_BODY: moreTags.includes('style'),
      RETURN_DOM_FRAGMENT: true,
    })
    this.purifier.addHook('uponSanitizeAttribute', (element, attribute) => this.checkAttribute(element, attribute))
  }

  /** The nodes belong to a document that loads nothing, until they are put into the page. */
  fragment(html: string, { allowsFile, edit }: CleanOptions = {}): DocumentFragment {
    this.allowsFile = allowsFile
    const content = this.purifier.sanitize(html, { RETURN_DOM_FRAGMENT: true }) ?? document.createDocumentFragment()
    edit?.(content)
    return content
  }

  html(html: string, options?: CleanOptions): CleanHtml {
    return htmlOf(this.fragment(html, options)) as CleanHtml
  }

  private checkAttribute(element: Element, attribute: UponSanitizeAttributeHookEvent): void {
    const { attrName: name, attrValue: value } = attribute
    // the purifier itself refuses ids that are also members of the document, such as "title"
    if (name === 'id' && this.keepsIds) attribute.forceKeepAttr = true
    else if (name === 'style' && LOADS_FILE.test(value)) {
      const declarations = value.split(';').filter((one) => !LOADS_FILE.test(one))
      attribute.attrValue = declarations.join(';')
    } else if (ADDRESS_ATTRIBUTES.has(name) && !this.allowsAddress(value, element)) attribute.keepAttr = false
  }

  private allowsAddress(address: string, element: Element): boolean {
    if (address.startsWith('#')) return true
    const scheme = URL.parse(address, 'file:///')?.protocol ?? ''
    return LOCAL_SCHEMES.test(scheme) ? (this.allowsFile?.(address, element) ?? false) : OPEN_SCHEMES.test(scheme)
  }
}

let usualCleaner: HtmlCleaner | undefined

/** By the usual rules: text, its formats, tables, links and pictures stay. */
export const cleanHtml = (html: string, options?: CleanOptions): CleanHtml =>
  (usualCleaner ??= new HtmlCleaner()).html(html, options)

export function setHtml(element: Element, html: CleanHtml): void {
  element.innerHTML = html
}

/** In templates: `<div v-clean-html="cleanHtml(answer)" />`. */
export const vCleanHtml: Directive<Element, CleanHtml> = (element, { value, oldValue }) => {
  if (value !== oldValue) setHtml(element, value)
}

/** The markup of the nodes, which leave the fragment; no picture of them is loaded. */
export function htmlOf(fragment: DocumentFragment): string {
  const holder = document.createElement('template')
  holder.content.append(fragment)
  return holder.innerHTML
}
