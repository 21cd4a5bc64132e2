import type { StoredNote } from '../../../base/model/note_model.ts'
import { cloudTime } from '../note/sync/cloud_fields.ts'
import type { CloudNoteEntry } from '../note/sync/note_api.ts'

/** "wait": it has been changed here, too, and that goes up first. */
export type PullStep = 'skip' | 'wait' | 'create' | 'update' | 'delete'

export function planPull(local: StoredNote | undefined, cloud: CloudNoteEntry): PullStep {
  const isDeleted = Number(cloud.isDel) === 1
  if (isDeleted && (!local || local.isDel === 1)) return 'skip'
  if (!local) return 'create'
  const [syntime, protime] = [cloudTime(local.syntime), cloudTime(local.protime)]
  const hasContent = syntime > 0 && cloudTime(cloud.syntime) <= syntime
  const isNewer = protime > 0 && cloudTime(cloud.protime) > protime
  const isNews = !hasContent || isNewer
  if (local.localActionV2) return isDeleted || isNews ? 'wait' : 'skip'
  // Only a newer text restores a deleted note; an entry from the retry queue may be older than the deletion.
  if (isDeleted) return cloudTime(cloud.syntime) < syntime ? 'skip' : 'delete'
  return isNews ? 'update' : 'skip'
}
