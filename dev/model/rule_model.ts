/**
 * The development model: rules in place of a language model, but with real tool calls, so that the assistant can be
 * tried on the sample data. It keeps no state: each call replays its plan over the tool results in the request.
 */
import { MISTAKE_PLANS } from './mistakes.ts'
import { act, isAction, readMaterial } from './asking_plans.ts'
import { type Days, type Intent, intentOf } from './question.ts'
import { type ChatRequest, type ScriptStep, findQuestion, picturesOf, textOf } from './scripted_model.ts'

const INTRODUCTION =
  '> 我是开发用模型，只按几条固定规则调用工具。要换成真正的模型，请在「设置-模型」中添加模型供应商。\n\n'
const HELP = [
  '我能处理这几类问题：',
  '',
  '- 查日程：明天有什么安排？',
  '- 找笔记：搜索关于廊桥的笔记',
  '- 做总结：总结最近的笔记',
  '- 写文章：写一篇关于廊桥的短文',
  '- 建日程或待办：明天下午三点安排一个选题会',
  '- 答错再改正：演示纠错：坏链接（或 不调用工具就说创建了日程、重复上一条、不说结果、不存在的文件）',
  '- 读材料：附上笔记、文件夹、图片，或 Word、Excel、PowerPoint、PDF 文件，或写出文件的完整路径',
  '- 先问你再动手：运行 ls -la，把这句话存到某个文件（写出完整路径），看看 https://example.com，先问我',
].join('\n')
const WRITING_PACE_MS = 15
const NOTES_LISTED = 8
const NOTES_READ = 3
const SENTENCES_PER_NOTE = 3

/** The members of the tools' records that the rules read. */
export interface Item {
  readonly id: string
  readonly type?: string
  /** Folders have only this. */
  readonly name?: string
  readonly displayTitle?: string
  readonly content?: string
  readonly matchSnippet?: string
  readonly isEncrypted?: boolean
  readonly startTimeText?: string
  readonly expireTimeText?: string
  readonly occursOn?: readonly string[]
  readonly doneFlag?: number
}
type ToolData = Item &
  Partial<Record<'items' | 'events' | 'tasks', Item[]>> & {
    readonly replyText?: string
    /** Of the agent's own tools, which answer in plain text. */
    readonly output?: string
  }

/** Yields tool calls, is given their data, and returns a value. */
export type Plan<Result = string> = Generator<ScriptStep, Result, ToolData>

export function nextRuleStep({ messages }: ChatRequest, now = new Date()): ScriptStep {
  const { place, corrections } = findQuestion(messages)
  const prompt = textOf(messages[place] ?? { role: 'user' })
  const pictures = messages.slice(place).flatMap(picturesOf)
  const earlier = messages.slice(0, place).findLast(({ role }) => role === 'assistant')
  const intent = intentOf(questionOf(prompt), now)
  const isWriting = intent.kind === 'write'
  const introduction = earlier || isWriting || intent.kind === 'mistake' ? '' : INTRODUCTION
  const answer = (text: string): ScriptStep => ({
    say: introduction + text,
    ...(isWriting && { pace: WRITING_PACE_MS }),
  })
  const folder = /^- 输出目录：(.*)$/m.exec(prompt)?.[1] ?? ''
  const plan =
    intent.kind === 'mistake'
      ? MISTAKE_PLANS[intent.mistake]({ corrections, folder, earlier: earlier ? textOf(earlier) : '' })
      : (readMaterial(prompt, isAction(intent) ? '' : questionOf(prompt), pictures) ?? planFor(intent, now))
  let step = plan.next()
  for (const message of messages.slice(place).filter(({ role }) => role === 'tool')) {
    const { code, msg, data } = resultOf(textOf(message), step.done ? '' : step.value.tool)
    if (code !== 200) return answer(`没能完成：${msg}`)
    if (!step.done) step = plan.next(data)
  }
  return step.done ? answer(step.value) : step.value
}

/** The program puts instructions and context around the user's words. */
const questionOf = (prompt: string): string =>
  (prompt.split(/^用户问题：$/m).at(-1) ?? '')
    .replace(/^如果用户使用中文[^]*/m, '')
    .replace(/^\s*\/\S+/, '')
    .trim()

function resultOf(output: string, tool = ''): { code: number; msg: string; data: ToolData } {
  if (!tool.startsWith('strivo_')) return { code: 200, msg: '', data: { id: '', output } }
  try {
    return JSON.parse(output)
  } catch {
    return { code: 500, msg: output, data: { id: '' } }
  }
}

function* planFor(intent: Exclude<Intent, { kind: 'mistake' }>, now: Date): Plan {
  if (intent.kind === 'other') return HELP
  if (intent.kind === 'agenda') return yield* agenda(intent.days)
  if (intent.kind === 'create') return yield* create(intent)
  if (isAction(intent)) return yield* act(intent)
  const { kind, topic } = intent
  const notes = yield* findNotes(topic)
  if (!notes.length) return `没有找到${topic && `关于「${topic}」的`}笔记。换一个更短的关键词试试。`
  if (kind === 'search') return listOf(topic, notes)
  const read = yield* readNotes(notes)
  if (!read.length) return `这些笔记没有可读的正文。\n\n${listOf(topic, notes)}`
  if (kind === 'summarize') return summaryOf(read)
  yield { tool: 'skill', args: { name: 'strivo-compose' } }
  return articleOf(topic || '近期笔记', read, now)
}

