import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { registerNoteHooks } from '../shared/note_hooks.ts'
import { NoteHistoryRepository } from './repository.ts'
import { NoteHistoryResourceStore } from './resource_store.ts'
import { createDefaultNoteHistoryRegistry } from './rich_note_adapter.ts'
import { commitRichNoteHistoryRestore } from './rich_restore_committer.ts'
import { NoteHistoryService } from './service.ts'
import { MindNoteHistoryAdapter, RecordTranscriptHistoryAdapter } from './structured_note_adapter.ts'
import { commitMindNoteHistoryRestore, commitRecordTranscriptHistoryRestore } from './structured_restore_committers.ts'

let running: NoteHistoryService | undefined

/** The history of whoever is signed in. Ask again for every operation. */
export function getNoteHistoryService(): NoteHistoryService {
  const { userId, cachePath } = UserContext.getInstance()
  if (running?.accountId !== userId) running = makeService(userId, cachePath)
  return running
}

/** Waits for what is under way; the next one to ask gets a new service. */
export async function releaseNoteHistoryRuntime(): Promise<void> {
  const released = running
  running = undefined
  await released?.drain()
}

/** From here on the note store and the sync keep versions. */
export function openNoteHistory(): void {
  registerNoteHooks({
    capture: (version) => getNoteHistoryService().capture(version),
    deleteAllForNote: (accountId, noteId) => getNoteHistoryService().deleteAllForNote(accountId, noteId),
    // A history that cannot move must not keep the note from its cloud id, nor the core from starting.
    migrateNoteId: (accountId, oldId, newId) =>
      getNoteHistoryService()
        .migrateNoteId(accountId, oldId, newId)
        .catch((error: unknown) => LOG_ERR('[note-history] history not moved', oldId, newId, error)),
  })
}

function makeService(accountId: string, dataRoot: string): NoteHistoryService {
  const repository = new NoteHistoryRepository(dataRoot, accountId)
  const registry = createDefaultNoteHistoryRegistry(commitRichNoteHistoryRestore)
    .register(new MindNoteHistoryAdapter(commitMindNoteHistoryRestore))
    .register(new RecordTranscriptHistoryAdapter(commitRecordTranscriptHistoryRestore))
  const resourceStore = new NoteHistoryResourceStore(dataRoot, repository)
  return new NoteHistoryService({ accountId, repository, registry, resourceStore })
}
