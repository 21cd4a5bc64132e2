import { appStore } from '../../shared/store/app_store.ts'

/** Whether the account's space holds files of these sizes. Until the figures have arrived it does. */
export function hasRoomFor(sizes: readonly number[]): boolean {
  const room = Number(appStore.usedStorageInfo['residue'] ?? Number.POSITIVE_INFINITY)
  return sizes.reduce((sum, size) => sum + size, 0) < room
}
