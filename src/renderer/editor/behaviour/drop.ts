import { INTERNAL_TYPE } from '../model/clipboard_html.ts'
import { hasContent } from '../model/normalise.ts'
import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { selectionHtml } from './copy.ts'
import { deleteMarked } from './delete_marked.ts'
import { insertPasted, insertText, readPastedHtml } from './paste.ts'
import type { PastedContent } from './paste.ts'
import { setImage } from './images.ts'
import { awaitWebPicture } from './pending_pictures.ts'
import { splitTopBlockAtCaret } from './split_block.ts'

const MARKER = 'mce-drop-marker'
const SELECT_MS = 100

type Bookmark = ReturnType<NoteEditor['selection']['getBookmark']>

/**
 * What is dragged inside the note moves in one undo step; what comes from outside is cleaned like a paste. Until then
 * the browser itself shows where it will land; it would do so for a dragged note as well, of which nothing can land.
 */
export function setupDropHandling(editor: NoteEditor, profile: EditorProfile): void {
  let isInside = false
  let source: Bookmark | undefined
  editor.on('mousedown', ({ target }) => {
    if (target.nodeName === 'IMG') editor.selection.select(target)
  })
  editor.on('dragstart', (event) => {
    const { target } = event
    // the number of a heading, which stands nowhere else
    if (target.nodeName === 'SAMP') {
      event.preventDefault()
      return
    }
    // the core drags what nobody types into, such as a link, without selecting it
    if (target.contentEditable === 'false') editor.selection.select(target)
    isInside = true
    editor.inDrag = true
    // a bookmark ends at the first of several texts in a row
    editor.selection.getRng().commonAncestorContainer.normalize()
    source = editor.selection.getBookmark(2, true)
  })
  const endDrag = () => {
    isInside = false
    editor.inDrag = false
    source = undefined
  }
  editor.on('dragend', endDrag)
  editor.on('dragover', (event) => {
    const { dataTransfer: data } = event
    if (event.isDefaultPrevented() || !data) return
    if (data.types.some((type) => type === 'Files' || type.startsWith('text/'))) return
    event.preventDefault()
    // the core would lead the caret along
    event.stopImmediatePropagation()
    data.dropEffect = 'none'
  })
  editor.on('drop', (event) => {
    const { dataTransfer: data } = event
    if (event.isDefaultPrevented() || !data) return
    const [wasInside, from] = [isInside, source]
    // "dragend" goes to what was dragged, which may have left the note by then
    endDrag()
    const isPicture = [...data.files].some(({ type }) => type.startsWith('image/'))
    if (profile.kind === 'pageText' && isPicture && !wasInside) {
      event.preventDefault()
      return
    }
    const place = caretRangeAt(editor, event)
    if (!place) return
    const [own, html, text] = [INTERNAL_TYPE, 'text/html', 'text/plain'].map((type) => data.getData(type))
    if (isLinkedTask(editor, place) && (wasInside || /<img\b/i.test(own || html || ''))) {
      event.preventDefault()
      event.stopPropagation()
      return
    }
    if (wasInside) {
      event.preventDefault()
      setTimeout(() => moveSelection(editor, from, place))
    } else if (own || html) {
      event.preventDefault()
      const content = readPastedHtml(editor, profile, own || html || '', !!own, { keepsPictures: true })
      setTimeout(() => insertFromPage(editor, profile, place, content))
    } else if (text && !/^file:/i.test(text)) {
      event.preventDefault()
      setTimeout(() =>
        editor.undoManager.transact(() => {
          editor.selection.setRng(place)
          insertText(editor, text)
        }),
      )
    }
  })
}

type Point = Pick<MouseEvent, 'clientX' | 'clientY'>

/** The place in the text under the pointer. */
export function caretRangeAt(editor: NoteEditor, { clientX, clientY }: Point): Range | undefined {
  const range = editor.getDoc().caretRangeFromPoint(clientX, clientY)
  return range && editor.getBody().contains(range.startContainer) ? range : undefined
}

/** A line that belongs to a to-do holds nothing but its words. */
function isLinkedTask(editor: NoteEditor, { startContainer }: Range): boolean {
  return editor.dom.getParent(startContainer, '[data-thing-id]') !== null
}

