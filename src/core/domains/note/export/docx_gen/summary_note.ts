import { fieldsOf } from '../../../../../base/is_record.ts'
import type { RunStyle, TextNode, WordJsonNode } from './word_json.ts'

/** A note's AI summary: the chosen parts in the order in which they are stored. */
export function summaryNote(content: unknown): WordJsonNode[] {
  return Object.entries(fieldsOf(content)).flatMap(([part, value]) => {
    const lines = (Object.hasOwn(PARTS, part) ? PARTS[part]?.lines(value) : undefined) ?? []
    if (!lines.length) return []
    const heading = { val: PARTS[part]?.heading ?? '', opt: { ...BODY, font_size: 14, bold: true } }
    return [[heading], ...lines.map((line) => [text('    '), ...line])].map((children) => ({ type: 'text', children }))
  })
}

const BODY: RunStyle = { font_face: '微软雅黑', font_size: 12 }
const text = (val: unknown, opt: RunStyle = {}): TextNode => ({
  val: typeof val === 'string' ? val : '',
  opt: { ...BODY, ...opt },
})
const strong = (val: unknown) => text(val, { bold: true })

type Lines = readonly (readonly TextNode[])[]
type Item = Readonly<Record<string, unknown>>

const oneText = (value: unknown): Lines => (value ? [[text(value)]] : [])
const each =
  (lines: (item: Item) => Lines) =>
  (value: unknown): Lines =>
    Array.isArray(value) ? value.flatMap((item) => lines(fieldsOf(item))) : []

const PARTS: Readonly<Record<string, { heading: string; lines: (value: unknown) => Lines }>> = {
  keywords: { heading: '关键词：', lines: keywords },
  meetingSummary: { heading: '会议总结：', lines: oneText },
  quickLook: {
    heading: '会议速览：',
    lines: each(({ time, title, summary }) => [[strong(time), strong(title)], [text(summary)]]),
  },
  speechSummary: { heading: '发言总结：', lines: each(({ title, summary }) => [[strong(title)], [text(summary)]]) },
  attention: { heading: '重点关注：', lines: each(({ keyword, summary }) => [[strong(keyword), text(summary)]]) },
  commission: { heading: '会议待办：', lines: each(({ content }) => [[text(content)]]) },
}

function keywords(value: unknown): Lines {
  if (typeof value !== 'string' || !value) return []
  const words = value.split(',').map((word) => text(word, { back: '#f4f5f8' }))
  return [words.flatMap((word, place) => (place ? [text('    '), word] : [word]))]
}
