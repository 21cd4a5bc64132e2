/** The notes that a search of the note memory has hit: as a section of a prompt, and as links below a reply. */
import { fieldsOf } from '../is_record.ts'
import { safeEncodeURIComponent } from './string_utils.ts'

const MAX_REFERENCE_MEMORY_TEXT_LENGTH = 12_000
const MAX_REFERENCE_MEMORY_ITEM_COUNT = 12
const TRIGGER_MESSAGE = /^(?:搜|搜索|查|检索)一下[。.!！\s]*$/

/** The text of a message that may start the search. */
export const getMentraReferenceMemoryMessage = ({ content }: { content?: unknown }): string =>
  typeof content === 'string' ? content.trim() : ''

/** Whether a message is of the type that starts the search. */
export const shouldSearchMentraReferenceMemory = ({ type }: { type?: unknown }): boolean => memoryText(type) === '1'

/** The empty text when the search has found nothing. */
export function buildMentraReferenceMemoryPrompt(userMessage: string, hint: string, result: unknown): string {
  const { systemPrompt, system_prompt, memoryContext, text } = fieldsOf(result)
  const items = itemsOf(result, MAX_REFERENCE_MEMORY_ITEM_COUNT).map(({ id, name, summary }, place) => {
    const identity = [id && `笔记id: ${id}`, name && `笔记名称: ${name}`].filter(Boolean).join('；')
    return `${place + 1}. ${identity || '笔记信息未返回'}${summary && `\n内容: ${summary}`}`
  })
  const sections = Object.entries({
    记忆提示: memoryText(hint) || memoryText(systemPrompt) || memoryText(system_prompt),
    记忆上下文: memoryText(memoryContext),
    接口文本: memoryText(text),
    命中的笔记条目: items.join('\n'),
  }).flatMap(([heading, content]) => (content ? `${heading}:\n${content}` : []))
  if (!sections.length) return ''
  const message = userMessage.trim()
  return [
    '【Mentra 引用笔记记忆】',
    TRIGGER_MESSAGE.test(message)
      ? `本轮用户消息“${message}”只是触发笔记记忆查询的指令，不是回答主题；回答时必须忽略这句话本身。`
      : '本轮已命中笔记记忆内容，用户原始消息只用于触发本次引用查询；回答主题以命中的记忆内容为准。',
    '只要本段存在命中的记忆内容，就禁止脱离这些内容自由发挥；请基于当前记忆内容进行规整、总结和必要的合理拓展。',
    '旧的聊天历史只能作为弱参考；如果旧历史与当前记忆内容冲突，以当前记忆内容为准。',
    ...sections,
  ].join('\n')
}

export function buildMentraReferenceMemoryLinkBlock(result: unknown): string {
  const lines = new Map<string, string>()
  for (const { id, name } of itemsOf(result, Infinity)) {
    const title = (name || `笔记-${id}`).replace(/[\\[\]]/g, '\\$&')
    if (id && !lines.has(id)) lines.set(id, `- 📝[${title}](strivo://note/${safeEncodeURIComponent(id)})`)
  }
  return lines.size ? ['引用笔记：', ...lines.values()].join('\n') : ''
}

/** The block without the notes that the reply links itself; the empty text when it links them all. */
export function filterMentraReferenceMemoryLinkBlock(reply: string, block: string): string {
  const linked = linkedNoteIds(reply)
  if (!linked.length) return block.trim()
  const kept = block
    .split('\n')
    .filter((line) => !linked.includes(linkedNoteIds(line)[0] ?? ''))
    .join('\n')
  return linkedNoteIds(kept).length ? kept.trim() : ''
}

const linkedNoteIds = (text: string): string[] =>
  [...text.matchAll(/strivo:\/\/note\/([^\s)\]]+)/g)].map(([, id = '']) => {
    try {
      return decodeURIComponent(id)
    } catch {
      return id // it was not encoded
    }
  })

function itemsOf(result: unknown, count: number) {
  const { items } = fieldsOf(result)
  return (Array.isArray(items) ? items.slice(0, count).map(fieldsOf) : [])
    .map((item) => ({
      id: memoryText(item.sourceId),
      name: memoryText(item.sourceName),
      summary: memoryText(item.summary, 3000),
    }))
    .filter(({ id, name, summary }) => id || name || summary)
}

function memoryText(value: unknown, limit = MAX_REFERENCE_MEMORY_TEXT_LENGTH): string {
  if (typeof value === 'number' && Number.isFinite(value)) return String(value)
  return typeof value === 'string' ? value.trim().slice(0, limit) : ''
}
