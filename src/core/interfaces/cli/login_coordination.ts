/** How the daemon signs in. */
import { errorMessage } from '../../../base/error_message.ts'
import { cliLog } from './cli_log.ts'
import { loadCliSession, saveCliSession } from './cli_session.ts'
import { getArgValue, hasFlag, printCliHelp } from './command_line.ts'
import { logOut } from './log_out.ts'
import { startSharedRemoteLogin } from './shared_remote_login.ts'
import { runSharedWebLogin } from './shared_web_login.ts'
import { cliTerminalError } from './terminal.ts'
import { formatCliRemoteRequestError } from './user_service/remote_request_error.ts'
import { loginWithPassword } from './user_service/user_service.ts'

/** "start-core" when somebody is signed in and the core is to run. Only a password login fails. */
export async function handleCliCommand(args: readonly string[]): Promise<'start-core' | 'exit'> {
  if (hasFlag(args, '--help', '-h')) {
    printCliHelp()
    return 'exit'
  }
  if (hasFlag(args, '--logout')) {
    await logOut()
    return 'exit'
  }
  if (hasFlag(args, '--username', '--password')) {
    await loginFromArguments(args)
    return 'start-core'
  }
  // before anything is waited for: whoever calls asks at once whether the page is up
  if (hasFlag(args, '--login-browser')) return logInByBrowser()
  const session = await loadCliSession()
  if (session && !hasFlag(args, '--login')) {
    cliLog.info(`[CLI 登录] 检测到有效登录会话，用户 ID ${session.userId}，直接启动 Core 服务`)
    return 'start-core'
  }
  if (!hasFlag(args, '--login')) cliLog.info('[CLI 登录] 未检测到有效登录会话，开始远端登录')
  return logInByLink()
}

async function loginFromArguments(args: readonly string[]): Promise<void> {
  const [account, password] = [getArgValue(args, '--username'), getArgValue(args, '--password')]
  if (!account || !password) throw new Error('--username 与 --password 必须同时提供')
  const session = await loginWithPassword(account, password).catch((error: unknown) => {
    cliLog.error(`[CLI 登录] 命令行账号登录失败：${formatCliRemoteRequestError(error) ?? errorMessage(error)}`)
    throw error
  })
  await saveCliSession({ ...session, account })
  cliLog.info(`[CLI 登录] 命令行账号登录成功，用户 ID ${session.userId}`)
}

async function logInByBrowser(): Promise<'start-core' | 'exit'> {
  try {
    if (await runSharedWebLogin()) return 'start-core'
    cliLog.warn('[CLI 本机登录] 登录页面未完成，本次 CLI 启动已取消')
  } catch (error) {
    cliTerminalError('CLI 本机登录页面启动失败，请查看日志文件。')
    cliLog.error(`[CLI 本机登录] 页面启动失败：${errorMessage(error)}`)
  }
  return 'exit'
}

async function logInByLink(): Promise<'start-core' | 'exit'> {
  try {
    const login = await startSharedRemoteLogin()
    if (await login.completed) return 'start-core'
    cliLog.warn('[CLI 登录] 远端登录没有正常完成，本次 CLI 启动已取消')
  } catch (error) {
    cliTerminalError('CLI 远端登录启动失败，请查看日志文件。')
    cliLog.error(`[CLI 登录] 远端登录启动失败：${errorMessage(error)}`)
  }
  return 'exit'
}
