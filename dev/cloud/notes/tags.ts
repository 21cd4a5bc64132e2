/*
 * Keeps each user's tags and announces changes to them under the same push type as note changes.
 * Updates go through `save`, which decides whether a tag is new or known. Deleting only marks the
 * record, and the listing leaves marked tags out.
 */
import { numberField, Refusal, textField, type Call, type Routes } from '../server/call.ts'
import { newId } from './notes.ts'
import { PUSH_TYPE, type Push } from '../server/push.ts'
import type { Store, Table } from '../server/store.ts'

interface CloudTag {
  readonly tagId: string
  readonly tempId: string
  readonly tagName: string
  readonly isDel: number
  readonly createTime: number
  readonly updateTime: number
  readonly userId: string
}

export class Tags {
  private readonly tags: Table<CloudTag>
  private readonly push: Push

  constructor(store: Store, push: Push) {
    this.tags = store.table('tags')
    this.push = push
  }

  save(userId: string, sent: Pick<CloudTag, 'tagName' | 'createTime' | 'updateTime'> & Partial<CloudTag>): CloudTag {
    // A device may send a tag again before it knows the cloud id; the `tempId` then leads back to
    // the first record instead of making a second.
    const known = sent.tempId ? this.tags.all(userId).find(({ tempId }) => tempId === sent.tempId) : undefined
    // `||` matters here: an empty `tagId` must count as not sent. The order is the id sent, then
    // the known one, then a new one.
    const tagId = sent.tagId || (known?.tagId ?? newId())
    // Later spreads win: defaults, then the known record, then what was sent. `tagId` and `userId`
    // come last, so the empty id in `sent` cannot overwrite the one settled above.
    return this.tags.set(userId, tagId, { tempId: '', isDel: 0, ...known, ...sent, tagId, userId })
  }

  routes(): Routes {
    const announce = (call: Call) => this.push.changed(call.userId, PUSH_TYPE.NOTES, call.login?.sn ?? '')
    return {
      '/tavik-api/note/tags/getNoteTag': (call) => this.tags.all(call.userId).filter(({ isDel }) => !isDel),
      '/tavik-api/note/tags/updateTag': (call) => {
        const tag = this.save(call.userId, {
          tagId: textField(call, 'tagId'),
          tempId: textField(call, 'tempId'),
          tagName: textField(call, 'tag'),
          createTime: numberField(call, 'createTime'),
          updateTime: numberField(call, 'updateTime'),
        })
        announce(call)
        return tag
      },
      '/tavik-api/note/tags/delTag': (call) => {
        const tag = this.tags.get(call.userId, textField(call, 'tagId'))
        if (!tag) throw new Refusal(500, '标签不存在')
        // Keeps the record with its `tempId`, so `save` can still find it.
        this.tags.set(call.userId, tag.tagId, { ...tag, isDel: 1 })
        announce(call)
      },
    }
  }
}
