import { NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { isNoteResource } from '../../../base/note_resource.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { type CleanHtml, HtmlCleaner } from '../../shared/html/clean_html.ts'
import { noteResPath } from '../note_resources.ts'

const TAGS =
  'p div span br hr h1 h2 h3 h4 h5 h6 ul ol li blockquote pre b strong i em u s del sub sup code img table thead tbody tr th td'
const cleaner = new HtmlCleaner({
  onlyTags: TAGS.split(' '),
  onlyAttributes: ['class', 'src', 'start', 'type', 'colspan', 'rowspan', 'data-mce-type'],
})

/** A card has room for some two hundred characters; setting more of them would only hold up scrolling. */
const TEXT_LENGTH = 260

/** Of notes that came without it, as those of the list do; null when there is none. */
const fetched = new WeakMap<StoredNote, string | null>()
/** The requests that are on their way, each by its notes. */
const coming = new WeakMap<StoredNote, Promise<void>>()
/** Cleaned once: cards come and go with each step of scrolling. */
const cleaned = new WeakMap<StoredNote, CleanHtml>()

/** To be awaited before `previewHtml`, which otherwise has no more than the note's summary. */
export async function fetchPreviews(notes: readonly StoredNote[]): Promise<void> {
  const missing = notes.filter(lacksPreview)
  const unasked = missing.filter((note) => !coming.has(note))
  if (unasked.length) {
    const request = loadPreviews(unasked)
    for (const note of unasked) coming.set(note, request)
  }
  await Promise.all(new Set(missing.flatMap((note) => coming.get(note) ?? [])))
}

async function loadPreviews(notes: readonly StoredNote[]): Promise<void> {
  try {
    const { data } = await coreApi.getPreviews(notes.map(({ noteId }) => noteId))
    for (const [place, html] of data?.entries() ?? []) if (notes[place]) fetched.set(notes[place], html)
  } catch (error) {
    shell.logger.error('[note_list] the previews could not be read', error)
  } finally {
    for (const note of notes) coming.delete(note)
  }
}

export const lacksPreview = (note: StoredNote): boolean =>
  note.type === NOTE_TYPE.RICH && !note.isEncrypt && note.thumbInfo?.summaryHtml === undefined && !fetched.has(note)

/** The beginning of a note as markup that does nothing: no scripts, no styles, no pictures but the note's own. */
export function previewHtml(note: StoredNote): CleanHtml {
  const known = cleaned.get(note)
  if (known !== undefined) return known
  const html = clean(note.noteId, note.thumbInfo?.summaryHtml ?? fetched.get(note) ?? note.summary ?? '')
  if (!lacksPreview(note)) cleaned.set(note, html)
  return html
}

function clean(noteId: string, html: string): CleanHtml {
  const folder = noteResPath(noteId)
  return cleaner.html(shell.replaceImg(html, folder, 0), {
    allowsFile: (address) => isNoteResource(address, folder),
    edit(content) {
      // scrolling the list asks no host for anything
      for (const image of content.querySelectorAll('img:not([src^="file:"])')) image.removeAttribute('src')
      const rest = content.ownerDocument.createRange()
      rest.selectNodeContents(content)
      rest.setStart(...endOfText(content))
      rest.deleteContents()
    },
  })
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
