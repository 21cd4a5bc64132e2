/** Whether a reply only says that the agent is at work, as some models end their turn. */
import { isOpencodeProgressText } from '../../../../../base/assistant/opencode_chat_step_activity.ts'
import { buildCompletedSkillHandlingSummary } from '../../../../../base/assistant/step_lines.ts'

const PROMISE =
  /^(?:好的?[，,。！!\s]*)?(?:我先|先帮你|我?马上|请?稍等|我?正在|我?准备)[^。]{0,30}?(?:读取|查看|处理|解析|分析)[^。的完好了]{0,12}(?:附件|文件|内容|docx|pdf|xlsx|pptx)[^。]{0,12}[。.…！!]?$/i
const ANNOUNCEMENT = /^(?:我?马上|稍后|一会儿|请稍等)[^。]{0,30}(?:给你|回复|整理|输出|文案)[^。]{0,8}[。.…！!]?$/

interface Work {
  readonly hasAttachments: boolean
  readonly hasUsedSkill: boolean
  /** The step lines that were sent. */
  readonly toolActivities: readonly string[]
}

export function isSkillProgressOnlyText(
  reply: string,
  { hasAttachments, hasUsedSkill, toolActivities }: Work,
): boolean {
  const text = reply
    .replaceAll('\r\n', '\n')
    .replace(/[ \t]+/g, ' ')
    .trim()
  if (!text) return true
  const lines = text.split('\n').filter((line) => line.trim())
  const isPromised = lines.every((line) => PROMISE.test(line.trim()) || ANNOUNCEMENT.test(line.trim()))
  if (hasAttachments && text.length <= 360 && isPromised) return true
  if (!hasUsedSkill) return false
  const summary = buildCompletedSkillHandlingSummary(toolActivities.slice(-3))
  if (summary && `${text}\n`.startsWith(`${summary}\n`)) return true
  const progress = lines.filter((line) => isStepLine(line) || toolActivities.some((step) => line.includes(step)))
  return progress.length === lines.length || (text.length <= 260 && progress.length >= Math.max(2, lines.length - 1))
}

/** English words alone, such as "tool" or "running", do not make an answer a step line. */
const isStepLine = (line: string): boolean => isOpencodeProgressText(line.replace(/[a-z]+/gi, ''))
