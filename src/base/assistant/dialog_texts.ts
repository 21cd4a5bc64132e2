/** The texts of the dialogs in which the assistant asks for a permission, a skill or an answer. */
import type { AgentQuestion } from './chat_stream.ts'
import { OWN_PERMISSIONS } from './own_permissions.ts'
import { quoteWords } from './quote_words.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY, getSkillActivityDisplayName, shortText } from './opencode_chat_step_copy.ts'

type Options = AgentQuestion['options']

const MAX_NAME_LENGTH = 24
const MAX_PLAIN_MESSAGE_LENGTH = 80
const MAX_LISTED_OPTIONS = 5

const OWN_PERMISSION_TITLES: Readonly<Record<string, string>> = {
  [OWN_PERMISSIONS.delete]: '确认删除',
  [OWN_PERMISSIONS.upload]: '确认上传',
  [OWN_PERMISSIONS.memory]: '开启本地记忆？',
}

export const buildPermissionRequestTitle = (permission: string): string =>
  OWN_PERMISSION_TITLES[permission] ?? COPY.permissionTitle

export function buildPermissionRequestMessage(skillOrPermission: string): string {
  const name = shortText(skillOrPermission)
  return `请求执行权限${name && `[${name}]`}。确认后将仅允许本次执行。`
}

export function buildPermissionDialogMessage(message: string, skillOrPermission: string): string {
  const [text, name] = [shortText(message, 500), shortText(skillOrPermission)]
  if (isQuestionStyle(name) || name.length > MAX_NAME_LENGTH) return '请求执行权限。请在对话中确认后继续执行。'
  return isPlainMessage(text) ? text : buildPermissionRequestMessage(name)
}

/** What the agent says of its command. */
export const buildCommandPurposeLine = (purpose: string): string =>
  purpose && `溪溪要运行一条命令，它说明的用途是${quoteWords(purpose, '“”')}。`

/** Why a turn has ended that runs by itself, as on a timetable. */
export const buildNobodyThereMessage = (need: '同意' | '回答', message: string): string =>
  `这一步需要您${need}，而自动执行时没有人可以确认，已停止：${message}`

export function buildSkillUseConfirmMessage(skillNames: readonly string[]): string {
  const names = skillNames.map(getSkillActivityDisplayName).filter(Boolean)
  return `${names.length ? `技能「${names.join('」「')}」当前` : '当前技能'}设置为“询问”。确认后本次会话将允许执行该技能。`
}

export function buildQuestionRequestTitle(header: unknown): string {
  const text = shortText(header, 80)
  return text ? COPY.questionTitlePrefix + text : COPY.questionTitleFallback
}

export function buildQuestionRequestMessage(question: unknown, options: Options = []): string {
  const text = shortText(question, 1000) || COPY.questionMessageFallback
  const listed = optionTexts(options, 300).join('、')
  return listed ? `${text}\n\n${COPY.questionOptionPrefix}${listed}` : text
}

export function buildQuestionDialogMessage(message: unknown, questions: readonly AgentQuestion[]): string {
  const shown = questions
    .map((source) => ({
      source,
      header: shortText(source.header, 80),
      text: shortText(source.question, 180),
      options: optionTexts(source.options, 120).slice(0, MAX_LISTED_OPTIONS),
    }))
    .filter(({ header, text, options }) => header || text || options.length)
  const [first] = shown
  if (!first) {
    const text = shortText(message, 1000)
    return isPlainMessage(text) ? text : '检测到任务确认。请在对话中查看详情后再决定是否允许本次执行。'
  }
  const isConfirmation = first.text && first.options.length === 1 && !first.source.multiple && !first.source.custom
  if (shown.length === 1 && isConfirmation) return shortText(first.source.question, 220)
  const lines = shown.flatMap(({ header, text, options }, place) => [
    `- ${header || `问题 ${place + 1}`}`,
    ...(text ? [`  ${text}`] : []),
    ...(options.length
      ? [`  ${COPY.questionOptionPrefix}${options.join('、')}`, `  默认将选择：${shortText(options[0], 80)}。`]
      : []),
  ])
  const ending = shown.length > 1 ? ['你确认后会同时提交以上各项默认答案。'] : []
  return ['检测到任务确认，请先确认以下内容：', ...lines, ...ending].join('\n')
}

const optionTexts = (options: Options, descriptionLimit: number): string[] =>
  options.flatMap((option) => {
    const [label, description] = [shortText(option.label, 80), shortText(option.description, descriptionLimit)]
    return label ? [description ? `${label}（${description}）` : label] : []
  })

const isQuestionStyle = (text: string): boolean => /[？?]|^(?:是否|请问|能否|可否|确认|要不要|需不需要)/.test(text)

const isPlainMessage = (text: string): boolean =>
  text !== '' && !/[\r\n]/.test(text) && text.length <= MAX_PLAIN_MESSAGE_LENGTH && !isQuestionStyle(text)
