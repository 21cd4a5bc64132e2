import type { MenuItem } from '../../../base/bridge_types.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { insertTypedLines } from '../../editor/behaviour/patterns.ts'
import { picturesArrived } from '../../editor/behaviour/pending_pictures.ts'
import { FusionNoteRenderer } from '../../fusion/fusion_note_renderer.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { EMPTY_TEXT_FILE, type LocalDataRequest } from '../../fusion/host_api.ts'
import type { FusionNoteInfo } from '../../fusion/types.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { dropEarlyClick, keepEarlyClick, keepEarlyWords } from '../editor_host/early_click.ts'
import { followEarlyClick } from '../editor_host/early_words.ts'
import { closeOnEscape } from '../close_on_escape.ts'
import { plainEditMenu } from '../editor_host/editor_menu.ts'
import { fetchNoteFile, readNoteText } from '../note_files.ts'
import { filesOf } from '../open/conflict_copy.ts'
import { openNote } from '../open/detail_views.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { createOnKey } from '../new_note_keys.ts'
import { showFirstWords, takeFirstWords } from '../open/first_words.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { noteContent, PageInfoModule, type Session, shownPositions } from './page_info.ts'
import { listMissingPicture, pictureApi } from './page_pictures.ts'
import { queueEdits, saveSoon } from './page_saving.ts'
import { captureMissingThumbnails, postponeThumbnails } from './thumbnails.ts'

/** The page renderer in the main window: what it shows, where its files come from, and what its events lead to. */

/** Stands for the file of a page whose text is in the session. */
const EDITED_TEXT = 'edited:'

/** The folder from which the renderer has its pictures; a new note moves when it gets its cloud id. */
let picturesOf: { readonly session: Session; readonly noteId: string } | undefined

export function createRenderer(selector: string): void {
  destroyRenderer()
  PageInfoModule.renderer = new FusionNoteRenderer({
    id: selector,
    noteInfo: rendererNote(),
    config: {
      readonly: false,
      renderType: 'PCRender',
      pageMode: 'single',
      fullscreen: false,
      renderLimit: false,
      showStatusBar: appStore.toxWordCount,
      useCtrlWheelScale: true,
      setup,
    },
    api: { ...pictureApi, getLocalData, buryingPoint: (event) => reportNoteEvent(event, {}, 'merge_note') },
  })
  drawPage()
}

export function destroyRenderer(): void {
  void queueEdits()
  PageInfoModule.renderer?.destroy()
  PageInfoModule.renderer = undefined
  PageInfoModule.isHelpShown = false
}

/** Turns to the page at that position, with the one before saved. */
export function showPage(position: number | undefined): void {
  const { currentPageIndex, isChangingPages } = PageInfoModule
  if (position === undefined || position === currentPageIndex || isChangingPages) return
  const arriving = picturesArrived()
  if (arriving) return void arriving.then(() => showPage(position))
  void queueEdits()
  postponeThumbnails()
  PageInfoModule.currentPageIndex = position
  drawPage()
}

/** To the previous or next page that is not hidden. */
export function stepPage(step: -1 | 1): void {
  const { currentPageIndex: now } = PageInfoModule
  const positions = shownPositions.value
  showPage(step < 0 ? positions.findLast((at) => at < now) : positions.find((at) => at > now))
}

/**
 * Draws the current page anew; what was typed must have been taken. Without a session the editor is emptied. `placeCursor`
 * is called once the page's text can be written in.
 */
export function drawPage(placeCursor?: () => void): void {
  const { renderer, session, currentPageIndex } = PageInfoModule
  PageInfoModule.isTextMissing = false
  if (!renderer) return
  const noteId = resolveNoteIdAlias(session?.noteId ?? '')
  if (picturesOf?.session !== session || picturesOf?.noteId !== noteId) renderer.forgetResources()
  picturesOf = session && { session, noteId }
  renderer.updateNoteInfo(rendererNote())
  renderer.render(currentPageIndex)
  applyPageLock()
  if (!session) return
  renderer.whenWritable(() => {
    if (followEarlyClick(session.noteId, renderer.getEditor())) return
    if (placeCursor) placeCursor()
    else if (isNewNote(session)) void beginNote(renderer, session.noteId)
    // who writes meanwhile goes on behind the new page's text
    else if (renderer.getEditor()?.hasFocus()) renderer.focusText()
  })
}

/** Shows the pages that were just read, once all that was typed before is stored. */
export function showReadPages(session: Session, position: number, draw: () => void = drawPage): void {
  session.revision = openNote.revision
  session.edits.clear()
  PageInfoModule.currentPageIndex = position
  draw()
  captureMissingThumbnails(session)
}

/** For a page whose text is still the same: whoever writes in it notices nothing. */
export function drawAroundText(): void {
  PageInfoModule.renderer?.updateNoteInfo(rendererNote())
  PageInfoModule.renderer?.renderAroundText(PageInfoModule.currentPageIndex)
}

