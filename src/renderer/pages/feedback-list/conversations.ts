import { computed, onMounted, onUnmounted, reactive } from 'vue'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { textOrNumberOf } from '../../../base/read_values.ts'
import { wordFinished } from '../../shared/finished_word.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'

export interface Report {
  readonly describe: string
  readonly module: string
  readonly type: string
}

type Id = string | number

export interface FeedbackEntry {
  readonly id: Id
  readonly feedback: Report
  readonly createTime: number
  /** 1 when it is solved. */
  readonly solved: number
  readonly solvedName: string
  /** Replies that the user has not read yet. */
  unReadCount: number
}

interface FeedbackMessage {
  readonly id: Id
  readonly fromUserId: string
  /** 1: the user; others: the service side. */
  readonly fromUserType: number
  readonly fromUserName: string
  readonly msg: string
}

export interface FeedbackDetail {
  readonly feedback: Report
  readonly solvedName: string
  readonly msgList: readonly FeedbackMessage[]
}

const POLL_MS = 5000
const LONGEST_LIST = 100
const USER = 1

/** The user's reports and the conversation about the chosen one, asked anew as long as the window is there. */
export function useConversations() {
  const state = reactive({
    list: [] as FeedbackEntry[],
    /** What is said as long as the list is empty. */
    notice: '加载中…',
    chosenId: 0 as Id,
    detail: undefined as FeedbackDetail | undefined,
    /** Replies that are not sent yet, by the report that they answer. */
    drafts: {} as Record<Id, string>,
  })
  /** Answers that were asked for before a choice or a reply would undo it. */
  let step = 0

  async function loadList(): Promise<void> {
    const reply = await answerOf(api.userFeedbackList(appStore.userId, 1, LONGEST_LIST))
    const list = fieldsOf(reply)['list']
    if (reply !== undefined) state.notice = '暂无反馈'
    else if (state.notice !== '暂无反馈') state.notice = '反馈加载失败，正在重试'
    if (Array.isArray(list) && list.length) state.list = list.filter(isRecord).map(toEntry)
  }

  async function loadDetail(): Promise<void> {
    const asked = step
    const entry = state.list.find(({ id }) => id === state.chosenId)
    if (entry) entry.unReadCount = 0
    const reply = await answerOf(api.userFeedbackDetail(appStore.userId, state.chosenId))
    if (isRecord(reply) && asked === step) state.detail = toDetail(reply)
    shell.send('notify_main', { event: 'update-feedback__number' })
  }

  function choose(id: Id): void {
    step += 1
    if (id !== state.chosenId) state.detail = undefined
    state.chosenId = id
    void loadDetail()
  }

  /** What the cloud does not take comes back into its box. */
  async function reply(): Promise<void> {
    const { chosenId: id, detail } = state
    const msg = state.drafts[id] ?? ''
    if (!detail || !msg.trim()) return
    state.drafts[id] = ''
    const { userId, userInfo } = appStore
    if (!(await isTaken(api.userFeedbackSubmitMsg(userId, id, msg, textOrNumberOf(userInfo.detail?.['userName']))))) {
      DoneMessage.warning('回复没有发出，请重试')
      await wordFinished()
      state.drafts[id] = [msg, state.drafts[id]].filter(Boolean).join('\n')
      return
    }
    step += 1
    if (state.chosenId !== id || !state.detail) return
    // the next answer of the cloud replaces it
    const own = { id: Date.now(), fromUserId: userId, fromUserType: USER, fromUserName: '', msg }
    state.detail = { ...state.detail, msgList: [...state.detail.msgList, own] }
  }

  let timer: number | undefined
  let isGone = false
  async function refresh(): Promise<void> {
    await loadList()
    await loadDetail()
    if (!isGone) timer = window.setTimeout(() => void refresh(), POLL_MS)
  }
  onMounted(async () => {
    await loadList()
    const [first] = state.list
    if (first) choose(first.id)
    if (!isGone) timer = window.setTimeout(() => void refresh(), POLL_MS)
  })
  onUnmounted(() => {
    isGone = true
    window.clearTimeout(timer)
  })

  const messageCount = computed(() => state.detail?.msgList.length ?? 0)
  return { state, messageCount, choose, reply }
}

async function isTaken(call: Promise<{ data: { code: number } }>): Promise<boolean> {
  try {
    return (await call).data.code === 200
  } catch (error) {
    shell.logger.warn('[feedback] the reply was not delivered', error)
    return false
  }
}

/** The data of a good answer, null without any; whatever fails leaves what is shown, and is asked for again soon. */
async function answerOf(call: Promise<{ data: { code: number; data?: unknown } }>): Promise<unknown> {
  try {
    const { code, data } = (await call).data
    return code === 200 ? (data ?? null) : undefined
  } catch {
    return undefined
  }
}

const idOf = (value: unknown): Id => (typeof value === 'number' ? value : textOrNumberOf(value))

function toReport(value: unknown): Report {
  const { describe, module, type } = fieldsOf(value)
  return { describe: textOrNumberOf(describe), module: textOrNumberOf(module), type: textOrNumberOf(type) }
}

function toEntry(entry: Record<string, unknown>): FeedbackEntry {
  const { id, feedback, createTime, solved, solvedName, unReadCount } = entry
  return {
    id: idOf(id),
    feedback: toReport(feedback),
    createTime: Number(createTime),
    solved: Number(solved),
    solvedName: textOrNumberOf(solvedName),
    unReadCount: Number(unReadCount) || 0,
  }
}

function toDetail({ feedback, solvedName, msgList }: Record<string, unknown>): FeedbackDetail {
  const messages = Array.isArray(msgList) ? msgList.filter(isRecord) : []
  return {
    feedback: toReport(feedback),
    solvedName: textOrNumberOf(solvedName),
    msgList: messages.map(({ id, fromUserId, fromUserType, fromUserName, msg }) => ({
      id: idOf(id),
      fromUserId: textOrNumberOf(fromUserId),
      fromUserType: Number(fromUserType),
      fromUserName: textOrNumberOf(fromUserName),
      msg: textOrNumberOf(msg),
    })),
  }
}
