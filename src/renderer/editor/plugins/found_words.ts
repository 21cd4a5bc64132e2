import { rangesOf } from '../../shared/text_ranges.ts'
import { keepInSight } from '../behaviour/selection.ts'
import type { NoteEditor } from '../types.ts'

/** What is drawn over these belongs to the editor, and a heading's number follows from its place. */
const NO_TEXT = '[data-mce-bogus="all"], samp'
const ENDS_TEXT = 'br, img, hr'

/** Where the words stand in the note, also where they are partly bold or in a link. */
export function findWords(editor: NoteEditor, words: string): Range[] {
  const { dom } = editor
  const lines: Text[][] = []
  let block: Node | null = null
  const nodes = editor
    .getDoc()
    .createTreeWalker(editor.getBody(), NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT, (node) =>
      (node as Partial<Element>).matches?.(NO_TEXT) ? NodeFilter.FILTER_REJECT : NodeFilter.FILTER_ACCEPT,
    )
  for (let node = nodes.nextNode(); node; node = nodes.nextNode()) {
    if (node.nodeType !== Node.TEXT_NODE) {
      if ((node as Element).matches(ENDS_TEXT)) block = null
      continue
    }
    const own = dom.getParent(node, dom.isBlock as (node: Node) => boolean)
    if (own !== block) lines.push([])
    block = own
    lines.at(-1)?.push(node as Text)
  }
  return lines.flatMap((texts) => rangesOf(texts, words))
}

/** Marks these places in the note, and brings the current one into sight. */
export function markPlaces(editor: NoteEditor, places: readonly Range[], current?: Range): void {
  const { CSS, Highlight } = editor.getWin() as Window & typeof globalThis
  const marks = new Highlight()
  for (const place of places) marks.add(place) // too many for one call
  CSS.highlights.set('found-words', marks)
  CSS.highlights.delete('found-word')
  if (!current) return
  CSS.highlights.set('found-word', new Highlight(current))
  editor.selection.scrollIntoView(current.startContainer.parentElement ?? undefined)
  keepInSight(editor, current.getBoundingClientRect())
}

/** Marks what the search for notes has found in this one: the keyword as it stands, else each of its words. */
export function markSearched(editor: NoteEditor, keyword: string): void {
  const whole = findWords(editor, keyword)
  const places = whole.length ? whole : keyword.split(/\s+/).flatMap((word) => findWords(editor, word))
  markPlaces(editor, places, whole[0])
}
