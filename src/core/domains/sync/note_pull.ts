import { setImmediate as nextTurn } from 'node:timers/promises'
import { limitConcurrency } from '../../../base/async.ts'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { type Result, ResultUtils } from '../../../base/result.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { emitNoteChanged } from '../note/events/note_changed.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { RichNoteService } from '../note/service/rich_note_service.ts'
import { unmovedNotes } from '../note/shared/note_id_map.ts'
import { removedownloadMarked } from '../note/shared/download_mark.ts'
import { noteFolder } from '../note/shared/note_paths.ts'
import type { ThingLine } from '../note/shared/thing_lines.ts'
import { hasLostFirstUploads } from '../note/sync/lost_answers.ts'
import { type CloudNoteEntry, noteApi } from '../note/sync/note_api.ts'
import { getSyncNoteHelper } from '../note/sync/note_helper/get_sync_note_helper.ts'
import { notesLackingText } from '../note/sync/note_helper/note_download_helper.ts'
import { isPullWaiting } from '../note/sync/note_helper/push_outcome.ts'
import type { SyncNoteHelper } from '../note/sync/note_helper/sync_note_helper.ts'
import { NotePullRetryQueue } from '../note/sync/note_pull_retry_queue.ts'
import type { NotePush } from './note_push.ts'
import { type PullStep, planPull } from './plan_pull.ts'

interface PullOutcome {
  readonly isComplete: boolean
  /** The next pull asks from here. */
  readonly latest: number
  /** The to-dos that stand in the texts that have come. */
  readonly things: ReadonlyMap<string, ThingLine>
}

/** Most of a pull is waiting for answers: a few notes at a time come several times as fast. */
const AT_ONCE = 8

/** Fetches the notes that the cloud has changed, and those that an earlier pull could not take in. */
export class NotePull {
  private readonly notes = NoteListService.getInstance()
  private readonly retries = NotePullRetryQueue.getInstance()
  private readonly push: NotePush

  constructor(push: NotePush) {
    this.push = push
  }

  /** Undefined when the cloud refuses its list. */
  async run(since: number, force: boolean): Promise<PullOutcome | undefined> {
    const listed = await noteApi.listChangedNotes(UserContext.getInstance().userId, since)
    if (!listed) return undefined
    let isComplete = true
    const things = new Map<string, ThingLine>()
    await limitConcurrency(this.mergeWithRetry(listed.entries), AT_ONCE, async (entry) => {
      // A forced run meets thousands of notes that are up to date: other requests come in between.
      await nextTurn()
      const helper = getSyncNoteHelper(entry.type)
      helper?.setForce(force)
      if (helper && !(await this.takeIn(entry, helper, things))) isComplete = false
    })
    return { isComplete, latest: listed.upTo, things }
  }

  /** One entry per note; a newly listed one replaces the one from the retry queue. */
  mergeWithRetry(listed: readonly CloudNoteEntry[]): CloudNoteEntry[] {
    const entries = [...this.retries.getPendingRemoteNotes(), ...listed].filter(({ noteId }) => canBeStored(noteId))
    return [...new Map(entries.map((entry) => [entry.noteId, entry])).values()]
  }

  /** False when the note could not be taken in. */
  private async takeIn(
    entry: CloudNoteEntry,
    helper: SyncNoteHelper,
    things: Map<string, ThingLine>,
  ): Promise<boolean> {
    const { noteId } = entry
    const own = () =>
      this.notes.getNoteByNoteId(noteId) ?? this.notes.getNoteByNoteId(unmovedNotes.get(noteId) ?? noteId)
    const plan = () => planPull(own(), entry)
    let step = plan()
    if (step === 'create' && hasLostFirstUploads()) {
      await this.push.settleFirstUploads()
      step = plan()
    }
    if (step === 'wait') {
      await this.push.pushOne(own(), true)
      step = plan()
    }
    if (step === 'wait') {
      await this.retries.recordFailure(entry)
      return true
    }
    const result = await this.carryOut(step, { ...entry, appDel: Math.trunc(Number(entry.appDel)) || 0 }, helper)
    if (ResultUtils.isSuccess(result)) {
      await (notesLackingText.delete(noteId) ? this.retries.recordFailure(entry) : this.retries.remove(noteId))
      if (helper.type === NOTE_TYPE.RICH && (step === 'create' || step === 'update'))
        for (const [id, line] of await RichNoteService.getInstance().getThings(noteId)) things.set(id, line)
      return true
    }
    await this.retries.recordFailure(entry)
    return isPullWaiting(result)
  }

  private async carryOut(
    step: Exclude<PullStep, 'wait'>,
    entry: CloudNoteEntry,
    helper: SyncNoteHelper,
  ): Promise<Result> {
    try {
      if (step === 'create') return await helper.createByRemote(entry)
      if (step === 'delete') return await helper.deleteByRemote(entry)
      if (step === 'skip') {
        await this.fetchTexts(entry.noteId, helper)
        return await helper.undelete(entry)
      }
      const result = await helper.updateByRemote(entry)
      // Its files may have changed with it.
      if (ResultUtils.isSuccess(result)) await removedownloadMarked(entry.noteId)
      return result
    } catch (error) {
      LOG_ERR('[note_sync] pull failed', { noteId: entry.noteId, step }, error)
      return ResultUtils.error()
    }
  }

  /** Those that could not be had with their note, which waits for them: until they are here no search finds them. */
  private async fetchTexts(noteId: string, helper: SyncNoteHelper): Promise<void> {
    if (!this.retries.getRetryCount(noteId) || this.notes.getNoteByNoteId(noteId)?.isDel !== 0) return
    await helper.downloadAttachments(noteId, 1)
    emitNoteChanged({ noteId, kind: 'synced', source: 'sync' })
  }
}

/** An id that is no valid folder name is rejected. */
function canBeStored(noteId: unknown): boolean {
  const isGood = typeof noteId === 'string' && noteFolder(UserContext.getInstance().cachePath, noteId) !== undefined
  if (!isGood) LOG_ERR('[note_sync] not a note id', noteId)
  return isGood
}
