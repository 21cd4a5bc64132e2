import { NOTE_RELA_ACTION } from '../../../../base/constants.ts'
import type { NoteRelation } from '../../../../base/model/note_relations_model.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { NoteRelationsService } from '../service/note_relations_service.ts'
import { isLocalId } from '../shared/note_id_map.ts'
import { cloudTime } from './cloud_fields.ts'
import { type NoteApi, noteApi } from './note_api.ts'

/** The cloud's answer, and from where and over which links it was asked for. */
interface EarlyAnswer {
  readonly answer: ReturnType<NoteApi['getNoteRelations']>
  readonly since: number
  readonly known: readonly NoteRelation[]
}

/** Keeps the links between notes and the texts made from them in step with the cloud. */
export class SyncRelationsHelper {
  private static instance?: SyncRelationsHelper

  static getInstance(): SyncRelationsHelper {
    return (this.instance ??= new SyncRelationsHelper())
  }

  private readonly api: NoteApi
  private readonly relations = NoteRelationsService.getInstance()

  constructor(api = noteApi) {
    this.api = api
  }

  /** A link is not sent before both of its notes have their cloud ids. */
  getPendingRelations(): NoteRelation[] {
    return this.relations
      .getList()
      .filter((one) => one.localAction !== NOTE_RELA_ACTION.DEFAULT)
      .filter(({ noteId, textNoteId }) => !isLocalId(noteId) && !isLocalId(textNoteId))
  }

  /** The data tells whether the cloud has taken what was sent. */
  async updateRemoteList(): Promise<Result<boolean>> {
    try {
      const sent = this.getPendingRelations()
      if (!sent.length) return ResultUtils.success(true)
      const { data: answer } = await this.api.saveNoteRelation(this.userId, JSON.stringify(sent))
      if (answer.code !== 200) {
        LOG_ERR('[note_sync] relations refused', answer.code)
        return ResultUtils.success(false)
      }
      // A record that has been replaced since was changed while the answer came: it waits for the next push.
      const present = new Set(this.relations.getList())
      const changed = sent.filter((one) => !present.has(one))
      await Promise.all(
        (answer.data ?? [])
          .filter((one) => !changed.some((other) => isSame(one, other)))
          .map((one) => this.relations.updateByRomoteNoteId(one.noteId, one.textNoteSource, one)),
      )
      return ResultUtils.success(true)
    } catch (error) {
      LOG_ERR('[note_sync] relations not sent', error)
      return ResultUtils.error()
    }
  }

  /** For `updateLocalList`, which then need not wait for the cloud. */
  askEarly(since: number): EarlyAnswer {
    const answer = this.api.getNoteRelations(this.userId, since)
    answer.catch(() => undefined) // thrown where it is used
    return { answer, since, known: this.relations.getList() }
  }

  /** Gives the time from which to ask next. An early answer does not count when links have changed here since. */
  async updateLocalList(since = 0, early?: EarlyAnswer): Promise<Result<number | undefined>> {
    const isCurrent = early?.known === this.relations.getList() && early.since === since
    const { data: answer } = await (isCurrent ? early.answer : this.api.getNoteRelations(this.userId, since))
    if (answer.code !== 200) {
      LOG_ERR('更新本地笔记关系失败', answer.code)
      return ResultUtils.error()
    }
    const list = answer.data?.list ?? []
    await Promise.all(list.map((relation) => this.takeIn(relation)))
    return ResultUtils.success(list.reduce((time, one) => Math.max(time, cloudTime(one.syntime)), since))
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  private async takeIn(relation: NoteRelation): Promise<void> {
    const known = this.relations.getList().find((one) => isSame(one, relation))
    if (!known) return this.relations.createByRemote(relation)
    if (known.localAction === NOTE_RELA_ACTION.DEFAULT)
      await this.relations.updateByRomoteNoteId(relation.noteId, relation.textNoteSource, relation)
  }
}

const isSame = (a: NoteRelation, b: NoteRelation): boolean =>
  a.noteId === b.noteId && Number(a.textNoteSource) === Number(b.textNoteSource)
