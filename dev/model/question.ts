/** What the development model makes of a question: a handful of patterns, Chinese first. */

export type Intent =
  | { readonly kind: 'agenda'; readonly days: Days }
  | { readonly kind: 'create'; readonly type: 'event' | 'task'; readonly title: string; readonly time?: string }
  | { readonly kind: 'search' | 'summarize' | 'write'; readonly topic: string }
  | { readonly kind: 'mistake'; readonly mistake: Mistake }
  | { readonly kind: 'run'; readonly command: string }
  | { readonly kind: 'save'; readonly path: string }
  | { readonly kind: 'fetch'; readonly address: string }
  | { readonly kind: 'ask' }
  | { readonly kind: 'other' }

/** What a model may get wrong, by the words that ask for it. */
const MISTAKES = {
  link: /坏链接/,
  change: /不调用工具/,
  repetition: /重复/,
  silence: /不说结果/,
  file: /文件/,
} as const
export type Mistake = keyof typeof MISTAKES

/** "YYYY-MM-DD", and the user's own word for them. */
export interface Days {
  readonly label: string
  readonly first: string
  readonly last: string
}

const DAY =
  /\d{1,2}月\d{1,2}[日号]|[这本下]个?(?:周|星期)(?:[一二三四五六天]|日(?!程))?|(?:周|星期)(?:[一二三四五六天]|日(?!程))|大后天|[昨今明后]天|[今明][早晚]|today|tomorrow/i
const CLOCK =
  /(上午|早上|中午|下午|晚上)?\s*(\d{1,2}|[一二两三四五六七八九十]{1,3})\s*(?:[点:：]钟?(半|\d{1,2}分?)?|(?=[ap]m\b))(?:\s*[ap]m\b)?/i
const DAYS_AHEAD: Readonly<Record<string, number>> = { 昨: -1, 明: 1, 后: 2, 大: 3 }
const POLITE = /请你?|麻烦|帮我|给我|替我|一下|[吗呢吧]|[，。？！、：,.?!]/g
const ABOUT_NOTES = /笔记|notes?\b/i
/** What a proposed question says about time, number and form of the notes. */
const NOT_A_TOPIC = /本周的?|\d+ 篇|^我?一段|录音|周报|的?要点$|各起.*$/g
const TOPIC_FILLER =
  /^[把将给]|搜索|查找|找找|找出|[找查搜]|总结|概括|摘要|归纳|起草|撰写|写(?!作)|一[篇份段个封]|有没有|哪些|我的|最近的?|关于|有关|提到|相关|根据|的?(?:笔记|文章|短文|内容)[里中]?|的$|\b(?:search|find|summari[sz]e|write|notes?|about|for|my|a|text)\b/gi
const CREATE = /(?:创建|新建|添加|加|建|安排|记)一?[个条场次]|创建|新建|添加|提醒我|\b(?:create|add)\b/i
/** "安排" is also what is on; with a time of day and no question it makes an event. */
const ARRANGE = /安排/
const ASKS = /什么|哪些|有没有|[吗？?]/
const CREATION_FILLER = /^在|的?(?:日程|待办|任务|event|to-?do)|\b(?:an?|at|on|for|called|named)\b/gi
const ENGLISH_DAYS: Readonly<Record<string, string>> = { today: '今天', tomorrow: '明天' }

export function intentOf(question: string, now: Date): Intent {
  if (question.startsWith('演示纠错')) {
    const [mistake] = Object.entries(MISTAKES).find(([, words]) => words.test(question)) ?? []
    if (mistake) return { kind: 'mistake', mistake: mistake as Mistake }
  }
  const action = actionOf(question)
  if (action) return action
  const isCreation = CREATE.test(question) || (ARRANGE.test(question) && !!clockOf(question) && !ASKS.test(question))
  if (isCreation && !question.includes('笔记')) return creation(question, now)
  const topic = topicOf(question)
  if (/写一?[篇份段个封]|起草|撰写|\bwrite\b/i.test(question)) return { kind: 'write', topic }
  const isAboutNotes = ABOUT_NOTES.test(question)
  if (!isAboutNotes && /日程|安排|待办|行程|有什么事|要做|schedule|agenda|today|tomorrow/i.test(question))
    return { kind: 'agenda', days: daysOf(question, now) }
  if (/总结|概括|摘要|归纳|summar/i.test(question)) return { kind: 'summarize', topic }
  if (isAboutNotes || /[搜找]|search|find/i.test(question)) return { kind: 'search', topic }
  return DAY.test(question) ? { kind: 'agenda', days: daysOf(question, now) } : { kind: 'other' }
}

