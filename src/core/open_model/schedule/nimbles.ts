import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import { ResultUtils } from '../../../base/result.ts'
import { NimbleService } from '../../domains/note/service/nimble_service.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { type OpenModelParams, toText } from '../handler.ts'
import { type OpenModelScheduleNimbleItem, mapNimbleItem } from './items.ts'
import { isNimbleInRange, resolveNimbleTimeRange } from './nimble_query.ts'
import { toNumber, toOptionalBoolean } from './values.ts'

/** Reads and changes follow-stars; a change travels with its note's next push. */
export class Nimbles {
  private readonly nimbles = NimbleService.getInstance()
  private readonly notes = NoteListService.getInstance()

  getAllVisibleNimbles(): OpenModelScheduleNimbleItem[] {
    return this.nimbles.getAll(0).map((nimble) => this.toItem(nimble))
  }

  getNimble(localId: string): OpenModelScheduleNimbleItem {
    const nimble = this.nimbles.getAll(0).find((one) => one.localId === localId)
    if (!nimble) throw new Error('关注星不存在')
    return this.toItem(nimble)
  }

  /** Newest first; `total` counts past the limit. */
  getNimbleList(query: OpenModelParams): { total: number; items: OpenModelScheduleNimbleItem[] } {
    const window = resolveNimbleTimeRange(query)
    const keyword = toText(query['keyword']).trim().toLowerCase()
    const limit = toNumber(query['limit'])
    const items = this.getAllVisibleNimbles()
      .filter((item) => isNimbleInRange(item, window))
      .filter(({ content, noteName = '' }) => [content, noteName].some((text) => text.toLowerCase().includes(keyword)))
      .toSorted((a, b) => b.updateTime - a.updateTime)
    return { total: items.length, items: limit > 0 ? items.slice(0, limit) : items }
  }

  async updateNimble(localId: string, payload: OpenModelParams): Promise<OpenModelScheduleNimbleItem> {
    this.getNimble(localId)
    const content = toText(payload['content'])
    const isFollowed = toOptionalBoolean(payload['starFlag']) ?? toOptionalBoolean(payload['isTop'])
    const result = content ? await this.nimbles.updateContent(localId, content) : undefined
    if (result && !ResultUtils.isSuccess(result)) throw new Error(result.msg)
    if (isFollowed !== undefined) await this.nimbles.setIsTop(localId, isFollowed)
    return this.getNimble(localId)
  }

  deleteNimble(localId: string): Promise<void> {
    return this.nimbles.setIsDel(this.getNimble(localId).localId)
  }

  private toItem(nimble: NimbleRecord): OpenModelScheduleNimbleItem {
    return mapNimbleItem(nimble, this.notes.getNoteByNoteId(nimble.noteId)?.noteName ?? '')
  }
}
