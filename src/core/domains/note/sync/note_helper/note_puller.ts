import { NOTE_ACTION_V2 } from '../../../../../base/constants.ts'
import { ipcServer } from '../../../../../base/ipc/ipc_server.ts'
import type { NoteListRecord, StoredNote } from '../../../../../base/model/note_model.ts'
import { type Result, ResultUtils } from '../../../../../base/result.ts'
import { flushStores } from '../../../../platform/dao/stored_state.ts'
import { isRefused } from '../../../../platform/http/cloud_answer.ts'
import { LOG_ERR } from '../../../../platform/logging/core_log.ts'
import { NimbleDao } from '../../repo/nimble_dao.ts'
import { DirService } from '../../service/dir_service.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import type { CloudNoteDetail, NoteService } from '../../service/note_service.ts'
import { downloadMark, removedownloadMarked } from '../../shared/download_mark.ts'
import { inNoteQueue } from '../../shared/note_queue.ts'
import { revisionOf } from '../../shared/content_revisions.ts'
import { cloudFields, cloudTime } from '../cloud_fields.ts'
import { fetchCloudNote } from '../cloud_note.ts'
import { isHollowDetail } from '../hollow_detail.ts'
import { type CloudNoteEntry, noteApi } from '../note_api.ts'
import type { FailureCounts } from './failure_counts.ts'
import { type ConflictCopy, newConflictCopy, saveAsConflictCopy } from './conflict_copy.ts'
import { isUploadLost } from './overwritten_upload.ts'
import { lostProperties, propertiesOfNote } from './property_push.ts'
import { asWaiting } from './push_outcome.ts'
import { followIntoBin } from './sync_report.ts'

/** What a pull needs of the note's kind. */
interface PulledKind {
  readonly service: NoteService
  downloadAttachments(noteId: string, draft: 1): Promise<boolean>
}

/** Fetches single notes from the cloud and stores them, without overwriting unsent changes. */
export class NotePuller {
  private readonly notes = NoteListService.getInstance()
  /** By the id of the note that is about to be replaced. */
  private readonly conflictCopies = new Map<string, ConflictCopy>()
  /** The copies of uploads that had been lost, by the id of their notes, until somebody is told. */
  private readonly kept = new Map<string, string>()
  private readonly kind: PulledKind
  private readonly failures: FailureCounts

  constructor(kind: PulledKind, failures: FailureCounts) {
    this.kind = kind
    this.failures = failures
  }

  /** While `pull` runs, unsent changes of the note move into `copy` instead of blocking the pull. */
  async withConflictCopy(noteId: string, copy: ConflictCopy | undefined, pull: () => Promise<Result>): Promise<Result> {
    if (copy) this.conflictCopies.set(noteId, copy)
    try {
      return await pull()
    } finally {
      this.conflictCopies.delete(noteId)
    }
  }