/** What is typed from now on, with the cursor where it is, stands in the page that is shown next. */
export function keepWordsForPage(): void {
  const editor = PageInfoModule.renderer?.getEditor()
  const frame = editor?.iframeElement?.getBoundingClientRect()
  const cursor = editor?.selection.getRng().getBoundingClientRect()
  keepEarlyWords((frame?.x ?? 0) + (cursor?.x ?? 0), (frame?.y ?? 0) + (cursor?.y ?? 0), true)
}

/** For a press on the page. Its ink may show before its text. */
export function keepClickForText(event: MouseEvent): void {
  const { renderer, isChangingPages, isTextMissing } = PageInfoModule
  const isOnText = event.target instanceof Element && !!event.target.closest('.text-layer-wrapper')
  if (isOnText && renderer && !renderer.isTextShown && !isChangingPages && !isTextMissing) keepEarlyClick(event)
}

async function beginNote(renderer: FusionNoteRenderer, noteId: string): Promise<void> {
  const line = renderer.getEditor()?.getBody().firstElementChild
  if (line) showFirstWords(noteId, line as HTMLElement)
  const first = await takeFirstWords(noteId)
  if (!first) return
  const { paste, takesFocus } = first
  const words = first.words.replaceAll('\t', '')
  const editor = renderer.getEditor()
  if (takesFocus) editor?.focus()
  else editor?.selection.setCursorLocation()
  if (editor && words) insertTypedLines(editor, words)
  if (paste) editor?.getBody().dispatchEvent(paste)
}

/** Nothing was ever written in it, neither here nor on the notebook: whoever opens it is about to. */
function isNewNote({ edits }: Session): boolean {
  const [first, second] = noteContent.value.pages
  if (!first || second || edits.size) return false
  return !fileByRole(first.src, 'page.bin') && !Object.keys(fieldsOf(first.hwSrc)).length
}

export function applyPageLock(): void {
  const { renderer, isChangingPages } = PageInfoModule
  renderer?.setEditorEditable(!isChangingPages)
}

export function showHelp(isShown: boolean): void {
  PageInfoModule.renderer?.execCommand(isShown ? 'JmqshowHelp' : 'JmqHideHelp')
  PageInfoModule.isHelpShown = isShown
}

/** The renderer's own copy of the note, with what was typed in place of the files. */
function rendererNote(): FusionNoteInfo {
  const { source, editWidth, sourceWidth, pages } = noteContent.value
  const withEdits = pages.map((page, index) => {
    const edit = PageInfoModule.session?.edits.get(index)
    const edited = edit && { hwCount: edit.hwCount, src: { ...page.src, 'page.bin': EDITED_TEXT } }
    return { ...page, index, ...edited }
  })
  return { source, editWidth, sourceWidth, pages: withEdits }
}

async function getLocalData({ type, objectName, pageIdx = -1 }: LocalDataRequest): Promise<string> {
  const { session } = PageInfoModule
  if (!session) return ''
  const noteId = filesOf(session.noteId)
  const isWanted = () => session === PageInfoModule.session
  if (type === 'image') {
    const path = await fetchNoteFile(noteId, 'image', objectName, isWanted)
    return path ? encodeURIComponent(fileAddress(path)) : ''
  }
  const text = session.edits.get(pageIdx)?.content ?? (await readNoteText(noteId, objectName, isWanted))
  return text === undefined ? '' : encodeURIComponent(text.toWellFormed()) || EMPTY_TEXT_FILE
}

function setup(renderer: FusionNoteRenderer): void {
  renderer.on('ed_input', saveSoon)
  renderer.on('ed_keydown', createOnKey)
  renderer.on('ed_keydown', closeOnEscape)
  renderer.on('ed_change', saveSoon)
  renderer.on('ed_mouseleave', () => void queueEdits())
  renderer.on('ed_click', () => {
    appEvent.emit('click_mceditor')
    appEvent.emit('click_mceditor_fns')
  })
  renderer.on('ed_contextmenu', (event) => {
    event.preventDefault()
    const { x = 0, y = 0 } = renderer.getEditor()?.iframeElement?.getBoundingClientRect() ?? {}
    const entries: MenuItem[] = plainEditMenu((command) => renderer.execCommand(command))
    main.contextMenu(entries, { x: Math.round(x + event.clientX), y: Math.round(y + event.clientY) })
  })
  renderer.on('ed_hideHelpSidebar', () => (PageInfoModule.isHelpShown = false))
  renderer.on('ed_log', (entry) => shell.logger.info('fusion_log>>>', entry))
  renderer.on('pageTextMissing', () => {
    PageInfoModule.isTextMissing = true
    dropEarlyClick()
  })
  renderer.on('attachmentSrcMiss', (miss) => void listMissingPicture(miss))
}
