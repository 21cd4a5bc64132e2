import { pageStorage } from '../../../base/page_storage.ts'
import { isRecord } from '../../../base/is_record.ts'
import storag from '../../../base/utils/storage_utils.ts'

/** A draft that the core has not taken, as it waits in page storage for the account's next start. */
export interface DraftBackup {
  /** The note's, or the key of something else that was written. */
  readonly noteId: string
  /** The `NOTE_TYPE` or other type whose kind can store `content`. */
  readonly type: string
  readonly content: unknown
  /** The id of the note's folder, for a copy when the note itself is gone. */
  readonly folder?: string
}

let userId = ''
/** Of the account whose page this is: while the page closes, another may be signing in. */
const storageKey = () => `unsaved_drafts_${(userId ||= storag.getUserId())}`

export function readDraftBackups(): DraftBackup[] {
  const stored = pageStorage.getJson(storageKey())
  return Array.isArray(stored) ? stored.filter(isBackup) : []
}

/** A failure is logged: the drafts are still in the queue, and the user is asked before the program ends. */
export function writeDraftBackups(backups: readonly DraftBackup[]): void {
  try {
    if (backups.length) pageStorage.setJson(storageKey(), backups)
    else pageStorage.remove(storageKey())
  } catch (error) {
    shell.logger.error('[note_save] the unsaved drafts have no backup', error)
  }
}

const isBackup = (value: unknown): value is DraftBackup =>
  isRecord(value) &&
  typeof value['noteId'] === 'string' &&
  typeof value['type'] === 'string' &&
  isRecord(value['content']) &&
  ['string', 'undefined'].includes(typeof value['folder'])
