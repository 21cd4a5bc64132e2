import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { appFolders } from '../../../base/node/app_folders.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'

/**
 * The user's setting to fetch the files of all notes; the main process writes it. Read without a wait: whoever asks for
 * a sync next has to find the run going.
 */
export function isAutoDownloadOn(): boolean {
  try {
    return readFileSync(join(appFolders().cacheRoot, 'autoload_info'), 'utf8') === '1'
  } catch (error) {
    if (!(error instanceof Error && 'code' in error && error.code === 'ENOENT'))
      LOG_ERR('ipcServer.on sync_all err:', error)
    return false
  }
}
