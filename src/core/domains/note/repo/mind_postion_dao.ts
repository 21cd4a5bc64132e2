import type { MindPosition } from '../../../../base/model/note_model.ts'
import { RecordDao } from '../../../platform/dao/record_dao.ts'

/** Where the nodes of mind maps stand on their pages, `mind_postion.json`. */
export class MIndPostionDao extends RecordDao<MindPosition> {
  private static instance?: MIndPostionDao

  static getInstance(): MIndPostionDao {
    return (this.instance ??= new MIndPostionDao())
  }

  protected override readonly kind = { idOf: (one: MindPosition) => `${one.noteId} ${one.blockId}` }
  override dbName = 'mind_postion.json'

  async updateMindPosRemote(position: MindPosition): Promise<void> {
    const { noteId, blockId } = position
    const matches = (one: MindPosition) => one.noteId === noteId && (blockId === undefined || one.blockId === blockId)
    await (this.records.mergeFirst(matches, position) ?? this.records.append(position))
  }

  getMindPosRemote(noteId: string, blockId?: number): MindPosition[] {
    return this.records.list.filter(
      (one) => one.noteId === noteId && (blockId === undefined || one.blockId === blockId),
    )
  }

  deleteMindPosRemote(noteId: string, blockId?: number): Promise<void> {
    return this.records.remove((one) => one.noteId === noteId && one.blockId === blockId)
  }

  async updateNoteId(oldId: string, newId: string): Promise<void> {
    await this.records.mergeFirst((one) => one.noteId === oldId, { noteId: newId })
  }

  protected override defaults(): { list: MindPosition[]; version: number } {
    return { list: [], version: 1 }
  }
}
