import { join } from 'node:path'
import { type LogLevel, type categoryLine, fileLogSink, setLogSink, writeLog } from '../../../base/node/log.ts'
import { serializeLogParams } from './serialize_log_params.ts'

/** Each category has a file of its own; "default" is what a person reads first. */
type LogCategory = 'default' | 'network' | 'trace'

export const LOG_INF = (...values: unknown[]): void => writeLog('default', 'info', serializeLogParams(values))
export const LOG_WRN = (...values: unknown[]): void => writeLog('default', 'warn', serializeLogParams(values))
export const LOG_ERR = (...values: unknown[]): void => writeLog('default', 'error', serializeLogParams(values))

/** A line whose text is written as it is. */
export const logLine = (category: LogCategory, level: LogLevel, text: string): void => writeLog(category, level, text)

/** From now on each category writes to its own file in the folder, and what a person reads first to the console too. */
export function configureCoreLogs(
  folder: string,
  { isOnConsole = true, line }: { readonly isOnConsole?: boolean; readonly line?: typeof categoryLine } = {},
): void {
  // The console may be a pipe whose reader has gone; that must not count as an error of the core.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => undefined)
  setLogSink(
    fileLogSink(
      {
        default: { file: join(folder, 'note.log'), isOnConsole },
        network: { file: join(folder, 'network.log') },
        trace: { file: join(folder, 'trace.log') },
      },
      line,
    ),
  )
}
