import { NOTE_TYPE } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { textOf } from '../../../base/read_values.ts'
import { withoutTicks } from '../../../base/stored_html.ts'
import { escapeHtmlEntities } from '../../../base/utils/string_utils.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { picturesArrived } from '../../editor/behaviour/pending_pictures.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { type RichDraft, richDrafts } from '../editor_host/rich_drafts.ts'
import { isNewCopy } from '../open/open_note.ts'
import { offerRemoval } from '../open/removed_things.ts'
import { showSaveResult } from '../open/saved_toast.ts'
import { decodeName } from '../../../base/note_name.ts'
import { noteListState, showNoteListView } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { searchedWordIn } from '../state/searched_note.ts'
import {
  resetEditorUndo,
  setEditorNoteId,
  setEditorTyped,
  takeEditorSnapshot,
  writeEditorContent,
} from '../editor_host/editor_content.ts'
import { isEditorReady, leaveLine, theEditor, whenEditorStarts } from '../editor_host/editor_instance.ts'
import { blurEditor, focusEditor, focusTitle, setTodoAddServer, showStatusBar } from '../editor_host/editor_panels.ts'
import { editorEdits, markEditorChanged } from '../editor_host/editor_edits.ts'
import { dropEarlyClick, finishEarlyWords } from '../editor_host/early_click.ts'
import { followEarlyClick } from '../editor_host/early_words.ts'
import { drawAll } from '../editor_host/gradual_display.ts'
import { attachInlinePictures } from '../editor_host/inline_pictures.ts'
import {
  buildRichNoteExtContent,
  forgetThings,
  loadRichNoteThings,
  peekRichNoteExtContent,
  refreshThings,
  thingsWithoutLine,
} from '../editor_host/note_things.ts'
import { showStoredStyle } from '../editor_host/note_style.ts'
import {
  beforeEditorIsTaken,
  beginRichEditorSession,
  endRichEditorSession,
  isRichEditorSessionActive,
  retargetRichEditorSession,
  type RichEditorSession,
} from '../editor_host/rich_editor_session.ts'
import { keepReadingPlace } from '../editor_host/reading_place.ts'
import { noteScrollMemory } from '../editor_host/scroll_memory.ts'
import { saveBetweenWords } from '../editor_host/between_words.ts'
import { setDoubleModeStyle } from '../editor_host/style_modes.ts'
import { pointPicturesAtFiles } from '../editor_host/stored_text.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { createHistoryController } from '../history/history_controller.ts'
import { isMostGone } from '../history/most_gone.ts'
import { RichNoteSaveCoordinator } from './history/rich_note_save_coordinator.ts'

/** The open text note in the window's editor: how it comes in, and how what is written in it gets stored. */

export const UNTITLED = '无标题'

type StoredText = Pick<NoteJson, 'html' | 'extContent'>

/** From an edit to its save, whether or not typing goes on: a kill costs less than 2 s of it. */
const SAVE_MS = 1000

let session: RichEditorSession | undefined
/** The title that is stored or queued. */
let oldNoteName = ''
/** Of the stored text that is being edited. */
let revision = ''
/** A new copy shows the look and the to-dos of its source before they are stored with it. */
let isUnsavedCopy = false
/** A stored text, and how the editor spells it: devices write the same text in different ways. */
let respelled: { readonly stored: StoredText; readonly shown: StoredText } | undefined
/** Something of what was written since the note was opened is stored, or on its way. */
let wasEdited = false
/** The to-dos that had no line when the text came from the core: whoever has deleted or moved it knows what becomes of them. */
let goneElsewhere: readonly string[] = []
let opening = 0
let timer: number | undefined

const coordinator = new RichNoteSaveCoordinator(() => session)

export const richHistory = createHistoryController({
  capture: coordinator,
  texts: {
    notReady: '当前笔记尚未准备好，无法查看历史版本',
    consequence: '恢复后，当前笔记内容将替换为所选历史版本。',
    unchanged: '当前内容已与该版本一致',
    restored: '历史版本已恢复',
  },
  discardEdits: () => window.JSHook?.setIsChanged?.(false),
  createNote: coreApi.createRichNoteFromHistory,
})

