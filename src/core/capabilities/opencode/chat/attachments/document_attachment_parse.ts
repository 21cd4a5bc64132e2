/** Turns an attached document into text, for a staging with parsing on. A chat's documents are read by the agent. */
import { basename, extname } from 'node:path'
import { errorMessage } from '../../../../../base/error_message.ts'
import { trimText } from '../../common/text_utils.ts'
import type { PromptAttachment } from './chat_attachment.ts'
import {
  type DocumentSkill,
  type PythonRunners,
  ensureDocumentAttachmentSkillRuntime,
  extractDocumentAttachmentWithSkillRuntime,
} from './document_attachment_runtime.ts'

/** The first row that fits by extension or by MIME type wins. */
const DOCUMENT_SKILLS: readonly [DocumentSkill, RegExp, RegExp][] = [
  ['docx', /^docx?$/, /wordprocessingml|application\/msword/i],
  ['xlsx', /^xlsx?$/, /spreadsheetml|application\/vnd\.ms-excel/i],
  ['pptx', /^pptx?$/, /presentationml|powerpoint/i],
  ['pdf', /^pdf$/, /application\/pdf/i],
]
const MAX_EXTRACTION_MS = 60_000

interface ParseOptions extends PythonRunners {
  readonly perAttachmentCharLimit: number
  readonly timeoutMs: number
  readonly onToolActivity?: (text: string) => void
}

/** Never fails: how it went stands in the record's parse fields. What is no document comes back as it is. */
export async function runDocumentAttachmentSkillExtraction(
  attachment: PromptAttachment,
  options: ParseOptions,
): Promise<PromptAttachment> {
  const { path = '', mimeType = '' } = attachment
  const label = attachment.name || basename(path)
  const extension = extname(label).slice(1).toLowerCase()
  const [skill] = DOCUMENT_SKILLS.find(([, ending, mime]) => ending.test(extension) || mime.test(mimeType)) ?? []
  if (!skill) return attachment
  const say = (text: string) => options.onToolActivity?.(`附件《${label}》${text}`)
  const parse = { parseAttempted: true, parseSource: `skill:${skill}`, parseSkillName: skill }
  const record = { ...attachment, ...parse, detectedType: extension || skill }
  try {
    const whole = normalizeExtractedText(await withTimeout(extract(skill, path, options, say), options.timeoutMs))
    const extractedText = trimText(whole, options.perAttachmentCharLimit)
    say('解析完成')
    const text = { extractedText, size: Buffer.byteLength(extractedText), mimeType: 'text/plain' }
    if (extractedText === whole) return { ...record, ...text, parseStatus: 'success' }
    return { ...record, ...text, parseStatus: 'partial', parseTruncated: true }
  } catch (error) {
    const parseError = trimText(errorMessage(error), 240) || 'skill execution failed'
    const isTimeout = parseError.startsWith('timeout after ')
    say(`${isTimeout ? '解析超时' : '解析失败'}，继续处理请求`)
    return { ...record, parseStatus: isTimeout ? 'timeout' : 'failed', parseError }
  }
}

async function extract(skillName: DocumentSkill, filePath: string, options: ParseOptions, say: (text: string) => void) {
  const check = await ensureDocumentAttachmentSkillRuntime(skillName, options)
  if (!check.ok) {
    say(`解析环境不可用：${trimText(check.error, 120)}`)
    throw new Error(check.error)
  }
  options.onToolActivity?.(`已确认技能「${skillName}」运行环境可用`)
  say('开始本地解析')
  const limits = {
    maxChars: 4 * options.perAttachmentCharLimit,
    timeoutMs: Math.min(options.timeoutMs, MAX_EXTRACTION_MS),
  }
  const { ok, text, error } = await extractDocumentAttachmentWithSkillRuntime(
    { skillName, filePath, ...limits },
    options,
  )
  if (!ok) throw new Error(error)
  return text
}

const normalizeExtractedText = (text: string): string =>
  text
    .replace(/\n{3,}/g, '\n\n')
    .replace(/[ \t]*\n[ \t]*/g, '\n')
    .trim()

function withTimeout<T>(work: Promise<T>, ms: number): Promise<T> {
  const { promise, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(() => reject(new Error(`timeout after ${ms}ms`)), ms)
  return Promise.race([work, promise]).finally(() => clearTimeout(timer))
}
