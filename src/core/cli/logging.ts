import { isSea } from 'node:sea'
import { type LogLevel, categoryLine } from '../../base/node/log.ts'
import { configureCoreLogs } from '../platform/logging/core_log.ts'
import { logSystemInfo, logUncaughtErrors } from '../platform/logging/process_log.ts'
import { resolveCliLogDirectory } from '../interfaces/cli/log_folder.ts'
import { redirectCliOperationConsoleToLog } from '../interfaces/cli/terminal.ts'

/** To be called once, before the first log line. */
export function configureCliLogging(): void {
  const folder = resolveCliLogDirectory()
  // the files of a packed program say nothing
  configureCoreLogs(folder, { isOnConsole: false, ...(isSea() ? {} : { line: lineWithCallSite }) })
  logSystemInfo(`* CLI Log Dir: ${folder}`)
  logUncaughtErrors()
  redirectCliOperationConsoleToLog()
}

const lineWithCallSite = (category: string, level: LogLevel, text: string): string =>
  categoryLine(category, level, category === 'default' ? `${callSite()} ${text}` : text)

/** The functions through which a line comes. */
const LOGGING = /\b(?:writeLog|LOG_(?:INF|WRN|ERR)|logLine|info|warn|error|log)\b.*\(/

/** File and line of whoever logs, such as "core_start.ts:58". */
function callSite(): string {
  const frames = new Error().stack?.split('\n').slice(1) ?? []
  const caller = frames[frames.findLastIndex((frame) => LOGGING.test(frame)) + 1] ?? ''
  return /([^/\\]+:\d+):\d+\)?$/.exec(caller)?.[1] ?? ''
}
