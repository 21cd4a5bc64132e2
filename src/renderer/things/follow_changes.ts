import { onScopeDispose, watch } from 'vue'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { listenToPage } from '../shared/listen_to_page.ts'
import { syncAllThingsAction } from '../shared/sync/push_one.ts'
import { bindSyncDoneAction, SYNC_DONE_ACTIONS, unBindSyncDoneAction } from '../shared/sync/sync_registry.ts'
import { refreshTodos, thingsDataStatus, todayStart } from './things_state.ts'

/** As long as the main window lives, its lists and the notes on the desktop follow each other, and the notebook. */
export function useTodoChanges(): void {
  const tellDesktop = (dirId: string) => shell.send('notify_msg', { event: 'update', dirId })
  const followAll = async () => {
    await refreshTodos()
    for (const { localId } of thingsDataStatus.todoLists) tellDesktop(localId)
  }

  listenToPage('sync_one_things', ({ localId }) => {
    void refreshTodos()
    if (localId) tellDesktop(localId)
  })
  bindSyncDoneAction(SYNC_DONE_ACTIONS.THINGS, followAll)
  onScopeDispose(() => unBindSyncDoneAction(SYNC_DONE_ACTIONS.THINGS))
  onScopeDispose(ipcClient.listen('sync_things', () => void followAll()))
  onScopeDispose(ipcClient.listen('open-model-things-changed', () => void followAll()))
  watch(todayStart, () => void refreshTodos())
  // The note of a list that has been deleted goes too.
  watch(
    () => thingsDataStatus.todoLists,
    (lists, before) => {
      const ids = new Set(lists.map(({ localId }) => localId))
      for (const { localId } of before) if (!ids.has(localId)) tellDesktop(localId)
    },
  )
  onScopeDispose(main.onEvent('REFRESH_BAR', () => void refreshTodos()))
  onScopeDispose(
    shell.on('notify_main', (_record, notice) => {
      if ('event' in notice && notice.event === 'update_things') void refreshTodos().then(syncAllThingsAction)
    }),
  )
}
