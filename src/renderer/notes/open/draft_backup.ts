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
  /** When it was written. */
  readonly time?: number
}

let userId = ''
let suffix = ''
/** Of the account whose page this is: while the page closes, another may be signing in. */
const storageKey = () => `unsaved_drafts_${(userId ||= storag.getUserId())}${suffix}`

/**
 * For a window beside the main one. All share page storage, and each save replaces the window's whole entry. The main
 * window restores what such a window has left; a lock tells whether it still lives.
 */
export function keepBackupsApart(): void {
  suffix = `_${crypto.randomUUID()}`
  void navigator.locks.request(storageKey(), () => new Promise(() => {}))
}

export function readDraftBackups(key = storageKey()): DraftBackup[] {
  const stored = pageStorage.getJson(key)
  return Array.isArray(stored) ? stored.filter(isBackup) : []
}

/** The entries of windows that are gone. */
export async function leftBackupKeys(): Promise<string[]> {
  const { held = [] } = await navigator.locks.query()
  return pageStorage.keysWith(`${storageKey()}_`).filter((key) => !held.some(({ name }) => name === key))
}

/** False when that failed: the drafts are still in the queue, and the user is asked before the program ends. */
export function writeDraftBackups(backups: readonly DraftBackup[]): boolean {
  try {
    if (backups.length) pageStorage.setJson(storageKey(), backups)
    else pageStorage.remove(storageKey())
    return true
  } catch (error) {
    shell.logger.error('[note_save] the unsaved drafts have no backup', error)
    return false
  }
}

const isBackup = (value: unknown): value is DraftBackup =>
  isRecord(value) &&
  typeof value['noteId'] === 'string' &&
  typeof value['type'] === 'string' &&
  isRecord(value['content']) &&
  ['string', 'undefined'].includes(typeof value['folder']) &&
  ['number', 'undefined'].includes(typeof value['time'])
