import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { SyncMindNoteHelper } from './sync_mind_note_helper.ts'
import type { SyncNoteHelper } from './sync_note_helper.ts'
import { SyncRichNoteHelper } from './sync_rich_note_helper.ts'

/** The sync of each kind of note. A new kind adds its line here. */
const HELPERS: Readonly<Record<string, () => SyncNoteHelper>> = {
  [NOTE_TYPE.RICH]: () => SyncRichNoteHelper.getInstance(),
  [NOTE_TYPE.MIND]: () => SyncMindNoteHelper.getInstance(),
}

/** Undefined for a kind that the sync leaves alone. */
export const getSyncNoteHelper = (type: string | undefined): SyncNoteHelper | undefined => HELPERS[type ?? '']?.()
