#!/usr/bin/env node
/** `strivo-cli` runs as two processes: the client, which ends with its command, and the daemon, which stays. */
import { LOG_ERR } from '../platform/logging/core_log.ts'
import { printCliWelcome } from '../interfaces/cli/branding.ts'
import { getCliLoginStatusText, hasFlag, validateCliArgs } from '../interfaces/cli/command_line.ts'
import { CLI_DAEMON_FLAG } from '../interfaces/cli/daemon_control.ts'
import { cliTerminalError, cliTerminalLog } from '../interfaces/cli/terminal.ts'
import { runCliClient } from './client.ts'
import { configureCliLogging } from './logging.ts'

/** Whoever links the tool runs it with the system's own Node; in an older one the database library crashes. */
const NEEDED_NODE = 24

async function main(args: readonly string[]): Promise<void> {
  configureCliLogging()
  if (Number.parseInt(process.versions.node, 10) < NEEDED_NODE) {
    cliTerminalError(`Strivo CLI 需要 Node.js ${NEEDED_NODE} 或更高版本，当前为 ${process.version}。`)
    process.exitCode = 1
    return
  }
  if (args.includes(CLI_DAEMON_FLAG)) return (await import('./daemon.ts')).runCliDaemon(args)
  if (!hasFlag(args, '--login-status')) {
    printCliWelcome()
    return runCliClient(args)
  }
  const complaint = validateCliArgs(args)
  if (!complaint) return cliTerminalLog(await getCliLoginStatusText())
  cliTerminalError(complaint)
  process.exitCode = 1
}

process.title = 'strivo-cli'
main(process.argv.slice(2)).catch((error: unknown) => {
  LOG_ERR('[CLI 启动] 命令或后台服务执行失败：', error)
  cliTerminalError('Strivo CLI 执行失败，请查看日志文件。')
  process.exitCode = 1
})
