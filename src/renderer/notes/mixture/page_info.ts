import { computed, shallowReactive } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { MixtureAigcType } from '../../../base/model/note_model.ts'
import type { FusionNoteRenderer } from '../../fusion/fusion_note_renderer.ts'
import { noteListState } from '../state/list_values.ts'
import { contentOf, isShown } from './mixture_content.ts'
import type { MixtureDetail, PageEdit } from './mixture_drafts.ts'

/** One showing of a note, from `refresh` until it is left. An answer that comes for an earlier one changes nothing. */
export interface Session {
  noteId: string
  /** Of the content that the page shows. */
  revision: string
  /** What was typed, by the page's position. It is newer than the page's file, which also changes its name. */
  readonly edits: Map<number, PageEdit>
  /** The ids of all pages that were edited; their pictures are out of date. */
  readonly editedPages: Set<number>
}

/** The parsed `audio.json`. */
export interface AudioRecord {
  /** JSON text of its items, as last edited. */
  transcript: string
  readonly duration: number
  /** The minutes; "" before any were written. */
  html: string
}

/** What the parts of the mixture note's page share. */
export const PageInfoModule = shallowReactive({
  session: undefined as Session | undefined,
  renderer: undefined as FusionNoteRenderer | undefined,
  /** Set through `showPage`, which saves the page before. */
  currentPageIndex: 0,
  /** Pages are being added, removed or hidden; none is edited or turned meanwhile. */
  isChangingPages: false,
  /** The page's text could not be read. */
  isTextMissing: false,
  isThumbShown: false,
  isHelpShown: false,
  audioRecord: undefined as AudioRecord | undefined,
  /** The arranged text of all pages, as Markdown; "" for none. */
  regularText: '',
  /** Which text stands beside the pages. */
  mixtureSummaryType: MixtureAigcType.None as MixtureAigcType,
  /** Of the recording panel: the transcript as JSON when it was edited since the last call. */
  takeTranscript: undefined as (() => string | undefined) | undefined,
})

export const openDetail = (): MixtureDetail | undefined =>
  noteListState.noteType === NOTE_TYPE.MIXTURE ? noteListState.currentNoteDetail : undefined

export const noteContent = computed(() => contentOf(PageInfoModule.session && openDetail()))

/** The positions of the pages that are not hidden. */
export const shownPositions = computed(() => noteContent.value.pages.flatMap((page, at) => (isShown(page) ? at : [])))
