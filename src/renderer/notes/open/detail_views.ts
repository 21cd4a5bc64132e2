import { shallowReactive } from 'vue'
import type { NoteType } from '../../../base/constants.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { noteListState } from '../state/list_values.ts'
import { openNoteValue } from './open_note_value.ts'

/** The page of one kind of notes, while it is on screen. */
export interface DetailView {
  readonly type: NoteType
  /** The note that it shows. */
  noteId: string
  /** `manual`: the user asked and is told; `force`: also when the page knows of no change. */
  save?(targetNoteId?: string, manual?: boolean, force?: boolean): Promise<unknown>
  /**
   * Runs before another note takes over, or the same one is read anew: whatever was written is safe afterwards. A page
   * that only has to queue it is done at once and gives no promise.
   */
  beforeRefresh?(noteId: string): Promise<unknown> | void
  /** Shows the open note as `noteListState` has it now. */
  refresh(): Promise<unknown>
  /**
   * Reads what it needs of a newer content of the note that it shows already, and gives what then shows that in one
   * step. Page, cursor and chosen node stay; nothing is given where they cannot. `noteId` has the files, and may be that
   * of a conflict copy.
   */
  update?(newer: NoteJson, noteId: string): Promise<(() => unknown) | undefined>
  /** Shows the open note's style, which is not part of its text. */
  showStyle?(): void
  /** Queues at once what was typed since the last save. */
  queueEdits?(): void
  /** Called before another content takes its place; the answer leads back to where the user wrote. */
  keepPlace?(): () => void
  /** What it shows stands in that note, too, and is written on there. */
  moveTo(noteId: string): void
  /** The revision that the page's editor started from; undefined when it is not editing this note. */
  editedRevision?(noteId: string): string | undefined
  /** Keeps the present state as a version; true when one was made. */
  captureHistory?(reason: 'exit' | 'pre-sync'): Promise<boolean>
}

/** What the pages of all kinds know of the open note, beside `noteListState`. */
export const openNote = shallowReactive({
  /** Its content is loading. */
  detailLoading: true,
  noteDownloading: false,
  /** The style chosen for it here; empty for the stored one. */
  noteStyleOverride: '' as '' | '1' | '2',
  get revision(): string {
    return openNoteValue.revision
  },
  mindPosition: undefined as unknown,
  /** The id of the note that was made last in this window: only here its page stores a first content unasked. */
  newNoteId: '',
  /** The id of a mixture note whose minutes are shown when it opens. */
  pendingMeetingSummaryOpen: '',
  /** The note that could not be opened because its file is damaged, while its user decides what becomes of it. */
  damagedNoteId: '',
})

const views = new Map<NoteType, DetailView>()
let active: DetailView | undefined

export const activeDetailView = (): DetailView | undefined => active

export const detailViewOf = (type: NoteType | undefined): DetailView | undefined => type && views.get(type)

export function putDetailView(view: DetailView): void {
  shell.logger.info('register', view.type)
  views.set(view.type, view)
  active ??= view
}

export function unregisterDetailView(type: NoteType): void {
  shell.logger.info('unregister', type)
  views.delete(type)
  if (active?.type === type) active = undefined
}

export function activateDetailView(view: DetailView): void {
  active = view
  view.noteId = noteListState.noteId
}
