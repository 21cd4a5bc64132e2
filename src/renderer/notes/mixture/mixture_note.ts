import { picturesArrived } from '../../editor/behaviour/pending_pictures.ts'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { MixtureAigcType } from '../../../base/model/note_model.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { fetchNoteFile, readNoteText } from '../note_files.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { showSavedToast } from '../open/saved_toast.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { shownFrom } from './mixture_content.ts'
import { mixtureDrafts } from './mixture_drafts.ts'
import { drawPage } from './page_host.ts'
import { chooseSummary, leaveSummary } from './mixture_summary.ts'
import { noteContent, openDetail, PageInfoModule, type Session } from './page_info.ts'
import { pageOperationEnded } from './page_operations.ts'
import { queueEdits, storeEdits } from './page_saving.ts'
import { captureEditedPages, captureMissingThumbnails } from './thumbnails.ts'

export const mixtureNoteView: DetailView = {
  type: NOTE_TYPE.MIXTURE,
  noteId: '',
  save: saveMixtureNote,
  async beforeRefresh() {
    await picturesArrived()
    if (PageInfoModule.isChangingPages) await pageOperationEnded()
    leaveMixtureNote()
  },
  refresh: () => showMixtureNote(),
  async update() {
    if (PageInfoModule.isChangingPages) await pageOperationEnded()
    const { currentPageIndex, isThumbShown } = PageInfoModule
    const shown = showMixtureNote(currentPageIndex)
    PageInfoModule.isThumbShown = isThumbShown
    await shown
  },
  editedRevision(noteId) {
    const { session } = PageInfoModule
    return isSameNoteIdentity(noteId, session?.noteId) ? session?.revision : undefined
  },
}

/** Empties the page. Unsaved changes are queued; this does not wait for them. */
export function leaveMixtureNote(): void {
  void queueEdits()
  leaveSummary()
  const { session } = PageInfoModule
  if (session)
    captureEditedPages(session).catch((error: unknown) => shell.logger.error('[mixture_note] no thumbnails', error))
  Object.assign(PageInfoModule, {
    session: undefined,
    audioRecord: undefined,
    regularText: '',
    failure: undefined,
    currentPageIndex: 0,
    isThumbShown: false,
  })
  drawPage()
}

async function showMixtureNote(page = 0): Promise<void> {
  leaveMixtureNote()
  const { activeNoteItem: item, noteId } = noteListState
  const detail = openDetail()
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  const unsaved = mixtureDrafts.unsaved(noteId) ?? detail.unsavedEdits
  const edits = new Map(Object.entries(unsaved?.pages ?? {}).map(([index, edit]) => [Number(index), edit]))
  const session: Session = { noteId, revision: openNote.revision, edits, editedPages: new Set() }
  PageInfoModule.session = session
  PageInfoModule.currentPageIndex = shownFrom(noteContent.value.pages, page)
  drawPage()
  fetchPageTexts(session).catch((error: unknown) => shell.logger.error('[mixture-resource] load_failed', error))
  captureMissingThumbnails(session)
  await Promise.all([readAudioRecord(session, unsaved?.transcript), readRegularText(session)])
  if (session !== PageInfoModule.session || !isSameNoteIdentity(openNote.pendingMeetingSummaryOpen, noteId)) return
  openNote.pendingMeetingSummaryOpen = ''
  if (PageInfoModule.audioRecord) await chooseSummary(MixtureAigcType.Meetingsummary)
}

/** One after the other, so that the page on screen never waits behind them. */
async function fetchPageTexts(session: Session): Promise<void> {
  const isWanted = () => session === PageInfoModule.session
  for (const { src } of openNote.noteDownloading ? noteContent.value.pages : []) {
    const name = fileByRole(src, 'page.bin')
    if (name && isWanted()) await fetchNoteFile(session.noteId, 'attachment', name, isWanted)
  }
}

/** A file that is missing or damaged counts as no recording. */
async function readAudioRecord(session: Session, unsavedTranscript: string | undefined): Promise<void> {
  const name = fileByRole(noteContent.value.audioSrc, 'audio.json')
  if (!name) return
  const record = parseJsonOrObject(await readNoteText(session.noteId, name))
  if (session !== PageInfoModule.session) return
  if (!isRecord(record) && !unsavedTranscript) return shell.logger.error('initData error', session.noteId, name)
  const { recordFragmentList: items, duration, html } = isRecord(record) ? record : {}
  const transcript = unsavedTranscript ?? JSON.stringify(Array.isArray(items) ? items : [])
  PageInfoModule.audioRecord = {
    transcript,
    duration: Number(duration) || noteListState.activeNoteItem?.wavTime || 0,
    html: typeof html === 'string' ? html : '',
  }
}

async function readRegularText(session: Session): Promise<void> {
  const name = fileByRole(fieldsOf(noteContent.value.noteSrc), 'note_ocr_regular.json')
  const { content } = fieldsOf(name && parseJsonOrObject(await readNoteText(session.noteId, name)))
  if (session === PageInfoModule.session && typeof content === 'string') PageInfoModule.regularText = content
}

/** A `manual` save shows its success or failure. */
async function saveMixtureNote(_target = '', manual = false): Promise<void> {
  const { session } = PageInfoModule
  if (!session) return
  const { code, msg } = await storeEdits(session)
  if (!manual) return
  if (code === 200) showSavedToast()
  else DoneMessage.error(msg || '保存失败')
}
