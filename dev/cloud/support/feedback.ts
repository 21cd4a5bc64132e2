/*
 * Keeps users' feedback reports and the messages about them, and serves them as API routes. Each
 * report is one record in a `Store` table, replaced as a whole on every change, with its
 * conversation inside. Handlers and samples go through the same private steps: `submit` creates a
 * report, `get` refuses unknown ids, and `add` appends a message. `unReadCount` goes up with
 * replies of the service and back to 0 when the user opens the report.
 */
import { inDaytime } from '../seed/daytime.ts'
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

const USER = 1
const SERVICE = 2
const SOLVED = { solved: 1, solvedName: '已解决' }
const DAY_MS = 86_400_000

/**
 * `daysAgo` sets the creation time and also the state: `addSamples` marks reports older than 20
 * days as solved.
 */
const SAMPLES: readonly {
  daysAgo: number
  module: string
  type: string
  describe: string
  talk: readonly (readonly [speaker: 'service' | 'user', msg: string])[]
}[] = [
  {
    daysAgo: 41,
    module: '日历',
    type: '产品故障',
    describe: '周视图里拖动日程，松手以后偶尔会差一个小时。',
    talk: [
      ['service', '您好，请问电脑的时区是哪一个？'],
      ['user', '东八区。\n不过上周出差，在东京用过几天。'],
      ['service', '谢谢，找到原因了：换时区以后旧日程没有重新换算。已在 5.0.1.0 修复。'],
    ],
  },
  {
    daysAgo: 9,
    module: '写作笔记',
    type: '产品建议',
    describe: '希望手写页可以并排看两页，对照引文的时候不用来回翻。',
    talk: [],
  },
  {
    daysAgo: 2,
    module: '同步',
    type: '产品故障',
    describe: '昨晚写的《廊桥》第三章，电脑上能看到标题，打开却是前天的内容。',
    talk: [
      [
        'service',
        '您好，日志里看到笔记本昨晚 23:10 以后没有联网。\n请在笔记本上点一次“立即同步”，再看看电脑上的内容。',
      ],
    ],
  },
]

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
    // Builds on the record that `add` returned. Starting from one read earlier would overwrite the
    // new message.
    this.feedback.set(userId, String(id), {
      ...before,
      unReadCount: before.unReadCount + 1,
      ...(solved ? SOLVED : {}),
    })
  }

  /** Three reports in different states, one with an answer that is still unread. */
  addSamples(userId: string): void {
    for (const { daysAgo, talk, ...feedback } of SAMPLES) {
      const { id } = this.submit(userId, feedback, inDaytime(Date.now() - daysAgo * DAY_MS))
      for (const [speaker, msg] of talk)
        if (speaker === 'service') this.reply(userId, id, msg)
        else this.add(userId, id, { fromUserId: userId, fromUserType: USER, fromUserName: '', msg })
      const isSolved = daysAgo > 20
      // Reads the record again, since the one from `submit` lacks the messages added since. The
      // unread counts come out as 0 for the solved report, 0 for the one without talk and 1 for
      // the newest.
      this.feedback.set(userId, String(id), {
        ...this.get(userId, id),
        unReadCount: isSolved ? 0 : talk.length,
        ...(isSolved ? SOLVED : {}),
      })
    }
  }

  routes(): Routes {
    const path = '/tavik-api/common/userfeedback/'
    return {
      [`${path}submit`]: (call) => {
        this.submit(call.userId, recordField(call, 'feedback'), this.store.stamp())
      },
      [`${path}getFeedBackList`]: (call) => {
        const [page, size] = [numberField(call, 'page', 1), numberField(call, 'pageSize', 100)]
        const newestFirst = this.feedback.all(call.userId).toReversed()
        // Pages count from 1: page 2 with size 100 takes entries 100 to 199. Replacing a record
        // keeps its place in the table, so a reply does not move a report up. The conversation is
        // left out; the detail route delivers it.
        return { list: newestFirst.slice((page - 1) * size, page * size).map(({ msgList: _msgList, ...one }) => one) }
      },
      [`${path}getFeedBackDetail`]: (call) => {
        const id = numberField(call, 'feedbackId')
        // Opening a report marks it as read. `get` throws for an unknown id before anything is
        // written, so no empty record comes into being.
        return this.feedback.set(call.userId, String(id), { ...this.get(call.userId, id), unReadCount: 0 })
      },
      [`${path}submitMsg`]: (call) => {
        const from = { fromUserId: call.userId, fromUserType: USER, fromUserName: textField(call, 'userName') }
        this.add(call.userId, numberField(call, 'feedbackId'), { ...from, msg: textField(call, 'msg') })
      },
      [`${path}getUnReadCount`]: (call) =>
        this.feedback.all(call.userId).reduce((sum, { unReadCount }) => sum + unReadCount, 0),
    }
  }

  private submit(userId: string, feedback: Json, createTime: number): Feedback {
    // Ids count from 1 for each user, so an id means nothing without its `userId`. They stay
    // unique because nothing here deletes a report.
    const id = this.feedback.all(userId).length + 1
    const open = { solved: 0, solvedName: '处理中', unReadCount: 0, msgList: [] }
    return this.feedback.set(userId, String(id), { id, feedback, createTime, ...open })
  }

  private get(userId: string, id: number): Feedback {
    const feedback = this.feedback.get(userId, String(id))
    if (!feedback) throw new Refusal(500, '反馈不存在')
    return feedback
  }

  /**
   * Leaves `unReadCount` alone, so a user's own messages do not count as unread; `reply` raises it
   * itself.
   */
  private add(userId: string, id: number, message: Json): Feedback {
    const before = this.get(userId, id)
    const createTime = this.store.stamp()
    const more = { id: before.msgList.length + 1, feedbackId: id, status: 0, createTime, readTime: 0, delFlag: 0 }
    // Copies the list rather than pushing to it, and goes through `set`, because only `set` queues
    // the change for the file.
    return this.feedback.set(userId, String(id), { ...before, msgList: [...before.msgList, { ...more, ...message }] })
  }
}
