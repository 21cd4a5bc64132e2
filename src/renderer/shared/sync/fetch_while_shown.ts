import { onScopeDispose } from 'vue'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'

const FETCH_MS = 15_000

/** The cloud announces changed notes and events, nothing else: whoever looks at that has it fetched at this pace. */
export function fetchWhileShown(event: 'things' | 'book', isShown: () => boolean): void {
  const fetching = setInterval(() => {
    if (isShown() && !document.hidden) ipcClient.send('sync_all', { event, source: 'silent' })
  }, FETCH_MS)
  onScopeDispose(() => clearInterval(fetching))
}
