/** The core within the daemon, for the stored login: with a local copy of its own, kept in step with the cloud. */
import { join } from 'node:path'
import { isTest } from '../../../base/env.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { coreAppData } from '../../../base/node/app_folders.ts'
import { makeCoreSessionSecurity } from '../../../base/node/core_request_signature.ts'
import { freePort } from '../../../base/node/free_port.ts'
import { DEFAULT_OPEN_MODEL_PORT, saveOpenModelPort } from '../../../base/node/open_model_config.ts'
import { loadSession } from '../../../base/node/session_store.ts'
import type { BookChanged } from '../../domains/book/events/book_changed.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { initUserInfoFromSession, onCliSessionOutdated } from '../../platform/runtime/runtime.ts'
import { setRequestCheck } from '../../platform/runtime/start_secrets.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { cliLog } from './cli_log.ts'
import { deleteCliSession, isSessionOf } from './cli_session.ts'
import { getArgValue, hasFlag, toPort } from './command_line.ts'
import { CliSyncTimeoutError, withCliSyncTimeout } from './sync_watchdog.ts'
import { cliTerminalError, cliTerminalLog } from './terminal.ts'

const CLI_INCREMENTAL_SYNC_INTERVAL_MS = 1_800_000

/** Loaded late: their modules find the user's folders in the runtime context. */
const syncManager = async () => (await import('../../domains/sync/sync_manager.ts')).SyncManager.getInstance()
const bookService = async () => (await import('../../domains/book/service/book_service.ts')).BookService.getInstance()

/** `restart` brings a successor when somebody else has signed in by the time this core's session ends. */
export async function bootstrapCli(
  startServices: () => Promise<void>,
  args: readonly string[],
  restart: () => void,
): Promise<void> {
  const session = await loadSession('cli')
  if (!session) throw new Error('没有可用的 CLI 登录会话')
  const port = await resolveCliPort(args)
  const appdata = coreAppData()
  const context = UserContext.getInstance()
  await saveOpenModelPort(port)
  initUserInfoFromSession(session, {
    appdata,
    cacheRoot: join(appdata, 'strivo', 'cli'),
    ctxPath: resolveCtxPath(args, appdata),
    port,
    sessionScope: 'cli',
  })
  await context.saveUserInfo()
  setRequestCheck(makeCoreSessionSecurity())
  const sync = await syncManager()
  sync.setStartupSyncPending(true)
  const ends = [await followDeletedDocuments()]
  onceOutdated(() => {
    for (const end of ends) end()
    void endWithSession(restart)
  })
  await startServices()
  const address = `http://127.0.0.1:${port}`
  cliTerminalLog(`Strivo CLI 已启动：${address}`)
  cliLog.info(`[CLI 启动] Core 服务初始化完成，开始首轮增量同步：${address}`)
  ends.push(startAutoSync())
}

async function resolveCliPort(args: readonly string[]): Promise<number> {
  const wanted = toPort(getArgValue(args, '--port')) ?? toPort(process.env.STRIVO_CLI_PORT) ?? DEFAULT_OPEN_MODEL_PORT
  const port = await freePort(wanted)
  if (port !== wanted) cliLog.warn(`[CLI 启动] 端口 ${wanted} 已被占用，自动切换到 ${port}`)
  return port
}

const resolveCtxPath = (args: readonly string[], appdata: string): string =>
  hasFlag(args, '--ctx-path')
    ? getArgValue(args, '--ctx-path')
    : process.env.STRIVO_CLI_DEFAULT_CTX_PATH || join(appdata, 'strivo')

/** Several calls may learn of the session's end at once. */
function onceOutdated(listener: () => void): void {
  const end = onCliSessionOutdated(() => {
    end()
    listener()
  })
}

/** The cloud has ended the session; what was synced stays. A login that came meanwhile is not deleted with it. */
async function endWithSession(restart: () => void): Promise<void> {
  try {
    const stored = await loadSession('cli')
    if (stored && !isSessionOf(stored, UserContext.getInstance())) {
      cliLog.info('[CLI 登录] 登录会话已失效，改用新保存的登录会话')
      return restart()
    }
    await deleteCliSession()
    cliTerminalError('登录已失效，请重新登录。')
    cliLog.error('[CLI 登录] 登录会话已失效，缓存已清除，Core 服务即将退出')
  } catch (error) {
    LOG_ERR('[CLI 登录] 失效的登录会话无法清除', error)
  }
  process.exit(1)
}

/** A document that an outside tool has deleted here goes from the cloud at once. Returns what ends this. */
async function followDeletedDocuments(): Promise<() => void> {
  const { subscribeBookChanged } = await import('../../domains/book/events/book_changed.ts')
  return subscribeBookChanged((change) => {
    if (change.kind !== 'deleted' || change.source !== 'open-model-office') return
    pushDeletedDocument(change).catch((error: unknown) =>
      cliLog.warn(`[CLI 同步] 处理 Office 删除事件失败 localId=${change.localId} ${errorMessage(error)}`),
    )
  })
}

async function pushDeletedDocument({ localId = '' }: BookChanged): Promise<void> {
  const book = (await bookService()).getById(localId)
  if (!book) return cliLog.warn(`[CLI 同步] 收到 Office 删除事件但找不到本地书籍 localId=${localId}`)
  try {
    await (await syncManager()).pushOneBook(book)
  } catch (error) {
    cliLog.warn(`[CLI 同步] Office 删除后台同步异常 localId=${localId} ${errorMessage(error)}`)
  }
}

/** One sync now and then one every half hour. Returns what ends them. */
function startAutoSync(): () => void {
  if (isTest && process.env.STRIVO_CLI_TEST_DISABLE_AUTO_SYNC === '1') {
    void syncManager().then((sync) => sync.setStartupSyncPending(false))
    return () => undefined
  }
  let isRunning = false
  const run = async () => {
    if (isRunning) return
    isRunning = true
    await triggerIncrementalSync()
    isRunning = false
  }
  void run()
  const timer = setInterval(() => void run(), CLI_INCREMENTAL_SYNC_INTERVAL_MS)
  return () => clearInterval(timer)
}

/** Never fails. A sync that hangs ends the daemon; the next client starts one that goes on from there. */
async function triggerIncrementalSync(): Promise<void> {
  try {
    const sync = await syncManager()
    const request = { event: 'all', source: 'startup', args: [false], eventsArgs: [{ notes: [false, false] }] }
    await withCliSyncTimeout(sync.syncAll(request))
  } catch (error) {
    if (!(error instanceof CliSyncTimeoutError)) return LOG_ERR('[CLI 同步] 启动后的增量同步失败', error)
    LOG_ERR('[CLI 同步] 启动后的增量同步超时，准备退出 daemon', error)
    process.exit(1)
  }
}
