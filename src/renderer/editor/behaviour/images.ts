import { fileAddress } from '../../../base/utils/path_text.ts'
import { isFieldInUse } from '../../shared/field_focus.ts'
import { isComposing, wordFinished } from '../../shared/finished_word.ts'
import { filler } from '../model/list_blocks.ts'
import { generateId } from '../model/ids.ts'
import { hasWords } from '../model/lines.ts'
import { focusedTitle } from '../model/note_title.ts'
import { hostOf, rememberNote } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor, RefreshImageValue, UpdateImageValue } from '../types.ts'
import { earlyPictures, PENDING } from './pending_pictures.ts'
import { groupPictures, setupPictureGroups } from './picture_groups.ts'
import { blockContainer, selectedBlocks } from './selection.ts'

/** Pictures enter a note by reference: the host has stored the file, the note keeps its name. */
export function setupImages(editor: NoteEditor, profile: EditorProfile): void {
  const isPageText = profile.kind === 'pageText'
  // A pasted picture has no file in this note under its old name, so no undo step may lead back to that.
  const renamed = new Map<string, RefreshImageValue>()
  const rename = () =>
    editor.undoManager.amend(() => {
      for (const image of editor.getBody().querySelectorAll('img')) {
        const value = renamed.get(image.getAttribute('data-mce-jmq-id') ?? '')
        if (value?.objectName) setImage(editor, image, value, isPageText)
        // the host has refused it
        else if (value) image.remove()
      }
    })
  editor.options.register('enable_image_mult_layout', { processor: 'boolean', default: false })
  setupPictureGroups(editor)
  editor.on('PreInit', () => {
    editor.addCommand('jmqUpdateImage', (_ui, value: UpdateImageValue) => {
      const isSameNote = rememberNote(editor, profile)
      const insert = () => {
        const image = editor.dom.create('img') as HTMLImageElement
        setImage(editor, image, value, isPageText)
        insertLate(editor, () => insertImage(editor, image, isPageText))
        void groupPictures(editor, image)
        if (isPageText) editor.isChanged = true
      }
      // the command is over by then, and would not tell of the change
      if (isComposing()) void wordFinished().then(() => isSameNote() && editor.undoManager.transact(insert))
      else insert()
    })
    editor.addCommand('jmqRefreshImage', (_ui, value: RefreshImageValue) => {
      renamed.set(value.oldObjectName, value)
      rename()
      editor.undoManager.dispatchChange()
      if (isPageText) editor.isChanged = true
    })
  })
  editor.on('Undo Redo', rename)
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) renamed.clear()
  })
  editor.on('init', () => markDragged(editor))
  // the host of page text listens itself, since it also tells which page the picture is on
  if (isPageText) return
  editor.on('dblclick', ({ target }) => {
    const image = (target as Element).closest?.('img[data-mce-jmq-id]')
    if (image) hostOf(profile).previewImage?.(image.getAttribute('src') ?? '')
  })
}

/** A picture comes once it is stored. Whoever types in another field by then, be it the title, goes on there. */
export function insertLate(editor: NoteEditor, insert: () => void): void {
  const title = focusedTitle(editor)
  if (!isFieldInUse()) editor.focus()
  else if (!editor.getBody().contains(editor.selection.getRng().startContainer)) editor.selection.setCursorLocation()
  insert()
  title?.focus({ preventScroll: true })
}

/** Hosts answer with a plain path too, in which a "#" or a drive letter would be read as part of an address. */
export function pictureAddress(source: string): string {
  return /^(?:[a-z]:)?[\\/]/i.test(source) ? fileAddress(source) : source
}

/** Stands for a picture of which only the host has the content. */
const EMPTY_PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACw='

interface EarlyPicture {
  /** The editor still shows the note. */
  readonly isWanted: () => boolean
  /** To be called with the note's file; without one the picture goes again. */
  readonly finish: (stored?: UpdateImageValue) => void
}

/**
 * Puts a picture at the caret before the host has made it a file of the note, so that whoever writes on does so behind
 * it. Undo and redo take it away and bring it back as any other.
 */
