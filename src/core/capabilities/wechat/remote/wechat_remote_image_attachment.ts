/** Reads what the WeChat bridge posts, and turns the pictures in it into attachments. */
import { constants, copyFile, mkdir, stat, writeFile } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import {
  IMAGE_EXTENSION_BY_MIME as WECHAT_REMOTE_IMAGE_EXT_BY_MIME,
  IMAGE_MIME_BY_EXTENSION as WECHAT_REMOTE_IMAGE_MIME_BY_EXT,
} from '../../../../base/assistant/attachment_types.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { fitFileName } from '../../opencode/chat/attachments/attachment_stage.ts'
import { createUnderFreeName, isReallyInside } from '../../opencode/common/path/file_placement.ts'
import { decodeUri, trimText } from '../../opencode/common/text_utils.ts'
import { isPicture, isPictureFile } from './picture_bytes.ts'

export const WECHAT_REMOTE_IMAGE_ATTACHMENT_PLACEHOLDER = '[收到一张图片，已作为附件传递]'
export const WECHAT_REMOTE_IMAGE_UNSUPPORTED_PLACEHOLDER = '[收到一张图片，当前微信远控暂未传递图片二进制]'

export interface WechatRemoteImageCandidate {
  readonly index: number
  readonly name: string
  readonly mimeType: string
  /** A path or a "file://" address. */
  readonly sourcePath?: string
  readonly dataUrl?: string
  readonly base64Data?: string
}

export interface StagedWechatImage {
  readonly type: 'file'
  readonly name: string
  readonly path: string
  readonly mimeType: string
  readonly sourceType: 'wechat-remote-image'
  readonly forcePromptFilePart: true
}

export interface WechatImageStageFailure {
  readonly index: number
  readonly name: string
  readonly reason: 'source-missing' | 'unsupported-source' | 'write-failed'
  readonly error?: string
}

export interface StagedWechatImages {
  readonly attachments: readonly StagedWechatImage[]
  readonly failures: readonly WechatImageStageFailure[]
}

type Fields = Readonly<Record<string, unknown>>

const MAX_PROMPT = 60_000
const MAX_DATA = 12_582_912
const DEFAULT_NAME = 'wechat-remote-image'
const CONTEXT_TOKEN = /<!--\s*STRIVO_WECHAT_CONTEXT_TOKEN:([^]*?)-->/gi
const GUARD = 'Remote WeChat final-answer guard:'
const DATA_URL = /^data:([^;,]+);base64,([^]*)$/i

/** The user's words without the bridge's own marks. */
export function parseWechatCoreAgentPromptText(value: unknown): { promptText: string; contextToken: string } {
  const text = trimText(value, MAX_PROMPT)
  const contextToken = trimText([...text.matchAll(CONTEXT_TOKEN)][0]?.[1], 500)
  const [words = '', guard] = text.replace(CONTEXT_TOKEN, '').split(GUARD, 2)
  return { promptText: (guard === undefined ? words : words.replace(/\n-{3,}\s*$/, '')).trim(), contextToken }
}

export function parseWechatRemotePromptParts(body: Fields) {
  const texts = [parseWechatCoreAgentPromptText(body.promptText ?? body.text).promptText]
  const imageCandidates: WechatRemoteImageCandidate[] = []
  let unsupportedImageCount = 0
  const parts: unknown[] = Array.isArray(body.prompt) ? body.prompt : [body.prompt]
  for (const [index, part] of parts.entries()) {
    const { type, text, resource } = fieldsOf(part)
    const words = typeof part === 'string' ? part : type === 'text' ? text : fieldsOf(resource).text
    if (type === 'image') {
      const candidate = extractImageCandidate(fieldsOf(part), index)
      if (candidate) imageCandidates.push(candidate)
      else unsupportedImageCount++
      texts.push(candidate ? WECHAT_REMOTE_IMAGE_ATTACHMENT_PLACEHOLDER : WECHAT_REMOTE_IMAGE_UNSUPPORTED_PLACEHOLDER)
    } else if (typeof words === 'string') texts.push(words)
  }
  const { promptText } = parseWechatCoreAgentPromptText(texts.filter(Boolean).join('\n'))
  return { promptText, imageCandidates, unsupportedImageCount }
}

/** Fails only when the folder cannot be made. */
export async function stageWechatRemoteImageCandidatesToAttachments(
  candidates: readonly WechatRemoteImageCandidate[],
  { outputDir, timestamp }: { readonly outputDir: string; readonly timestamp?: () => string },
): Promise<StagedWechatImages> {
  const folder = trimText(outputDir)
  const attachments: StagedWechatImage[] = []
  const failures: WechatImageStageFailure[] = []
  if (folder) await mkdir(folder, { recursive: true })
  for (const [position, candidate] of candidates.entries()) {
    const { index, name, mimeType } = candidate
    const fail = (reason: WechatImageStageFailure['reason'], error?: string) =>
      failures.push({ index, name, reason, ...(error && { error: trimText(error, 600) }) })
    try {
      if (!folder) throw new Error('OrvelWorkspace output dir is empty')
      const target = join(folder, buildTargetName(candidate, position, timestamp?.() || String(Date.now())))
      const path = await placeImage(candidate, folder, target)
      const kind = { type: 'file', sourceType: 'wechat-remote-image', forcePromptFilePart: true } as const
      if (path === 'source-missing' || path === 'unsupported-source') fail(path)
      else attachments.push({ ...kind, name: basename(path), path, mimeType })
    } catch (error) {
      fail('write-failed', errorMessage(error))
    }
  }
  return { attachments, failures }
}

