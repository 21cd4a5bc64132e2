import storag from '../../base/utils/storage_utils.ts'

/**
 * Has the main process write what was just put into page storage: the browser does so up to a minute late. With the next
 * start it stands there again. The empty text removes it.
 */
export function keepOnDisk(key: string, text: string): void {
  const userId = storag.getUserId()
  if (!userId) return
  shell
    .invoke('unsaved-text-keep', { userId, key, text })
    .catch((error: unknown) => shell.logger.error(`[keep_on_disk] ${key} may be lost in a crash`, error))
}
