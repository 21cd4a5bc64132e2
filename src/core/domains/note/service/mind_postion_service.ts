import type { MindPosition } from '../../../../base/model/note_model.ts'
import { MIndPostionDao } from '../repo/mind_postion_dao.ts'

/** Node positions of mind maps, by note and, in handwritten notes, by block. */
export class MindPostionService {
  private static instance?: MindPostionService

  static getInstance(): MindPostionService {
    return (this.instance ??= new MindPostionService())
  }

  private readonly dao: MIndPostionDao

  constructor(dao = MIndPostionDao.getInstance()) {
    this.dao = dao
  }

  updateMindPos = (position: MindPosition): Promise<void> => this.dao.updateMindPosRemote(position)
  getMindPos = (noteId: string, blockId?: number): MindPosition[] => this.dao.getMindPosRemote(noteId, blockId)
  deleteMindPos = (noteId: string, blockId?: number): Promise<void> => this.dao.deleteMindPosRemote(noteId, blockId)
  updateNoteId = (oldId: string, newId: string): Promise<void> => this.dao.updateNoteId(oldId, newId)
}