  async doCreateByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    const fetched = await this.fetchDetail(entry)
    if (!fetched) return ResultUtils.error()
    const fields = { dir: '0', ...cloudFields(entry), ...fetched.fields }
    try {
      return await inNoteQueue(noteId, async () => {
        // A push may have made the note meanwhile.
        if (!this.canReplace(noteId, fields)) return asWaiting(ResultUtils.error())
        const thumbInfo = await this.kind.service.downloadJson(fetched.detail, noteId)
        const resourcesReady = await this.kind.downloadAttachments(noteId, 1)
        if (resourcesReady) await downloadMark(noteId)
        const { syntime: pulledSyntime } = fields
        // Stars that were changed here before the note was deleted or lost still have to go.
        const isUnsent = NimbleDao.getInstance().hasUnsentInNote(noteId)
        const localActionV2 = isUnsent ? NOTE_ACTION_V2.UPDATE : NOTE_ACTION_V2.DEFAULT
        await this.notes.createNote({ ...fields, noteId, thumbInfo, pulledSyntime, localActionV2 })
        this.failures.setDownNote(noteId)
        return ResultUtils.success({ ...this.notes.getNoteByNoteId(noteId), resourcesReady })
      })
    } catch (error) {
      return this.pullFailed(noteId, error)
    }
  }

  async doUpdateByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    const fetched = await this.fetchDetail(entry)
    if (!fetched) return ResultUtils.error()
    const fields = { ...cloudFields(entry), ...fetched.fields }
    try {
      const record = this.notes.getNoteByNoteId(noteId)
      // A conflict copy that has been named keeps all that is here.
      const isOwnKept = this.conflictCopies.has(noteId)
      const isLost =
        record && !isOwnKept && (await isUploadLost(record, cloudTime(fetched.detail['syntime']), () => fetched.detail))
      const lost = isLost ? record : undefined
      if (!(await this.replaceStored(noteId, fetched.detail, fields, lost))) return asWaiting(ResultUtils.error())
      const resourcesReady = await this.kind.downloadAttachments(noteId, 1)
      if (resourcesReady) await downloadMark(noteId)
      else await removedownloadMarked(noteId)
      this.failures.setDownNote(noteId)
      return ResultUtils.success({
        noteId,
        updateTime: fields.updateTime,
        resourcesReady,
        revision: await revisionOf(noteId),
      })
    } catch (error) {
      return this.pullFailed(noteId, error)
    }
  }

  /** A note that was deleted elsewhere stays while it has words that the cloud has not: they go up, and bring it back. */
  async doDeleteByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    const record = this.notes.getNoteByNoteId(noteId)
    const isLost = !!record && (await isUploadLost(record, cloudTime(entry.syntime), () => fetchCloudNote(noteId)))
    // After a save that is under way.
    return inNoteQueue(noteId, async () => {
      if (isLost) await this.notes.markUpdateContent(noteId, record.updateTime)
      const { localActionV2 = 0 } = this.notes.getNoteByNoteId(noteId) ?? {}
      if (localActionV2 & NOTE_ACTION_V2.UPDATE) return asWaiting(ResultUtils.error())
      await this.notes.deleteNoteForce(noteId, 'sync')
      return ResultUtils.success({ noteId })
    })
  }

  /** The cloud's note, or undefined when it cannot be had now; the failure is counted and logged. */
  private async fetchDetail({ noteId, type }: CloudNoteEntry) {
    const { isExceeded, count } = this.failures.verifyDownNote(noteId)
    if (isExceeded) return undefined
    try {
      const { data: answer } = await noteApi.getNoteDetail(noteId)
      const detail: CloudNoteDetail | undefined = answer.data
      if (answer.code === 200 && detail) {
        if (isHollowDetail(detail, String(type))) throw new Error('the detail has no content')
        const fields = cloudFields(detail)
        const folder = DirService.getInstance()
          .getDirMap()
          .get(fields.dir ?? '0')
        return { detail, fields: folder === undefined ? fields : { ...fields, dirName: folder } }
      }
      if (isRefused(answer.code)) this.failures.setDownNote(noteId, count + 1)
      LOG_ERR('获取笔记详情失败', noteId, answer.code)
    } catch (error) {
      this.pullFailed(noteId, error)
    }
    return undefined
  }

  /**
   * Moves the local content into the conflict copy that `withConflictCopy` has named, if any. Gives the properties that
   * still have to go up with the note.
   */
  private async moveToConflictCopy(noteId: string): Promise<Partial<StoredNote>> {
    const conflictCopy = this.conflictCopies.get(noteId)
    const record = this.notes.getNoteByNoteId(noteId)
    const bits = record?.localActionV2 ?? 0
    if (!conflictCopy || !record || bits & NOTE_ACTION_V2.DELETE) return {}
    const isUnsent = !!(bits & NOTE_ACTION_V2.UPDATE)
    if (isUnsent || !this.notes.getNoteByNoteId(conflictCopy.noteId)) {
      // Of a copy whose text the cloud has, only the name is new.
      const localActionV2 = (conflictCopy.localActionV2 ?? 0) & ~(isUnsent ? 0 : NOTE_ACTION_V2.UPDATE)
      await saveAsConflictCopy(record, this.kind.service, { ...conflictCopy, localActionV2 })
    }
    await this.notes.updateNote({ noteId, localActionV2: NOTE_ACTION_V2.DEFAULT })
    // Flushed before the pulled content is written, or a crash would leave that marked as a local edit.
    await flushStores()
    return propertiesOfNote(record)
  }

  /** To be called after the pull was told, which brings the pages to the other content. */
  tellOfCopy(noteId: string): void {
    const copy = this.notes.getNoteByNoteId(this.kept.get(noteId) ?? '')
    if (copy) ipcServer.send('sync_clash', { ...copy, oldNoteId: noteId })
    this.kept.delete(noteId)
  }

  private async keepLostUpload(record: StoredNote): Promise<void> {
    const copy = newConflictCopy()
    await saveAsConflictCopy(record, this.kind.service, copy)
    // Flushed before the pulled content is written: a pull that is cut off there makes no second copy.
    await this.notes.updateNote({ noteId: record.noteId, pulledSyntime: record.syntime })
    await flushStores()
    this.kept.set(record.noteId, copy.noteId)
  }

  private pullFailed(noteId: string, error: unknown): Result {
    LOG_ERR('获取笔记详情失败', noteId, error)
    return ResultUtils.error()
  }

  /** Unsent changes are never replaced, nor a content that was uploaded after the cloud's note was fetched. */
  private canReplace(noteId: string, fetched: Partial<NoteListRecord>): boolean {
    const { localActionV2, syntime, protime } = this.notes.getNoteByNoteId(noteId) ?? {}
    const isOlder = (time: unknown, known: unknown) => cloudTime(time) > 0 && cloudTime(time) < cloudTime(known)
    return !localActionV2 && !isOlder(fetched.syntime, syntime) && !isOlder(fetched.protime, protime)
  }

  /** False when the note has been changed here meanwhile. `lost`: the note whose upload the cloud has replaced unseen. */
  private replaceStored(
    noteId: string,
    detail: CloudNoteDetail,
    fields: Partial<NoteListRecord>,
    lost?: StoredNote,
  ): Promise<boolean> {
    return inNoteQueue(noteId, async () => {
      const pending = () => this.notes.getNoteByNoteId(noteId)?.localActionV2
      const own = await this.moveToConflictCopy(noteId)
      if (!this.canReplace(noteId, fields)) return false
      const before = this.notes.getNoteByNoteId(noteId)?.syntime
      if (lost && lost.syntime === before) await this.keepLostUpload(lost)
      const thumbInfo = await this.kind.service.downloadJson(detail, noteId)
      const { syntime, summary, version } = fields
      const pulled = syntime && syntime !== before ? { pulledSyntime: syntime } : {}
      // A name or folder may have been set while the content was written: those stay, and wait for their push.
      const accepted = pending()
        ? {
            ...(syntime ? { syntime } : {}),
            ...(summary === undefined ? {} : { summary }),
            ...(version ? { version } : {}),
          }
        : { ...fields, localActionV2: NOTE_ACTION_V2.DEFAULT }
      const record = this.notes.getNoteByNoteId(noteId)
      const lostProps = record && !pending() ? lostProperties(record, fields) : {}
      const taken = this.notes.updateNote({ ...accepted, ...pulled, noteId, thumbInfo })
      const again = { ...lostProps, ...own }
      if (Object.keys(again).length) await this.notes.sendPropsAgain({ ...again, noteId })
      await taken
      if (record) followIntoBin(record)
      return true
    })
  }
}
