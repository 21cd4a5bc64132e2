import { LOCKED_NOTE_TEXT, type NimbleRecord } from '../../../../base/model/nimble_model.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import { LOG_INF } from '../../../platform/logging/core_log.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { NoteListService } from './note_list_service.ts'

/** The stars that the user set on pages and keeps following. A change here travels with the note's next push. */
export class NimbleService {
  private static instance?: NimbleService

  static getInstance(): NimbleService {
    return (this.instance ??= new NimbleService())
  }

  private readonly dao: NimbleDao
  private readonly notes: NoteListService

  constructor(dao = NimbleDao.getInstance(), notes = NoteListService.getInstance()) {
    this.dao = dao
    this.notes = notes
  }

  /** The marks of the last `days` days, today included, and all that are followed; 0 for all. */
  getAll(days: number): NimbleRecord[] {
    const records = this.dao.getAll(days ? startOfDay(days - 1) : 0, true)
    const isGone = (noteId: string) => {
      const note = this.notes.getNoteByNoteId(noteId)
      return !!note && !!(note.appDel || note.isDel)
    }
    return records.filter((record) => !isGone(record.noteId)).map(this.shown)
  }

  /** The marks that changed since a time. */
  getDuring(since: number): NimbleRecord[] {
    return this.dao.getAll(since).map(this.shown)
  }

  async updateContent(localId: string, content: string): Promise<Result> {
    if (this.dao.getAll(0).some((record) => record.localId === localId && this.shown(record).isEncrypt))
      return ResultUtils.error(undefined, undefined, LOCKED_NOTE_TEXT)
    await this.markUpdateContent(await this.dao.updateContent(localId, content))
    return ResultUtils.success()
  }

  async setIsTop(localId: string, flag: boolean): Promise<void> {
    LOG_INF('设置持续关注时的isTop值', localId, flag)
    await this.markUpdateContent(await this.dao.setIsTop(localId, flag))
  }

  async setIsDel(localId: string): Promise<void> {
    await this.markUpdateContent(await this.dao.setIsDel(localId))
  }

  async markUpdateContent(record: NimbleRecord | undefined): Promise<void> {
    if (record) await this.notes.markUpdateContent(record.noteId, record.updateTime)
  }

  /** The mark repeats what the note says, and a locked note says nothing. */
  private readonly shown = (record: NimbleRecord): NimbleRecord =>
    this.notes.getNoteByNoteId(record.noteId)?.isEncrypt
      ? { ...record, content: LOCKED_NOTE_TEXT, src: {}, isEncrypt: 1 }
      : record

  push = (...records: NimbleRecord[]): Promise<void> => this.dao.push(...records)
  deleteAllInNote = (noteId: string): Promise<void> => this.dao.deleteAllInNote(noteId)
  repleaceWith = (records: readonly NimbleRecord[]): Promise<void> => this.dao.repleaceWith(records)
  resetNimble = (): Promise<void> => this.dao.resetNimble()
  getVersion = (): number => this.dao.getVersion()
}

function startOfDay(daysAgo: number): number {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo).getTime()
}
