import { isRecord } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'

/** A draft that the core has not taken, as the main process keeps it on disk for the account's next start. */
export interface DraftBackup {
  /** The note's, or the key of something else that was written. */
  readonly noteId: string
  /** The `NOTE_TYPE` or other type whose kind can store `content`. */
  readonly type: string
  readonly content: unknown
  /** The draft before it, which the core may have stored after all. */
  readonly former?: unknown
  /** The id of the note's folder, for a copy when the note itself is gone. */
  readonly folder?: string
  /** When it was written. */
  readonly time?: number
}

/** Each page has an entry of its own. */
const page = crypto.randomUUID()
let userId = ''
/** Of the account whose page this is: while the page closes, another may be signing in. */
const own = () => ({ userId: (userId ||= storag.getUserId()), page })
/** As the main process has them; undefined after a failure. */
let kept: readonly DraftBackup[] | undefined = []
let keeping = Promise.resolve(true)

/** The drafts of pages that are gone, or only those of one type. From now on they belong to this page's own. */
export async function claimDraftBackups(type?: string): Promise<DraftBackup[]> {
  const claimed = await shell.invoke('unsaved-drafts-claim', { ...own(), ...(type && { type }) })
  // an earlier version had them in page storage
  const formerKey = `unsaved_drafts_${userId}`
  const former = pageStorage.getJson(formerKey)
  const left = [...claimed, ...(Array.isArray(former) ? former : [])]
    .filter(isBackup)
    .filter((draft) => !type || draft.type === type)
  // whatever was kept here meanwhile has taken their place
  void keepDraftBackups([...(kept ?? []), ...left]).then((isKept) => isKept && !type && pageStorage.remove(formerKey))
  return left
}

/** Replaces this page's entry, if it is another one. False when that failed: the drafts are only in the queue. */
export function keepDraftBackups(drafts: readonly DraftBackup[]): Promise<boolean> {
  if (isKept(drafts)) return keeping
  kept = drafts
  keeping = shell.invoke('unsaved-drafts-keep', { ...own(), drafts }).then(
    () => true,
    (error: unknown) => {
      kept = undefined
      shell.logger.error('[note_save] the unsaved drafts have no backup', error)
      return false
    },
  )
  return keeping
}

const isKept = (drafts: readonly DraftBackup[]): boolean =>
  drafts.length === kept?.length &&
  drafts.every(({ noteId, content }, place) => noteId === kept?.[place]?.noteId && content === kept[place].content)

const isBackup = (value: unknown): value is DraftBackup =>
  isRecord(value) &&
  typeof value['noteId'] === 'string' &&
  typeof value['type'] === 'string' &&
  isRecord(value['content']) &&
  ['string', 'undefined'].includes(typeof value['folder']) &&
  ['number', 'undefined'].includes(typeof value['time'])
