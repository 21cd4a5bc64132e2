/** What is shown of a reply's steps, while it runs and afterwards. */
import {
  getToolActivityDisplayInfo,
  resolveToolActivityKindFromActivityText,
} from '../../../base/assistant/opencode_chat_step_activity.ts'
import { OPENCODE_CHAT_STEP_COPY, type ToolActivityKind } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { type ReplyRuntimeState, type RuntimePart, splitRepeatCount } from './runtime_parts.ts'

export type ExecutionTimelineRow = { readonly key: string; readonly content: string } & (
  | { readonly type: 'text' | 'reasoning' }
  /** A row with details can be opened. */
  | { readonly type: 'log' | 'commandGroup'; readonly kind?: ToolActivityKind; readonly details: readonly string[] }
)

export interface TodoEntry {
  readonly index: string
  readonly status: string
  readonly statusKind: 'done' | 'active' | 'cancelled' | 'todo'
  readonly text: string
}

const TODO_STATUS_KINDS = [
  [/^(?:已?完成|done|completed)$/i, 'done'],
  [/^(?:进行中|正在进行|in_progress|active)$/i, 'active'],
  [/^(?:已?取消|cancell?ed)$/i, 'cancelled'],
] as const

/** Whole seconds that have passed; the time of a stopped answer is the nearest one. */
export function formatProgressElapsedLabel(ms: number, isStopped = false): string {
  if (!(ms > 0)) return ''
  const seconds = Math.max(1, isStopped ? Math.round(ms / 1000) : Math.floor(ms / 1000))
  if (seconds < 60) return `${seconds}s`
  return `${Math.floor(seconds / 60)}m${seconds % 60 ? ` ${seconds % 60}s` : ''}`
}

export function getAssistantExecutionStatusText(reply: ReplyRuntimeState, now: number): string {
  const joined = (separator: string, ...parts: unknown[]) => parts.filter(Boolean).join(separator)
  if (reply.status !== 'retry')
    return joined(' · ', OPENCODE_CHAT_STEP_COPY.assistantThinking, formatProgressElapsedLabel(now - reply.startedAt))
  const { message, next = 0, attempt = 0 } = reply.retryStatus ?? {}
  const seconds = Math.round((next - now) / 1000)
  return joined(
    ' · ',
    message,
    joined('，', '重试中', seconds > 0 && `${seconds} 秒后`, attempt > 0 && `第 ${attempt} 次`),
  )
}

/** Commands that follow each other make one row. Todo steps have their card instead. */
export function getAssistantProcessingHistoryDisplayEntries(parts: readonly RuntimePart[]): ExecutionTimelineRow[] {
  const runs: [RuntimePart, ...RuntimePart[]][] = []
  for (const part of parts.filter(({ text }) => /\S/.test(text))) {
    const run = runs.at(-1)
    if (run && isCommand(run[0]) && isCommand(part)) run.push(part)
    else runs.push([part])
  }
  return runs.flatMap((run): ExecutionTimelineRow[] => {
    const { key, type, text } = run[0]
    if (type === 'todo') return []
    if (type === 'text' || type === 'reasoning') return [{ key, type, content: text }]
    const kind = kindOf(run[0])
    if (run.length === 1) {
      const { main, detail } = displayOf(run[0])
      return [{ key, type: 'log', kind, content: main + endOf(run[0]), details: detail ? [detail] : [] }]
    }
    const details = run.flatMap((part) => {
      const { detail } = displayOf(part)
      return detail ? detail + endOf(part) : []
    })
    const failed = run.filter(({ failure }) => failure).length
    const content = `已运行 ${run.length} 条命令${failed ? `，${failed} 条未成功` : ''}`
    return [{ key, type: 'commandGroup', kind, content, details }]
  })
}

/** Without what the answer says again, and without a command that nothing followed. */
export function getAssistantFinalExecutionHistoryEntries(parts: readonly RuntimePart[], answer: string) {
  const squeezed = (text: string) => text.replace(/\s+/g, '')
  let said: string | undefined
  // To squeeze a long answer holds the page, and most are said as they were streamed.
  const isRepeated = (text: string) =>
    answer.includes(text.trim()) || (said ??= squeezed(answer)).includes(squeezed(text)) || /^@@@/m.test(text)
  const isSaid = ({ type, text }: RuntimePart) => (type === 'text' || type === 'reasoning') && isRepeated(text)
  const last = parts.at(-1)
  const shown = last && isCommand(last) ? parts.slice(0, -1) : parts
  return getAssistantProcessingHistoryDisplayEntries(shown.filter((part) => !isSaid(part)))
}

export function getAssistantLatestTodoProcessingEntry(parts: readonly RuntimePart[]) {
  const text = parts.findLast(({ type }) => type === 'todo')?.text
  if (!text) return undefined
  const [, title = text, list = ''] = /^(更新待办清单[:：]\s*\d+\s*项)\s*(?:[（(](.*?)[）)]?)?$/s.exec(text) ?? []
  const items = list.split('；').flatMap((item) => item.trim() || [])
  return { title, items: items.map(readTodoEntry) }
}

const endOf = ({ failure }: RuntimePart): string => (failure ? `（${failure}）` : '')

function readTodoEntry(item: string, place: number): TodoEntry {
  const [, index = String(place + 1), status = '待办', text = item] =
    /^(\d+)\.\s*\[([^\]]+)\]\s*(.*)$/s.exec(item) ?? []
  return { index, status, text, statusKind: TODO_STATUS_KINDS.find(([words]) => words.test(status))?.[1] ?? 'todo' }
}

function displayOf({ text, activityDisplay }: RuntimePart): { main: string; detail: string } {
  const { base } = splitRepeatCount(text)
  const derived = getToolActivityDisplayInfo(base)
  const { mainText = derived.main, detailText = derived.detail, canExpand = derived.canExpand } = activityDisplay ?? {}
  return { main: (mainText || base) + text.slice(base.length), detail: canExpand ? detailText : '' }
}

const kindOf = ({ toolActivityKind: kind, text }: RuntimePart): ToolActivityKind | undefined =>
  kind && kind !== 'tool' ? kind : (resolveToolActivityKindFromActivityText(text) ?? kind)

const isCommand = (part: RuntimePart): boolean => part.type === 'tool' && kindOf(part) === 'command'
