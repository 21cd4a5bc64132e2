import { serializeLogParams } from './serialize_log_params.ts'

/** Each category has a file of its own; "default" is what a person reads first. */
export type LogCategory = 'default' | 'network' | 'trace'
export type LogLevel = 'info' | 'warn' | 'error'
export type LogSink = (category: LogCategory, level: LogLevel, text: string) => void

let sink: LogSink = (category, level, text) => {
  if (category === 'default') console[level](text)
}

/** Where the lines go from now on; until the first call the default category goes to the console. */
export function setLogSink(next: LogSink): void {
  sink = next
}

export const LOG_INF = (...values: unknown[]): void => sink('default', 'info', serializeLogParams(values))
export const LOG_WRN = (...values: unknown[]): void => sink('default', 'warn', serializeLogParams(values))
export const LOG_ERR = (...values: unknown[]): void => sink('default', 'error', serializeLogParams(values))

/** A line whose text is written as it is, masked by the caller where it holds outside data. */
export const logLine = (category: LogCategory, level: LogLevel, text: string): void => sink(category, level, text)
