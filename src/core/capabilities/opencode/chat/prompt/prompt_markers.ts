import { splitSkillNames } from '../../../../../base/assistant/skill_names.ts'

/** Stored prompts are read back by these words, so they never change. */
export const PROMPT_MARKERS = {
  requiredSkill: '必需技能：',
  requiredSkillEnd: '在给出最终答案前',
  attachments: '附件：',
  question: '用户问题：',
  closing: '如果用户使用中文',
} as const

/** The attachment that holds a question longer than `MAX_USER_MESSAGE_CHARS`. */
export const WHOLE_QUESTION_NAME = '用户问题全文'

export const MAX_USER_MESSAGE_CHARS = 1200
export const MAX_NOTE_CONTEXT_CHARS = 2600
export const MAX_PERSONALIZATION_CONTEXT_CHARS = 1800
export const ATTACHMENT_ONLY_FALLBACK_MESSAGE = '请先查看我发送的附件，并基于附件内容回复。'

const REQUIRED_SKILLS =
  /(?:必需技能|Required skill)\s*[:：]\s*([^]*?)(?:\n(?:在给出最终答案前|Always invoke this skill|(?:附件|Attachments)\s*[:：])|$(?![^]))/i

/** The skills that a stored prompt requires. */
export function requestedSkillsOfPrompt(prompt: string): string[] {
  return splitSkillNames(REQUIRED_SKILLS.exec(prompt)?.[1] ?? '')
}

/** Earlier versions wrote English prompts. */
const QUESTION_LABEL = /\n(?:用户问题|User question)\s*[:：][^\S\n]*\n/gi
const CLOSING = /\n(?:如果用户使用中文|If the user writes in Chinese)/gi

/** The user's words in a stored prompt; any other text as it is. A note above them may hold the label too. */
export function questionOfPrompt(prompt: string): string {
  const label = [...prompt.matchAll(QUESTION_LABEL)].at(-1)
  const start = label ? label.index + label[0].length : Infinity
  const end = [...prompt.matchAll(CLOSING)].at(-1)?.index ?? -1
  return end >= start ? prompt.slice(start, end) : prompt
}
