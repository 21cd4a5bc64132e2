import { deleteSession } from '../../../base/node/session_store.ts'
import { cliLog } from './cli_log.ts'
import { cliTerminalLog } from './terminal.ts'

/** What was synced stays. */
export async function logOut(): Promise<void> {
  await deleteSession('cli')
  cliTerminalLog('CLI 登录缓存已清除。')
  cliLog.info('[CLI 登录] CLI 登录缓存已通过 --logout 清除')
}
