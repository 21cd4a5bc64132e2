/** Writes the line that tells the user what a tool call does. */
import { fieldsOf } from '../is_record.ts'
import {
  OPENCODE_CHAT_STEP_COPY as COPY,
  DETAIL_TOOL_ACTIVITY_RULES,
  type DetailRule,
  STRIVO_NATIVE_TOOL_ACTIVITY_LABELS,
  TODO_TOOL_NAMES,
  getSkillActivityDisplayName,
  normalizeToolLookupName,
  shortText,
} from './opencode_chat_step_copy.ts'

const TODO_LIST_KEYS = ['todos', 'todoList', 'todo_list', 'items', 'tasks', 'list']
const TODO_STATUS_LABELS = [
  [/^(?:completed|done)$/i, '已完成'],
  [/^(?:in[_-]progress|doing)$/i, '进行中'],
  [/^cancell?ed$/i, '已取消'],
] as const

export function buildSkillMatchedActivity(skillName: unknown): string {
  const name = getSkillActivityDisplayName(skillName)
  return name ? `${COPY.skillMatchedPrefix}「${name}」，正在准备执行` : COPY.skillMatchedFallback
}

export function buildSkillReadPreparingActivity(skillName: unknown): string {
  const name = getSkillActivityDisplayName(skillName)
  return name ? `${COPY.skillReadPreparingPrefix}${name}」准备处理请求` : COPY.skillReadPreparingFallback
}

export function buildWaitingPermissionActivity(skillName: unknown): string {
  const name = getSkillActivityDisplayName(skillName)
  return name
    ? COPY.waitingPermissionBySkillPrefix + name + COPY.waitingPermissionBySkillSuffix
    : COPY.waitingPermission
}

/** The generic line of a tool. "invalid" is the server's stand-in for a call that it could not parse. */
export function buildToolStepActivity(toolName: unknown): string {
  const name = shortText(toolName)
  if (normalizeToolLookupName(name) === 'invalid') return ''
  return name ? COPY.toolStepPrefix + name : COPY.toolStepFallback
}

export function buildCompletedSkillHandlingSummary(steps: readonly string[]): string {
  const text = steps.filter(Boolean).join('；')
  return text && `${COPY.completedSkillHandlingPrefix}${text}。`
}

/** Empty for a call that is not shown. */
export function buildDetailedToolActivity(toolName: unknown, input?: unknown, output?: unknown): string {
  const name = normalizeToolLookupName(toolName)
  const rule = DETAIL_TOOL_ACTIVITY_RULES.get(name)
  if (rule?.kind === 'command') {
    const lines = [detailOf(rule, input), labelled('输出', outputDetail(output, rule.limit))]
    return labelled(rule.label, lines.filter(Boolean).join('\n'))
  }
  const line = rule ? labelled(rule.label, detailOf(rule, input)) : lineWithoutRule(name, input, output)
  return line || buildToolStepActivity(toolName)
}

function lineWithoutRule(name: string, input: unknown, output: unknown): string | undefined {
  if (TODO_TOOL_NAMES.includes(name)) return todoLine(todoList(input) ?? todoList(output) ?? [])
  if (name !== 'skill') return STRIVO_NATIVE_TOOL_ACTIVITY_LABELS.get(name)?.label
  const skill = inputString(input, ['name', 'skillName'], 120)
  const native = STRIVO_NATIVE_TOOL_ACTIVITY_LABELS.get(normalizeToolLookupName(skill))
  return native?.label ?? (skill && buildSkillMatchedActivity(skill))
}

function detailOf({ keys, limit, isSearch }: DetailRule, input: unknown): string {
  const detail = inputString(input, keys, limit)
  const place = isSearch ? inputString(input, ['path', 'directory'], 120) : ''
  return detail && place ? `${detail}（${place}）` : detail || place
}

function todoList(value: unknown): unknown[] | undefined {
  const data = parsed(value)
  const candidates = [data, ...TODO_LIST_KEYS.map((key) => parsed(fieldsOf(data)[key]))]
  return candidates.find((list): list is unknown[] => Array.isArray(list) && list.length > 0)
}

function todoLine(items: readonly unknown[]): string {
  if (!items.length) return ''
  const details = items.flatMap((item, place) => {
    const text = inputString(item, ['content', 'text', 'title'], 160)
    const status = inputString(item, ['status'], 80)
    const label = TODO_STATUS_LABELS.find(([words]) => words.test(status))?.[1] ?? '待办'
    return text ? [`${place + 1}. [${label}] ${text}`] : []
  })
  return `更新待办清单：${items.length} 项${details.length ? `（${details.join('；')}）` : ''}`
}

const labelled = (label: string, detail: string): string => detail && `${label}：${detail}`

function inputString(input: unknown, keys: readonly string[], limit: number): string {
  const fields = fieldsOf(parsed(input))
  const inline = (value: unknown) => withoutControls(shortText(scalarText(value), limit).replace(/\s+/g, ' '))
  return keys.map((key) => inline(fields[key])).find(Boolean) ?? ''
}

const outputDetail = (value: unknown, limit: number): string =>
  shortText(withoutControls(scalarText(value).replace(/\r\n?/g, '\n')), limit)

/** Keeps tabs and line feeds. */
const withoutControls = (text: string): string => text.replace(/[^\t\n -\uFFFF]/g, '')

const scalarText = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : ''

function parsed(value: unknown): unknown {
  if (typeof value !== 'string' || !/^\s*[{[]/.test(value)) return value
  try {
    return JSON.parse(value)
  } catch {
    return undefined // the line then names the tool only
  }
}
