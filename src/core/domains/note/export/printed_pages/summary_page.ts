import { fieldsOf } from '../../../../../base/is_record.ts'
import { escapeHtmlEntities } from '../../../../../base/utils/string_utils.ts'

type Item = Readonly<Record<string, unknown>>

const text = (value: unknown): string => escapeHtmlEntities(typeof value === 'string' ? value : '')
const list = (value: unknown, kind: string, each: (item: Item) => string): string =>
  `<ul class="${kind}">${(Array.isArray(value) ? value : []).map((item) => each(fieldsOf(item))).join('')}</ul>`

const PARTS: Readonly<Record<string, readonly [heading: string, body: (value: unknown) => string]>> = {
  keywords: [
    '关键词',
    (value) => {
      const words = typeof value === 'string' ? value.split(',') : []
      return `<ul class="hori-list">${words.map((word) => `<li class="list-btn__item">${text(word)}</li>`).join('')}</ul>`
    },
  ],
  meetingSummary: ['会议总结', (value) => `<div class="ml40 desc-sum">${text(value)}</div>`],
  quickLook: [
    '会议速览',
    (value) =>
      list(value, 'hori-list', ({ time, title, summary }) => {
        const head = `<span class="bold-ele">${text(time)}</span>&nbsp;&nbsp;<span class="bold-ele">${text(title)}</span>`
        return `<li class="list-point__item">${head}<p>${text(summary)}</p></li>`
      }),
  ],
  speechSummary: [
    '发言总结',
    (value) =>
      list(value, 'hori-list', ({ title, summary }) => {
        return `<li class="list-point__item"><p class="bold-ele">${text(title)}</p><p>${text(summary)}</p></li>`
      }),
  ],
  attention: [
    '重点关注',
    (value) =>
      list(value, 'vert-list', ({ keyword, summary }) => {
        return `<li class="list-point__item"><b>${text(keyword)}</b><span>${text(summary)}</span></li>`
      }),
  ],
  commission: [
    '会议待办',
    (value) => list(value, 'vert-list', ({ content }) => `<li class="list-point__item ui-task">${text(content)}</li>`),
  ],
}

/** A note's AI summary: the chosen parts in the order in which they are stored. */
export function summaryHtml(content: unknown): string {
  return Object.entries(fieldsOf(content))
    .map(([key, value]) => {
      const part = Object.hasOwn(PARTS, key) && value ? PARTS[key] : undefined
      return part ? `<div class="module-pane"><div class="title">${part[0]}</div>${part[1](value)}</div>` : ''
    })
    .join('')
}
