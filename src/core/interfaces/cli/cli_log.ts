import { logLine } from '../../platform/logging/core_log.ts'

export interface CliLogger {
  readonly info: (text: string) => void
  readonly warn: (text: string) => void
  readonly error: (text: string) => void
}

/** The tool's own lines in "note.log"; each begins with a tag such as "[CLI 登录]". */
export const cliLog: CliLogger = {
  info: (text) => logLine('default', 'info', text),
  warn: (text) => logLine('default', 'warn', text),
  error: (text) => logLine('default', 'error', text),
}

const MOBILE = /^\d{11}$/

/** 138****5678; whatever is no phone number is left out. */
export const maskAccountForLog = (account = ''): string =>
  MOBILE.test(account) ? `${account.slice(0, 3)}****${account.slice(7)}` : '未记录账号'
