import { spawn } from 'node:child_process'
import { cliTerminalWarn } from '../terminal.ts'

/** Returns at once; without a browser the user reads the address in the terminal. */
export function openDefaultBrowser(address: string): void {
  const [program, ...args] = browserCommand(address)
  const warn = () => cliTerminalWarn(`无法自动打开浏览器，请手动访问：${address}`)
  spawn(program, args, { detached: true, stdio: 'ignore', windowsHide: true }).on('error', warn).unref()
}

function browserCommand(address: string): [string, ...string[]] {
  switch (process.platform) {
    case 'win32':
      return ['cmd.exe', '/d', '/s', '/c', 'start', '', address]
    case 'darwin':
      return ['open', address]
    default:
      return ['xdg-open', address]
  }
}
