import { Parser } from 'htmlparser2'

export interface HtmlElement {
  readonly tag: string
  readonly attributes: Readonly<Record<string, string>>
  readonly children: HtmlNode[]
}
export type HtmlNode = HtmlElement | string

/** The tree of a piece of HTML. Tags are lower-case, and texts hold characters in place of references. */
export function parseHtml(html: string): HtmlElement {
  const root: HtmlElement = { tag: 'root', attributes: {}, children: [] }
  const open = [root]
  const parser = new Parser({
    onopentag(tag, attributes) {
      const element = { tag, attributes, children: [] }
      open.at(-1)?.children.push(element)
      open.push(element)
    },
    ontext: (text) => void open.at(-1)?.children.push(text),
    onclosetag: () => void open.pop(),
  })
  parser.end(html)
  return root
}

/** The declarations of a `style` attribute; names are lower-case. */
export function stylesOf({ attributes }: HtmlElement): ReadonlyMap<string, string> {
  const declarations = (attributes['style'] ?? '').split(';').map((one) => {
    const colon = one.indexOf(':')
    return [one.slice(0, colon).trim().toLowerCase(), one.slice(colon + 1).trim()] as const
  })
  return new Map(declarations.filter(([name]) => name))
}

export const hasClass = ({ attributes }: HtmlElement, name: string): boolean =>
  (attributes['class'] ?? '').split(/\s+/).includes(name)
