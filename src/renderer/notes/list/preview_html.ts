import DOMPurify from 'dompurify'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { noteResPath } from '../note_resources.ts'

const cleaner = DOMPurify(window)
/** The resource folder of the note that is being cleaned. */
let folder = ''

cleaner.addHook('uponSanitizeAttribute', (_node, data) => {
  if (data.attrName !== 'src') return
  data.keepAttr = data.attrValue.startsWith(folder)
  data.forceKeepAttr = data.keepAttr
})

const TAGS =
  'p div span br hr h1 h2 h3 h4 h5 h6 ul ol li blockquote pre b strong i em u s del sub sup code img table thead tbody tr th td'
const ALLOWED = {
  ALLOWED_TAGS: TAGS.split(' '),
  ALLOWED_ATTR: ['class', 'src', 'start', 'type', 'colspan', 'rowspan', 'data-mce-type'],
  ALLOW_DATA_ATTR: false,
  RETURN_DOM_FRAGMENT: true as const,
}
// read once, not again for each card
cleaner.setConfig(ALLOWED)

/** A card has room for some two hundred characters; setting more of them would only hold up scrolling. */
const TEXT_LENGTH = 260

/** Cleaned once: cards come and go with each step of scrolling. */
const cleaned = new WeakMap<StoredNote, string>()

/** The beginning of a note as markup that does nothing: no scripts, no styles, no pictures but the note's own. */
export function previewHtml(note: StoredNote): string {
  const known = cleaned.get(note)
  if (known !== undefined) return known
  const html = clean(note.noteId, note.thumbInfo?.summaryHtml ?? note.summary ?? '')
  cleaned.set(note, html)
  return html
}

function clean(noteId: string, html: string): string {
  const path = noteResPath(noteId)
  folder = `${fileAddress(path)}/`
  const body = cleaner.sanitize(shell.replaceImg(html, path, 0), ALLOWED)
  if (!body) return ''
  const range = document.createRange()
  range.setStart(body, 0)
  range.setEnd(...endOfText(body))
  const shown = document.createElement('div')
  shown.append(range.cloneContents())
  return shown.innerHTML
}

function endOfText(body: Node): [node: Node, offset: number] {
  const texts = document.createNodeIterator(body, NodeFilter.SHOW_TEXT)
  let left = TEXT_LENGTH
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const length = text.nodeValue?.length ?? 0
    if (length >= left) return [text, left]
    left -= length
  }
  return [body, body.childNodes.length]
}
