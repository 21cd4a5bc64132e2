/** Gives the agent each attachment as a file: a copy of an attached file, or a new file with the pasted text. */
import { constants, copyFile, mkdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { basename, extname, join, parse } from 'node:path'
import { decodeText, encodingOf } from '../../../../../base/text_encoding.ts'
import { cutToUtf8Length } from '../../../../../base/utils/string_utils.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { createUnderFreeName, isReallyInside } from '../../common/path/file_placement.ts'
import { STRIVO_WORKSPACE_DIR, resolveUserStrivoPath } from '../../common/path/strivo_paths.ts'
import { sanitizeSessionId, trimText } from '../../common/text_utils.ts'
import { applyAttachmentTextBudget } from './attachment_skill_parser.ts'
import { type PromptAttachment, inferMimeType } from './chat_attachment.ts'

const NOTE_ATTACHMENT_STAGE_DIR = 'opencode-prompt-attachments'
const NOTE_ATTACHMENT_STAGE_DEFAULT_NOTE_SEGMENT = 'general'
const MAX_INLINE_ATTACHMENT_CONTENT_CHARS = 2_097_152
/** File systems take 255 bytes, and stamp, position and extension follow. */
const MAX_STEM_BYTES = 200
const LOG = '[opencode-attachment-stage]'

interface StageOptions {
  readonly maxPromptAttachments?: number
  /** Copies in this folder outlive the turn, and the agent gets them by path only. */
  readonly targetDir?: string
  readonly fileTimestamp?: () => string
  /** Without it no document is parsed. */
  readonly extractDocumentAttachment?: (record: PromptAttachment) => Promise<PromptAttachment>
  readonly totalTextLimit?: number
}

interface Stage {
  readonly folder: string
  readonly isKept: boolean
  readonly fileTimestamp: () => string
}

/** One record per attachment that has a text or a file. Fails only when the folder cannot be made. */
export async function stagePromptAttachments(
  sessionId: string,
  attachments: readonly PromptAttachment[],
  noteId: string,
  options: StageOptions = {},
): Promise<PromptAttachment[]> {
  if (!attachments.length) return []
  const { targetDir, maxPromptAttachments = 5, fileTimestamp = () => String(Date.now()) } = options
  const folder = targetDir || join(resolveNoteAttachmentStageRoot(noteId), toFolderName(sessionId))
  await mkdir(folder, { recursive: true })
  const stage = { folder, isKept: Boolean(targetDir), fileTimestamp }
  const records: PromptAttachment[] = []
  for (const [position, attachment] of attachments.entries()) {
    if (records.length >= maxPromptAttachments) break
    const record = (await stageText(attachment, position, stage)) ?? (await stageFile(attachment, position, stage))
    if (record) records.push({ ...record, type: attachment.type || 'file' })
    assistantLogger.info(`${LOG} ${record ? 'staged' : 'nothing to stage'}`, {
      sessionId,
      position,
      size: record?.size,
    })
  }
  const { extractDocumentAttachment: extract, totalTextLimit = 6000 } = options
  if (!extract) return records
  const parsed = applyAttachmentTextBudget(await Promise.all(records.map((one) => extract(one))), totalTextLimit)
  const sources = new Set(attachments.map(({ path }) => path))
  return Promise.all(parsed.map(async (one) => (sources.has(one.path) ? one : replaceCopyByText(one, totalTextLimit))))
}

/** Never fails. */
export async function cleanupStagedPromptAttachments(records: readonly PromptAttachment[]): Promise<void> {
  for (const { path, isTemporary } of records)
    if (path && isTemporary)
      await rm(path, { force: true }).catch((error: unknown) =>
        assistantLogger.warn('[opencode-chat] 清理暂存附件失败', error),
      )
}

export const resolveNoteAttachmentStageRoot = (noteId = ''): string =>
  resolveUserStrivoPath(
    STRIVO_WORKSPACE_DIR,
    NOTE_ATTACHMENT_STAGE_DIR,
    toFolderName(noteId.trim() || NOTE_ATTACHMENT_STAGE_DEFAULT_NOTE_SEGMENT),
  )

export const toFolderName = (id: string): string => sanitizeSessionId(id).replace(/^\.+$/, '_')

export const sanitizeAttachmentName = (name: string): string =>
  trimText(name, 180)
    .replace(/[<>:/\\|?*"\p{Cc}]/gu, '_')
    .replace(/\s+/g, '-') || 'attachment'

/** The longest beginning that a file name has room for. */
export const fitFileName = (stem: string): string => cutToUtf8Length(stem, MAX_STEM_BYTES)

function buildTimestampedAttachmentName(name: string, position: number, stamp: string): string {
  const safe = sanitizeAttachmentName(name)
  // What follows the last dot of a long title is no extension.
  const extension = extname(safe).length <= 10 ? extname(safe) : ''
  return `${fitFileName(safe.slice(0, safe.length - extension.length))}-${stamp}-${position + 1}${extension}`
}

async function stageText(given: PromptAttachment, position: number, stage: Stage) {
  if (!given.content?.trim()) return undefined
  const stem = parse(given.name || given.path || '').name || `attachment-${position + 1}`
  const name = `${sanitizeAttachmentName(stem)}.txt`
  const text = given.content.slice(0, MAX_INLINE_ATTACHMENT_CONTENT_CHARS)
  try {
    const place = await placeFile(name, position, stage, (path) => writeFile(path, text, { flag: 'wx' }))
    return { ...given, ...place, name, size: Buffer.byteLength(text), mimeType: 'text/plain', extractedText: text }
  } catch (error) {
    assistantLogger.warn(`${LOG} inline text not written`, error)
    return undefined
  }
}

async function stageFile(given: PromptAttachment, position: number, stage: Stage) {
  const source = given.path ?? ''
  const stats = await stat(source).catch(() => undefined)
  if (!stats?.isFile()) return undefined
  const name = given.name || basename(source)
  const record = { ...given, name, size: given.size || stats.size, mimeType: given.mimeType || inferMimeType(name) }
  try {
    const text = /^text\/|json$/i.test(record.mimeType) ? await readUnlessUtf8(source) : undefined
    if (text === undefined && stage.isKept && isReallyInside(source, stage.folder))
      return { ...record, localPathOnly: true }
    const mode = constants.COPYFILE_EXCL | constants.COPYFILE_FICLONE
    const create = (path: string) =>
      text === undefined ? copyFile(source, path, mode) : writeFile(path, text, { flag: 'wx' })
    return { ...record, ...(await placeFile(name, position, stage, create)) }
  } catch (error) {
    assistantLogger.warn('[opencode-chat] 附件准备失败，回退原路径', error)
    return record
  }
}

/** The agent reads every text as UTF-8. */
async function readUnlessUtf8(path: string): Promise<string | undefined> {
  const bytes = await readFile(path)
  return encodingOf(bytes) === 'utf-8' ? undefined : decodeText(bytes)
}

async function placeFile(name: string, position: number, stage: Stage, create: (path: string) => Promise<void>) {
  const wanted = join(stage.folder, buildTimestampedAttachmentName(name, position, stage.fileTimestamp()))
  const path = await createUnderFreeName(wanted, create)
  return stage.isKept ? { path, localPathOnly: true } : { path, isTemporary: true }
}

async function replaceCopyByText(record: PromptAttachment, limit: number): Promise<PromptAttachment> {
  if (!record.path || !record.parseAttempted || record.mimeType?.toLowerCase() !== 'text/plain') return record
  const text = trimText(record.extractedText, limit)
  await writeFile(record.path, text)
  return { ...record, size: Buffer.byteLength(text) }
}
