import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { cliTerminalWarn } from '../terminal.ts'

export interface ShownPage {
  readonly address: string
  /** What the user is told when no browser could be started; empty when one was. */
  readonly hint: string
}

export async function openDefaultBrowser(address: string): Promise<ShownPage> {
  const [program, ...args] = browserCommand(address)
  const browser = spawn(program, args, { detached: true, stdio: 'ignore', windowsHide: true })
  browser.unref()
  try {
    await once(browser, 'spawn')
    return { address, hint: '' }
  } catch {
    const hint = `无法自动打开浏览器，请手动访问：${address}`
    cliTerminalWarn(hint)
    return { address, hint }
  }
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
