/** The fixed line that tells the user of a file that was made; the pages turn its address into a card. */
import { extname, isAbsolute } from 'node:path'
import { pathToFileURL } from 'node:url'
import { trimText } from '../../common/text_utils.ts'

export const GENERATED_IMAGE_LINE = '已生成图片：'

const KINDS: Readonly<Record<string, string>> = {
  演示文稿: 'pptx ppt',
  文档: 'docx doc',
  表格: 'xlsx xls',
  PDF: 'pdf',
  图片: 'png jpg jpeg webp gif svg',
  文件: 'md markdown txt csv json html htm zip',
}
const KIND_BY_EXTENSION = new Map<string, string>(
  Object.entries(KINDS).flatMap(([kind, extensions]) => extensions.split(' ').map((one) => [`.${one}`, kind])),
)
const SUCCESS =
  /已生成|生成成功|已创建|创建成功|已保存|保存成功|导出成功|已导出|已写入|写入成功|successfully|saved to|written to|created|generated|exported|packed\b|produced|output file/i
const FAILURE = /\berror\b|\bfailed\b|失败|异常|traceback/i
const PATH = new RegExp(
  String.raw`(?:file:\/\/\/|[a-z]:\\|\/)?[^\s"'${'`'}<>]+?\.(?:${Object.values(KINDS).join(' ').replaceAll(' ', '|')})\b`,
  'gi',
)

/** Empty for anything but a file of a known kind. */
export function formatGeneratedArtifactResult(candidate: string): string {
  const path = trimText(candidate)
    .replace(/^[<("'`\s]+/, '')
    .replace(/[>)"'`,;:\s]+$/, '')
  const kind = KIND_BY_EXTENSION.get(extname(path).toLowerCase())
  if (!kind) return ''
  if (/^file:\/\//i.test(path)) return `已生成${kind}：\n${path}`
  return isAbsolute(path) ? `已生成${kind}：\n${pathToFileURL(path).href}` : `已生成${kind}：${path}`
}

/** Of the last file that a command's output announces. */
export function extractGeneratedArtifactResultFromText(output: string): string {
  const text = trimText(output, 200_000)
  const isSuccess = SUCCESS.test(text)
  if (!isSuccess && (!/file:\/\//i.test(text) || FAILURE.test(text))) return ''
  // Only what can be looked for on the disk: a command may name older files in the same words.
  const lineOfLast = (candidates: string[]) =>
    candidates
      .reverse()
      .map(formatGeneratedArtifactResult)
      .find((line) => line.includes('file://'))
  return lineOfLast(text.split(/\s+|->|=>|=/)) ?? lineOfLast(text.match(PATH) ?? []) ?? ''
}
