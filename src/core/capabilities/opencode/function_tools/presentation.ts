/** The core's records as the model gets them: with the link that it is to show, and with readable times. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { trimText } from '../common/text_utils.ts'
import { formatTime } from './fields.ts'

const LINK_ICONS = { note: '📝', schedule: '📅', thing: '✅' } as const
const TIME_FIELDS = ['createTime', 'updateTime', 'updatedAt', 'startTime', 'endTime', 'expireTime', 'remindTime']

/** The server cuts a tool's output at 50 KB, which would leave broken JSON. */
const PAGE_BYTES = 36_000
const TEXT_PAGE_LENGTH = 12_000

type Item = Record<string, unknown>

export const recordsOf = (list: unknown): Item[] => (Array.isArray(list) ? list.map(fieldsOf) : [])

export function linkTo(kind: keyof typeof LINK_ICONS, id: unknown, title: unknown) {
  const link = `strivo://${kind}/${encodeURIComponent(String(id))}`
  // Names are stored with "<" escaped.
  const label = trimText(title).replaceAll('&lt;', '<').replace(/\s+/g, ' ') || '未命名'
  // The text of a link in an answer holds no "]" and no "<b", and knows no escape.
  const shown = label.replaceAll('[', '［').replaceAll(']', '］').replaceAll('<', '＜')
  return { link, displayTitle: `${LINK_ICONS[kind]}[${shown}](${link})` }
}

/** Adds "startTimeText" beside "startTime", and so on. An item without a time of day gets only its date. */
export function withTimeTexts(item: Item): Item {
  const texts = TIME_FIELDS.flatMap((name) => {
    const ms = item[name]
    if (typeof ms !== 'number' || ms <= 0) return []
    const isDate = item.configTime === false && name !== 'remindTime'
    return [[`${name}Text`, formatTime(ms).slice(0, isDate ? 10 : undefined)]]
  })
  return { ...item, ...Object.fromEntries(texts) }
}

/** As many items as fit into one answer; `nextOffset` says that there are more. */
export function pageOf<T>(all: readonly T[], offset = 0) {
  const items: T[] = []
  let bytes = 0
  for (const item of all.slice(offset)) {
    bytes += Buffer.byteLength(JSON.stringify(item))
    if (items.length && bytes > PAGE_BYTES) break
    items.push(item)
  }
  const end = offset + items.length
  return { total: all.length, items, nextOffset: end < all.length ? end : undefined }
}

export function textPageOf(content: unknown, offset = 0) {
  const whole = typeof content === 'string' ? content : ''
  const cut = offset + TEXT_PAGE_LENGTH
  const end = (whole.codePointAt(cut - 1) ?? 0) > 0xffff ? cut - 1 : cut
  return {
    content: whole.slice(offset, end),
    totalLength: whole.length,
    nextOffset: end < whole.length ? end : undefined,
  }
}
