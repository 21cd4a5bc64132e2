import { NOTE_TYPE } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { typedKeyword } from '../../../base/search_keyword.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { type NoteWords, saveWords, unsavedWords } from './rich_drafts.ts'
import { isNewCopy } from '../open/open_note.ts'
import { decodeName } from '../../shared/note_names.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import {
  resetEditorUndo,
  setEditorNoteId,
  setEditorTyped,
  takeEditorSnapshot,
  writeEditorContent,
} from '../editor_host/editor_content.ts'
import { isEditorReady, theEditor, whenEditorStarts } from '../editor_host/editor_instance.ts'
import { blurEditor, focusEditor, focusTitle, setTodoAddServer, showStatusBar } from '../editor_host/editor_panels.ts'
import { editorEdits, markEditorChanged } from '../editor_host/editor_setup.ts'
import { drawAll } from '../editor_host/gradual_display.ts'
import { attachInlinePictures } from '../editor_host/inline_pictures.ts'
import { buildRichNoteExtContent, loadRichNoteThings } from '../editor_host/note_things.ts'
import {
  beforeEditorIsTaken,
  beginRichEditorSession,
  endRichEditorSession,
  isRichEditorSessionActive,
  retargetRichEditorSession,
  type RichEditorSession,
} from '../editor_host/rich_editor_session.ts'
import { noteScrollMemory } from '../editor_host/scroll_memory.ts'
import { setDoubleModeStyle } from '../editor_host/style_modes.ts'
import { escapeHtml, pointPicturesAtFiles } from '../editor_host/stored_text.ts'

/** The open text note in the window's editor: how it comes in, and how what is written in it gets stored. */

export const UNTITLED = '无标题'

/** After the last letter, and while letters go on coming. */
const PAUSE_MS = 1000
const LONGEST_MS = 5000

let session: RichEditorSession | undefined
/** The title that is stored, or on its way to be. */
let oldNoteName = ''
/** The core's mark of the stored text that is being written on. */
let revision = ''
/** A new copy shows the look and the to-dos of its source before they are stored with it. */
let isUnsavedCopy = false
let opening = 0
let pause: number | undefined
let longest: number | undefined

/** The mark of the text on which the note is being written here; nothing when it is not. */
export const writtenOn = (noteId: string): string | undefined =>
  isSameNoteIdentity(noteId, session?.noteId) ? revision : unsavedWords(noteId)?.revision

export const richNoteView: DetailView = {
  type: NOTE_TYPE.RICH,
  noteId: '',
  save: saveRichNote,
  beforeRefresh: async () => leaveRichNote(),
  refresh: showRichNote,
}

/** Shows the open note. Until its own text stands in the editor, nobody can write and nothing is saved. */
async function showRichNote(): Promise<void> {
  const own = (opening += 1)
  // what else opens a note need not wait for the editor
  if (!isEditorReady()) return whenEditorStarts(() => void (own === opening && showRichNote()))
  setDoubleModeStyle(false)
  const { activeNoteItem: item, currentNoteDetail: detail, noteId } = noteListState
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  leaveRichNote()
  session = beginRichEditorSession({ source: 'rich-note', noteId, ownerId: 'rich-note-main', canSaveRichNote: true })
  setEditorNoteId(noteId)
  const isCopy = isNewCopy(noteId)
  isUnsavedCopy = isCopy
  revision = openNote.revision
  if (!writeEditorContent(session, pointPicturesAtFiles(bodyOf(item, detail), noteId))) {
    DoneMessage.error('笔记没有显示出来，请重新打开')
    // it still holds the note before
    appEvent.emit('hide-mce')
    return endRichEditorSession(session)
  }
  showTitle(decodeName(item.noteName))
  // tasks written here may become to-dos
  setTodoAddServer(false)
  showStatusBar(appStore.toxWordCount)
  setEditorTyped(false)
  resetEditorUndo()
  noteScrollMemory.loadNoteTop(noteId)
  markSearchedWords()
  appStore.updateViewShow(0)
  void loadRichNoteThings()
  if (noteListState.showLock || (item.summary && !isCopy)) blurEditor()
  else if (oldNoteName === UNTITLED) focusTitle()
  else focusEditor()
  if (isCopy) markEditorChanged()
  void attachInlinePictures(session)
}

/** Notes of the first format have their title in the text. */
function bodyOf({ noteName = '', summary = '' }: StoredNote, { html, noteVersion }: NoteJson): string {
  const stored = typeof html === 'string' ? html : ''
  if (noteVersion !== '2' && !summary.startsWith(noteName))
    return `<h1>${escapeHtml(decodeName(noteName))}</h1>${stored}`
  // the title has a field of its own, so the text begins as text
  return stored || '<p><br></p>'
}

/** Shows a title that is stored already. */
export function showTitle(title: string): void {
  oldNoteName = title || UNTITLED
  window.JSHook?.setMceTitle?.(oldNoteName === UNTITLED ? '' : oldNoteName)
}

