import type { CoreAnswer } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { LEAST_TILES, PAGE_HEADER } from '../../../base/model/mixture_note_model.ts'
import { FusionNoteUtils, ownHeader } from '../../fusion/fusion_note_utils.ts'
import { saveBetweenWords } from '../editor_host/between_words.ts'
import { nameAndLockOf } from '../open/name_and_lock.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { type MixtureEdits, mixtureDrafts, type PageEdit } from './mixture_drafts.ts'
import { noteContent, openDetail, PageInfoModule, type Session } from './page_info.ts'

const SUMMARY_LENGTH = 100
/** From an edit to its save, whether or not typing goes on: a kill costs less than 2 s of it. */
const SAVE_MS = 1000

let timer: number | undefined

export function saveSoon(): void {
  const save = () => saveBetweenWords(PageInfoModule.renderer?.getEditor(), () => queueEdits(true))
  timer ??= window.setTimeout(save, SAVE_MS)
}

/**
 * Takes what has changed in page and transcript into a draft, at once: the editor may show another page right after.
 * Gives the answer of the first attempt to store it, or nothing when nothing has changed.
 */
export function queueEdits(isByTimer = false): Promise<CoreAnswer<unknown>> | undefined {
  window.clearTimeout(timer)
  timer = undefined
  const { session, takeTranscript } = PageInfoModule
  if (!session) return undefined
  const edits = { pages: takePage(session), transcript: takeTranscript?.() }
  const isEdited = Object.keys(edits.pages).length > 0 || edits.transcript !== undefined
  return isEdited ? save(session, edits, isByTimer) : undefined
}

/** Gives a new page its text. */
export function putPageText(session: Session, index: number, text: string): Promise<CoreAnswer<unknown>> {
  const content = FusionNoteUtils.createContentHeader(ownHeader()) + text
  return save(session, { pages: keepEdit(session, index, { content, hwCount: LEAST_TILES }) })
}

/** Fulfilled when everything typed is in the core, or was refused once more. */
export async function storeEdits({ noteId }: Session): Promise<CoreAnswer<unknown>> {
  void queueEdits()
  return mixtureDrafts.settle(noteId)
}

function takePage(session: Session): Record<number, PageEdit> {
  const { renderer } = PageInfoModule
  const page = renderer?.getEditorChangeState() && renderer.getEditorContent(ownHeader())
  if (!renderer || !page) return {}
  renderer.updateEditorChangeState(false)
  const { pageIdx, content } = page
  const { hwCount } = renderer.getCurrentPageHwCount()
  const last = session.edits.get(pageIdx)
  if (last?.hwCount === hwCount && last.content.replace(PAGE_HEADER, '') === content.replace(PAGE_HEADER, '')) return {}
  const summary = pageIdx ? undefined : renderer.getSummaryContent().slice(0, SUMMARY_LENGTH).toWellFormed()
  return keepEdit(session, pageIdx, { content, hwCount, summary })
}

function keepEdit({ edits, editedPages }: Session, index: number, text: PageEdit): Record<number, PageEdit> {
  const pageId = noteContent.value.pages[index]?.id
  const edit = { ...text, pageId }
  edits.set(index, edit)
  if (pageId !== undefined) editedPages.add(pageId)
  return { [index]: edit }
}

async function save(session: Session, edits: MixtureEdits, isByTimer = false): Promise<CoreAnswer<unknown>> {
  const noteId = resolveNoteIdAlias(session.noteId)
  const name = nameAndLockOf(noteId) ?? { noteName: '', isEncrypt: false }
  // After a refusal the draft is retried, and the line above the note says so.
  const content = isSameNoteIdentity(noteListState.noteId, noteId) ? openDetail()?.content : undefined
  const draft = { ...edits, ...name, revision: session.revision, content }
  const answer = await mixtureDrafts.save(noteId, draft)
  if (answer.code !== 200) return answer
  if (!isByTimer) reportNoteEvent('note_edit', { note_type: 'merge_note' }, 'note_detail')
  appEvent.emit('update_note_info', noteId)
  return answer
}
