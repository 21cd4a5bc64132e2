import { Quote } from '../../../base/utils/string_utils.ts'
import type { NoteEditor } from '../types.ts'

/** The core's search, as far as it is used here. */
interface SearchPlugin {
  find(text: string, matchCase?: boolean, wholeWord?: boolean): number
  done(keepSelection?: boolean): void
}

const HIGHLIGHT = 'searched-words'

/** Marks what the search for notes has found in this one: the keyword as it stands, else each of its words. */
export function markSearched(editor: NoteEditor, keyword: string): void {
  const search = editor.plugins['searchreplace'] as SearchPlugin | undefined
  const view = editor.getWin() as Window & typeof globalThis
  search?.done(false)
  view.CSS.highlights.delete(HIGHLIGHT)
  if (!keyword || search?.find(keyword)) return
  // the core's search marks one text at a time
  view.CSS.highlights.set(HIGHLIGHT, new view.Highlight(...placesOf(editor.getBody(), keyword.split(/\s+/))))
}

function placesOf(body: Element, words: readonly string[]): Range[] {
  const pattern = new RegExp(words.map(Quote).join('|'), 'gi')
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  const places: Range[] = []
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    for (const { 0: hit, index } of (node.nodeValue ?? '').matchAll(pattern)) {
      const place = body.ownerDocument.createRange()
      place.setStart(node, index)
      place.setEnd(node, index + hit.length)
      places.push(place)
    }
  }
  return places
}
