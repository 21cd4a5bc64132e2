/** Names and sorts the notes that the assistant writes. */
import { STRIVO_COMPOSE_SKILL_NAME } from '../runtime/primary_agent_prompt.ts'
import type { NoteItemType } from './compose_note_item.ts'

const MINUTES = /会议纪要|会议记录|会议总结|会后纪要|meeting\s*minutes|minutes\s+of\s+meeting/i
const REPORT = /日报|日总结|周报|周总结|月报|月总结|工作汇报|(?:daily|weekly|monthly)\s*report/i

const INTERNAL_WORDS = new RegExp(
  String.raw`\b${STRIVO_COMPOSE_SKILL_NAME}\b|(?:本地\s*)?skill|技能名?|内部技能|内部路由`,
  'gi',
)
const SEPARATORS = /^[\s:：,，\-—_]+|[\s:：,，\-—_]+$/g
const DEFAULT_TITLE = 'Mentra 笔记'
const DEFAULT_TITLES: Readonly<Record<NoteItemType, string>> = {
  'meeting-minutes': '会议纪要',
  'daily-report': '工作汇报',
  writer: DEFAULT_TITLE,
}

const STATED_TOPIC = /以\s*([^，。！？!?]+?)\s*为(?:主题|题目?)/
const LED_TOPIC = /(?:关于|围绕|有关)\s*([^，。！？!?]+)/
const REQUEST =
  /^(?:我想|想要|想|需要|希望|帮我|请|麻烦|给我|替我|帮忙|来)?\s*(?:写|生成|整理|总结|创建|新建|起草|润色|改写|输出|撰写|做|来)?(?:一个|一篇|一首|一份)?/
const TOPIC_LEAD = /^(?:关于|围绕|有关|主题是|标题是|题目是|内容是)\s*/
const TOPIC_END = /的?(?:内容|正文|文章|文稿|笔记|文档|草稿|作文|散文|小诗|诗歌)$/

export function resolveComposeNoteType(text: string): NoteItemType {
  if (MINUTES.test(text)) return 'meeting-minutes'
  return REPORT.test(text) ? 'daily-report' : 'writer'
}

export const cleanComposeNoteTitle = (title: string): string => withoutInternalWords(title) || DEFAULT_TITLE

/** From the user's request, for a note that names itself nowhere. */
export function resolveComposeNoteTitle(request: string, type: NoteItemType): string {
  const text = withoutInternalWords(request)
  const topic = STATED_TOPIC.exec(text)?.[1] ?? LED_TOPIC.exec(text)?.[1] ?? text.replace(REQUEST, '')
  const title = withoutInternalWords(topic).replace(TOPIC_LEAD, '').replace(TOPIC_END, '').replace(SEPARATORS, '')
  return title || DEFAULT_TITLES[type]
}

/** The title of a heading line; empty for any other line. */
export function headingTitleOf(line: string): string {
  const text = /^ {0,3}#{1,6}\s+(\S.*)$/.exec(line)?.[1] ?? ''
  const title = text.replace(/(?:^|[ \t])#+\s*$/, '').replace(/\*\*|`/g, '')
  return title.trim() && cleanComposeNoteTitle(title)
}

/** Lines of code are no headings. */
export function findFirstHeading(text: string): { readonly title: string; readonly offset: number } | undefined {
  let offset = 0
  let isCode = false
  for (const line of text.split('\n')) {
    if (isCodeFence(line)) isCode = !isCode
    const title = isCode ? '' : headingTitleOf(line)
    if (title) return { title, offset }
    offset += line.length + 1
  }
  return undefined
}

export const isCodeFence = (line: string): boolean => /^\s*(?:```|~~~)/.test(line)

const withoutInternalWords = (text: string): string =>
  text.replace(INTERNAL_WORDS, ' ').replace(/\s+/g, ' ').replace(SEPARATORS, '')
