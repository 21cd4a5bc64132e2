import { delay } from '../../../base/async.ts'
import { coreApi } from '../clients/core_api.ts'

const ASK_MS = 500

/** What the core syncs one after the other. */
export type SyncPart = 'notes' | 'things' | 'book'

/** Whether the core knows what others have changed there since the last run, or cannot reach the cloud. */
export const hasSynced = (part: SyncPart): Promise<boolean> =>
  coreApi.getSyncStatus().then(
    ({ data }) => data?.triedParts.includes(part) ?? false,
    () => false,
  )

/** However many wait for the same part, the core is asked by one of them. */
const waits = new Map<SyncPart, Promise<void>>()

export function firstSyncEnded(part: SyncPart): Promise<void> {
  const wait = waits.get(part) ?? askUntilSynced(part).finally(() => waits.delete(part))
  waits.set(part, wait)
  return wait
}

async function askUntilSynced(part: SyncPart): Promise<void> {
  while (!(await hasSynced(part))) await delay(ASK_MS)
}
