import { TAG_ACTION } from '../../../../base/constants.ts'
import type { NoteTag } from '../../../../base/model/tag_model.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { NoteListService, splitIds } from '../service/note_list_service.ts'
import { TagService } from '../service/tag_service.ts'
import { inTimeSlices } from '../shared/time_slices.ts'
import { type NoteApi, noteApi } from './note_api.ts'

/** Sends and fetches the tag list. Notes carry the ids of their tags themselves. */
export class SyncTagHelper {
  private static instance?: SyncTagHelper

  static getInstance(): SyncTagHelper {
    return (this.instance ??= new SyncTagHelper())
  }

  private readonly api: NoteApi
  private readonly tags = TagService.getInstance()
  private readonly notes = NoteListService.getInstance()

  constructor(api = noteApi) {
    this.api = api
  }

  async updateRemoteTagsList(): Promise<Result> {
    try {
      for (const tag of this.tags.getAllTags(true)) {
        const { localAction } = tag
        if (localAction === TAG_ACTION.CREATE || localAction === TAG_ACTION.UPDATE) await this.sendTag(tag)
        if (localAction === TAG_ACTION.DELETE) await this.sendDeletion(tag)
      }
      return ResultUtils.success()
    } catch (error) {
      LOG_ERR('[note_sync] tags not sent', error)
      return ResultUtils.error()
    }
  }

  async updateLocalTagsList(): Promise<Result> {
    try {
      const { data: answer } = await this.api.getNoteTag(this.userId)
      if (answer.code !== 200) return ResultUtils.error()
      const cloud = new Map((answer.data ?? []).map((tag) => [tag.tagId, tag]))
      const stored = this.tags.getAllTags(true)
      const known = new Set(stored.map((tag) => tag.tagId))
      const isGone = (tagId: string) => !answer.hasGaps && known.has(tagId) && !cloud.has(tagId)
      const writes = [...cloud.values()].map((tag) =>
        known.has(tag.tagId) ? this.tags.updateById(tag.tagId, tag) : this.tags.createTagByRemote(tag),
      )
      writes.push(
        ...stored.filter(({ tagId }) => tagId && isGone(tagId)).map(({ tagId }) => this.tags.deleteByTagId(tagId)),
      )
      await Promise.all([...writes, this.changeTagIds((ids) => ids.filter((id) => !isGone(id)))])
      return ResultUtils.success()
    } catch (error) {
      LOG_ERR('[note_sync] tags not fetched', error)
      return ResultUtils.error()
    }
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  private async sendTag(tag: NoteTag): Promise<void> {
    const { data: answer } = await this.api.updateTag(this.userId, tag)
    const { tagId, tempId } = answer.data ?? {}
    if (answer.code !== 200 || tag.tagId || !tagId || !tempId) return
    await Promise.all([
      this.tags.updateByTempId(tempId, { ...answer.data, tagId, localAction: TAG_ACTION.DEFAULT }),
      this.changeTagIds((ids) => ids.map((id) => (id === tempId ? tagId : id))),
    ])
  }

  private async sendDeletion({ tagId }: NoteTag): Promise<void> {
    const { data: answer } = await this.api.delTag(this.userId, tagId)
    if (answer.code === 200) await this.tags.deleteByTagId(tagId)
  }

  /** The notes' own records change, the cloud is not told. */
  private changeTagIds(change: (ids: string[]) => string[]): Promise<void> {
    const changed = this.notes.getAllList().flatMap(({ noteId, tagIds = '' }) => {
      const next = change(splitIds(tagIds)).join(',')
      return tagIds && next !== tagIds ? [{ noteId, tagIds: next }] : []
    })
    return inTimeSlices(changed, (fields) => this.notes.updateNote(fields))
  }
}
