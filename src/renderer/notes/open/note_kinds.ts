import type { Component } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { type ByNoteType, ofNoteType } from '../../../base/note_types.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'

interface NoteKind {
  /** The part of the route that shows such a note. */
  readonly route: string
  /** Its name in usage reports. */
  readonly noteType: string
  /** Its page, loaded when the first such note is opened. The page calls `registerDetailView`. */
  readonly view: () => Promise<{ default: Component }>
  /** The events that show and hide the window's editor or canvas, for a kind whose whole content stands there. */
  readonly surface?: {
    readonly show: 'show-mce' | 'show-mind'
    readonly hide: 'hide-mce' | 'hide-mind'
    /** A click on the note that is already open shows the surface again. */
    readonly isShownAgain?: boolean
  }
  /** The note is closed when the user goes to another section of the window. */
  readonly isClosedOnLeave?: boolean
  /** "新建副本", for the kinds that have it. */
  readonly duplicate?: (noteId: string) => Promise<CoreAnswer<StoredNote>>
}

/** The only place where shared code names a kind's folder. */
export const NOTE_KINDS: ByNoteType<NoteKind> = {
  [NOTE_TYPE.COMPLEX]: {
    route: 'complex',
    noteType: 'write_note',
    view: () => import('../complex/complex_note_view.vue'),
  },
  [NOTE_TYPE.RECORD]: {
    route: 'record',
    noteType: 'record_note',
    view: () => import('../record/record_note_detail_view.vue'),
  },
  [NOTE_TYPE.RICH]: {
    route: 'rich',
    noteType: 'text_note',
    view: () => import('../rich/rich_note_detail_view.vue'),
    surface: { show: 'show-mce', hide: 'hide-mce', isShownAgain: true },
    duplicate: coreApi.copyRichNote,
  },
  [NOTE_TYPE.MIXTURE]: {
    route: 'mixture',
    noteType: 'merge_note',
    view: () => import('../mixture/mixture_note_view.vue'),
  },
  [NOTE_TYPE.MIND]: {
    route: 'mind',
    noteType: 'mind_map_note',
    view: () => import('../mind/mind_note_detail_view.vue'),
    surface: { show: 'show-mind', hide: 'hide-mind' },
    isClosedOnLeave: true,
    duplicate: coreApi.copyMindNote,
  },
}

/** Nothing for a kind that this program does not know. */
export const noteKindOf = (type: unknown): NoteKind | undefined => ofNoteType(NOTE_KINDS, Number(type))

/** What usage reports of shares and exports call the kind; maps have no name there. */
export const analyticsNoteType = (type: unknown): string | undefined =>
  type === NOTE_TYPE.MIND ? undefined : noteKindOf(type)?.noteType

/** The fields with which opening and creating a note are reported. */
export function noteOpenEventFields(type: unknown): Record<string, string> | undefined {
  const kind = noteKindOf(type)
  if (!kind) return undefined
  return { note_type: kind.noteType, source_page: 'note_list_page', target_page: `${kind.noteType}_page` }
}

export function reportNoteEvent(event: string, fields?: Record<string, string>, module = 'note_home'): void {
  globalThis.VexoCollector?.onEvent(event, fields, module)
}
