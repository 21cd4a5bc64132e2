import config from '../../../../base/config.ts'
import type { NoteHistoryReason } from '../../../../base/model/note_history_model.ts'
import { cloudClient } from '../../../platform/http/core_http_client.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'

/** Hooks through which the note store calls history and sync, which depend on it. Registered before the core listens. */
interface NoteHooks {
  /** Removes a deleted note's version history. */
  deleteAllForNote(accountId: string, noteId: string): Promise<unknown>
  /** The history of a note follows it to its cloud id. */
  migrateNoteId(accountId: string, oldId: string, newId: string): Promise<unknown>
  /** Keeps a version of a note. Absent while there is no history, or the user has switched it off. */
  capture?: ((version: NewNoteVersion) => Promise<unknown>) | undefined
  /** Fetches a file of the note, unless `path` has it already. False when it could not be had. */
  downloadAttach(noteId: string, folder: 'image' | 'attachment', objectName: string, path: string): Promise<boolean>
  /** Deletes the note's downloaded files; they are fetched again when somebody opens it. */
  cleanAttachments(type: string, noteId: string): Promise<unknown>
  /** Deletes a tag in the cloud; false when the cloud refuses. */
  delTag(userId: string, tagId: string): Promise<boolean>
}

/** A note's state for its history. */
export interface NewNoteVersion {
  readonly accountId: string
  readonly noteId: string
  readonly noteType: string
  readonly adapterId: string
  readonly payloadSchemaVersion: number
  readonly reason: NoteHistoryReason
  readonly payload: unknown
}

export const noteHooks: NoteHooks = {
  deleteAllForNote: () => Promise.resolve(),
  migrateNoteId: () => Promise.resolve(),
  downloadAttach: () => Promise.resolve(notConnected('downloadAttach')),
  cleanAttachments: () => Promise.resolve(notConnected('cleanAttachments')),
  async delTag(userId, tagId) {
    const { data } = await cloudClient.post(config.URL_NOTE.del_tag, { userId, tagId })
    return data.code === 200
  },
}

export function registerNoteHooks(hooks: Partial<NoteHooks>): void {
  Object.assign(noteHooks, hooks)
}

function notConnected(name: string): false {
  LOG_WRN(`[note] ${name}: the sync is not connected`)
  return false
}