export function insertPictureEarly(editor: NoteEditor, profile: EditorProfile, shown: Blob | undefined): EarlyPicture {
  const isSameNote = rememberNote(editor, profile)
  const source = shown ? URL.createObjectURL(shown) : EMPTY_PICTURE
  const name = `${PENDING}${crypto.randomUUID()}`
  const marks = { 'data-mce-jmq-id': name, 'data-mce-placeholder': '1' }
  earlyPictures.set(name, undefined)
  const image = editor.dom.create('img', { src: source, ...marks }) as HTMLImageElement
  editor.undoManager.transact(() => insertImage(editor, image, profile.kind === 'pageText'))
  const { data: history } = editor.undoManager
  // each text that is loaded begins a new history
  const isSameText = () => !editor.removed && editor.undoManager.data === history
  return {
    isWanted: () => isSameText() || isSameNote(),
    finish(stored) {
      if (shown) URL.revokeObjectURL(source)
      if (stored) earlyPictures.set(name, stored)
      else earlyPictures.delete(name)
      if (isSameText()) {
        const images = editor.dom.select<HTMLImageElement>(`img[data-mce-jmq-id="${name}"]`)
        const value = { objectName: '', src: '', ...stored, oldObjectName: name }
        editor.execCommand('jmqRefreshImage', false, value, { skip_focus: true })
        for (const one of images) void groupPictures(editor, one)
      } else if (stored) editor.execCommand('jmqUpdateImage', false, stored)
    },
  }
}

/** Points the element to a picture that the host has stored. */
export function setImage(
  editor: NoteEditor,
  image: HTMLImageElement,
  value: UpdateImageValue,
  isPageText: boolean,
): void {
  const { objectName, width = 0, height = 0 } = value
  const src = pictureAddress(value.src)
  const marks = { 'data-mce-jmq-id': objectName, 'data-mce-placeholder': null }
  editor.dom.setAttribs(image, { src, 'data-mce-src': src, ...marks })
  if (!isPageText) return
  if (width && height) editor.dom.setAttribs(image, { width: String(width), height: String(height) })
  image.setAttribute('data-data', encodeURIComponent(JSON.stringify({ width, height, name: objectName })))
}

/**
 * At the caret; a list or a heading holds no pictures, so there it gets a paragraph behind the block, or in place of an
 * empty item. So it does behind a line of page text that is not empty: there a picture is a line of its own.
 */
function insertImage(editor: NoteEditor, image: HTMLImageElement, isPageText: boolean) {
  const container = blockContainer(editor)
  const item = editor.dom.getParent(editor.selection.getStart(), 'li')
  const isEmptyItem = item !== null && !hasWords(item)
  if (isEmptyItem) editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
  const block = selectedBlocks(editor, container).at(-1)
  const isTaken = isPageText && Boolean(block?.textContent.trim() || block?.querySelector('img'))
  if (block && (isTaken || /^(OL|UL|H[1-6]|HR|TABLE)$/.test(block.tagName))) {
    const paragraph = editor.dom.create('p', { 'data-id': generateId() })
    paragraph.append(image)
    block.after(paragraph)
    if (isEmptyItem) {
      block.remove()
      editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
    }
  } else {
    editor.selection.getRng().deleteContents()
    editor.selection.getRng().insertNode(image)
    for (const empty of image.parentElement?.querySelectorAll('br[data-mce-bogus]') ?? []) empty.remove()
  }
  // At the end of a line the browser puts composed words before a picture that is still loading, and before any for which
  // the caret was set while it was.
  if (!image.nextSibling) image.after(filler(image.ownerDocument))
  caretBehind(editor, image)
  const setAgain = () => {
    if (editor.removed) return
    const { collapsed, startContainer, startOffset } = editor.selection.getRng()
    if (!collapsed || startContainer.childNodes[startOffset - 1] !== image) return
    caretBehind(editor, image)
    editor.selection.scrollIntoView(image)
  }
  image.addEventListener('load', setAgain)
  editor.selection.scrollIntoView(image)
}

function caretBehind(editor: NoteEditor, image: HTMLImageElement) {
  const behind = editor.dom.createRng()
  behind.setStartAfter(image)
  behind.collapse(true)
  editor.selection.setRng(behind)
}

/** A dragged picture is marked; on phones pictures stay where they are. */
function markDragged(editor: NoteEditor) {
  const body = editor.getBody()
  const start = (event: DragEvent) => {
    const image = event.target as Element
    if (image.nodeName !== 'IMG') return
    if (window.deviceType === 'mobile' || editor.disableModule.imageDrag) event.preventDefault()
    else image.classList.add('dragging')
  }
  const end = (event: DragEvent) => {
    const image = event.target as Element
    if (image.nodeName === 'IMG' && window.deviceType !== 'mobile') image.classList.remove('dragging')
  }
  body.addEventListener('dragstart', start)
  body.addEventListener('dragend', end)
  editor.on('remove', () => {
    body.removeEventListener('dragstart', start)
    body.removeEventListener('dragend', end)
  })
}
