import { v1 as timeUuid } from 'uuid'
import { TAG_ACTION } from '../../../../base/constants.ts'
import type { NoteTag } from '../../../../base/model/tag_model.ts'
import { RecordDao } from '../../../platform/dao/record_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'

/** The tags of notes, `tags.json`. */
export class TagDao extends RecordDao<NoteTag> {
  private static instance?: TagDao

  static getInstance(): TagDao {
    return (this.instance ??= new TagDao())
  }

  protected override readonly kind = { idOf: (tag: NoteTag) => tag.tempId || tag.tagId }
  override dbName = 'tags.json'

  async createTagLocal(tagName: string): Promise<NoteTag> {
    const now = Date.now()
    const tag: NoteTag = {
      isDel: 0,
      tagId: '',
      tempId: `local${timeUuid()}`,
      tagName,
      updateTime: now,
      createTime: now,
      userId: this.userId,
      localAction: TAG_ACTION.CREATE,
    }
    await this.records.append(tag)
    return tag
  }

  createTagByRemote(tag: NoteTag): Promise<void> {
    return this.records.append({ ...tag, localAction: TAG_ACTION.DEFAULT })
  }

  updateById(tagId: string, patch: Partial<NoteTag>): Promise<void> {
    return this.update((tag) => tag.tagId === tagId, patch, tagId)
  }

  updateByName(tagName: string, patch: Partial<NoteTag>): Promise<void> {
    return this.update((tag) => tag.tagName === tagName, patch, 'by name')
  }

  updateByTempId(tempId: string, patch: Partial<NoteTag>): Promise<void> {
    return this.update((tag) => tag.tempId === tempId, patch, tempId)
  }

  getByName(tagName: string): NoteTag | undefined {
    return this.records.list.find((tag) => tag.isDel === 0 && tag.tagName === tagName)
  }

  getByTagId(tagId: string): NoteTag | undefined {
    return this.records.list.find((tag) => tag.tagId === tagId)
  }

  deleteByTagName(tagName: string): Promise<void> {
    return this.records.remove((tag) => tag.tagName === tagName)
  }

  deleteByTagId(tagId: string): Promise<void> {
    return this.records.remove((tag) => tag.tagId === tagId)
  }

  /** Newest first. */
  getAllTags(withDeleted = false): NoteTag[] {
    return this.records.list
      .filter((tag) => withDeleted || tag.isDel === 0)
      .toSorted((a, b) => b.createTime - a.createTime)
  }

  protected override defaults(): { list: NoteTag[]; version: number } {
    return { list: [], version: 1 }
  }

  private async update(matches: (tag: NoteTag) => boolean, patch: Partial<NoteTag>, key: string): Promise<void> {
    await (this.records.mergeFirst(matches, patch) ?? LOG_ERR('updateNoteList fail', key))
  }
}
