/** Takes step lines apart for the page, and tells them from other text. */
import {
  OPENCODE_CHAT_STEP_COPY as COPY,
  DETAIL_TOOL_ACTIVITY_RULES,
  EXPANDABLE_DETAIL_ACTIVITY_LABELS,
  TOOL_ACTIVITY_KINDS,
  TOOL_ACTIVITY_KIND_BY_LEGACY_LABEL,
  type ToolActivityKind,
  normalizeToolLookupName,
  resolveToolActivityKindFromToolName,
  shortText,
} from './opencode_chat_step_copy.ts'
import { buildDetailedToolActivity, buildToolStepActivity } from './step_lines.ts'

export interface ToolActivityDisplay {
  readonly mainText: string
  readonly detailText: string
  readonly canExpand: boolean
  readonly collapsedText: string
}

export interface ToolActivityView {
  readonly text: string
  readonly kind: ToolActivityKind
  readonly toolName: string
  readonly display: ToolActivityDisplay
  /** How the step ended, when it has not done its work. */
  readonly failure?: string
}

export interface StepActivity extends ToolActivityView {
  readonly visible: boolean
}

export interface ToolActivityDisplayInfo {
  readonly message: string
  readonly elapsed: string
  readonly collapsed: string
  readonly main: string
  readonly detail: string
  readonly canExpand: boolean
}

/** A given text wins over the line that is worked out from the call, unless it is only the generic one. */
export function normalizeOpencodeToolStepActivity(call: {
  toolName: string
  text?: string
  input?: unknown
  output?: unknown
}): StepActivity {
  const detailed = buildDetailedToolActivity(call.toolName, call.input, call.output)
  const isGeneric = call.text === buildToolStepActivity(call.toolName)
  return normalizeOpencodeActivityText((isGeneric && detailed) || call.text || detailed, 'tool', call.toolName)
}

export function normalizeOpencodeActivityText(line: string, kind: ToolActivityKind = 'tool', tool = ''): StepActivity {
  const [text, toolName] = [line.trim(), tool.trim()]
  const { main, detail, canExpand, collapsed } = getToolActivityDisplayInfo(text)
  return {
    visible: text !== '' && !isCommandPreparingActivityText(text),
    text,
    kind: toolName ? resolveToolActivityKindFromToolName(toolName) : kind,
    toolName,
    display: { mainText: main, detailText: detail, canExpand, collapsedText: collapsed },
  }
}

export const toOpencodeStepActivityPayload = ({ visible, ...view }: StepActivity): ToolActivityView | undefined =>
  visible ? view : undefined

/** What stands in stored steps, else 'tool'. */
export const normalizeOpencodeToolActivityKind = (kind: unknown): ToolActivityKind =>
  TOOL_ACTIVITY_KINDS.find((known) => known === kind) ?? 'tool'

/** Splits "label：detail · elapsed". */
export function getToolActivityDisplayInfo(line: unknown, withElapsed = true): ToolActivityDisplayInfo {
  const { message, elapsed } = splitToolActivityStatusText(line)
  const label = EXPANDABLE_DETAIL_ACTIVITY_LABELS.find((one) => message === one || detailAfter(one, message))
  const detail = label ? detailAfter(label, message) : ''
  const collapsed = withElapsed && elapsed ? `${message} · ${elapsed}` : message
  return { message, elapsed, collapsed, main: label ?? message, detail: detail || message, canExpand: detail !== '' }
}

export function resolveToolActivityKindFromActivityText(line: unknown): ToolActivityKind | undefined {
  const [label = ''] = splitToolActivityStatusText(line).message.split(/[:：]/, 1)
  return TOOL_ACTIVITY_KIND_BY_LEGACY_LABEL.get(label)
}

/** True when `next` is the detailed form of the generic line `previous`. */
export function shouldReplaceGenericToolActivityText(previous: unknown, next: unknown): boolean {
  const [before, after] = [splitToolActivityStatusText(previous).message, splitToolActivityStatusText(next).message]
  if (!before.startsWith(COPY.toolStepPrefix)) return false
  const rule = DETAIL_TOOL_ACTIVITY_RULES.get(normalizeToolLookupName(before.slice(COPY.toolStepPrefix.length)))
  return rule !== undefined && (after === rule.label || /^.+$/.test(detailAfter(rule.label, after)))
}

export const isCommandPreparingActivityText = (text: unknown): boolean =>
  [COPY.commandPreparing, '运行命令：准备中'].includes(shortText(text))

export function isWaitingConfirmationActivity(line: unknown): boolean {
  const text = shortText(line, 240)
  if (text === COPY.waitingPermission || text === COPY.waitingContinue) return true
  return text.startsWith(COPY.waitingPermissionBySkillPrefix) && text.endsWith(COPY.waitingPermissionBySkillSuffix)
}

export function isToolStepActivity(line: unknown, toolName?: string): boolean {
  const text = shortText(line, 240)
  return text !== '' && (toolName ? text === buildToolStepActivity(toolName) : text.startsWith(COPY.toolStepPrefix))
}

export function isOpencodeProgressText(line: unknown): boolean {
  const text = shortText(line, 400)
  const beginnings = [COPY.skillMatchedPrefix, COPY.skillReadPreparingPrefix, COPY.completedSkillHandlingPrefix]
  return (
    /processing|loading|skill|tool|step|running|completed/i.test(text) ||
    beginnings.some((beginning) => text.startsWith(beginning)) ||
    [COPY.skillReadPreparingFallback, COPY.skillOperating, COPY.toolStepFallback].some((whole) => text === whole) ||
    isToolStepActivity(text) ||
    isWaitingConfirmationActivity(text)
  )
}

export function resolveOpencodeRuntimePartType<T extends string>(partType: T, text: string, kind?: ToolActivityKind) {
  if (kind === 'todo') return 'todo'
  return (partType === 'progress' || partType === 'tool') && text.includes('压缩') ? 'compaction' : partType
}

function splitToolActivityStatusText(line: unknown): { message: string; elapsed: string } {
  const text = shortText(line, 1000)
  const [, message = text, elapsed = ''] = /^(.+?)\s+·\s+(.+)$/.exec(text) ?? []
  return { message: message.trim(), elapsed: elapsed.trim() }
}

const detailAfter = (label: string, message: string): string =>
  message.startsWith(`${label}：`) || message.startsWith(`${label}:`) ? message.slice(label.length + 1).trim() : ''
