/** Work that pages hang onto a sync. The flags are bits, so that they can be told apart in one number. */

import type { SyncNotice } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'

/** What a page wants done before the sync that the user asked for. */
export const SYNC_MODULE = {
  CLOUD: 1,
  ARTICLE: 2,
  CALENDAR: 4,
  CLOUD_FILE: 8,
  CLOUD_IMAGE: 16,
  THINGS: 32,
  NUMBLE: 64,
  BOOK: 128,
  OPEN_NOTE: 256,
} as const
type SyncModule = (typeof SYNC_MODULE)[keyof typeof SYNC_MODULE]

/** What a page does when its part of the account has been synced. */
export const SYNC_DONE_ACTIONS = {
  NOTE_LIST: 1,
  NOTE_RECYLE: 2,
  NOTE_SEARCH: 4,
  CALENDAR: 8,
  THINGS: 16,
  NUMBLE: 32,
  BOOK: 64,
  NOTE_LIST_COMPAT: 128,
} as const
type SyncDoneAction = (typeof SYNC_DONE_ACTIONS)[keyof typeof SYNC_DONE_ACTIONS]

/** The part of the account that each of them shows. */
const PARTS: Readonly<Record<SyncDoneAction, string>> = {
  [SYNC_DONE_ACTIONS.NOTE_LIST]: 'notes',
  [SYNC_DONE_ACTIONS.NOTE_RECYLE]: 'notes',
  [SYNC_DONE_ACTIONS.NOTE_SEARCH]: 'notes',
  [SYNC_DONE_ACTIONS.CALENDAR]: 'calendar',
  [SYNC_DONE_ACTIONS.THINGS]: 'things',
  [SYNC_DONE_ACTIONS.NUMBLE]: 'notes',
  [SYNC_DONE_ACTIONS.BOOK]: 'book',
  [SYNC_DONE_ACTIONS.NOTE_LIST_COMPAT]: 'notes',
}

// a map keeps the place of a flag that is registered again
export const moduleActions = new Map<SyncModule, () => Promise<unknown>>()
/** By flag, what ends it. */
const doneActions = new Map<SyncDoneAction, () => void>()

export function bindSyncModuleAction(flag: SyncModule, action: () => Promise<unknown>): void {
  moduleActions.set(flag, action)
}

export function unbindSyncModuleAction(flag: SyncModule): void {
  moduleActions.delete(flag)
}

/** Whoever has asked for the sync, and however it ended: also a failed one may have brought changes. */
export function bindSyncDoneAction(flag: SyncDoneAction, action: () => unknown): void {
  unBindSyncDoneAction(flag)
  const hear = ({ event }: SyncNotice) => void (event === PARTS[flag] && run(action))
  const ends = [ipcClient.listen('sync_done', hear), ipcClient.listen('sync_error', hear)]
  doneActions.set(flag, () => {
    for (const end of ends) end()
  })
}

export function unBindSyncDoneAction(flag: SyncDoneAction): void {
  doneActions.get(flag)?.()
  doneActions.delete(flag)
}

/** One that fails does not keep the others from running. */
export async function runModuleActions(): Promise<void> {
  for (const action of moduleActions.values()) {
    try {
      await action()
    } catch (error) {
      shell.logger.error('[sync_action] a page could not prepare the sync', error)
    }
  }
}

async function run(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (error) {
    shell.logger.error('[sync_action] a page could not refresh itself after the sync', error)
  }
}