export const richNoteView: DetailView = {
  type: NOTE_TYPE.RICH,
  noteId: '',
  save: saveRichNote,
  beforeRefresh: () => picturesArrived()?.then(leaveRichNote) ?? leaveRichNote(),
  refresh: showRichNote,
  update: () => Promise.resolve(updateRichNote),
  showStyle: showStoredStyle,
  queueEdits() {
    const noteId = session?.noteId
    const draft = takeDraft()
    if (noteId && draft && !isStored(noteId, draft)) void send(noteId, draft)
  },
  keepPlace() {
    const returnToPlace = keepReadingPlace(undefined, true)
    return () => {
      returnToPlace()
      focusEditor()
    }
  },
  moveTo(noteId) {
    coordinator.moveTo(noteId)
    session = retargetRichEditorSession(session, noteId) ?? session
    setEditorNoteId(noteId)
  },
  editedRevision: (noteId) => (isSameNoteIdentity(noteId, session?.noteId) ? revision : undefined),
  // a pull replaces also an unchanged text, and the core leaves an open note's version to its page
  captureHistory: (reason) => coordinator.capture(reason, reason === 'pre-sync'),
}

/** Shows the open note. Until its own text stands in the editor, nobody can write and nothing is saved. */
async function showRichNote(): Promise<void> {
  const own = (opening += 1)
  // not awaited: navigation must not wait for the editor's start
  if (!isEditorReady()) return whenEditorStarts(() => void (own === opening && showRichNote()))
  setDoubleModeStyle(false)
  const { activeNoteItem: item, currentNoteDetail: detail, noteId } = noteListState
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  leaveRichNote()
  session = beginRichEditorSession({ source: 'rich-note', noteId, ownerId: 'rich-note-main', canSaveRichNote: true })
  setEditorNoteId(noteId)
  wasEdited = false
  const isCopy = isNewCopy(noteId)
  isUnsavedCopy = isCopy
  const html = showText(session, item, detail)
  if (html === undefined) return
  showTitle(decodeName(item.noteName))
  // tasks written here may become to-dos
  setTodoAddServer(false)
  showStatusBar(appStore.toxWordCount)
  noteScrollMemory.loadNoteTop(noteId)
  markSearchedWords()
  showNoteListView()
  const things = loadRichNoteThings()
  goneElsewhere = thingsWithoutLine()
  if (!followEarlyClick(noteId, theEditor())) placeFocus(noteId, !!item.summary && !isCopy)
  if (isCopy) markEditorChanged()
  startVersions(session, noteId, html, things)
}

/** Whoever opens a note that is still empty wants to write. */
function placeFocus(noteId: string, isWritten: boolean): void {
  if (noteListState.showLock || isWritten) blurEditor()
  else if (oldNoteName === UNTITLED) focusTitle(noteId)
  else focusEditor()
}

/** Another device has written in the note on screen. */
async function updateRichNote(): Promise<void> {
  const { activeNoteItem: item, currentNoteDetail: detail } = noteListState
  if (!session || !item || !detail || !isSameNoteIdentity(item.noteId, session.noteId)) return showRichNote()
  const returnToPlace = keepReadingPlace()
  const before = thingsWithoutLine()
  coordinator.leave()
  const html = showText(session, item, detail)
  if (html === undefined) return
  followTitle(item.noteId, decodeName(item.noteName))
  const things = loadRichNoteThings()
  // one whose line has come back is asked about again
  goneElsewhere = thingsWithoutLine().filter((id) => goneElsewhere.includes(id) || !before.includes(id))
  returnToPlace()
  startVersions(session, item.noteId, html, things)
}

/** Puts the stored text into the editor and gives it; nothing when that failed. */
function showText(owner: RichEditorSession, item: StoredNote, detail: NoteJson): string | undefined {
  revision = openNote.revision
  const html = pointPicturesAtFiles(bodyOf(item, detail), item.noteId)
  if (writeEditorContent(owner, html)) {
    setEditorTyped(false)
    resetEditorUndo()
    return html
  }
  DoneMessage.error('笔记没有显示出来，请重新打开')
  dropEarlyClick()
  // the editor still holds the previous text
  appEvent.emit('hide-mce')
  endRichEditorSession(owner)
  return undefined
}

/** What is written from here on counts as changes to the text that was shown. */
function startVersions(owner: RichEditorSession, noteId: string, html: string, things: Promise<unknown>): void {
  const text = { title: oldNoteName, html, extContent: peekRichNoteExtContent() }
  coordinator.startWith(noteId, text, things, countAsStored())
  void attachInlinePictures(owner)
}

