import { createHash } from 'node:crypto'
import { maskValue } from '../../../../../base/log_mask.ts'
import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { cloudTime } from '../cloud_fields.ts'

/** Reads the cloud's answer to an upload. */

/** The cloud's record of a note that it has just stored. */
export type StoredUpload = Readonly<Record<string, unknown>>

const PREVIEW_LENGTH = 500

export const storedUpload = (data: unknown): StoredUpload =>
  typeof data === 'object' && data !== null ? { ...data } : {}

/** A conflict: the cloud has made another note of the text that was sent. */
export const isCopy = (data: StoredUpload, sentId: string): boolean =>
  data['oldNoteSN'] === sentId && !!data['noteSN'] && data['noteSN'] !== sentId

/** The cloud times of an answer that are worth storing. */
export function timesOf(data: StoredUpload): { syntime?: number; protime?: number } {
  const [syntime, protime] = [cloudTime(data['syntime']), cloudTime(data['protime'])]
  return { ...(syntime ? { syntime } : {}), ...(protime > 0 ? { protime } : {}) }
}

export const journalTimes = (data: StoredUpload, { syntime = 0, protime = 0 }: StoredNote) => ({
  syntime,
  protime,
  ...timesOf(data),
})

export const digestOfUpload = (content: Uint8Array | string): string =>
  createHash('sha256').update(content).digest('hex')

/** What of a cloud answer goes into the log. */
export function responsePreview(answer: unknown): string {
  try {
    const text = JSON.stringify(maskValue(answer)) ?? ''
    return text.length > PREVIEW_LENGTH ? `${text.slice(0, PREVIEW_LENGTH)}...` : text
  } catch {
    return '无法预览响应内容'
  }
}
