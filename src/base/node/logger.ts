import { readFileSync } from 'node:fs'
import { cpus, freemem, homedir, totalmem, version } from 'node:os'
import { join } from 'node:path'
import { inspect } from 'node:util'
import { isDev } from '../env.ts'
import { getCachePath } from './cache_path.ts'
import { type LogLevel, appendLogLine, fileLogSink, localTime, setLogSink, writeLog } from './log.ts'

const write =
  (level: LogLevel) =>
  (...values: unknown[]): void =>
    writeLog('default', level, entryText(values))

/** The main process's log. Until `initLog` its lines go to the console. */
export const logger = {
  log: write('info'),
  info: write('info'),
  warn: write('warn'),
  error: write('error'),
  /** Writes what a person needs to know of this machine, as bare lines. */
  system(): void {
    for (const line of systemInformation()) {
      if (logFile) appendLogLine(logFile, line)
      if (isDev || !logFile) console.info(line)
    }
  },
}

let logFile: string | undefined

/**
 * Opens "app.log" and catches the process's uncaught errors, which end nothing from then on. A broken pipe is no
 * error worth a line: the other side has gone.
 */
export function initLog(onUncaught?: (error: unknown) => void): void {
  if (logFile) return
  logFile = join(getCachePath(), 'log', 'app.log')
  const line = (_category: string, level: LogLevel, text: string) => `[${localTime()}] [${level}] ${text}`
  setLogSink(fileLogSink({ default: { file: logFile, isOnConsole: isDev } }, line))
  const report = (error: unknown) => {
    if (error instanceof Error && 'code' in error && error.code === 'EPIPE') return
    logger.error(error)
    onUncaught?.(error)
  }
  process.on('uncaughtException', report)
  process.on('unhandledRejection', report)
}

function entryText(values: readonly unknown[]): string {
  return values.map((value) => (typeof value === 'string' ? value : inspect(value, { depth: 6 }))).join(' ')
}

function systemInformation(): string[] {
  const processors = cpus()
  const { all, own, shared } = processMemory()
  return [
    '=========================',
    '## system info',
    `* CPUs: ${processors[0]?.model} (core: ${processors.length} x speed: ${processors[0]?.speed} )`,
    `* System Memory: total= ${totalmem()} ,free= ${freemem()}`,
    `* Process Memory: total= ${all} ,private= ${own} ,shared= ${shared}`,
    `* Home Dir: ${homedir()}`,
    `* OS: ${process.platform} ( ${version()} )`,
    `* Arch: ${process.arch}`,
    '=========================',
  ]
}

/** In bytes. Only Linux tells how much of it is shared. */
function processMemory(): { all: number; own: number; shared: number } {
  const all = process.memoryUsage.rss()
  try {
    const [, resident = 1, sharedPages = 0] = readFileSync('/proc/self/statm', 'utf8').split(' ').map(Number)
    const shared = Math.round((all * sharedPages) / resident)
    return { all, own: all - shared, shared }
  } catch {
    return { all, own: all, shared: 0 }
  }
}
