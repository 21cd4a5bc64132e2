import { closeSync, fstatSync, mkdirSync, openSync, renameSync, writeSync } from 'node:fs'
import { dirname, format, parse } from 'node:path'
import { maskText } from '../log_mask.ts'

export type LogLevel = 'info' | 'warn' | 'error'
type LogSink = (category: string, level: LogLevel, text: string) => void

/** A log file starts anew at this size; the full one stays beside it as the only backup. */
export const LOG_FILE_BYTES = 3_145_728

interface LogTarget {
  readonly file: string
  readonly isOnConsole?: boolean
}

let sink: LogSink = (_category, level, text) => console[level](maskText(text))

/** Where the lines of this process go from now on; until then they go to the console. */
export function setLogSink(next: LogSink): void {
  sink = next
}

export function writeLog(category: string, level: LogLevel, text: string): void {
  sink(category, level, text)
}

/** Sends each category's lines to its own file only, without secrets; unknown categories count as "default". */
export function fileLogSink(
  targets: Readonly<Record<string, LogTarget>> & { readonly default: LogTarget },
  line: (category: string, level: LogLevel, text: string) => string = categoryLine,
): LogSink {
  for (const { file } of Object.values(targets)) makeLogFolder(dirname(file))
  return (category, level, text) => {
    const name = Object.hasOwn(targets, category) ? category : 'default'
    const target = targets[name] ?? targets.default
    const masked = maskText(text)
    appendLogLine(target.file, line(name, level, masked))
    if (target.isOnConsole) console[level](masked)
  }
}

function makeLogFolder(path: string): void {
  try {
    mkdirSync(path, { recursive: true })
  } catch {
    // the program works without a log, and each line tries again in vain
  }
}

/**
 * Writes at once, so nothing is lost when the process ends. The file is opened for each line: several processes may
 * write to it, and either may start it anew.
 */
export function appendLogLine(file: string, line: string): void {
  const bytes = Buffer.from(`${line}\n`, 'utf8')
  try {
    if (appendWithin(file, bytes, LOG_FILE_BYTES)) return
    beginAnew(file)
    appendWithin(file, bytes, Infinity)
  } catch {
    // A full disk or a locked file must not stop what is being logged, and there is no other place to say so.
  }
}

export function localTime(now = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0')
  const date = [now.getFullYear(), two(now.getMonth() + 1), two(now.getDate())].join('-')
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(two).join(':')
  return `${date} ${time}.${String(now.getMilliseconds()).padStart(3, '0')}`
}

export const categoryLine = (category: string, level: LogLevel, text: string): string =>
  `[${localTime()}] [${level}] [${category}] ${text}`

/** False, with nothing written, when the file would grow beyond the limit. */
function appendWithin(file: string, bytes: Uint8Array, limit: number): boolean {
  const handle = openSync(file, 'a')
  try {
    const { size } = fstatSync(handle)
    if (size > 0 && size + bytes.length > limit) return false
    writeSync(handle, bytes)
    return true
  } finally {
    closeSync(handle)
  }
}

/** A file that another program holds open grows on until it is free. */
function beginAnew(file: string): void {
  try {
    renameSync(file, backupName(file))
  } catch {
    // the next line tries again
  }
}

/** "note.log" becomes "note.1.log". */
function backupName(file: string): string {
  const { dir, name, ext } = parse(file)
  return format({ dir, name: `${name}.1`, ext })
}