/** What the user has to allow first, or to answer. */
function actionOf(question: string): Intent | undefined {
  const [, command] =
    /^(?:请|帮我)*(?:运行|执行|run)\s*(?:命令)?\s*[:：]?\s*`?([!-_a-~][^`，。]*)/i.exec(question) ?? []
  if (command) return { kind: 'run', command: command.trim() }
  const [, path] = /(?:存[到成为]|写[到入]|save to)\s*`?(\/[^\s`，。]+)/i.exec(question) ?? []
  if (path) return { kind: 'save', path }
  const [address] = /https?:\/\/[^\s，。]+/i.exec(question) ?? []
  if (address) return { kind: 'fetch', address }
  return /^(?:先)?问我|让我选/.test(question) ? { kind: 'ask' } : undefined
}

function creation(question: string, now: Date): Intent {
  const type = /待办|任务|to-?do/i.test(question) ? 'task' : 'event'
  const rest = question
    .replace(DAY, '')
    .replace(CLOCK, '')
    .replace(CREATE.test(question) ? CREATE : ARRANGE, '')
    .replace(POLITE, '')
  const title = quoted(question) ?? rest.replace(CREATION_FILLER, '').trim()
  const clock = clockOf(question)
  const time = clock || DAY.test(question) ? `${daysOf(question, now).first} ${clock}`.trim() : undefined
  return { kind: 'create', type, title, time }
}

const quoted = (question: string): string | undefined => /[「“《"](.+?)[」”》"]/.exec(question)?.[1]

const topicOf = (question: string): string =>
  quoted(question) ??
  (question.split(/[，,]/).find((clause) => ABOUT_NOTES.test(clause)) ?? question)
    .replace(POLITE, '')
    .replace(TOPIC_FILLER, '')
    .replace(NOT_A_TOPIC, '')
    .trim()

function daysOf(question: string, now: Date): Days {
  const word = DAY.exec(question)?.[0] ?? '今天'
  const label = ENGLISH_DAYS[word.toLowerCase()] ?? word
  const after = (count: number) => dayText(new Date(now.getFullYear(), now.getMonth(), now.getDate() + count))
  const one = (day: string) => ({ label, first: day, last: day })
  const [, month, date] = /(\d+)月(\d+)/.exec(label) ?? []
  if (month) {
    const inYear = (year: number) => dayText(new Date(year, Number(month) - 1, Number(date)))
    return one(inYear(now.getFullYear() + (inYear(now.getFullYear()) < after(-180) ? 1 : 0)))
  }
  if (!/周|星期/.test(label)) return one(after(DAYS_AHEAD[label.charAt(0)] ?? 0))
  const monday = (label.startsWith('下') ? 7 : 0) - ((now.getDay() + 6) % 7)
  const weekday = '一二三四五六日'.indexOf(label.slice(-1).replace('天', '日'))
  if (weekday < 0) return { label, first: after(monday), last: after(monday + 6) }
  const isPast = /^[周星]/.test(label) && monday + weekday < 0
  return one(after(monday + weekday + (isPast ? 7 : 0)))
}

/** "HH:mm", or the empty text. */
function clockOf(question: string): string {
  const [, period = '', hourText, minuteText = ''] = CLOCK.exec(question.replace(DAY, '')) ?? []
  if (!hourText) return ''
  const hour = numberOf(hourText)
  const isLate = hour < 12 && (/下午|晚|\d\s*pm\b/i.test(question) || (period === '中午' && hour < 3))
  return `${two(hour + (isLate ? 12 : 0))}:${two(minuteText === '半' ? 30 : Number.parseInt(minuteText) || 0)}`
}

function numberOf(text: string): number {
  if (/\d/.test(text)) return Number(text)
  const digit = (word = '') => (word ? '一二三四五六七八九'.indexOf(word.replace('两', '二')) + 1 : 0)
  const [tens, ones] = text.split('十')
  return ones === undefined ? digit(tens) : (digit(tens) || 1) * 10 + digit(ones)
}

const two = (value: number): string => String(value).padStart(2, '0')
const dayText = (day: Date): string => `${day.getFullYear()}-${two(day.getMonth() + 1)}-${two(day.getDate())}`
