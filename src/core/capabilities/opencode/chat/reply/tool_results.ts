/** What the agent's tools answered, as sentences for the user. */
import { fieldsOf, isRecord } from '../../../../../base/is_record.ts'
import { filterTime } from '../../../../../base/utils/time_utils.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { trimText } from '../../common/text_utils.ts'
import { extractGeneratedArtifactResultFromText, formatGeneratedArtifactResult } from './generated_files.ts'

const MAX_OUTPUT_CHARS = 200_000
const MAX_LISTED = 8
const FILE_FIELDS = 'fileUri fileURL fileUrl outputFile output_file filePath path filename fileName'.split(' ')

type Item = Readonly<Record<string, unknown>>

/** Null for a text that holds no JSON. */
export function parseJsonFromToolOutput(output: string): unknown {
  const text = trimText(output, MAX_OUTPUT_CHARS)
  const between = (opening: string, closing: string) =>
    text.slice(text.indexOf(opening), Math.max(text.indexOf(opening), text.lastIndexOf(closing) + 1))
  return [text, between('{', '}'), between('[', ']')].map(parseJson).find((value) => value !== undefined) ?? null
}

/** Of the last call that yields one; empty when none does. */
export function extractUserFacingResultFromToolOutputs(outputs: readonly string[]): string {
  for (const output of outputs.toReversed()) {
    const result = resultOf(trimText(output, MAX_OUTPUT_CHARS))
    if (result) return result
  }
  return ''
}

/** Whether one of our own tools tells why it has not done its work. */
export const isToolFailure = (output: string): boolean => isFailure(fieldsOf(parseJsonFromToolOutput(output)))

const isFailure = ({ code }: Item): boolean => typeof code === 'number' && code !== 200

/** The text of something that was only read for the answer. */
export const isReadContent = (result: string): boolean => /^已获取.*的内容：\n/.test(result)

function resultOf(output: string): string {
  const lower = output.toLowerCase()
  const isReadFile = lower.includes('<skill_content') || (lower.includes('<path>') && lower.includes('<content>'))
  if (!output || isReadFile) return ''
  const answer = parseJsonFromToolOutput(output)
  if (typeof answer !== 'object' || answer === null) {
    const message = /"msg"\s*:\s*"([^"\n]{1,120})"/.exec(output)?.[1]
    return normalizeUserMessageText(message) || extractGeneratedArtifactResultFromText(output)
  }
  const { code, msg, data } = fieldsOf(answer)
  const message = normalizeUserMessageText(msg)
  if (message && isFailure({ code })) return message
  if (code === 200 && message && isTrivial(data)) return message
  if (Array.isArray(data) && !data.length) return '未查询到相关内容。'
  return formatUserFacingNaturalText(data) || (data === undefined ? message : '')
}

const isTrivial = (data: unknown): boolean =>
  typeof data === 'string' ? !trimText(data, 20) : typeof data !== 'object' || data === null

function normalizeUserMessageText(value: unknown): string {
  const text = trimText(value, 160)
  return text && !/[.!?。！？…]$/.test(text) ? `${text}。` : text
}

/** Empty for a record that no sentence fits; raw data is never shown. */
export function formatUserFacingNaturalText(value: unknown): string {
  if (typeof value === 'string') return trimText(value, 1600)
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return formatNaturalList(value.map(fieldsOf))
  return isRecord(value) ? formatNaturalObject(value) : ''
}

function formatNaturalList(items: readonly Item[]): string {
  if (!items.length) return ''
  if (items.every(({ path, description }) => path && description))
    return `技能服务状态正常，当前可用能力 ${items.length} 项。`
  const schedule = formatScheduleList(items)
  if (schedule) return schedule
  const names = items.map(displayNameOf).filter(Boolean)
  if (!names.length) return ''
  const shown = names.slice(0, MAX_LISTED).map((name) => (isLink(name) ? name : `「${name}」`))
  return `已获取 ${items.length} 条结果：${shown.join('、')}${items.length > MAX_LISTED ? ' 等' : ''}。`
}

function formatScheduleList(items: readonly Item[]): string {
  const events = items.filter(({ startTime, endTime, beginTime }) => startTime || endTime || beginTime)
  if (!events.length) return ''
  const lines = events.slice(0, MAX_LISTED).map((event, place) => {
    const start = Number(event.startTime ?? event.beginTime)
    const time = start >= 1e12 ? `（${filterTime(new Date(start)).slice(11, 16)}）` : ''
    return `${place + 1}. ${displayNameOf(event) || '未命名日程'}${time}`
  })
  return `已获取当前日程内容，共 ${items.length} 条：\n${lines.join('\n')}`
}

function formatNaturalObject(data: Item): string {
  const replyText = trimText(data.replyText, 5000)
  if (replyText) return replyText
  const file = formatGeneratedArtifactResult(FILE_FIELDS.map((name) => trimText(data[name])).find(Boolean) ?? '')
  if (file) return file
  const { service, capabilityDetails, enabled, status, events, tasks, items, content } = data
  if (service && Array.isArray(capabilityDetails) && (enabled === true || /^(?:ok|healthy)$/i.test(trimText(status))))
    return `技能服务「${trimText(service, 120)}」状态正常，支持 ${capabilityDetails.length} 项能力。`
  // Our own tools answer lists in `items`, and the calendar's in both `events` and `tasks`.
  const lists = [events, tasks, items].filter((list) => Array.isArray(list))
  if (lists.length) return formatNaturalList(lists.flat().map(fieldsOf)) || '未查询到相关内容。'
  const name = displayNameOf(data)
  const text = trimText(content, 10_000).slice(0, 1600)
  if (text) return `已获取${isLink(name) ? name : `「${name || '未命名内容'}」`}的内容：\n${text}`
  if (name && ('localAction' in data || 'pid' in data || 'dirId' in data)) return `已新建文件夹「${name}」。`
  return name && (data.id || data.tempId) ? `操作成功：${name}。` : ''
}

/** Our own tools give a whole link as the name to show. */
const displayNameOf = ({ displayTitle, name, dirName, title }: Item): string =>
  trimText(displayTitle, 500) || trimText(name ?? dirName ?? title, 120)

const isLink = (name: string): boolean => name.includes('](strivo://')
