import { shallowRef, watch } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { isFieldInUse } from '../../shared/field_focus.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { wordFinished } from '../../shared/finished_word.ts'
import { resetRelationInfo } from '../editor_host/double_view.ts'
import { theEditor } from '../editor_host/editor_instance.ts'
import { focusEditor } from '../editor_host/editor_panels.ts'
import { saveLinkedTextNote } from '../editor_host/linked_text_save.ts'
import { keepReadingPlace } from '../editor_host/reading_place.ts'
import { editorHost } from '../hosts.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { showSaveResult } from '../open/saved_toast.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { caretIn } from './block_text.ts'
import { type ComplexDetail, complexDrafts } from './complex_drafts.ts'
import { closeMind, isMindShown, saveMind } from './complex_mind.ts'
import { type Caret, ComplexSession } from './complex_session.ts'
import { blockToWriteIn } from './page_content.ts'
import { endRun, hasNoText, showLinkedText } from './transcription.ts'

/** The open handwritten note: how it comes in, and when it is saved. */

export const session = shallowRef<ComplexSession>()

/** Of several readings only the last one is shown. */
let opening = 0

export const complexNoteView: DetailView = {
  type: NOTE_TYPE.COMPLEX,
  noteId: '',
  save,
  beforeRefresh: saveAndCloseMind,
  refresh,
  update: prepareUpdate,
  queueEdits() {
    saveTexts()
    void saveMind(false)
  },
  moveTo(noteId) {
    if (session.value) session.value.noteId = noteId
  },
  editedRevision: (noteId) => (isSameNoteIdentity(noteId, session.value?.noteId) ? session.value?.revision : undefined),
}

// A save gives blocks new files, and a mind map a new picture. What came from elsewhere gets a session of its own.
watch(
  () => noteListState.currentNoteDetail?.content,
  (content) => {
    const shown = session.value
    const isShown = isSameNoteIdentity(shown?.noteId, noteListState.activeNoteItem?.noteId)
    if (shown && isShown && shown.revision === openNote.revision) shown.content.value = parseJsonOrObject(content)
  },
)

/** Unsaved changes are queued; this does not wait for them. */
export function leaveComplexNote(): void {
  opening += 1
  endRun()
  hasNoText.value = false
  if (editorHost.doubleViewShown) resetRelationInfo()
  void saveAndCloseMind()
  if (session.value) session.value.isEnded = true
  session.value = undefined
}

async function refresh(): Promise<void> {
  const own = (opening += 1)
  const returnToText = keepTextPlace()
  const { activeNoteItem: item, currentNoteDetail: detail, noteId } = noteListState
  const isRead = item && detail && isSameNoteIdentity(item.noteId, noteId)
  const next = isRead ? await nextSession(noteId, detail, shownAs(noteId)) : undefined
  if (own === opening) await show(next, returnToText)
}

/** A new pane takes the place of the present one, and with it the map or the linked text of whoever writes there. */
async function prepareUpdate(newer: ComplexDetail, noteId: string): Promise<(() => Promise<void>) | undefined> {
  const open = session.value
  if (!open || isMindShown.value || document.activeElement?.matches('iframe')) return undefined
  const next = await nextSession(noteId, newer, open)
  return pagePlace(next, open) < 0 ? undefined : () => show(next, keepTextPlace())
}

/** The linked text is read anew with the pages. Whoever writes in it goes on there, unless he clicks elsewhere. */
function keepTextPlace(): (() => void) | undefined {
  if (!editorHost.doubleViewShown || !shownAs(noteListState.noteId)) return undefined
  const returnToPlace = keepReadingPlace()
  let isWriting = theEditor()?.hasFocus()
  document.addEventListener('mousedown', () => (isWriting = false), { capture: true, once: true })
  return () => {
    returnToPlace()
    if (isWriting && !isFieldInUse()) focusEditor()
  }
}

/** Whoever writes in a text loses neither key nor word between the panes: it is read by now, and no word half composed. */
async function nextSession(noteId: string, detail: ComplexDetail, shown?: ComplexSession): Promise<ComplexSession> {
  const next = new ComplexSession(noteId, detail)
  const caret = shown && caretFor(next, shown)
  if (!caret) return next
  await next.readBlock(caret.block)
  await wordFinished()
  return next
}

/** Where the page that is read stands in the next content. */
function pagePlace(next: ComplexSession, shown: ComplexSession): number {
  const { id } = shown.view.value.pages[shown.pageIndex] ?? {}
  return next.view.value.pages.findIndex((page) => page.id === id)
}

const shownAs = (noteId: string) => (isSameNoteIdentity(noteId, session.value?.noteId) ? session.value : undefined)

/** Where whoever writes in a text goes on in the next content. */
function caretFor(next: ComplexSession, shown: ComplexSession): Caret | undefined {
  const area = document.activeElement
  if (!(area instanceof HTMLElement) || !area.matches('.text-block')) return undefined
  const block = blockToWriteIn(shown.view.value.pages, next.view.value.pages, area.dataset['blockId'])
  const isSame = String(block?.id) === area.dataset['blockId']
  const place = isSame ? caretIn(area) : { text: '', letters: Infinity, selected: '' }
  return block && { block, top: area.getBoundingClientRect().top, ...place }
}

async function show(next: ComplexSession | undefined, returnToText?: () => void): Promise<void> {
  const before = shownAs(noteListState.noteId)
  leaveComplexNote()
  if (!next) return
  next.revision = openNote.revision
  if (before) Object.assign(next, { pageIndex: Math.max(0, pagePlace(next, before)), caret: caretFor(next, before) })
  session.value = next
  appStore.updateHideSidebar(0)
  if (returnToText && (await showLinkedText(next.noteId))) returnToText()
}

function saveTexts(): void {
  for (const saveText of session.value?.textAreas ?? []) saveText()
}

function saveAndCloseMind(): Promise<void> {
  saveTexts()
  return closeMind()
}

/** A `manual` save shows its success or failure. */
async function save(_target = '', manual = false): Promise<void> {
  const noteId = session.value?.noteId
  if (!noteId) return
  saveTexts()
  void saveLinkedTextNote()
  await saveMind(false)
  const answer = await complexDrafts.settle(noteId)
  if (manual) showSaveResult(answer)
}
