import { shallowRef, watch } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { type ComplexNoteView, formatComplexNote } from '../../../base/format-complex-note.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { resetRelationInfo } from '../editor_host/double_view.ts'
import { saveLinkedTextNote } from '../editor_host/linked_text_save.ts'
import { editorHost } from '../hosts.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { showSaveResult } from '../open/saved_toast.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { type ComplexDetail, complexDrafts } from './complex_drafts.ts'
import { closeMind, isMindShown, saveMind } from './complex_mind.ts'
import { ComplexSession } from './complex_session.ts'
import { endRun, hasNoText, showLinkedText } from './transcription.ts'

/** The open handwritten note: how it comes in, and when it is saved. */

export const session = shallowRef<ComplexSession>()

export const complexNoteView: DetailView = {
  type: NOTE_TYPE.COMPLEX,
  noteId: '',
  save,
  beforeRefresh: saveAndCloseMind,
  refresh: show,
  update: prepareUpdate,
  moveTo(noteId) {
    if (session.value) session.value.noteId = noteId
  },
  editedRevision: (noteId) => (isSameNoteIdentity(noteId, session.value?.noteId) ? session.value?.revision : undefined),
}

// A save gives blocks new files, and a mind map a new picture.
watch(
  () => noteListState.currentNoteDetail?.content,
  (content) => {
    const shown = session.value
    if (shown && isSameNoteIdentity(shown.noteId, noteListState.activeNoteItem?.noteId))
      shown.content.value = parseJsonOrObject(content)
  },
)

/** Unsaved changes are queued; this does not wait for them. */
export function leaveComplexNote(): void {
  endRun()
  hasNoText.value = false
  if (editorHost.doubleViewShown) {
    appEvent.emit('hide-mce')
    resetRelationInfo()
  }
  void saveAndCloseMind()
  if (session.value) session.value.isEnded = true
  session.value = undefined
}

/** A new pane takes the place of the present one, and with it the cursor or map of whoever writes there. */
function prepareUpdate(newer: ComplexDetail): Promise<(() => Promise<void>) | undefined> {
  const isWriting = isMindShown.value || !!document.activeElement?.matches('.text-block, iframe')
  const isKept = !isWriting && pagePlace(formatComplexNote(parseJsonOrObject(newer.content))) >= 0
  return Promise.resolve(isKept ? show : undefined)
}

/** Where the page that is read stands in this content. */
function pagePlace({ pages }: ComplexNoteView, shown = session.value): number {
  const { id } = shown?.view.value.pages[shown.pageIndex] ?? {}
  return pages.findIndex((page) => page.id === id)
}

async function show(): Promise<void> {
  const before = session.value
  const { noteId: shownNoteId } = noteListState
  const hadText = editorHost.doubleViewShown && isSameNoteIdentity(before?.noteId, shownNoteId)
  leaveComplexNote()
  const { activeNoteItem: item, currentNoteDetail: detail, noteId } = noteListState
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  session.value = new ComplexSession(noteId, openNote.revision, detail)
  if (before && isSameNoteIdentity(before.noteId, noteId))
    session.value.pageIndex = Math.max(0, pagePlace(session.value.view.value, before))
  appStore.updateHideSidebar(0)
  if (hadText) await showLinkedText(noteId)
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
