/** The text and the parts of a turn's prompt. */
import { readFile } from 'node:fs/promises'
import { basename, resolve } from 'node:path'
import type { FilePartInput, TextPartInput } from '@redizozeza-ai/sdk/v2/client'
import { OFFICE_MIME_TYPES } from '../../../../../base/assistant/attachment_types.ts'
import type { OrvelWorkspaceInfo } from '../../../../../base/assistant/assistant_turn_routes.ts'
import type { TaskScope } from '../../../../../base/assistant/chat_stream.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { trimText } from '../../common/text_utils.ts'
import { formatOrvelWorkspaceCurrentTimePoint } from '../../workspace/orvel_workspace.ts'
import { formatPromptAttachmentLine } from '../attachments/attachment_skill_parser.ts'
import {
  MAX_PROMPT_ATTACHMENTS,
  type PromptAttachment,
  UNKNOWN_MIME_TYPE,
  codeText,
  inferMimeType,
  isReferencePath,
} from '../attachments/chat_attachment.ts'
import { type ResolvedCommandPrompt, buildCommandPromptBlock } from '../commands/command_prompt.ts'
import {
  MAX_NOTE_CONTEXT_CHARS,
  MAX_PERSONALIZATION_CONTEXT_CHARS,
  MAX_USER_MESSAGE_CHARS,
  PROMPT_MARKERS as MARKERS,
} from './prompt_markers.ts'
import { buildAttachmentHandlingBlock, buildOrvelWorkspacePromptBlock, buildTurnFallbackBlock } from './prompt_rules.ts'

interface PromptInput {
  readonly userMessage: string
  readonly selectedModel?: string
  readonly requestedSkill?: string
  readonly forcedToolRule?: { readonly promptBlock: string }
  readonly commandPrompt?: ResolvedCommandPrompt
  readonly personalizationContext?: string
  readonly attachments?: readonly PromptAttachment[]
  /** The file with a question that is too long for the prompt. It does not count among the attachments. */
  readonly wholeQuestion?: PromptAttachment
  readonly orvelWorkspace?: OrvelWorkspaceInfo
  /** As `recentConversation` gives it. */
  readonly conversation?: string
  readonly noteContext?: unknown
  readonly noteMeta?: unknown
}

export function buildPrompt(input: PromptInput, taskScope: TaskScope): string {
  const { attachments = [], wholeQuestion, selectedModel } = input
  const records = [...attachments.slice(0, MAX_PROMPT_ATTACHMENTS), ...(wholeQuestion ? [wholeQuestion] : [])]
  const skill = trimText(input.requestedSkill, 800)
  const optional = [
    selectedModel &&
      `Current actual model id: ${selectedModel}\nIf the user asks which model is being used, answer according to this model id and do not reuse older model names from conversation history.`,
    `当前本地时间：${formatOrvelWorkspaceCurrentTimePoint()}`,
    buildCommandPromptBlock(input.commandPrompt),
    buildAttachmentHandlingBlock(records, wholeQuestion !== undefined),
    skill && buildRequiredSkillBlock(skill),
    trimText(input.forcedToolRule?.promptBlock, 3000),
    buildTurnFallbackBlock(skill, records.length > 0, taskScope),
    buildOrvelWorkspacePromptBlock(input.orvelWorkspace),
    section('Mentra 个性化设置：', trimText(input.personalizationContext, MAX_PERSONALIZATION_CONTEXT_CHARS)),
    section('近期对话上下文：', input.conversation ?? ''),
  ]
  const list = section(MARKERS.attachments, records.map(formatPromptAttachmentLine).join('\n') || '（无）')
  const opening =
    taskScope === 'general'
      ? ['你是应用内助手。', ...optional, list]
      : [
          '你是笔记应用内的助手。',
          '请优先基于提供的笔记上下文回答。',
          ...optional,
          buildNoteLine(input.noteMeta),
          list,
          section('笔记上下文：', trimText(input.noteContext, MAX_NOTE_CONTEXT_CHARS) || '（空）'),
        ]
  const question = `${MARKERS.question}\n${trimText(input.userMessage, MAX_USER_MESSAGE_CHARS).toWellFormed()}`
  return [...opening, question, `${MARKERS.closing}，请用中文回答。`].filter(Boolean).join('\n\n')
}

/** The text, then the files that travel inside the prompt. A plain file that cannot is left out. */
export async function buildOpencodeSdkPromptParts(
  { cwd }: { readonly cwd: string },
  text: string,
  attachments: readonly PromptAttachment[] = [],
): Promise<(TextPartInput | FilePartInput)[]> {
  const parts: (TextPartInput | FilePartInput)[] = [{ type: 'text', text }]
  for (const { path, name, type, mimeType, localPathOnly, forcePromptFilePart } of attachments) {
    if (!path || isReferencePath(path) || (localPathOnly && !forcePromptFilePart)) continue
    const declared = mimeType?.toLowerCase() || inferMimeType(path)
    const mime = Object.values(OFFICE_MIME_TYPES).includes(declared) ? 'text/plain' : declared
    const filename = name || basename(path)
    try {
      if (!/^(?:image\/|text\/|application\/pdf$)/.test(mime) && inferMimeType(filename) === UNKNOWN_MIME_TYPE)
        throw new Error(`暂不支持的附件类型：${filename}`)
      const bytes = await readFile(resolve(cwd, path))
      parts.push({ type: 'file', mime, filename, url: `data:${mime};base64,${bytes.toString('base64')}` })
    } catch (error) {
      assistantLogger.warn('[opencode-chat] 构建文件 part 失败', { path, mime, error })
      if (type === 'note' || type === 'folder')
        throw new Error('笔记 txt 附件挂载失败，请重试或减少引用数量', { cause: error })
    }
  }
  return parts
}

const section = (heading: string, text: string): string => text && `${heading}\n${text}`

const buildRequiredSkillBlock = (skill: string): string =>
  [
    MARKERS.requiredSkill,
    skill,
    `${MARKERS.requiredSkillEnd}，必须始终为当前请求调用该技能。`,
    '尽量减少工具调用，优先直接执行该技能的工作流。',
    '不要停留在读取技能文件；请运行必要的最小技能动作，并返回具体结果内容。',
  ].join('\n')

function buildNoteLine(noteMeta: unknown): string {
  const { noteId, noteName, noteType } = fieldsOf(noteMeta)
  const shown = (value: unknown, limit: number) => codeText(value, limit) || '-'
  return `当前笔记：id=${shown(noteId, 120)}, name=${shown(noteName, 120)}, type=${shown(noteType, 60)}`
}
