import type { NoteTag } from '../../../../base/model/tag_model.ts'
import { TagDao } from '../repo/tag_dao.ts'
import { inTimeSlices } from '../shared/time_slices.ts'
import { noteHooks } from '../shared/note_hooks.ts'
import { NoteListService, splitIds } from './note_list_service.ts'

/** The user's tags. Live names are unique. */
export class TagService {
  private static instance?: TagService

  static getInstance(): TagService {
    return (this.instance ??= new TagService())
  }

  private readonly tagDao: TagDao
  private readonly notes: NoteListService

  constructor(tagDao = TagDao.getInstance(), notes = NoteListService.getInstance()) {
    this.tagDao = tagDao
    this.notes = notes
  }

  createTagLocal = (tagName: string): Promise<NoteTag> => this.tagDao.createTagLocal(tagName)
  createTagByRemote = (tag: NoteTag): Promise<void> => this.tagDao.createTagByRemote(tag)
  updateById = (tagId: string, patch: Partial<NoteTag>): Promise<void> => this.tagDao.updateById(tagId, patch)
  updateByTempId = (tempId: string, patch: Partial<NoteTag>): Promise<void> => this.tagDao.updateByTempId(tempId, patch)
  getByName = (tagName: string): NoteTag | undefined => this.tagDao.getByName(tagName)
  getByTagId = (tagId: string): NoteTag | undefined => this.tagDao.getByTagId(tagId)
  deleteByTagName = (tagName: string): Promise<void> => this.tagDao.deleteByTagName(tagName)
  deleteByTagId = (tagId: string): Promise<void> => this.tagDao.deleteByTagId(tagId)
  getAllTags = (withDeleted = false): NoteTag[] => this.tagDao.getAllTags(withDeleted)

  /** Changes nothing but the name: the cloud is not told. */
  renameByName(tagName: string, newName: string): Promise<void> {
    return this.tagDao.updateByName(tagName, { tagName: newName })
  }

  /** Deletes a tag in the cloud, then here, and takes it off every note. False when the cloud refuses. */
  async deleteTag(tag: NoteTag): Promise<boolean> {
    if (tag.tagId && !(await noteHooks.delTag(this.tagDao.userId, tag.tagId))) return false
    const isTag = (id: string) => id === tag.tagId || id === tag.tempId
    const tagged = this.notes.getMatchingList((note) => splitIds(note.tagIds).some(isTag))
    await inTimeSlices(tagged, ({ noteId, tagIds }) => {
      const rest = splitIds(tagIds).filter((id) => !isTag(id))
      return this.notes.updateNote({ noteId, tagIds: rest.join(',') })
    })
    await this.tagDao.deleteByTagName(tag.tagName)
    return true
  }
}
