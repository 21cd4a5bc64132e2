/**
 * The document model that writing back and incremental nodes work on. Pages hand in their own, so there these are the
 * browser's types; where no browser's types are known, they name what the note format reads of a node.
 */
type PageType<Name extends string, Elsewhere> =
  typeof globalThis extends Record<Name, { prototype: infer Type }> ? Type : Elsewhere

interface PlainNode {
  readonly nodeType: number
  readonly nodeName: string
  textContent: string | null
  readonly childNodes: ArrayLike<PlainNode> & Iterable<PlainNode>
  readonly parentElement: PlainElement | null
  readonly previousSibling: PlainNode | null
  readonly nextSibling: PlainNode | null
}

interface PlainElement extends PlainNode {
  readonly tagName: string
  readonly classList: { contains(name: string): boolean }
  readonly children: ArrayLike<PlainElement> & Iterable<PlainElement>
  readonly firstElementChild: PlainElement | null
  readonly previousElementSibling: PlainElement | null
  readonly nextElementSibling: PlainElement | null
  innerHTML: string
  getAttribute(name: string): string | null
  setAttribute(name: string, value: string): void
  closest(selector: string): PlainElement | null
  querySelector(selector: string): PlainElement | null
  querySelectorAll(selector: string): Iterable<PlainElement>
  append(...nodes: (PlainNode | string)[]): void
  after(...nodes: (PlainNode | string)[]): void
  remove(): void
}

interface PlainParser {
  parseFromString(
    html: string,
    type: 'text/html',
  ): {
    readonly body: PlainElement
    getElementById(id: string): PlainElement | null
    createElement(name: string): PlainElement
  }
}

export type DomNode = PageType<'Node', PlainNode>
export type DomElement = PageType<'Element', PlainElement>
export type HtmlParser = PageType<'DOMParser', PlainParser>

export function isElement(node: DomNode | null): node is DomElement {
  return node?.nodeType === 1
}

export function isText(node: DomNode | null): boolean {
  return node?.nodeType === 3
}

/** The page's own HTML parser; undefined in a process that has none. */
export function pageParser(): HtmlParser | undefined {
  const { DOMParser } = globalThis as { DOMParser?: new () => HtmlParser }
  return DOMParser && new DOMParser()
}
