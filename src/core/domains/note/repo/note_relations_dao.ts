import { NOTE_RELA_ACTION } from '../../../../base/constants.ts'
import type { NoteRelation } from '../../../../base/model/note_relations_model.ts'
import { RecordDao } from '../../../platform/dao/record_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'

/** Which text note was made from which note, `note_relations.json`. */
export class NoteRelationsDao extends RecordDao<NoteRelation> {
  private static instance?: NoteRelationsDao

  static getInstance(): NoteRelationsDao {
    return (this.instance ??= new NoteRelationsDao())
  }

  protected override readonly kind = {
    idOf: (one: NoteRelation) => `${one.noteId} ${one.textNoteSource} ${one.textNoteId}`,
  }
  override dbName = 'note_relations.json'

  create(relation: NoteRelation): Promise<void> {
    return this.records.append(relation)
  }

  createByRemote(relation: NoteRelation): Promise<void> {
    return this.create({ ...relation, localAction: NOTE_RELA_ACTION.DEFAULT })
  }

  /** Deleted relations included. */
  getList(): readonly NoteRelation[] {
    return this.records.list
  }

  async updateById(relationId: string, patch: Partial<NoteRelation>): Promise<void> {
    await (this.records.mergeFirst((one) => one.relationId === relationId, patch) ??
      LOG_ERR('updateNoteList fail', relationId))
  }

  async updateByNoteId(noteId: string, textNoteSource: number, patch: Partial<NoteRelation>): Promise<void> {
    const matches = (one: NoteRelation) => one.noteId === noteId && one.textNoteSource === textNoteSource
    const isLive = (one: NoteRelation) => matches(one) && one.delFlag === 0
    // A deleted relation of the same two keys may stand in front of the live one.
    await (this.records.mergeFirst(isLive, patch) ??
      this.records.mergeFirst(matches, patch) ??
      LOG_ERR('updateNoteList fail', noteId, textNoteSource))
  }

  updateByName(noteId: string, textNoteSource: number, patch: Partial<NoteRelation>): Promise<void> {
    return this.updateByNoteId(noteId, textNoteSource, patch)
  }

  /** The text note has its cloud id. */
  async updateTextNoteId(oldId: string, newId: string): Promise<void> {
    const patch = { textNoteId: newId, localAction: NOTE_RELA_ACTION.UPDATE }
    await this.records.mergeFirst((one) => one.textNoteId === oldId, patch)
  }

  /** The source note has its cloud id. */
  updateNoteId(oldId: string, newId: string): Promise<void> {
    const patch = { noteId: newId, localAction: NOTE_RELA_ACTION.UPDATE }
    return this.records.mergeAll(
      (one) => one.noteId === oldId,
      () => patch,
    )
  }

  getTextNoteId(textNoteId: string): NoteRelation | undefined {
    return this.records.list.find((one) => one.delFlag === 0 && one.textNoteId === textNoteId)
  }

  getNoteId(noteId: string, textNoteSource: number): NoteRelation | undefined {
    return this.records.list.find(
      (one) => one.delFlag === 0 && one.noteId === noteId && one.textNoteSource === textNoteSource,
    )
  }
}
