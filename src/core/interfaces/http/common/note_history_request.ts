/** What pages send of a note's state, checked. Text fields hold JSON; a form can carry nothing else. */
import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'

/**
 * Copies just the three text fields, so whatever else the page sent is dropped. Empty texts pass.
 */
export function parseRichNoteHistoryPayload(value: unknown): RichNoteHistoryPayload {
  const payload = parseStructuredNoteHistoryPayload(value)
  if (typeof payload !== 'object' || payload === null) throw invalidPayload()
  const { title, html, extContent } = payload as Record<string, unknown>
  if (typeof title !== 'string' || typeof html !== 'string' || typeof extContent !== 'string') throw invalidPayload()
  return { title, html, extContent }
}

/**
 * Only strings are parsed; other values return unchanged and unchecked. An empty string is not
 * JSON and is refused.
 */
export function parseStructuredNoteHistoryPayload(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch (cause) {
    throw invalidPayload(cause)
  }
}

export function parseHistorySessionEpoch(value: unknown): number {
  // `'12'` becomes 12, while `'0'`, `'012'` and `'1.5'` stay strings and are refused.
  // `'9007199254740992'` matches the pattern but is no safe integer, so the next line refuses it
  // too.
  const epoch = typeof value === 'string' && /^[1-9]\d*$/.test(value) ? Number(value) : value
  if (typeof epoch === 'number' && Number.isSafeInteger(epoch) && epoch >= 1) return epoch
  throw new NoteHistoryError('INVALID_REQUEST', '历史版本会话参数无效')
}

const invalidPayload = (cause?: unknown): NoteHistoryError =>
  new NoteHistoryError('INVALID_REQUEST', '历史版本负载格式无效', { cause })
