import { FrontMatterRule } from '../../note_format/markdown/rules/front_matter_rule.ts'

const ENTITIES: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ' }

/** The text of stored HTML as people read it. */
export const textOfHtml = (html: string): string =>
  withoutTags(html).replaceAll(/&(amp|lt|gt|quot|#39|nbsp);/g, (entity, name: string) => ENTITIES[name] ?? entity)

/** Every "<" and what follows up to the next ">" is left out. */
function withoutTags(html: string): string {
  const pieces: string[] = []
  let from = 0
  for (;;) {
    const open = html.indexOf('<', from)
    const close = open < 0 ? -1 : html.indexOf('>', open)
    if (close < 0) return pieces.length ? pieces.join('') + html.slice(from) : html
    pieces.push(html.slice(from, open))
    from = close + 1
  }
}

/** What was written on a page: its file begins with lines that only the devices read, the same on every page. */
export function withoutPageHead(stored: string): string {
  const lines = stored.split('\n')
  const head = new FrontMatterRule().parse(lines, 0)
  return head ? lines.slice(head.index + 1).join('\n') : stored
}

/** The text of a page as people read it, in one line. */
export function cleanMarkdownContent(text: string): string {
  return withoutLinks(
    text
      .replaceAll(/^#+\s*/gm, '')
      .replaceAll(/^>\s*/gm, '')
      .replaceAll(/^[-*+]\s+/gm, ''),
  )
    .replaceAll(/```[\s\S]*?```/g, '')
    .replaceAll(/`[^`]+`/g, '')
    .replaceAll(/\*\*([^*]+)\*\*/g, '$1')
    .replaceAll(/\*([^*]+)\*/g, '$1')
    .replaceAll(/_([^_]+)_/g, '$1')
    .replaceAll(/~~([^~]+)~~/g, '$1')
    .replaceAll(/\s+/g, ' ')
    .trim()
}

/** Replaces links and pictures by their texts in one pass; a regex would take minutes on a page of brackets. */
function withoutLinks(text: string): string {
  const pieces: string[] = []
  let [done, from] = [0, 0]
  // A bracket that was found further on is still the next one, and is not looked for again.
  let [open, end] = [-1, -1]
  const nextFrom = (sign: string, known: number, place: number) => (known >= place ? known : text.indexOf(sign, place))
  for (;;) {
    const middle = text.indexOf('](', from)
    end = middle < 0 ? -1 : nextFrom(')', end, middle + 2)
    open = end < 0 ? -1 : nextFrom('[', open, Math.max(done, text.lastIndexOf(']', middle - 1) + 1))
    if (open < 0) return pieces.join('') + text.slice(done)
    from = middle + 2
    if (open > middle || end === middle + 2) continue
    const isBarePicture = open + 1 === middle && text[open - 1] === '!'
    if (open + 1 === middle && !isBarePicture) continue
    pieces.push(text.slice(done, isBarePicture ? open - 1 : open), text.slice(open + 1, middle))
    done = end + 1
    from = done
  }
}
