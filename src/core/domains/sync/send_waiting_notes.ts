import { delay } from '../../../base/async.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { mergeJournals } from '../../platform/dao/journaled_file.ts'
import { flushStores } from '../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { isPushAccepted } from '../note/sync/note_helper/push_outcome.ts'
import { isAutoDownloadOn } from './auto_download.ts'
import { needsPush } from './note_push.ts'
import { SyncManager } from './sync_manager.ts'

const SEND_MS = 60_000
const LONGEST_WAIT_TURNS = 8
/** Nobody waits longer for the program to end, or can keep a computer from sleeping. */
const LAST_SEND_MS = 5000
const ACCOUNT = 'account'

/** What has failed waits for so many turns, up to that one. */
interface Delay {
  readonly turns: number
  readonly next: number
}

const getWaitingNotes = () => NoteListService.getInstance().getMatchingList(needsPush)

/** For the end of the program, and before the computer sleeps: what waits goes up now, the newest first. */
export async function sendLastNotes(): Promise<void> {
  if (UserContext.getInstance().isSignedOut()) return
  const sync = SyncManager.getInstance()
  const sent = Promise.all(getWaitingNotes().map((note) => sync.pushOneNote(note)))
    .then(flushStores)
    .then(mergeJournals)
  await Promise.race([sent, delay(LAST_SEND_MS)])
}

/**
 * What somebody writes reaches his other devices though he stays in the note: once a minute each note that waits is
 * sent, as when it is left. After a call without an answer the whole account is synced instead, until that gets through.
 */
export function sendWaitingNotes(
  sync: Pick<SyncManager, 'isRunning' | 'syncAll' | 'pushOneNote'> = SyncManager.getInstance(),
  getWaiting: () => readonly StoredNote[] = getWaitingNotes,
): void {
  /** By note, and of the account. */
  const delays = new Map<string, Delay>()
  let turn = 0
  let isAccountDue = false
  let isSending = false
  /** Whether a call of the attempt that is going was answered; undefined before any. */
  let isCloudThere: boolean | undefined
  appEvent.on('cloud-answered', () => void (isCloudThere = true))
  appEvent.on('cloud-unreachable', () => {
    isAccountDue = true
    isCloudThere ??= false
  })
  setInterval(() => {
    turn += 1
    if (isSending || UserContext.getInstance().isSignedOut()) return
    isSending = true
    send()
      .catch((error: unknown) => LOG_ERR('[sync] what waits could not be sent', error))
      .finally(() => (isSending = false))
  }, SEND_MS).unref()

  async function send(): Promise<void> {
    // A run that is going would drop the request, and what is written meanwhile cannot wait for its end.
    if (isAccountDue && !sync.isRunning() && isNext(ACCOUNT)) {
      await attempt(ACCOUNT, syncAccount)
      return
    }
    const waiting = getWaiting()
    // One that has gone up meanwhile, with a run or when it was left, begins anew.
    for (const id of delays.keys())
      if (id !== ACCOUNT && !waiting.some(({ noteId }) => noteId === id)) delays.delete(id)
    for (const note of waiting.filter(({ noteId }) => isNext(noteId)))
      if (!(await attempt(note.noteId, async () => isPushAccepted(await sync.pushOneNote(note))))) return
  }

  async function syncAccount(): Promise<boolean> {
    isAccountDue = false
    await sync.syncAll({ event: 'all', source: 'silent', eventsArgs: [{ notes: [false, isAutoDownloadOn()] }] })
    return !isAccountDue
  }

  const isNext = (id: string): boolean => (delays.get(id)?.next ?? turn) <= turn

  /** False when the cloud is away. What fails although the cloud answers may do so for ever, and waits longer each time. */
  async function attempt(id: string, work: () => Promise<boolean>): Promise<boolean> {
    isCloudThere = undefined
    const isDone = await work()
    if (isCloudThere === false) return false
    const turns = Math.min(2 * (delays.get(id)?.turns ?? 1), LONGEST_WAIT_TURNS)
    if (isDone) delays.delete(id)
    else delays.set(id, { turns, next: turn + turns })
    return true
  }
}