function countAsStored(): (shown: StoredText) => void {
  const stored = noteListState.currentNoteDetail
  return (shown) => (respelled = stored && { stored, shown })
}

/** To-dos were changed elsewhere: what their lines show of it is nothing to save. */
export async function followThings(): Promise<void> {
  if (await refreshThings()) coordinator.readAgain(countAsStored())
}

/** Notes of the first format have their title in the text. */
function bodyOf({ noteName = '', summary = '' }: StoredNote, { html, noteVersion }: NoteJson): string {
  const stored = typeof html === 'string' ? html : ''
  if (noteVersion !== '2' && !summary.startsWith(noteName))
    return `<h1>${escapeHtmlEntities(decodeName(noteName))}</h1>${stored}`
  // the title has a field of its own, so the text begins as text
  return stored || '<p><br></p>'
}

/** Shows a title that is stored already. */
export function showTitle(title: string): void {
  oldNoteName = title || UNTITLED
  window.JSHook?.setMceTitle?.(oldNoteName === UNTITLED ? '' : oldNoteName)
}

/** The note was renamed elsewhere. A title that is being written here stays, and will be the newer one. */
export function followTitle(noteId: string, title: string): void {
  if (!isSameNoteIdentity(noteId, session?.noteId) || title === oldNoteName) return
  const isWritten = (window.JSHook?.getMceTitle?.() || UNTITLED) !== oldNoteName.trim()
  if (!isWritten && richDrafts.unsaved(noteId)?.title === undefined) showTitle(title)
}

/** Releases the editor. Unsaved changes are queued; this does not wait for them. */
export function leaveRichNote(): void {
  finishEarlyWords()
  stopTimer()
  if (session?.noteId && isRichEditorSessionActive(session)) {
    noteScrollMemory.saveNoteTop(session.noteId)
    sendLastDraft()
  }
  coordinator.leave()
  endRichEditorSession(session)
  session = undefined
}

// another view takes the editor without asking
beforeEditorIsTaken(() => {
  sendLastDraft()
  coordinator.leave()
})

/** Queues the editor's unsaved changes, synchronously. To-dos whose lines were deleted end their link with the note. */
function sendLastDraft(): void {
  const noteId = session?.noteId
  leaveLine()
  const draft = takeDraft()
  // what the editor counts as a change may leave the note as it was
  if (!noteId || (!wasEdited && (!draft || isStored(noteId, draft)))) return
  const gone = thingsWithoutLine().filter((id) => !goneElsewhere.includes(id))
  const last = draft ?? (gone.length ? takeDraft(true) : undefined)
  if (!last) return
  const extContent = forgetThings(last.extContent, gone)
  if (!isStored(noteId, { ...last, extContent })) void send(noteId, { ...last, extContent })
  void offerRemoval(noteId, gone)
}

/** What is to be stored; unless forced, nothing while the editor has nothing new. */
function takeDraft(force = false): RichDraft | undefined {
  if (!session || (!force && window.JSHook?.getIsChanged?.() !== true)) return undefined
  coordinator.readShown()
  const snapshot = takeEditorSnapshot(session)
  if (!snapshot?.html) {
    shell.logger.info('无法获取当前文字笔记会话快照，取消保存', session.noteId)
    return undefined
  }
  const noteName = window.JSHook?.getFinishedTitle?.() || UNTITLED
  const { html, text } = snapshot
  const title = noteName === oldNoteName.trim() ? undefined : noteName
  const isEncrypt = noteListState.activeNoteItem?.isEncrypt === 1
  return { html, text, extContent: buildRichNoteExtContent(), title, noteName, isEncrypt, revision }
}

/** A queued draft is retried until it is stored, so its title counts as the note's from here on. */
function send(noteId: string, draft: RichDraft): ReturnType<typeof richDrafts.save> {
  const waiting = richDrafts.unsaved(noteId)
  // losing the keyboard sends a text, and so does leaving its note: stored twice, that would be the newest note again
  if (waiting && isSameDraft(waiting, draft)) return richDrafts.settle(noteId)
  const isTextStored = waiting
    ? waiting.isTextStored && waiting.html === draft.html && waiting.extContent === draft.extContent
    : isStored(noteId, { ...draft, title: undefined })
  const isTicked = (text: StoredText | undefined) => withoutTicks(draft.html) === withoutTicks(textOf(text?.html))
  const isWordless = waiting ? waiting.isWordless && isTicked(waiting) : isAsStored(noteId, isTicked)
  if (isSameNoteIdentity(noteId, session?.noteId)) {
    wasEdited = true
    keepVanished(noteId, draft)
    oldNoteName = draft.title ?? oldNoteName
    isUnsavedCopy = false
  }
  return richDrafts.save(noteId, { ...draft, isTextStored, ...(isWordless && { isWordless }) })
}

