/** Bounds and cleans the texts that the assistant takes from pages, files, the agent server and remote peers. */
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { cutText } from '../../../../base/utils/string_utils.ts'

/** Anything but a text gives the empty text; the limit counts UTF-16 units, and no character is cut in two. */
export const trimText = (value: unknown, limit = 2000): string =>
  typeof value === 'string' ? cutText(value.trim(), limit) : ''

/** For a list or a log. */
export const previewText = (value: unknown, limit = 160): string => trimText(value, limit)

export const sanitizeSessionId = (text: string): string => trimText(text, 160).replace(/[^\w.-]+/g, '_') || 'draft'

/** The non-empty words of a list. */
export const ensureArray = (value: unknown): string[] =>
  Array.isArray(value) ? value.map((item) => trimText(item, 120)).filter(Boolean) : []

const NOTE_ITEM_OPENING = /(^|\n)[^\S\n]*@@@\s*\{[^\n]*/g
const NOTE_ITEM_CLOSING = /(^|\n)[^\S\n]*@@@[^\S\n]*(?=\n|$)/g

/** Runs of blanks, and those before a mark. Fenced code and what indents a line mean something as they are. */
const CODE_OR_BLANKS =
  /^[^\S\n]*(```|~~~)[^]*?(?:\n[^\S\n]*\1.*$|(?![^]))|(?<=\S)[^\S\n]+([,.;!?，。！？：；])|(?<=\S)[^\S\n]{2,}/gm

const FILE_LINK = /!?\[[^\]\n]*\]\(<?((?:file:\/\/|\/|[a-z]:[/\\])(?:\([^()\n]*\)|[^()\n>])+)>?\)/gi
/** The path of one that has its line for itself may hold blanks. */
const FILE_ADDRESS =
  /(?<=^[^\S\n]*)file:\/\/(?:(?!file:).)+\.\w{1,8}(?=[^\S\n]*$)|file:\/\/(?:\([^\s()]*\)|[^\s()<>"'`，。；）])+/gim

/** WeChat shows plain text only: no note card markers, no in-app links, files by name. */
export function sanitizeWechatOutgoingText(value: unknown, limit = 60_000): string {
  const text = trimText(value, limit).replaceAll('\r\n', '\n')
  const opened = text.replace(NOTE_ITEM_OPENING, '$1')
  return (opened === text ? text : opened.replace(NOTE_ITEM_CLOSING, '$1'))
    .replace(FILE_LINK, (_found, address: string) => nameOf(address))
    .replace(FILE_ADDRESS, (address) => nameOf(address))
    .replace(/\[([^\]\n]+)\][^\S\n]*\(str(?:iv|vi)o:\/\/[^\s)]+\)/gi, '$1')
    .replace(/<str(?:iv|vi)o:\/\/[^>]*>/gi, '')
    .replace(/[^\S\n]*\(str(?:iv|vi)o:\/\/[^\s)]+\)/gi, '')
    .replace(/str(?:iv|vi)o:\/\/[^\s<>()[\]{}"']+/gi, '')
    .replace(/\[([^\]\n]+)\]\(\s*\)/g, '$1')
    .replace(CODE_OR_BLANKS, (found, fence?: string, mark?: string) => (fence ? found : (mark ?? ' ')))
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

const nameOf = (address: string): string => decodeUri(address.replace(/[/\\]+$/, '').replace(/^.*[/\\]/, ''))

export function decodeUri(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // a "%" that belongs to the name
  }
}

export type ErrorLogRecord = Record<string, unknown>

/** A plain record of any thrown value, with its causes. */
export const serializeErrorForLog = (error: unknown, limit = 4000): ErrorLogRecord => serialize(error, limit, [])

function serialize(error: unknown, limit: number, chain: readonly unknown[]): ErrorLogRecord {
  if (!isRecord(error)) return { message: trimText(toText(error ?? ''), limit) }
  const { name, message, stack, code, status, data, body, responseBody, cause, response, ...rest } = error
  const { request: _request, ...further } = rest
  const visited = [...chain, error]
  const record = {
    name: trimText(name, 200),
    message: trimText(message, limit),
    stack: trimText(stack, limit),
    code,
    status: status ?? error.statusCode,
    data,
    body,
    responseBody: responseBody ?? fieldsOf(data).responseBody,
    cause: cause && !visited.includes(cause) ? serialize(cause, Math.floor(limit / 2), visited) : undefined,
    ...further,
    response: isRecord(response)
      ? { status: response.status, statusText: response.statusText, url: response.url }
      : undefined,
    raw: trimText(toJson(error), limit),
  }
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined && value !== ''))
}

function toJson(error: object): string {
  const seen = new WeakSet<object>()
  try {
    return JSON.stringify(error, (_key, value: unknown) => {
      if (typeof value === 'bigint') return value.toString()
      if (typeof value === 'function') return `[Function ${value.name || 'anonymous'}]`
      if (typeof value !== 'object' || value === null) return value
      if (seen.has(value)) return '[Circular]'
      seen.add(value)
      return value
    })
  } catch {
    return toText(error)
  }
}

function toText(value: unknown): string {
  try {
    return String(value)
  } catch {
    return '' // an object without a prototype has no text form
  }
}
