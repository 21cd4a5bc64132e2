import { numberField, recordField, Refusal, textField, type Json, type Routes } from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'

interface Feedback {
  readonly id: number
  readonly feedback: Json
  readonly createTime: number
  readonly solved: number
  readonly solvedName: string
  readonly unReadCount: number
  readonly msgList: readonly Json[]
}

const SERVICE = 2

/** Feedback of users and the conversation about it. */
export class FeedbackDesk {
  private readonly store: Store
  private readonly feedback: Table<Feedback>

  constructor(store: Store) {
    this.store = store
    this.feedback = store.table('feedback')
  }

  /** The service side answers. */
  reply(userId: string, id: number, msg: string, solved = false): void {
    const before = this.add(userId, id, { fromUserId: 'service', fromUserType: SERVICE, fromUserName: '客服', msg })
    this.feedback.set(userId, String(id), {
      ...before,
      unReadCount: before.unReadCount + 1,
      ...(solved ? { solved: 1, solvedName: '已解决' } : {}),
    })
  }

  routes(): Routes {
    const path = '/tavik-api/common/userfeedback/'
    return {
      [`${path}submit`]: (call) => {
        const id = this.feedback.all(call.userId).length + 1
        this.feedback.set(call.userId, String(id), {
          id,
          feedback: recordField(call, 'feedback'),
          createTime: this.store.stamp(),
          solved: 0,
          solvedName: '处理中',
          unReadCount: 0,
          msgList: [],
        })
      },
      [`${path}getFeedBackList`]: (call) => {
        const [page, size] = [numberField(call, 'page', 1), numberField(call, 'pageSize', 100)]
        const newestFirst = this.feedback.all(call.userId).toReversed()
        return { list: newestFirst.slice((page - 1) * size, page * size).map(({ msgList: _msgList, ...one }) => one) }
      },
      [`${path}getFeedBackDetail`]: (call) => {
        const id = numberField(call, 'feedbackId')
        return this.feedback.set(call.userId, String(id), { ...this.get(call.userId, id), unReadCount: 0 })
      },
      [`${path}submitMsg`]: (call) => {
        const from = { fromUserId: call.userId, fromUserType: 1, fromUserName: textField(call, 'userName') }
        this.add(call.userId, numberField(call, 'feedbackId'), { ...from, msg: textField(call, 'msg') })
      },
      [`${path}getUnReadCount`]: (call) =>
        this.feedback.all(call.userId).reduce((sum, { unReadCount }) => sum + unReadCount, 0),
    }
  }

  private get(userId: string, id: number): Feedback {
    const feedback = this.feedback.get(userId, String(id))
    if (!feedback) throw new Refusal(500, '反馈不存在')
    return feedback
  }

  private add(userId: string, id: number, message: Json): Feedback {
    const before = this.get(userId, id)
    const createTime = this.store.stamp()
    const more = { id: before.msgList.length + 1, feedbackId: id, status: 0, createTime, readTime: 0, delFlag: 0 }
    return this.feedback.set(userId, String(id), { ...before, msgList: [...before.msgList, { ...more, ...message }] })
  }
}
