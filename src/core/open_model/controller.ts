import type { CoreAnswer } from '../../base/core_routes.ts'
import { loadOpenModelConfig } from '../../base/node/open_model_config.ts'
import { SyncManager } from '../domains/sync/sync_manager.ts'
import { ResponseUtils } from '../interfaces/http/common/response_utils.ts'
import { LOG_ERR } from '../platform/logging/core_log.ts'

export class OpenModelController {
  /** Answers when the sync has started; only the pages hear how it ends. */
  static readonly sync = (): CoreAnswer => {
    const { note, book, schedule } = loadOpenModelConfig()
    if (!note.enabled && !book.enabled && !schedule.enabled)
      return ResponseUtils.error(503, 'open-model 未启用，请至少启用 note、schedule 或 book 功能')
    const sync = SyncManager.getInstance()
    const runs = [
      ...(note.enabled ? [sync.syncAllNote(), sync.syncAllThings()] : []),
      ...(book.enabled ? [sync.syncAllBook()] : []),
      ...(schedule.enabled ? [sync.syncEvents()] : []),
    ]
    for (const run of runs) run.catch((error: unknown) => LOG_ERR('[open-model] sync broken off', error))
    return ResponseUtils.success(true)
  }
}
