import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { type ByNoteType, ofNoteType } from '../../../../../base/note_types.ts'
import { SyncComplexNoteHelper } from './sync_complex_note_helper.ts'
import { SyncMindNoteHelper } from './sync_mind_note_helper.ts'
import { SyncMixtureNoteHelper } from './sync_mixture_note_helper.ts'
import type { SyncNoteHelper } from './sync_note_helper.ts'
import { SyncRecordNoteHelper } from './sync_record_note_helper.ts'
import { SyncRichNoteHelper } from './sync_rich_note_helper.ts'

const HELPERS: ByNoteType<() => SyncNoteHelper> = {
  [NOTE_TYPE.COMPLEX]: () => SyncComplexNoteHelper.getInstance(),
  [NOTE_TYPE.RECORD]: () => SyncRecordNoteHelper.getInstance(),
  [NOTE_TYPE.RICH]: () => SyncRichNoteHelper.getInstance(),
  [NOTE_TYPE.MIXTURE]: () => SyncMixtureNoteHelper.getInstance(),
  [NOTE_TYPE.MIND]: () => SyncMindNoteHelper.getInstance(),
}

/** Undefined for a kind that the sync leaves alone. */
export const getSyncNoteHelper = (type: string | undefined): SyncNoteHelper | undefined => ofNoteType(HELPERS, type)?.()
