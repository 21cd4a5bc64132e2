import { type CleanHtml, cleanHtml, htmlOf, HtmlCleaner } from '../../shared/html/clean_html.ts'

interface ReleaseSection {
  readonly title: string
  readonly lines: readonly string[]
}

export type ReleaseNotes =
  | { readonly sections: readonly ReleaseSection[] }
  | { readonly sections?: undefined; readonly html: CleanHtml }

const HEADING = /^\d+[.、]/
let cleaner: HtmlCleaner | undefined

/** Text, links and pictures; looks come from the page alone. */
export const cleanReleaseNotes = (des: string): CleanHtml => notesCleaner().html(des)

/** Numbered notes become a list of sections, all others stay markup. */
export function readReleaseNotes(des: string): ReleaseNotes {
  const content = notesCleaner().fragment(des)
  const sections = sectionsOf([...content.childNodes])
  return sections.length > 1 ? { sections } : { html: cleanHtml(htmlOf(content)) }
}

function sectionsOf(nodes: readonly Node[]): ReleaseSection[] {
  const sections: { title: string; lines: string[] }[] = []
  for (const node of nodes) {
    const text = node.textContent?.trim() ?? ''
    if (!text) continue
    if (node.nodeName === 'STRONG' || HEADING.test(text)) sections.push({ title: text, lines: [] })
    else sections.at(-1)?.lines.push(text.replace(/^-\s*/, ''))
  }
  return sections
}

const notesCleaner = (): HtmlCleaner => (cleaner ??= new HtmlCleaner({ withoutAttributes: ['style', 'class'] }))
