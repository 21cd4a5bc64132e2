/** The command line of `strivo-cli`, as client and daemon read it. */
import { DEFAULT_OPEN_MODEL_PORT } from '../../../base/node/open_model_config.ts'
import { loadSession } from '../../../base/node/session_store.ts'
import { cliTerminalLog } from './terminal.ts'

const OPTIONS: readonly (readonly [option: string, description: string])[] = [
  ['--help', 'Show this help message'],
  ['--login', 'Output a remote login URL and QR code'],
  ['--login-status', 'Show whether the CLI session is logged in'],
  ['--login-browser', 'Open the local Web login/account page'],
  ['--settings', 'Output a remote login or settings URL and QR code'],
  ['--upload-logs', 'Upload current CLI diagnostic logs'],
  ['--logout', 'Clear the CLI login session and reopen login'],
  ['--stop', 'Stop the background Strivo CLI service'],
  ['--username <v>', 'Login username'],
  ['--password <v>', 'Login password'],
  ['--port <v>', `Core service port (default: ${DEFAULT_OPEN_MODEL_PORT})`],
  ['--ctx-path <v>', 'Runtime resource root path'],
]
const OPTION_WIDTH = 17

/** Take the argument behind them as their value. */
const CLI_VALUE_FLAGS: readonly string[] = ['--username', '--password', '--port', '--ctx-path']
const CLI_BOOLEAN_FLAGS: readonly string[] = [
  '--help',
  '-h',
  '--login',
  '--login-status',
  '--login-browser',
  '--settings',
  '--logout',
  '--stop',
  '--upload-logs',
]
/** What a daemon hands on to its successor, in this order. */
const RUNTIME_FLAGS = ['--port', '--ctx-path'] as const

export const hasFlag = (args: readonly string[], ...options: readonly string[]): boolean =>
  options.some((option) => args.includes(option))

/** What follows the option's first occurrence; empty without one. */
export function getArgValue(args: readonly string[], option: string): string {
  const place = args.indexOf(option)
  return place < 0 ? '' : (args[place + 1] ?? '')
}

/** The message for the user, or nothing when the arguments can be carried out. */
export function validateCliArgs(args: readonly string[]): string | undefined {
  for (let place = 0; place < args.length; place++) {
    const argument = args[place] ?? ''
    if (CLI_BOOLEAN_FLAGS.includes(argument)) continue
    if (CLI_VALUE_FLAGS.includes(argument)) {
      const value = args[++place]
      if (!value || value.startsWith('--')) return `${argument} 缺少参数值。`
      continue
    }
    const complaint = argument.startsWith('--') ? '不支持的 CLI 命令' : '无法识别的 CLI 参数'
    return `${complaint}：${argument}。请运行 strivo-cli --help。`
  }
  if (hasFlag(args, '--username') !== hasFlag(args, '--password')) return '--username 与 --password 必须同时提供。'
  if (hasFlag(args, '--login-browser') && hasFlag(args, '--login', '--username', '--password'))
    return '--login-browser 不能与 --login、--username 或 --password 同时使用。'
  for (const lonely of ['--login-status', '--upload-logs'])
    if (hasFlag(args, lonely) && args.length > 1) return `${lonely} 不能与其他参数同时使用。`
  if (hasFlag(args, '--port') && toPort(getArgValue(args, '--port')) === undefined)
    return '--port 必须是 1 到 65535 之间的整数。'
  return undefined
}

/** The port that a text names, if it names one. */
export function toPort(text = ''): number | undefined {
  const port = text.trim() ? Number(text) : 0
  return Number.isInteger(port) && port >= 1 && port <= 65_535 ? port : undefined
}

export const extractRuntimeConfigArgs = (args: readonly string[]): string[] => mergeRuntimeConfigArgs([], args)

/** The incoming values win over the current ones. */
export const mergeRuntimeConfigArgs = (current: readonly string[], incoming: readonly string[]): string[] =>
  RUNTIME_FLAGS.flatMap((option) => {
    const value = getArgValue(incoming, option) || getArgValue(current, option)
    return value ? [option, value] : []
  })

export const hasRuntimeCommand = (args: readonly string[]): boolean => args.some((one) => one.startsWith('--'))

export const getCliLoginStatusText = async (): Promise<string> => ((await loadSession('cli')) ? '已登录' : '未登录')

export const getCliHelpText = (): string =>
  [
    'Strivo CLI',
    '',
    'Usage:',
    '  strivo-cli [options]  Start or control the background Core service',
    '',
    'Options:',
    ...OPTIONS.map(([option, description]) => `  ${option.padEnd(OPTION_WIDTH)}${description}`),
    '',
    'Strivo CLI runs in the background. Closing the terminal does not stop it.',
  ].join('\n')

export const printCliHelp = (): void => cliTerminalLog(getCliHelpText())
