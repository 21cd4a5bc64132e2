/** Addresses that leave the program, and the one scheme that leads into it. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { runProgram, startDetached } from './programs.ts'
import { unseenCommand, writeValue } from './registry.ts'

/** Opens an address or a file with the system's program for it. The caller has decided that it may be opened. */
export async function openExternal(target: string): Promise<boolean> {
  // a target that looks like an option would be taken for one
  if (target.startsWith('-')) return false
  if (process.platform === 'darwin') return startDetached('open', [target])
  if (process.platform === 'win32') return startDetached('rundll32', ['url.dll,FileProtocolHandler', target])
  return startDetached('xdg-open', [target])
}

/** Shows a file in the file manager, marked where the file manager can do that. */
export async function showInFolder(path: string): Promise<boolean> {
  if (process.platform === 'darwin') return startDetached('open', ['-R', path])
  if (process.platform !== 'win32') return openExternal(dirname(path))
  // its exit code is 1 even when it has worked
  await startDetached('explorer', [`/select,"${path.replaceAll('"', '')}"`], true)
  return true
}

/**
 * Makes `command` the system's program for `scheme://` addresses of this user; true when that has worked. On macOS only
 * an application bundle can be that.
 */
export async function registerScheme(options: {
  scheme: string
  name: string
  command: readonly string[]
  icon: string
  /** Where the user's applications are listed (Linux). */
  dataHome?: string
  platform?: NodeJS.Platform
}): Promise<boolean> {
  const { platform = process.platform } = options
  if (platform === 'win32') return registerInWindows(options)
  if (platform !== 'linux') return false
  const { scheme, dataHome = process.env.XDG_DATA_HOME ?? join(homedir(), '.local', 'share') } = options
  const entry = `${scheme}-desktop.desktop`
  const folder = join(dataHome, 'applications')
  const type = `x-scheme-handler/${scheme}`
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, entry), desktopEntry(options, type))
  // only a cache of what the entries say
  await runProgram('update-desktop-database', [folder]).catch(() => {})
  await runProgram('xdg-mime', ['default', entry, type])
  const { output } = await runProgram('xdg-mime', ['query', 'default', type])
  return output.toString().trim() === entry
}

async function registerInWindows({ scheme, command }: { scheme: string; command: readonly string[] }): Promise<true> {
  const key = `HKCU\\Software\\Classes\\${scheme}`
  await writeValue(key, '', `URL:${scheme}`)
  await writeValue(key, 'URL Protocol', '')
  await writeValue(String.raw`${key}\shell\open\command`, '', unseenCommand([...command, '%1']))
  return true
}

function desktopEntry(
  { scheme, name, command, icon }: { scheme: string; name: string; command: readonly string[]; icon: string },
  type: string,
): string {
  return `[Desktop Entry]
Type=Application
Name=${name}
Exec=${desktopCommand(command)} %u
Icon=${icon}
Terminal=false
StartupWMClass=${scheme}
MimeType=${type};
`
}

/** A command line as desktop entries write it. */
export const desktopCommand = (command: readonly string[]): string => command.map(quoted).join(' ')

/** Only where it must be: xdg-open does not find a quoted program. */
function quoted(part: string): string {
  if (/^[\w@+=:,./-]+$/.test(part)) return part
  return `"${part.replaceAll('%', '%%').replace(/["`$\\]/g, '\\\\$&')}"`
}
