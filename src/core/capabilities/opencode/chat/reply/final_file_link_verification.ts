/** Whether the files that an answer hands over were really made. It only reads. */
import { type Stats, statSync } from 'node:fs'
import { posix } from 'node:path'
import { errorMessage } from '../../../../../base/error_message.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { isOnOtherComputer } from '../../common/path/places.ts'
import { decodeUri, trimText } from '../../common/text_utils.ts'
import { withoutCode } from './code_spans.ts'
import { hasFinalReplyFileSuccessClaim } from './success_claims.ts'

const SUPPORTED = new Set('.doc .docx .pdf .xlsx .xls .pptx .ppt .txt .md .png .jpg .jpeg .webp'.split(' '))
const REQUESTED_TYPES: readonly [RegExp, readonly string[]][] = [
  [/doc|word|文档|作文范文|文章/i, ['.doc', '.docx']],
  [/pdf/i, ['.pdf']],
  [/excel|xls|表格/i, ['.xls', '.xlsx']],
  [/ppt|powerpoint|演示文稿|幻灯片/i, ['.ppt', '.pptx']],
]
/** Never required, but good enough where the request names them beside one of the above. */
const OTHER_TYPES: typeof REQUESTED_TYPES = [
  [/图片|图像|海报|png|jpe?g|webp/i, ['.png', '.jpg', '.jpeg', '.webp']],
  [/markdown|\bmd\b|txt|纯文本/i, ['.md', '.txt']],
]
const PRODUCTION = /生成|导出|保存|创建|版本|文件/

