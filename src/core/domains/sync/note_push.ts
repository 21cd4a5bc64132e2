import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../base/constants.ts'
import { limitConcurrency } from '../../../base/async.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { type Result, ResultUtils } from '../../../base/result.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { DirService } from '../note/service/dir_service.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { RichNoteService } from '../note/service/rich_note_service.ts'
import { getRealId, isLocalId } from '../note/shared/note_id_map.ts'
import { replayUpload } from '../note/sync/id_migration.ts'
import { settleFirstUploads, settleLostAnswer } from '../note/sync/lost_answers.ts'
import { isDamaged } from '../note/sync/mend_note.ts'
import { getSyncNoteHelper } from '../note/sync/note_helper/get_sync_note_helper.ts'
import { asRefused, isPushAccepted } from '../note/sync/note_helper/push_outcome.ts'
import { SyncRichNoteHelper } from '../note/sync/note_helper/sync_rich_note_helper.ts'
import { pushJournal } from '../note/sync/push_journal.ts'
import { SyncDirHelper } from '../note/sync/sync_dir_helper.ts'
import { SyncRelationsHelper } from '../note/sync/sync_relations_helper.ts'

const { CREATE, UPDATE, DELETE, UPDATE_PROP, APP_DEL, RECYCLE_DEL } = NOTE_ACTION_V2

export const needsPush = (note: StoredNote): boolean => !!(note.localActionV2 || note.hasUnsentPictures)

/** Most of an upload is waiting for answers: a few notes at a time go up several times as fast. */
const AT_ONCE = 8

/** Sends notes to the cloud, whoever asks; no note twice at the same time. */
export class NotePush {
  private readonly notes = NoteListService.getInstance()
  private readonly sendThings: (ids: readonly string[]) => Promise<void>
  private lastTurn: Promise<unknown> = Promise.resolve()

  /** `sendThings` sends what waits of these to-dos; it does not fail. */
  constructor(sendThings: (ids: readonly string[]) => Promise<void>) {
    this.sendThings = sendThings
  }

  /** A queued push reads the pending changes again when it starts. */
  async pushOne(record: StoredNote | undefined, inRun = false): Promise<Result> {
    if (!record || !needsPush(record)) return ResultUtils.success()
    return this.inTurn(() => this.pushCurrent(record, inRun))
  }

  /** Side by side, in groups, so that nobody who pushes one note waits for all of these. False when one did not go up. */
  async pushEach(records: readonly StoredNote[], force: boolean): Promise<boolean> {
    let isComplete = true
    for (const group of inGroups(records)) {
      await this.inTurn(() =>
        limitConcurrency(group, AT_ONCE, async (record) => {
          getSyncNoteHelper(record.type)?.setForce(force)
          const isUp = isPushAccepted(await this.pushCurrent(record, true))
          // A damaged one waits for its user, who is asked when he opens it; the others are in the cloud all the same.
          if (!isUp && !(await isDamaged(record.noteId))) isComplete = false
        }),
      )
    }
    return isComplete
  }

  /** Finds the new notes of this computer that the cloud has already; fails when it cannot be asked. */
  settleFirstUploads(): Promise<void> {
    return this.inTurn(settleFirstUploads)
  }

  private async pushCurrent(record: StoredNote, inRun: boolean): Promise<Result> {
    UserContext.getInstance().needSignIn()
    const current = this.notes.getNoteByNoteId(record.noteId) ?? record
    const result = needsPush(current) ? await this.doPushOne(current, inRun) : ResultUtils.success()
    return this.notes.getNoteByNoteId(record.noteId)?.hasUnsentPictures ? asRefused(result) : result
  }

  private async doPushOne(record: StoredNote, inRun: boolean): Promise<Result> {
    try {
      if (!inRun && !(await this.pushWhatNotesNeed())) return ResultUtils.error()
      const answered = pushJournal.lastAnswerOf(record.noteId)
      if (answered) await replayUpload(answered)
      await settleLostAnswer(record.noteId)
      const current = await this.withCloudFolder(this.notes.getNoteByNoteId(record.noteId))
      const helper = getSyncNoteHelper(current?.type)
      if (!current || !helper) return ResultUtils.error()
      const bits = current.localActionV2 ?? 0
      if (bits & DELETE) return await helper.remoteDelete(current)
      if (bits & (CREATE | UPDATE) && current.type === NOTE_TYPE.RICH)
        await this.sendThings([...(await RichNoteService.getInstance().getThings(current.noteId)).keys()])
      if (bits & CREATE) return await helper.remoteCreate(current)
      if (bits & UPDATE) return await helper.remoteUpdate(current)
      if (bits & (UPDATE_PROP | APP_DEL | RECYCLE_DEL)) return await helper.remoteUpdateProp(current)
      if (current.hasUnsentPictures) await SyncRichNoteHelper.getInstance().uploadImageToServer(current.noteId)
      return ResultUtils.success()
    } catch (error) {
      LOG_ERR('同步异常，上传笔记出错', record.noteId, error)
      return ResultUtils.error()
    }
  }

  private async pushWhatNotesNeed(): Promise<boolean> {
    const folders = await SyncDirHelper.getInstance().updateRemoteDirList()
    return (
      ResultUtils.isSuccess(folders) &&
      ResultUtils.isSuccess(await SyncRelationsHelper.getInstance().updateRemoteList())
    )
  }

  /** The folder may have got its cloud id after the note was filed in it. */
  private async withCloudFolder(record: StoredNote | undefined): Promise<StoredNote | undefined> {
    if (!record?.dir || !isLocalId(record.dir)) return record
    const dirId = DirService.getInstance().getDirById(record.dir)?.dirId
    if (dirId) await this.notes.updateLocalDirId(record.noteId, dirId)
    return this.notes.getNoteByNoteId(record.noteId)
  }

  private inTurn<T>(work: () => Promise<T>): Promise<T> {
    const turn = this.lastTurn.then(work)
    this.lastTurn = turn.catch(() => undefined) // its caller hears of the failure
    return turn
  }
}

/** A push may also send the conflict copies of its note, so these never go beside it. */
function* inGroups(records: readonly StoredNote[]): Generator<StoredNote[]> {
  let group: StoredNote[] = []
  let ids = new Set<string>()
  for (const record of records) {
    const [own, original] = [record.noteId, record.oldNoteId].map((id) => id && getRealId(id))
    const isFull = group.length === 4 * AT_ONCE
    if (isFull || (original && ids.has(original)) || (own && ids.has(own))) {
      yield group
      group = []
      ids = new Set()
    }
    group.push(record)
    for (const id of [own, original]) if (id) ids.add(id)
  }
  if (group.length) yield group
}