/** Gives the editor up. What is not saved is on its way, and nobody waits for it. */
export function leaveRichNote(): void {
  stopTimers()
  if (session?.noteId && isRichEditorSessionActive(session)) {
    noteScrollMemory.saveNoteTop(session.noteId)
    sendLastWords()
  }
  endRichEditorSession(session)
  session = undefined
}

// another view takes the editor without asking
beforeEditorIsTaken(sendLastWords)

/** Puts what the editor has that is new on its way, at once. */
function sendLastWords(): void {
  const words = takeWords()
  // marking the words of a search counts as a change to the editor; the note is still as it was
  if (words && session?.noteId && !isStored(session.noteId, words)) void send(session.noteId, words)
}

/** What is to be stored; unless forced, nothing while the editor has nothing new. */
function takeWords(force = false): NoteWords | undefined {
  if (!session || (!force && window.JSHook?.getIsChanged?.() !== true)) return undefined
  const snapshot = takeEditorSnapshot(session)
  if (!snapshot?.html) {
    shell.logger.info('无法获取当前文字笔记会话快照，取消保存', session.noteId)
    return undefined
  }
  const noteName = window.JSHook?.getMceTitle?.() || UNTITLED
  const { html, text } = snapshot
  const title = noteName === oldNoteName.trim() ? undefined : noteName
  const isEncrypt = noteListState.activeNoteItem?.isEncrypt === 1
  return { html, text, extContent: buildRichNoteExtContent(), title, noteName, isEncrypt, revision }
}

/** Words that were handed over are sent until they are stored, so from here on they count as the note's. */
function send(noteId: string, words: NoteWords): ReturnType<typeof saveWords> {
  if (isSameNoteIdentity(noteId, session?.noteId)) {
    oldNoteName = words.title ?? oldNoteName
    isUnsavedCopy = false
  }
  return saveWords(noteId, words)
}

/** Stores the open note. Whoever asked for it hears that it is stored, or why it is not. */
export async function saveRichNote(target = '', manual = false, force = false): Promise<void> {
  stopTimers()
  if (session) await attachInlinePictures(session)
  if (window.JSHook?.getIsChanged?.() === true) await theEditor()?.prepareSaving?.()
  const saved = session
  const noteId = saved?.noteId ?? noteListState.noteId
  if (target && !isSameNoteIdentity(target, noteId)) return
  const edits = editorEdits()
  const words = takeWords(force && !noteListState.showLock) ?? unsavedWords(noteId)
  if (words && !isStored(noteId, words)) {
    const { code, msg } = await send(noteId, words)
    if (code !== 200) {
      // the line above the note says that it is not saved; who has asked also hears why
      if (manual) DoneMessage.error(msg)
      return
    }
    reportNoteEvent('note_edit', { note_type: 'text_note' }, 'note_detail')
  }
  // what was written meanwhile is for the next save
  if (words && isRichEditorSessionActive(saved) && editorEdits() === edits) window.JSHook?.setIsChanged?.(false)
  if (manual) DoneMessage.success({ message: '保存成功', customClass: toastClass() })
}

/** Only the record of the note itself tells, and only while nothing else is on its way. */
function isStored(noteId: string, { html, extContent, title }: NoteWords): boolean {
  const { activeNoteItem, currentNoteDetail: detail } = noteListState
  if (isUnsavedCopy || unsavedWords(noteId) || !isSameNoteIdentity(noteId, activeNoteItem?.noteId)) return false
  return title === undefined && html === detail?.html && extContent === detail.extContent
}

const toastClass = (): string =>
  appStore.sidebarShow ? (appStore.hideSidebar ? '' : 'toast-default') : 'toast-secondscreen'

/** Something was written: it is stored soon, whatever happens next. */
export function saveSoon(): void {
  if (!session) return
  const save = () => void saveRichNote()
  window.clearTimeout(pause)
  pause = window.setTimeout(save, PAUSE_MS)
  longest ??= window.setTimeout(save, LONGEST_MS)
}

function stopTimers(): void {
  window.clearTimeout(pause)
  window.clearTimeout(longest)
  pause = undefined
  longest = undefined
}

/** The open note has its cloud id: the editor goes on under it. */
export function followNoteId(oldId: string, newId: string): void {
  noteScrollMemory.rename(oldId, newId)
  if (session?.source !== 'rich-note' || !session.canSaveRichNote || session.noteId !== oldId) return
  session = retargetRichEditorSession(session, newId) ?? session
  setEditorNoteId(newId)
}

/** Words that were searched for in all notes are marked in this one. */
function markSearchedWords(): void {
  const keyword = typedKeyword(appStore.globalSearchKey).trim()
  if (!noteListState.noteId || !keyword) return
  drawAll()
  window.JSHook?.searchReplace?.({ type: 'clear' })
  window.JSHook?.searchReplace?.({ type: 'search', keyword })
}
