/** The command-line tool's only way to the terminal. What core modules print to the console goes to the log. */
import { format } from 'node:util'
import { logLine } from '../../platform/logging/core_log.ts'

export const cliTerminalLog = (...values: unknown[]): void => void process.stdout.write(`${format(...values)}\n`)
export const cliTerminalWarn = (...values: unknown[]): void => void process.stderr.write(`${format(...values)}\n`)
export const cliTerminalError = cliTerminalWarn

let isRedirected = false

/** Takes effect once. */
export function redirectCliOperationConsoleToLog(): void {
  if (isRedirected) return
  isRedirected = true
  const to =
    (level: 'info' | 'warn' | 'error') =>
    (...values: unknown[]): void =>
      logLine('default', level, format(...values))
  // the log holds no debug lines
  Object.assign(console, { log: to('info'), info: to('info'), warn: to('warn'), error: to('error'), debug: () => {} })
}