/** Takes the selection out of its place and puts it where the pointer let go. */
function moveSelection(editor: NoteEditor, from: Bookmark | undefined, place: Range): void {
  if (editor.removed || !editor.getBody().contains(place.startContainer)) return
  editor.undoManager.transact(() => {
    if (from) editor.selection.moveToBookmark(from)
    const source = editor.selection.getRng()
    if (source.isPointInRange(place.startContainer, place.startOffset)) return
    const content = { html: selectionHtml(editor), isOwn: true }
    if (!content.html) return
    // A mark holds the place while the text before it goes.
    const mark = editor.dom.create('span', { 'data-mce-type': 'bookmark' })
    place.insertNode(mark)
    const emptied = wholeBlocks(editor, source)
    editor.selection.setRng(source)
    deleteMarked(editor)
    for (const block of emptied) if (block.isConnected && !hasContent(block) && !block.contains(mark)) block.remove()
    const back = editor.dom.createRng()
    back.setStartBefore(mark)
    back.collapse(true)
    mark.remove()
    editor.selection.setRng(back)
    insertDropped(editor, back, content)
  })
}

/** Blocks of the note of which nothing is left once the selection has gone. */
function wholeBlocks(editor: NoteEditor, range: Range): Element[] {
  return [...editor.getBody().children].filter((block) => {
    if (!range.intersectsNode(block)) return false
    const inside = range.cloneRange()
    if (!block.contains(range.startContainer)) inside.setStart(block, 0)
    if (!block.contains(range.endContainer)) inside.setEnd(block, block.childNodes.length)
    const length = inside.toString().length
    return length === (block.textContent?.length ?? 0)
  })
}

function insertDropped(editor: NoteEditor, place: Range, { html, ...content }: PastedContent): void {
  if (editor.removed || !html) return
  const body = editor.getBody()
  const hasPicture = /<img\b/i.test(html)
  editor.undoManager.transact(() => {
    editor.selection.setRng(place)
    if (hasPicture) splitTopBlockAtCaret(editor)
    for (const old of body.querySelectorAll(`[${MARKER}]`)) old.removeAttribute(MARKER)
    const marked = html.replace(/<\/?picture\b[^>]*>/gi, '').replace(/<img\b/i, `<img ${MARKER}="1"`)
    insertPasted(editor, { html: hasPicture ? marked : html, ...content })
    if (hasPicture) selectDropped(editor)
  })
}

/** A note that only names the pictures of a web page loses them with it. */
function insertFromPage(editor: NoteEditor, profile: EditorProfile, place: Range, content: PastedContent): void {
  if (editor.removed) return
  const images = () => [...editor.getBody().querySelectorAll('img')]
  const before = new Set(images())
  insertDropped(editor, place, content)
  for (const image of images())
    if (!before.has(image) && /^https?:/i.test(image.src)) awaitWebPicture(takeFromWeb(editor, profile, image))
}

async function takeFromWeb(editor: NoteEditor, profile: EditorProfile, image: HTMLImageElement): Promise<void> {
  const host = hostOf(profile)
  const isGone = () => editor.removed || !image.isConnected
  if (profile.kind === 'pageText') {
    const stored = await host.addImageFromWeb?.(image.src)
    if (!stored?.imagePath || isGone()) return
    editor.undoManager.amend(() => setImage(editor, image, { ...stored, src: stored.imagePath }, true))
    editor.isChanged = true
  } else {
    // the host makes pictures that stand in the text itself files of the note
    const data = await host.fetchPicture?.(image.src)
    if (!data || isGone()) return
    editor.undoManager.amend(() => editor.dom.setAttribs(image, { src: data, 'data-mce-src': data }))
  }
  editor.undoManager.dispatchChange()
}

function selectDropped(editor: NoteEditor) {
  const image = editor.getBody().querySelector(`img[${MARKER}]`)
  if (!image) return
  image.removeAttribute(MARKER)
  editor.selection.select(image)
  setTimeout(() => {
    if (editor.removed || !image.isConnected) return
    editor.undoManager.ignore(() => {
      editor.dispatch('blur')
      editor.selection.select(image)
    })
  }, SELECT_MS)
}
