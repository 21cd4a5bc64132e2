/** Takes out of a reply what is meant for the agent or cannot be opened, and adds what the reply forgot to tell. */
import { changeAroundCode } from './code_spans.ts'
import { extractUserFacingResultFromToolOutputs, isReadContent, isToolFailure } from './tool_results.ts'

const TECHNICAL = String.raw`/open-model|[a-z]:\\|\\src\\|/src/|\w+\.(?:ts|py)\b|\bendpoint\b|\brouter\b|\bcontroller\b|接口(?!人)|\bpath\b`
const TECHNICAL_WORD = new RegExp(TECHNICAL, 'i')
const ROUTING_LINE = /^(?:\s{0,3}|\s*[-*]\s*)(?:命中路径|路径|接口|调用接口|endpoint|path|脚本|源码)\s*[:：].*$/i
const BARE_PATH = /^\s*(?:[-*]\s*)?`?(?:[a-z]:\\|\/)[^`]*`?\s*$/i
/** Not the target of a link, nor the arguments of a call. */
const ASIDE = /[^\S\n]*(?<![\w\]）)])[(（]([^()（）\n]*)[)）]/g

const UNSUPPORTED = String.raw`(?:strivo:\/\/(?!(?:note|schedule|thing)\/[^\s)])|folder:\/\/)`
const UNSUPPORTED_LINK = new RegExp(String.raw`(?:([📁📂📚📄📎])\s*)?\[([^\]\n]*)\]\(${UNSUPPORTED}[^)\n]*\)`, 'giu')
const BARE_UNSUPPORTED = new RegExp(String.raw`[^\S\n]*${UNSUPPORTED}[^\s)）\]}，。；,;]*`, 'gi')

/** The path or address of a file in a link. It may hold blanks and pairs of brackets. */
const LINKED_FILE = /(?<=\]\()<?((?:file:\/\/\/|\/|[a-z]:[\\/])[^()<>"\n]*(?:\([^()<>"\n]*\)[^()<>"\n]*)*)>?(?=\))/gi
const UNFIT_FOR_ADDRESS = /\s|%(?![\da-f]{2})/gi

const SUMMARY =
  /以上就是|已为你|已帮你|我已经|已完成|处理好了|整理好了|完整清单|可以直接|点击标题|查看对应|如需|随时告诉/
const DETAILED = /\n\s*(?:[-*]|\d+[.、])|\]\(|(?:strivo|file):\/\//
const FILE_NOTICE = /^file:\/\/|已生成(?:文档|文件|表格|PDF|图片|演示文稿)/m

/** Internal paths, routes and scripts, which answers tend to quote after a skill was used. Code stays as it is. */
export function sanitizeSkillFacingReply(reply: string, hasUsedSkill: boolean): string {
  const text = reply.trim()
  if (!hasUsedSkill || !(TECHNICAL_WORD.test(text) || /命中路径|路径|脚本|源码/.test(text))) return text
  return withoutRoutingLines(changeAroundCode(text, withoutAsides)).trim() || text
}

const withoutAsides = (text: string): string =>
  text.replace(ASIDE, (aside, content: string) => (TECHNICAL_WORD.test(content) ? '' : aside))

function withoutRoutingLines(text: string): string {
  let isCode = false
  const kept = text.split('\n').filter((line) => {
    const isFence = /^\s*(?:```|~~~)/.test(line)
    if (isFence) isCode = !isCode
    return isFence || isCode || !(ROUTING_LINE.test(line) || (BARE_PATH.test(line) && TECHNICAL_WORD.test(line)))
  })
  return kept.join('\n')
}

/** Only notes, schedules and to-dos can be opened by a link; any other keeps its name. */
export const sanitizeUnsupportedStrivoLinks = (reply: string): string =>
  reply.replace(UNSUPPORTED_LINK, '$1$2').replace(BARE_UNSUPPORTED, '').trim()

/** Pages and checks take a link only up to its first blank. */
const writeOutFileLinks = (reply: string): string =>
  changeAroundCode(reply, (text) =>
    text.replace(LINKED_FILE, (_found, file: string) => file.replace(UNFIT_FOR_ADDRESS, encodeURIComponent)),
  )

interface MergeInput {
  readonly reply: string
  readonly toolOutputs: readonly string[]
  readonly hasSkillRequirement: boolean
  /** The reply is a note. */
  readonly preserveStructuredReply: boolean
}

export function mergeUserFacingToolResultIntoReply(input: MergeInput): string {
  const { hasSkillRequirement } = input
  if (input.preserveStructuredReply) return input.reply
  const reply = writeOutFileLinks(sanitizeUnsupportedStrivoLinks(input.reply))
  // Beside an answer no failure is told, nor what was found before it.
  const toolOutputs = reply
    ? input.toolOutputs.slice(input.toolOutputs.findLastIndex(isToolFailure) + 1)
    : input.toolOutputs
  const clean = (text: string) => sanitizeUnsupportedStrivoLinks(sanitizeSkillFacingReply(text, hasSkillRequirement))
  const result = clean(extractUserFacingResultFromToolOutputs(toolOutputs))
  if (!result || !reply) return reply || result
  if (/^已生成图片：\nfile:\/\/./m.test(result)) {
    const address = result.slice(result.indexOf('file://'))
    return reply.includes(address) ? reply : `${reply}\n\n${result}`
  }
  return shouldPrependToolResultToFinalReply(reply, result) ? `${result}\n\n${reply}` : reply
}

/** A reply such as "以上就是明天的日程。", whose list only the tool has given. */
function shouldPrependToolResultToFinalReply(reply: string, result: string): boolean {
  const [short, detail] = [reply.slice(0, 1000), result.slice(0, 5000)]
  const plain = short.replace(/\s+/g, ' ')
  return (
    !short.includes(detail) &&
    !detail.includes(short) &&
    (detail.length >= 80 || DETAILED.test(detail)) &&
    ![short, detail].some((text) => FILE_NOTICE.test(text)) &&
    !isReadContent(detail) &&
    plain.length <= 220 &&
    SUMMARY.test(plain) &&
    detail.length >= Math.max(60, short.length + 20)
  )
}
