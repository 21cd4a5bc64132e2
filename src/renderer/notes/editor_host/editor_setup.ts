import type { Editor } from 'hugerte'
import { appEvent } from '../../../base/event/app_event.ts'
import { isRecord } from '../../../base/is_record.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { HIDDEN_PICTURE } from '../../editor/behaviour/local_pictures.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { closeOnEscape } from '../close_on_escape.ts'
import { createOnKey } from '../new_note_keys.ts'
import { setEditorTyped } from './editor_content.ts'
import { markEditorChanged } from './editor_edits.ts'
import { linkElementOf, openEditorLink } from './editor_links.ts'
import { editorMenu } from './editor_menu.ts'
import { findMissingPicture } from './missing_pictures.ts'
import { notifyEditorContentChanged } from './rich_editor_session.ts'
import { noteScrollMemory } from './scroll_memory.ts'
import { readableDataAddress } from './stored_text.ts'
import { showAllowedPictures, showWebPictures } from './web_pictures.ts'

const MOUSELEAVE_MS = 500

/** The element of the editor's side bar in which the style panel lies. */
export const STYLE_PANEL_ID = 'jmq-custom-style-editor'

let noteOfContent = ''

let ocrRegions: Readonly<Record<string, unknown>> = {}

/** Where the sentences that were read from handwriting stand on their page. */
export function setOcrRegions(regions: unknown): void {
  const parsed = parseJsonOrObject(regions)
  ocrRegions = isRecord(parsed) ? parsed : {}
}

/** What the page does when something happens in its editor. */
export function richEditorSetup(core: Editor): void {
  const editor = core as NoteEditor
  const isChanged = () => window.JSHook?.getIsChanged?.() === true

  editor.on('contextmenu', (event) => {
    event.preventDefault()
    const clicked = event.target as Element
    const { x, y } = editor.iframeElement?.getBoundingClientRect() ?? { x: 0, y: 0 }
    const place = { x: Math.round(x + event.clientX), y: Math.round(y + event.clientY) }
    main.contextMenu(editorMenu(clicked, window.JSHook?.isHeadingSelected?.() === true), place)
  })
  editor.on('input propertychange change', markEditorChanged)
  editor.on('blur', () => {
    if (isChanged()) notifyEditorContentChanged('blur')
  })
  editor.on('click', (event) => {
    const link = linkElementOf(event.target)
    if (link) {
      event.preventDefault()
      void openEditorLink(link.getAttribute('href') ?? '')
    }
    if ((event.target as Element).getAttribute('src')?.startsWith(HIDDEN_PICTURE)) showWebPictures()
    appEvent.emit('click_mceditor')
    appEvent.emit('click_mceditor_fns')
  })
  editor.on('keydown', () => setEditorTyped(true))
  editor.on('Undo Redo', showAllowedPictures)
  editor.on('mouseleave', () => {
    noteScrollMemory.saveNoteTop(noteOfContent)
    if (isChanged()) setTimeout(() => !editor.inDrag && notifyEditorContentChanged('mouseleave'), MOUSELEAVE_MS)
  })
  editor.on('SetContent', () => {
    const noteId = window.JSHook?.getNoteId?.() ?? ''
    if (noteId === noteOfContent) return
    noteOfContent = noteId
    editor.getWin()?.scrollTo(0, 0)
  })
  editor.on('PreInit', () => {
    editor.parser.addNodeFilter('img', (images) => {
      for (const image of images) {
        const source = image.attr('src')
        if (source) image.attr('src', readableDataAddress(source))
      }
    })
  })
  editor.on('init', () => {
    // load and error events of images do not bubble, so they are captured
    const failed = ({ target }: Event) => void findMissingPicture(target as HTMLElement)
    editor.getDoc().addEventListener('error', failed, true)
    // the editor's shortcuts do not fire in the title field, which lies outside its body
    editor.getDoc().addEventListener('keydown', createOnKey)
    editor.getDoc().addEventListener('keydown', closeOnEscape)
  })
  followHandwriting(editor)
  guardScroll(editor)
}

/** The caret in a sentence that was read from handwriting marks the place on the page. */
function followHandwriting(editor: NoteEditor) {
  let last: string | null = null
  editor.on('SelectionChange', () => {
    const id = editor.selection.getNode().getAttribute('data-ocr-id')
    if (id === last) return
    last = id
    const dataRectF = id === null ? undefined : ocrRegions[id]
    appEvent.emit('complex-high-light', { noteId: noteOfContent, ...(dataRectF !== undefined && { dataRectF }) })
  })
}

/** While the editor is as high as its text, the page around it scrolls and never the editor itself. */
function guardScroll(editor: NoteEditor) {
  let isCorrecting = false
  let release = 0
  let resize = 0
  const isGrowing = () => editor.options.get('autoresize_editor_height') === true
  const onScroll = () => {
    const window = editor.getWin()
    if (isCorrecting || !isGrowing() || window.scrollY <= 0) return
    isCorrecting = true
    window.scrollTo(0, 0)
    cancelAnimationFrame(release)
    release = requestAnimationFrame(() => (isCorrecting = false))
    resize ||= requestAnimationFrame(() => {
      resize = 0
      if (isGrowing()) editor.execCommand('mceAutoResize')
    })
  }
  editor.once('PostRender', () => {
    editor.on('init', () => editor.getWin().addEventListener('scroll', onScroll, { passive: true }))
  })
  editor.on('remove', () => {
    cancelAnimationFrame(release)
    cancelAnimationFrame(resize)
  })
}
