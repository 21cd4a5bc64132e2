/** The user's own words: out of a stored prompt, and as the model reads them. */

const IN_CHINESE = 'If the user writes in Chinese|如果用户使用中文'
const WITH_ATTACHMENTS = `${IN_CHINESE}|Attachments|附件`
const QUESTION_PATTERNS = [
  ['User question|用户问题', IN_CHINESE],
  ['Original user request|原始用户请求', WITH_ATTACHMENTS],
  ['User message|WeChat message|用户消息|微信消息', WITH_ATTACHMENTS],
  ['User input|User query|用户输入|用户提问|微信用户消息', `${WITH_ATTACHMENTS}|角色定位|最终回复契约`],
].map(([labels, stops]) => new RegExp(`(?:${labels})[:：]\\s*(.*?)(\\n\\s*(?:${stops})|$)`, 'is'))

const INSTRUCTIONS = [
  '你是应用内助手',
  '最终回复契约',
  '附件处理策略',
  '技能选择策略',
  '角色定位',
  '当前本地时间',
  'Use the same Mentra PC conversation behavior',
]
const PROMPT_MARKERS = [...INSTRUCTIONS, 'Workspace', '用户问题']
const LABELLED_LINE =
  /(?:用户(?:消息|输入|提问|问题)|微信消息|User\s*(?:message|input|question|query)|WeChat\s*message)\s*[:：]\s*(.+)/i
const PROMPT_LINE = new RegExp(`${[...INSTRUCTIONS, WITH_ATTACHMENTS].join('|')}|^[#>*-]|[{}[\\]]`, 'i')

/** Other clients store a whole prompt as the user's message. A label alone may be the user's own, and cuts nothing. */
export function resolveDisplayUserText(content: string): string {
  const text = content.trim()
  const isPrompt = PROMPT_MARKERS.filter((marker) => text.includes(marker)).length >= 2
  for (const pattern of QUESTION_PATTERNS) {
    const [, question = '', stop] = pattern.exec(text) ?? []
    if (question.trim() && (stop || isPrompt)) return question.trim()
  }
  if (!isPrompt) return text
  const lines = text.split('\n').flatMap((line) => line.trim() || [])
  const labelled = lines.map((line) => LABELLED_LINE.exec(line)?.[1]).findLast(Boolean)
  return labelled ?? lines.findLast((line) => line.length <= 160 && !PROMPT_LINE.test(line)) ?? text
}

const SKILL_TOKEN = /\u2063([^\n\u2063]*)\u2063|【skill:([^】]*)】/g

export function normalizeUserTextForModel(text: string): string {
  const skillName = (body: string) => (body.split('\u2062')[0] ?? '').trim().replace(/^\/+/, '')
  return text
    .replace(SKILL_TOKEN, (_token, hidden?: string, bracketed?: string) => ` ${skillName(hidden ?? bracketed ?? '')} `)
    .replaceAll('\u2063', '')
    .trim()
}
