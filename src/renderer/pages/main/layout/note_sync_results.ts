import { onScopeDispose, watch } from 'vue'
import type { NoteSyncResult } from '../../../../base/core_events.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import { ipcClient } from '../../../../base/ipc/ipc_client.ts'
import { leaveFirstWords } from '../../../notes/open/first_words.ts'
import { openNoteValue } from '../../../notes/open/open_note_value.ts'
import {
  beforeRefreshCurrentInfo,
  clearCurrentNoteRefreshPrompt,
  followReturn,
  handleSyncClash,
  leaveSyncClash,
  type NoteNavigationContext,
  RemoteNoteRefreshTracker,
} from '../../../notes/open/remote_changes.ts'
import {
  appendNote,
  getRecentList,
  isSameNoteIdentity,
  noteListState,
  resolveNoteIdAlias,
} from '../../../notes/state/note_list_state.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { bindSyncDoneAction, SYNC_DONE_ACTIONS, unBindSyncDoneAction } from '../../../shared/sync/sync_registry.ts'

/** Takes over what a sync brings, and notices when it concerns the note that is being read. */
export function useNoteSyncResults(): { leaveNote: () => void } {
  const tracker = new RemoteNoteRefreshTracker()
  let navigationEpoch = 0

  /** The user goes elsewhere: nothing is asked about the note that was open. */
  function leaveNote(): void {
    leaveFirstWords()
    navigationEpoch += 1
    tracker.clear()
    clearCurrentNoteRefreshPrompt()
    leaveSyncClash()
  }

  function getContext(): NoteNavigationContext {
    const { meta, params } = mainRouter.currentRoute.value
    return {
      activeMenu: appStore.activeMenu,
      routeIsNoteReader: meta['noteReader'] === true,
      routeNoteId: resolveNoteIdAlias(params['id']),
      currentNoteId: resolveNoteIdAlias(noteListState.noteId),
      activeNoteId: resolveNoteIdAlias(noteListState.activeNoteItem?.noteId),
      navigationEpoch,
    }
  }

  watch(
    () => noteListState.noteId,
    (id, before) => {
      if (!isSameNoteIdentity(id, before)) leaveNote()
    },
  )
  watch(
    () => appStore.activeMenu,
    (menu) => {
      if (menu !== 'notes') leaveNote()
    },
  )

  const subscriptions = [
    ipcClient.listen('pull_note_result', (result) => {
      tracker.record(result, getContext())
      if (result.type === 'create') appendNote(result)
    }),
    ipcClient.listen('push_note_result', tellNewId),
    ipcClient.listen('note-changed', followReturn),
    ipcClient.listen('sync_clash', (record) => void handleSyncClash(record)),
    ipcClient.listen('restoration-failed', () => DoneMessage.warning('该笔记已被删除，无法恢复')),
  ]

  bindSyncDoneAction(SYNC_DONE_ACTIONS.NOTE_LIST_COMPAT, async () => {
    shell.logger.info('note页面同步完成')
    main.emitEvent('REFRESH_BAR')
    // the open page would be saved over what the sync has brought
    const change = tracker.consume(getContext(), openNoteValue.detailTime)
    await beforeRefreshCurrentInfo(change, getContext)
    await getRecentList()
  })
  onScopeDispose(() => {
    leaveNote()
    for (const end of subscriptions) end()
    unBindSyncDoneAction(SYNC_DONE_ACTIONS.NOTE_LIST_COMPAT)
  })
  return { leaveNote }
}

/** The first upload of a note changes its id. */
function tellNewId({ type, data }: NoteSyncResult): void {
  if (type !== 'create') return
  try {
    const answer = JSON.parse(data) as { code?: unknown; data?: { oldId?: string; newId?: string } }
    const { oldId, newId } = answer.data ?? {}
    if (answer.code === 0 && oldId && newId) appEvent.emit('cur_note_update_id', { oldId, newId })
  } catch (error) {
    console.error('[layout] an unreadable push result', error)
  }
}