/** A ")" belongs to the name whose "(" it closes. A path often stands in code or quotation marks. */
const RUN = String.raw`(?:\([^\s()\]}>，。；,;"\x60]*\)|[^\s)\]}>，。；,;"\x60])+`
const FILE_URI = new RegExp(String.raw`file:\/\/\/${RUN}`, 'gi')
const WEB_ADDRESS = new RegExp(String.raw`\b(?!file:)[a-z][a-z\d+.-]{1,20}:\/\/${RUN}`, 'gi')
const WINDOWS_PATH = new RegExp(String.raw`(?<!\w)[a-z]:[\\/]${RUN}`, 'gi')
const POSIX_PATH = new RegExp(String.raw`\/${RUN}`, 'g')
/** One of these folders may lie in others, as on a disk that was plugged in. */
const POSIX_FOLDER = /\/(?:Users|home|var|tmp|private|Volumes|data|mnt|opt|Applications|Download|Documents)./
const TRAILING_PUNCTUATION = /[.。!！?？,，;；:：*'”’」』》）]+$/

export interface FinalReplyFileTarget {
  readonly raw: string
  readonly path: string
  readonly extension: string
  readonly source: 'file-uri' | 'absolute-path'
}

interface FinalReplyFileResult {
  /** Absent when the answer as a whole fails. */
  readonly target?: FinalReplyFileTarget
  readonly ok: boolean
  readonly reason?: string
}

export interface FinalReplyFileVerification {
  readonly ok: boolean
  readonly hasFileSuccessClaim: boolean
  readonly results: readonly FinalReplyFileResult[]
  readonly failures: readonly FinalReplyFileResult[]
}

interface VerifyOptions {
  readonly requiredExtensions?: readonly string[]
  readonly allowedRoots?: readonly string[]
  /** Whether a file may also lie outside these folders. */
  readonly mayLieElsewhere?: (path: string) => boolean
  readonly readStatus?: (path: string) => Pick<Stats, 'isFile' | 'size'>
}

/** "把文档导出成 PDF" names two types, and a file of either will do. */
export function resolveFinalReplyRequiredFileExtensions(request: string): readonly string[] {
  const text = trimText(request)
  const isNamed = ([words]: (typeof REQUESTED_TYPES)[number]) => words.test(text)
  if (!PRODUCTION.test(text) || !REQUESTED_TYPES.some(isNamed)) return []
  return [...REQUESTED_TYPES, ...OTHER_TYPES].filter(isNamed).flatMap(([, extensions]) => extensions)
}

export function parseFinalReplyFileTargets(reply: string): FinalReplyFileTarget[] {
  const uris = [...reply.matchAll(FILE_URI)]
  const windowsPaths = outside(reply.matchAll(WINDOWS_PATH), [...uris, ...reply.matchAll(WEB_ADDRESS)])
  const posixPaths = outside(
    [...reply.matchAll(POSIX_PATH)].filter(([path]) => POSIX_FOLDER.test(path)),
    [...uris, ...windowsPaths, ...reply.matchAll(WEB_ADDRESS)],
  )
  const targets = new Map<string, FinalReplyFileTarget>()
  for (const [found] of [...uris, ...windowsPaths, ...posixPaths]) {
    const raw = found.replace(TRAILING_PUNCTUATION, '')
    const source = /^file:/i.test(raw) ? 'file-uri' : 'absolute-path'
    const path = source === 'file-uri' ? pathOfUri(raw) : decodeUri(raw)
    const extension = /\.[a-z\d]{1,8}$/i.exec(path)?.[0].toLowerCase() ?? ''
    const key = `${source}:${path}`
    if (SUPPORTED.has(extension) && !targets.has(key)) targets.set(key, { raw, path, extension, source })
  }
  return [...targets.values()]
}

function outside(matches: Iterable<RegExpExecArray>, others: readonly RegExpExecArray[]): RegExpExecArray[] {
  const isWithin = (match: RegExpExecArray) =>
    others.some(({ index, 0: { length } }) => index < match.index + match[0].length && match.index < index + length)
  return [...matches].filter((match) => !isWithin(match))
}

const pathOfUri = (raw: string): string => decodeUri(URL.parse(raw)?.pathname ?? '').replace(/^\/(?=[a-z]:\/)/i, '')

export function verifyFinalReplyFileTargets(reply: string, options: VerifyOptions = {}): FinalReplyFileVerification {
  const { requiredExtensions = [], allowedRoots = [], mayLieElsewhere, readStatus = statSync } = options
  const named = parseFinalReplyFileTargets(reply)
  const isInWorkspace = (path: string) => allowedRoots.some((root) => isInside(path, root))
  // Any other path may be an example, or one that the user has named.
  const targets = named.filter(
    ({ raw, path, source }) => isInWorkspace(path) || (source === 'file-uri' && withoutCode(reply).includes(raw)),
  )
  const hasFileSuccessClaim = hasFinalReplyFileSuccessClaim(reply)
  const results: FinalReplyFileResult[] = targets.map((target) => {
    const isPlaced = isInWorkspace(target.path) || (!isOnOtherComputer(target.path) && mayLieElsewhere?.(target.path))
    const reason = isPlaced ? judge(target.path, readStatus) : '文件路径不在允许写入目录内'
    return reason ? { target, ok: false, reason } : { target, ok: true }
  })
  const isMade = results.some(({ ok, target }) => ok && target && requiredExtensions.includes(target.extension))
  if (requiredExtensions.length && targets.length && !isMade) {
    const reason = `最终回复声称生成指定类型文件，但没有通过校验的 ${requiredExtensions.join('/')} 文件`
    results.push({ ok: false, reason })
  }
  const failures = results.filter(({ ok }) => !ok)
  return { ok: !failures.length, hasFileSuccessClaim, results, failures }
}

function judge(path: string, readStatus: NonNullable<VerifyOptions['readStatus']>): string {
  try {
    const status = readStatus(path)
    if (!status.isFile()) return '目标不是普通文件'
    return status.size ? '' : '文件为空'
  } catch (error) {
    const { code } = fieldsOf(error)
    if (code === 'ENOENT' || code === 'ENOTDIR') return '文件不存在'
    return `文件状态读取失败：${trimText(errorMessage(error), 200) || '未知错误'}`
  }
}

/** By text, since an answer may name a path of either system. */
function isInside(path: string, root: string): boolean {
  const [inner, outer] = [comparable(path), comparable(root)]
  return (
    inner !== '' && outer !== '' && (inner === outer || inner.startsWith(outer.endsWith('/') ? outer : `${outer}/`))
  )
}

function comparable(path: string): string {
  const text = trimText(path, 4000).replaceAll('\\', '/')
  return (
    text && posix.normalize(text.replace(/^[a-z]:/i, (drive) => `/${drive.toLowerCase()}`)).replace(/(.)\/+$/, '$1')
  )
}

/** For the log. */
export const summarizeFinalReplyFileVerification = (verification: FinalReplyFileVerification) => ({
  hasFileSuccessClaim: verification.hasFileSuccessClaim,
  targetCount: verification.results.filter(({ target }) => target).length,
  failureCount: verification.failures.length,
  failures: verification.failures
    .slice(0, 8)
    .map(({ target, reason }) => ({ pathPreview: target?.path.slice(0, 120) ?? '', reason })),
})
