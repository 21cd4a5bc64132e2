/** What every process of the core writes into its log. */
import { arch, cpus, freemem, homedir, totalmem, version } from 'node:os'
import { LOG_ERR, logLine } from './core_log.ts'

export function logSystemInfo(...more: readonly string[]): void {
  const [first] = cpus()
  const lines = [
    '=========================',
    '## system info',
    `* CPUs: ${first?.model} (core: ${cpus().length} x speed: ${first?.speed} )`,
    `* System Memory: total= ${totalmem()} ,free= ${freemem()}`,
    `* Home Dir: ${homedir()}`,
    `* OS: ${process.platform} ( ${version()} )`,
    `* Arch: ${arch()}`,
    ...more,
    '=========================',
  ]
  for (const line of lines) logLine('default', 'info', line)
}

/** Whatever nobody has caught ends nothing. */
export function logUncaughtErrors(): void {
  process.on('uncaughtException', (error) => LOG_ERR('uncaughtException:', error))
  process.on('unhandledRejection', (reason, promise) =>
    LOG_ERR('Unhandled Rejection at: Promise', promise, 'reason:', reason),
  )
}
