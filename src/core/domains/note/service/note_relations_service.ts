import { NOTE_RELA_ACTION, NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import { NOTE_SOURCE, type NoteRelation } from '../../../../base/model/note_relations_model.ts'
import { NoteRelationsDao } from '../repo/note_relations_dao.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { NoteListService } from './note_list_service.ts'
import { RichNoteService } from './rich_note_service.ts'

type NewRelation = Pick<NoteRelation, 'textNoteId' | 'noteId' | 'noteType' | 'textNoteSource'>

/** Links between handwritten or recorded notes and the text notes made from them. */
export class NoteRelationsService {
  private static instance?: NoteRelationsService

  static getInstance(): NoteRelationsService {
    return (this.instance ??= new NoteRelationsService())
  }

  private readonly dao: NoteRelationsDao
  private readonly notes: NoteListService
  private readonly contents: RichNoteService

  constructor(
    dao = NoteRelationsDao.getInstance(),
    notes = NoteListService.getInstance(),
    contents = RichNoteService.getInstance(),
  ) {
    this.dao = dao
    this.notes = notes
    this.contents = contents
  }

  createByRemote = (relation: NoteRelation): Promise<void> => this.dao.createByRemote(relation)
  getList = (): readonly NoteRelation[] => this.dao.getList()
  updateTextNoteId = (oldId: string, newId: string): Promise<void> => this.dao.updateTextNoteId(oldId, newId)
  updateNoteId = (oldId: string, newId: string): Promise<void> => this.dao.updateNoteId(oldId, newId)
  getNoteId = (noteId: string, source: number): NoteRelation | undefined => this.dao.getNoteId(noteId, source)

  getTextNoteId(textNoteId: string): NoteRelation | undefined {
    return this.dao.getTextNoteId(textNoteId) ?? this.dao.getTextNoteId(getRealId(textNoteId))
  }

  async create({ textNoteId, noteId, noteType, textNoteSource }: NewRelation): Promise<NoteRelation> {
    const now = Date.now()
    const relation: NoteRelation = {
      relationId: '',
      textNoteId,
      noteId,
      noteType,
      textNoteSource,
      syntime: 0,
      userId: this.dao.userId,
      createTime: now,
      updateTime: now,
      delFlag: 0,
      localAction: NOTE_RELA_ACTION.CREATE,
    }
    await this.dao.create(relation)
    return relation
  }

  updateByRomoteId(relationId: string, relation: Partial<NoteRelation>): Promise<void> {
    return this.dao.updateById(relationId, { ...relation, localAction: NOTE_RELA_ACTION.DEFAULT })
  }

  updateByRomoteNoteId(noteId: string, textNoteSource: number, relation: Partial<NoteRelation>): Promise<void> {
    const fields = { ...relation, localAction: NOTE_RELA_ACTION.DEFAULT }
    return this.dao.updateByNoteId(noteId, textNoteSource, fields)
  }

  /** Names the text note made from a source note; one of each sort. False when the source note has no content. */
  async updateNoteRelations(noteId: string, textNoteId: string, textNoteSource: number): Promise<boolean> {
    const source = await this.contents.getNoteDetailById(noteId)
    if (!source) return false
    const fields = { noteId, textNoteId: getRealId(textNoteId), noteType: source.type, textNoteSource }
    if (this.dao.getNoteId(noteId, textNoteSource))
      await this.dao.updateByNoteId(noteId, textNoteSource, { ...fields, localAction: NOTE_RELA_ACTION.UPDATE })
    else await this.create(fields)
    return true
  }

  /** The live relations that a note's page shows, from either end; undefined when the note has no content. */
  async relationsOf(noteId: string): Promise<NoteRelation[] | undefined> {
    const note = await this.contents.getNoteDetailById(noteId)
    if (!note) return undefined
    const live = this.dao.getList().filter((relation) => relation.delFlag === 0)
    if (note.type === NOTE_TYPE.COMPLEX || note.type === NOTE_TYPE.RECORD)
      return live.filter((relation) => relation.noteId === noteId && this.isShown(relation.textNoteId))
    return live.filter(
      (relation) =>
        relation.textNoteId === noteId &&
        live.some((other) => other.noteId === relation.textNoteId) &&
        this.isShown(relation.noteId),
    )
  }

  /** The text note of one sort that was made from a note. */
  async textNoteOf(
    noteId: string,
    textNoteSource: number,
  ): Promise<{ richId: string; richItem: StoredNote; richDetail: NoteJson } | undefined> {
    const richId = this.dao.getNoteId(noteId, textNoteSource)?.textNoteId
    const richItem = richId ? this.notes.getNoteByNoteId(richId) : undefined
    if (!richId || richItem?.appDel !== 0) return undefined
    const richDetail = await this.contents.getNoteDetailById(richId)
    return richDetail ? { richId, richItem, richDetail } : undefined
  }

  /** The note that a text note was made from; recognised handwriting has no way back. */
  sourceOf(textNoteId: string): { noteId: string; type: string; textNoteSource: number } | undefined {
    const relation = this.getTextNoteId(textNoteId)
    if (!relation || relation.textNoteSource === NOTE_SOURCE.WRITING_OCR) return undefined
    const source = this.notes.getNoteByNoteId(relation.noteId)
    if (source?.appDel !== 0) return undefined
    return { noteId: relation.noteId, type: source.type ?? '', textNoteSource: relation.textNoteSource }
  }

  private isShown(noteId: string): boolean {
    return this.notes.getNoteByNoteId(noteId)?.appDel === 0
  }
}
