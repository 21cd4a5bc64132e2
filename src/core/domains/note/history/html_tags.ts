import { Parser } from 'htmlparser2'

export type Attributes = Readonly<Record<string, string>>

/** Gives tags other attributes; everything else stays to the letter. `edit` returns undefined for a tag to leave. */
export function editTags(html: string, edit: (name: string, attributes: Attributes) => Attributes | undefined): string {
  const pieces: string[] = []
  let done = 0
  const parser = new Parser({
    onopentag(name, attributes, isImplied) {
      const edited = isImplied ? undefined : edit(name, attributes)
      if (!edited) return
      pieces.push(html.slice(done, parser.startIndex), tagText(name, edited))
      done = parser.endIndex + 1
    },
  })
  parser.end(html)
  return pieces.length ? pieces.join('') + html.slice(done) : html
}

export function findTags(html: string, wanted: string): Attributes[] {
  const found: Attributes[] = []
  new Parser({
    onopentag(name, attributes) {
      if (name === wanted) found.push(attributes)
    },
  }).end(html)
  return found
}

export function without(attributes: Attributes, name: string): Attributes {
  const { [name]: _dropped, ...rest } = attributes
  return rest
}

function tagText(name: string, attributes: Attributes): string {
  const pairs = Object.entries(attributes).map(
    ([key, value]) => ` ${key}="${value.replaceAll('&', '&amp;').replaceAll('"', '&quot;')}"`,
  )
  return `<${name}${pairs.join('')}>`
}