/** The name alone does not tell: it may have been typed again over one from elsewhere. */
const isSameDraft = (waiting: RichDraft, newer: RichDraft): boolean =>
  (newer.title ?? waiting.title) === waiting.title &&
  (['html', 'extContent', 'noteName', 'isEncrypt', 'revision'] as const).every((name) => newer[name] === waiting[name])

/** What was written since the last version would be lost for good, so it becomes one. */
function keepVanished(noteId: string, { html }: RichDraft): void {
  const { activeNoteItem, currentNoteDetail: stored } = noteListState
  const isOpen = isSameNoteIdentity(noteId, activeNoteItem?.noteId)
  if (!isOpen || typeof stored?.html !== 'string' || !isMostGone(stored.html, html)) return
  void coordinator.captureFormer({ title: oldNoteName, html: stored.html, extContent: textOf(stored.extContent) })
}

async function saveRichNote(target = '', manual = false, force = false): Promise<void> {
  if (await storeText(target, manual, force)) reportNoteEvent('note_edit', { note_type: 'text_note' }, 'note_detail')
}

/** Stores the open note; true when it had changed. A `manual` save shows its success or failure. */
async function storeText(target = '', manual = false, force = false): Promise<boolean> {
  stopTimer()
  if (session) void attachInlinePictures(session)
  if (window.JSHook?.getIsChanged?.() === true) await theEditor()?.prepareSaving?.()
  const saved = session
  const noteId = saved?.noteId ?? noteListState.noteId
  if (target && !isSameNoteIdentity(target, noteId)) return false
  if (manual) void coordinator.capture('manual', force)
  const edits = editorEdits()
  const draft = takeDraft(force && !noteListState.showLock) ?? richDrafts.unsaved(noteId)
  const isNews = draft && !isStored(noteId, draft)
  const answer = isNews ? await send(noteId, draft) : { code: 200, msg: '' }
  // the header shows the unsaved state; a manual save also shows the reason
  if (manual) showSaveResult(answer)
  if (answer.code !== 200) return false
  // what was written meanwhile is for the next save
  if (draft && isRichEditorSessionActive(saved) && editorEdits() === edits) window.JSHook?.setIsChanged?.(false)
  return !!isNews
}

/** Whether the draft equals the stored note. */
const isStored = (noteId: string, { html, extContent, title }: RichDraft): boolean =>
  title === undefined && isAsStored(noteId, (text) => html === text?.html && extContent === text.extContent)

/** What `isSame` says of the stored text; false while another draft is queued. */
function isAsStored(noteId: string, isSame: (text: StoredText | undefined) => boolean): boolean {
  const { activeNoteItem, currentNoteDetail: detail } = noteListState
  if (isUnsavedCopy || richDrafts.unsaved(noteId) || !isSameNoteIdentity(noteId, activeNoteItem?.noteId)) return false
  const isAsShown = detail?.html === respelled?.stored.html && detail?.extContent === respelled?.stored.extContent
  return isSame(detail) || (isAsShown && isSame(respelled?.shown))
}

export function saveSoon(): void {
  if (!session) return
  coordinator.markContentChanged()
  timer ??= window.setTimeout(() => saveBetweenWords(theEditor(), storeText), SAVE_MS)
}

function stopTimer(): void {
  window.clearTimeout(timer)
  timer = undefined
}

/** The open note has its cloud id: the editor goes on under it. */
export function followNoteId(oldId: string, newId: string): void {
  noteScrollMemory.rename(oldId, newId)
  if (session?.source !== 'rich-note' || !session.canSaveRichNote || session.noteId !== oldId) return
  session = retargetRichEditorSession(session, newId) ?? session
  setEditorNoteId(newId)
}

/** Behind a lock nothing is marked yet. */
export function markSearchedWords(): void {
  const keyword = searchedWordIn(session?.noteId ?? '')
  if (!keyword || noteListState.showLock) return
  drawAll()
  window.JSHook?.searchReplace?.({ type: 'clear' })
  window.JSHook?.searchReplace?.({ type: 'search', keyword })
}
