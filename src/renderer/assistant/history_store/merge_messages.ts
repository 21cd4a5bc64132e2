/** Makes one conversation of what the cloud has, repeats and all, and what only this computer has. */
import { LOCAL_ACTION_UPDATE } from '../../../base/assistant/chat_store.ts'
import type { ChatMessageRecord } from './chat_messages.ts'
import { timeOfPageId } from './loose_values.ts'

type Messages = readonly ChatMessageRecord[]
type Placed = Pick<ChatMessageRecord, 'createTime' | 'role' | 'uid'>

const DUPLICATE_WINDOW_MS = 45_000
const ROLE_ORDER = { user: 0, assistant: 1, system: 2 }

/** A cloud that lags behind this computer's saves takes nothing away. */
export function mergeChatMessages(cloud: Messages, local: Messages, isCloudBehind = false): ChatMessageRecord[] {
  const cloudBySid = new Map(cloud.map((message) => [message.sid, message]))
  const own = local
    .filter(({ sid, localAction }) => localAction === LOCAL_ACTION_UPDATE || (isCloudBehind && !cloudBySid.has(sid)))
    .map((message) => ({ ...message, praiseStatus: cloudBySid.get(message.sid)?.praiseStatus ?? 0 }))
  const ownSids = new Set(own.map(({ sid }) => sid))
  // only this computer knows that an answer has failed
  const subTexts = new Map(local.map(({ sid, subText }) => [sid, subText]))
  const others = cloud
    .filter(({ sid }) => !ownSids.has(sid))
    .map((message) => ({ ...message, subText: subTexts.get(message.sid) ?? message.subText }))
  const all = [...others, ...own]
  const cleaned = foldReplies(collapseQuestions(orderByUid(all)))
  return [...new Map(cleaned.map((message) => [message.sid, message])).values()]
}

/** Each answer follows its question, whatever the clocks of their writers said. */
export function orderByUid<M extends Placed>(messages: readonly M[]): M[] {
  const turns = Map.groupBy(messages, (message, place) => message.uid ?? place)
  const startOf = (turn: readonly M[]) => Math.min(...turn.map(({ createTime }) => createTime))
  return [...turns.values()]
    .toSorted((a, b) => startOf(a) - startOf(b))
    .flatMap((turn) => turn.toSorted((a, b) => ROLE_ORDER[a.role] - ROLE_ORDER[b.role] || a.createTime - b.createTime))
}

function collapseQuestions(messages: Messages): ChatMessageRecord[] {
  const kept: ChatMessageRecord[] = []
  for (const message of messages) {
    const last = kept.at(-1)
    if (last && isSameQuestion(last, message)) kept[kept.length - 1] = joinQuestions(last, message)
    else kept.push(message)
  }
  return kept
}

function isSameQuestion(a: ChatMessageRecord, b: ChatMessageRecord): boolean {
  const key = ({ content, reference }: ChatMessageRecord) =>
    JSON.stringify([content, reference?.type, reference?.content].map((text = '') => text.replace(/\s+/g, ' ')))
  if (a.role !== 'user' || b.role !== 'user' || key(a) !== key(b)) return false
  if (a.uid && a.uid === b.uid) return true
  return Math.abs(a.createTime - b.createTime) <= DUPLICATE_WINDOW_MS && !timeOfPageId(a.sid) && !timeOfPageId(b.sid)
}

const joinQuestions = (a: ChatMessageRecord, b: ChatMessageRecord): ChatMessageRecord => ({
  ...a,
  uid: a.uid ?? b.uid,
  model: a.model || b.model,
  attachments: a.attachments.length ? a.attachments : b.attachments,
  tools: a.tools.length ? a.tools : b.tools,
  tool_calls: a.tool_calls.length ? a.tool_calls : b.tool_calls,
  createTime: Math.min(a.createTime, b.createTime),
})

/** One answer for each question. */
function foldReplies(messages: Messages): ChatMessageRecord[] {
  const kept: ChatMessageRecord[] = []
  let turn: { uid: string | undefined; replyAt?: number } = { uid: undefined }
  for (const message of messages) {
    if (message.role === 'user') turn = { uid: message.uid }
    if (message.role === 'assistant' && turn.uid && message.uid === turn.uid) {
      turn.replyAt ??= kept.length
      const earlier = kept[turn.replyAt]
      kept[turn.replyAt] = earlier ? betterReply(earlier, message) : message
    } else kept.push(message)
  }
  return kept
}

function betterReply(kept: ChatMessageRecord, newcomer: ChatMessageRecord): ChatMessageRecord {
  const hasCard = ({ attachments }: ChatMessageRecord) =>
    attachments.some(({ type, html }) => type === 'note-item' && html?.trim())
  const merits: ((reply: ChatMessageRecord) => number)[] = [
    (reply) => Number(hasCard(reply)),
    (reply) => Number(hasCard(reply) || !/^@@@\s*\{/.test(reply.content)),
    (reply) => reply.createTime,
    (reply) => (timeOfPageId(kept.sid) && timeOfPageId(newcomer.sid) ? timeOfPageId(reply.sid) : 0),
  ]
  const lead = merits.map((merit) => merit(kept) - merit(newcomer)).find(Boolean) ?? 0
  return lead > 0 ? kept : newcomer
}
