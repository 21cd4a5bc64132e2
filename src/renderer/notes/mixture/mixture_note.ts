import { picturesArrived } from '../../editor/behaviour/pending_pictures.ts'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import type { MixtureNoteContent, MixturePage } from '../../../base/model/mixture_note_model.ts'
import { MixtureAigcType } from '../../../base/model/note_model.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { finishEarlyWords } from '../editor_host/early_click.ts'
import { keepReadingPlace } from '../editor_host/reading_place.ts'
import { fetchNoteFile, readNoteText } from '../note_files.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { showSaveResult } from '../open/saved_toast.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { contentOf, isShown, shownFrom } from './mixture_content.ts'
import type { MixtureDetail } from './mixture_drafts.ts'
import { drawAroundText, drawPage, showReadPages } from './page_host.ts'
import { chooseSummary, leaveSummary } from './mixture_summary.ts'
import { type AudioRecord, noteContent, openDetail, PageInfoModule, type Session } from './page_info.ts'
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
  refresh: showMixtureNote,
  update: updateMixtureNote,
  queueEdits: () => void queueEdits(),
  moveTo(noteId) {
    if (PageInfoModule.session) PageInfoModule.session.noteId = noteId
  },
  editedRevision(noteId) {
    const { session } = PageInfoModule
    return isSameNoteIdentity(noteId, session?.noteId) ? session?.revision : undefined
  },
}

/** Empties the page. Unsaved changes are queued; this does not wait for them. */
export function leaveMixtureNote(): void {
  finishEarlyWords()
  void queueEdits()
  leaveSummary()
  const { session } = PageInfoModule
  if (session)
    captureEditedPages(session).catch((error: unknown) => shell.logger.error('[mixture_note] no thumbnails', error))
  Object.assign(PageInfoModule, {
    session: undefined,
    audioRecord: undefined,
    regularText: '',
    isTextMissing: false,
    currentPageIndex: 0,
    isThumbShown: false,
  })
  drawPage()
}

async function showMixtureNote(): Promise<void> {
  leaveMixtureNote()
  const { activeNoteItem: item, noteId } = noteListState
  const detail = openDetail()
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  const { unsavedEdits } = detail
  const edits = new Map(Object.entries(unsavedEdits?.pages ?? {}).map(([index, edit]) => [Number(index), edit]))
  const session: Session = { noteId, revision: openNote.revision, edits, editedPages: new Set() }
  PageInfoModule.session = session
  PageInfoModule.currentPageIndex = shownFrom(noteContent.value.pages, 0)
  drawPage()
  fetchPageTexts(session).catch((error: unknown) => shell.logger.error('[mixture-resource] load_failed', error))
  captureMissingThumbnails(session)
  const isOpen = () => session === PageInfoModule.session
  await Promise.all([
    readAudioRecord(noteId, noteContent.value, unsavedEdits?.transcript).then((record) => {
      if (isOpen()) PageInfoModule.audioRecord = record
    }),
    readRegularText(noteId, noteContent.value).then((text) => {
      if (isOpen()) PageInfoModule.regularText = text
    }),
  ])
  if (!isOpen() || !isSameNoteIdentity(openNote.pendingMeetingSummaryOpen, noteId)) return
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
async function readAudioRecord(
  noteId: string,
  { audioSrc }: MixtureNoteContent,
  unsavedTranscript?: string,
): Promise<AudioRecord | undefined> {
  const name = fileByRole(audioSrc, 'audio.json')
  if (!name) return undefined
  const record = parseJsonOrObject(await readNoteText(noteId, name))
  if (!isRecord(record) && !unsavedTranscript) {
    shell.logger.error('initData error', noteId, name)
    return undefined
  }
  const { recordFragmentList: items, duration, html } = isRecord(record) ? record : {}
  return {
    transcript: unsavedTranscript ?? JSON.stringify(Array.isArray(items) ? items : []),
    duration: Number(duration) || noteListState.activeNoteItem?.wavTime || 0,
    html: typeof html === 'string' ? html : '',
  }
}

async function readRegularText(noteId: string, { noteSrc }: MixtureNoteContent): Promise<string> {
  const name = fileByRole(fieldsOf(noteSrc), 'note_ocr_regular.json')
  const { content } = fieldsOf(name && parseJsonOrObject(await readNoteText(noteId, name)))
  return typeof content === 'string' ? content : ''
}

/** The page that is shown may stand elsewhere by now. One that was deleted or hidden is not taken from its reader. */
async function updateMixtureNote(newer: MixtureDetail, noteId: string): Promise<(() => void) | undefined> {
  const { session, currentPageIndex } = PageInfoModule
  const current = noteContent.value.pages[currentPageIndex]
  const content = contentOf(newer)
  const position = content.pages.findIndex((page) => page.id === current?.id && isShown(page))
  const page = content.pages[position]
  if (!session || !current || !page || newer.unsavedEdits || PageInfoModule.isChangingPages) return undefined
  const [before, name] = [current, page].map(({ src }) => fileByRole(src, 'page.bin'))
  const [text, record, regularText] = await Promise.all([
    name ? readNoteText(noteId, name) : '',
    readAudioRecord(noteId, content),
    readRegularText(noteId, content),
  ])
  if (text === undefined) return undefined
  const typed = session.edits.get(currentPageIndex)?.content
  const isSameText = typed === undefined ? name === before : text === typed
  return () => {
    const { audioRecord } = PageInfoModule
    PageInfoModule.regularText = regularText
    if (record?.transcript !== audioRecord?.transcript) PageInfoModule.audioRecord = record
    else if (audioRecord && record) audioRecord.html = record.html
    showReadPages(session, position, isSameText ? drawAroundText : () => drawNewerText(page, text))
  }
}

/** The text stands in the session, so that it comes between two keys. */
function drawNewerText({ id, hwCount }: MixturePage, text: string): void {
  const { session, currentPageIndex } = PageInfoModule
  const draw = keepCursor()
  if (text) session?.edits.set(currentPageIndex, { pageId: id, content: text, hwCount })
  draw()
}

/** The answer draws the page with the cursor where it is now. */
function keepCursor(): () => void {
  const editor = PageInfoModule.renderer?.getEditor()
  const isWriting = editor?.hasFocus()
  const returnToPlace = keepReadingPlace(editor)
  return () =>
    drawPage(() => {
      if (isWriting) editor?.focus()
      returnToPlace()
    })
}

/** A `manual` save shows its success or failure. */
async function saveMixtureNote(_target = '', manual = false): Promise<void> {
  if (PageInfoModule.isChangingPages) await pageOperationEnded()
  const { session } = PageInfoModule
  if (!session) return
  const answer = await storeEdits(session)
  if (manual) showSaveResult(answer)
}