/** Says of the pictures in the text what has become of them. */
export function buildWechatRemotePromptTextAfterImageStaging(
  promptText: string,
  candidates: readonly WechatRemoteImageCandidate[],
  { attachments, failures }: Pick<StagedWechatImages, 'failures'> & { readonly attachments: readonly object[] },
): string {
  const text = trimText(promptText, MAX_PROMPT)
  if (!text || !candidates.length || !failures.length) return text
  const count = `[收到图片：${attachments.length} 张已作为附件传递，${failures.length} 张未能保存]`
  const line = attachments.length ? count : WECHAT_REMOTE_IMAGE_UNSUPPORTED_PLACEHOLDER
  const lines = text.split('\n')
  const first = lines.indexOf(WECHAT_REMOTE_IMAGE_ATTACHMENT_PLACEHOLDER)
  return lines
    .map((one, place) => (place === first ? line : one === WECHAT_REMOTE_IMAGE_ATTACHMENT_PLACEHOLDER ? '' : one))
    .filter((one) => one.trim())
    .join('\n')
}

/** Whoever reaches the bridge names the source, so nothing but a picture may leave this computer by it. */
async function placeImage(
  { sourcePath, dataUrl, base64Data }: WechatRemoteImageCandidate,
  folder: string,
  wanted: string,
) {
  if (sourcePath) {
    const source = sourcePath.startsWith('file://') ? fileURLToPath(sourcePath) : sourcePath
    if (!(await stat(source).catch(() => undefined))?.isFile()) return 'source-missing'
    if (!(await isPictureFile(source))) return 'unsupported-source'
    if (isReallyInside(source, folder)) return source
    return createUnderFreeName(wanted, (path) => copyFile(source, path, constants.COPYFILE_EXCL))
  }
  const bytes = Buffer.from((DATA_URL.exec(dataUrl ?? '')?.[2] ?? base64Data ?? '').replace(/\s+/g, ''), 'base64')
  if (!isPicture(bytes)) return 'unsupported-source'
  return createUnderFreeName(wanted, (path) => writeFile(path, bytes, { flag: 'wx' }))
}

function extractImageCandidate(part: Fields, index: number): WechatRemoteImageCandidate | undefined {
  const source = [part.path, part.filePath, part.uri, part.url].map((value) => trimText(value)).find(Boolean) ?? ''
  const given =
    [part.data, part.dataUrl, part.base64, part.url].map((value) => trimText(value, Infinity)).find(Boolean) ?? ''
  const data = given.length > MAX_DATA ? '' : given // half a picture is none
  const declared = DATA_URL.exec(data)?.[1]
  const isAddress = source.startsWith('file://')
  const isLocal = source !== '' && !/^(?!file:)[a-z][\w+.-]+:/i.test(source)
  const name =
    trimText(part.name ?? part.fileName, 240) || (isLocal ? basename(isAddress ? decodeUri(source) : source) : '')
  const mimeType = normalizeRemoteImageMimeType(part.mimeType ?? part.mime ?? declared, name)
  const shared = { index, name, mimeType }
  if (declared) return { ...shared, dataUrl: data }
  if (looksLikeBase64(data)) return { ...shared, base64Data: data }
  return isLocal ? { ...shared, sourcePath: source } : undefined
}

function looksLikeBase64(value: string): boolean {
  const text = value.replace(/\s+/g, '')
  return text.length >= 16 && /^[\w+/-]+={0,2}$/.test(text)
}

function normalizeRemoteImageMimeType(value: unknown, name: string): string {
  const given = trimText(value, 120).toLowerCase()
  if (given.startsWith('image/')) return given
  return WECHAT_REMOTE_IMAGE_MIME_BY_EXT[extname(name).toLowerCase()] ?? 'image/png'
}

function buildTargetName({ name, mimeType }: WechatRemoteImageCandidate, position: number, stamp: string): string {
  const own = extname(name)
  const extension = own || (WECHAT_REMOTE_IMAGE_EXT_BY_MIME[mimeType] ?? '.png')
  const base = fitFileName(name.slice(0, name.length - own.length)) || DEFAULT_NAME
  return sanitizeRemoteImageName(`${base}-${stamp}-${position + 1}`) + sanitizeExtension(extension)
}

const sanitizeRemoteImageName = (name: string): string =>
  name
    .replace(/[<>:/\\|?*"\p{Cc}]+/gu, '-')
    .replace(/\s+/g, '-')
    .replace(/^-+|-+$/g, '') || DEFAULT_NAME

const sanitizeExtension = (extension: string): string =>
  /^\.\w{1,8}$/.test(extension) ? extension.toLowerCase() : '.png'