function* agenda({ label, first, last }: Days): Plan {
  const think = `先查 ${first} 起的日程和待办。`
  const { events = [], tasks = [] } = yield {
    think,
    tool: 'strivo_schedule_overview',
    args: { startDay: first, endDay: last },
  }
  const when = (text: string) => (first === last ? text.slice(11) || '全天' : text.slice(5))
  const starts = events.flatMap(({ displayTitle, startTimeText = '', occursOn = [startTimeText] }) =>
    occursOn.map((start) => ({ start, displayTitle })),
  )
  const eventLines = starts
    .toSorted((a, b) => a.start.localeCompare(b.start))
    .map(({ start, displayTitle }) => `- ${when(start)} ${displayTitle}`)
  const taskLines = tasks
    .filter(({ doneFlag, expireTimeText = '' }) => doneFlag !== 1 && expireTimeText.slice(0, 10) <= last)
    .map(({ displayTitle, expireTimeText = '' }) => `- ${displayTitle}（${expireTimeText.slice(5)} 到期）`)
  const opening = eventLines.length ? `${label}有 ${eventLines.length} 项日程：` : `${label}没有日程。`
  const sections = [opening, eventLines.join('\n'), taskLines.length ? '未完成的待办：' : '', taskLines.join('\n')]
  return sections.filter(Boolean).join('\n\n')
}

function* create({ type, title, time }: Extract<Intent, { kind: 'create' }>): Plan {
  if (!title || (type === 'event' && !time)) return '请把名称和时间一起告诉我，例如：明天下午三点安排一个选题会。'
  const args = { type, title, [type === 'event' ? 'startTime' : 'expireTime']: time }
  return (yield { tool: 'strivo_schedule_create', args }).replyText ?? ''
}

function* findNotes(keyword: string): Plan<Item[]> {
  const { items = [] } = yield keyword
    ? { think: `在笔记里搜索「${keyword}」。`, tool: 'strivo_note_search', args: { keyword } }
    : { think: '看看最近的笔记。', tool: 'strivo_note_file_list' }
  return items.filter(({ type }) => type !== 'folder')
}

interface ReadNote {
  readonly link: string
  readonly sentences: readonly string[]
}

function* readNotes(notes: readonly Item[]): Plan<ReadNote[]> {
  const read: ReadNote[] = []
  for (const { id } of notes.filter(({ isEncrypted }) => !isEncrypted).slice(0, NOTES_LISTED)) {
    const { displayTitle: link = '', content = '' } = yield { tool: 'strivo_note_read', args: { id } }
    const sentences = sentencesOf(content).slice(0, SENTENCES_PER_NOTE)
    if (sentences.length) read.push({ link, sentences })
    if (read.length === NOTES_READ) break
  }
  return read
}

/** Whole sentences if there are any, else the lines of a list or a mind map. */
function sentencesOf(content: string): string[] {
  const pieces = content
    .split(/\n|(?<=[。！？]”?)(?!”)/)
    .map((piece) => piece.replace(/!\[.*?\]\(.*?\)|^\s*(?:[-*>#]+|\d+\.)\s|[*`|]/g, '').trim())
    .filter((piece) => /\p{L}{2}/u.test(piece))
  const whole = pieces.filter((piece) => /[。！？]”?$/.test(piece))
  return whole.length ? whole : pieces.map((piece) => `${piece}。`)
}

function listOf(topic: string, notes: readonly Item[]): string {
  const lines = notes.slice(0, NOTES_LISTED).map(({ displayTitle, matchSnippet = '' }) => {
    const snippet = matchSnippet.replace(/\s+/g, ' ').trim()
    return `- ${displayTitle}${snippet && !displayTitle?.includes(snippet) ? `：${snippet}` : ''}`
  })
  return `${topic ? `找到 ${notes.length} 篇关于「${topic}」的笔记` : '最近的笔记'}：\n\n${lines.join('\n')}`
}

const summaryOf = (read: readonly ReadNote[]): string =>
  [
    `我读了 ${read.length} 篇笔记，要点如下：`,
    ...read.flatMap(({ link, sentences }) => [link, sentences.map((sentence) => `- ${sentence}`).join('\n')]),
  ].join('\n\n')

/** Plain Markdown under a heading, as the skill wants it. */
function articleOf(topic: string, read: readonly ReadNote[], now: Date): string {
  const chapters = read.map(({ link, sentences }) => `## ${nameOf(link)}\n\n${sentences.join('')}`)
  const sources = read.map(({ link }) => `- ${link}`).join('\n')
  return [`# ${topic}`, `${now.getMonth() + 1}月${now.getDate()}日`, ...chapters, `## 取材\n\n${sources}`].join('\n\n')
}

const nameOf = (link: string): string => /\[(.*)\]\(/.exec(link)?.[1] ?? link
