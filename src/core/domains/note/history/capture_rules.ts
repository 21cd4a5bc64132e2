import {
  type NoteHistoryReason,
  type NoteHistoryVersion,
  RICH_NOTE_HISTORY_ADAPTER_ID,
} from '../../../../base/model/note_history_model.ts'
import type { NoteHistoryPolicy } from './config.ts'

export interface NoteHistoryCaptureInput {
  readonly accountId: string
  readonly noteId: string
  readonly noteType: string
  readonly adapterId: string
  readonly payloadSchemaVersion: number
  readonly reason: NoteHistoryReason
  /** The page's editing session; the sync has none. */
  readonly sessionId?: string
  readonly sessionEpoch?: number
  readonly payload: unknown
}

interface SwitchCapture {
  readonly versionId: string
  readonly sessionId: string
  readonly sessionEpoch: number
  readonly createdAt: number
}

/** Leaving a note and the editor's own timer often capture the same moment twice. */
const SWITCH_FOLLOWUP_MERGE_MS = 1000
const DAY_MS = 86_400_000

/** The versions made a moment ago because somebody left the note: what the same session sends next replaces them. */
export class SwitchCaptures {
  private readonly byNote = new Map<string, SwitchCapture>()

  isFollowedBy(input: NoteHistoryCaptureInput, last: NoteHistoryVersion, now: number): boolean {
    for (const [noteId, { createdAt }] of this.byNote)
      if (now - createdAt > SWITCH_FOLLOWUP_MERGE_MS) this.byNote.delete(noteId)
    const recent = this.byNote.get(input.noteId)
    return (
      input.adapterId === RICH_NOTE_HISTORY_ADAPTER_ID &&
      last.reason === 'switch' &&
      (input.reason === 'manual' || input.reason === 'timer') &&
      recent?.versionId === last.versionId &&
      recent.sessionId === input.sessionId &&
      recent.sessionEpoch === input.sessionEpoch &&
      now >= recent.createdAt
    )
  }

  remember(
    { noteId, reason, sessionId, sessionEpoch }: NoteHistoryCaptureInput,
    { versionId, createdAt }: NoteHistoryVersion,
    isFollowup: boolean,
  ): void {
    if (reason === 'switch' && sessionId && sessionEpoch !== undefined && Number.isInteger(sessionEpoch))
      this.byNote.set(noteId, { versionId, sessionId, sessionEpoch, createdAt })
    else if (isFollowup) this.byNote.delete(noteId)
  }
}

/** Somebody who asks twice within minutes gets the version that is there. */
export function isCoolingDown(
  { reason }: NoteHistoryCaptureInput,
  last: NoteHistoryVersion,
  now: number,
  { manualCaptureCooldownMs }: NoteHistoryPolicy,
): boolean {
  const age = now - last.createdAt
  return reason === 'manual' && last.reason !== 'switch' && age >= 0 && age < manualCaptureCooldownMs
}

/** The versions that stay when one more comes. */
export function applyRoutineRetention(
  versions: readonly NoteHistoryVersion[],
  now: number,
  { retentionDays, maxVersionsPerNote }: NoteHistoryPolicy,
): NoteHistoryVersion[] {
  const since = now - retentionDays * DAY_MS
  const kept = versions.filter((version) => version.createdAt >= since)
  const byAge = kept.toSorted((a, b) => a.createdAt - b.createdAt || a.versionNumber - b.versionNumber)
  const dropped = new Set(byAge.slice(0, Math.max(0, kept.length - maxVersionsPerNote + 1)))
  return kept.filter((version) => !dropped.has(version))
}
