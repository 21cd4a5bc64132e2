/** Programs that start when the user signs in to the desktop. */
import { existsSync } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { desktopCommand } from './links.ts'
import { deleteValue, readValue, unseenCommand, writeValue } from './registry.ts'

interface LoginItem {
  isSet(): Promise<boolean>
  set(title: string, command: readonly string[]): Promise<void>
  remove(): Promise<void>
}

/** `configHome` is the folder in which the user's programs keep their settings. */
export function loginItem(configHome: string, name: string, platform = process.platform): LoginItem {
  if (platform === 'win32') return new RunValue(name)
  if (platform !== 'darwin') return new EntryFile(join(configHome, 'autostart', `${name}.desktop`), desktopEntry)
  // a real login item would have to be an application bundle
  return new EntryFile(join(configHome, '..', 'LaunchAgents', `${name}.plist`), launchAgent(name))
}

/** One file that the desktop reads. */
class EntryFile implements LoginItem {
  private readonly file: string
  private readonly write: (title: string, command: readonly string[]) => string

  constructor(file: string, write: (title: string, command: readonly string[]) => string) {
    this.file = file
    this.write = write
  }

  async isSet(): Promise<boolean> {
    return existsSync(this.file)
  }

  async set(title: string, command: readonly string[]): Promise<void> {
    await mkdir(dirname(this.file), { recursive: true })
    await writeFile(this.file, this.write(title, command))
  }

  async remove(): Promise<void> {
    await rm(this.file, { force: true })
  }
}

const desktopEntry = (title: string, command: readonly string[]): string =>
  `${['[Desktop Entry]', 'Type=Application', `Name=${title}`, `Exec=${desktopCommand(command)}`].join('\n')}\n`

const launchAgent = (name: string) => (_title: string, command: readonly string[]) =>
  `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <key>Label</key><string>${name}</string>
  <key>ProgramArguments</key>
  <array>
${command.map((part) => `    <string>${part.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</string>`).join('\n')}
  </array>
  <key>RunAtLoad</key><true/>
</dict>
</plist>
`

const CURRENT_VERSION = String.raw`HKCU\Software\Microsoft\Windows\CurrentVersion`
const RUN = String.raw`${CURRENT_VERSION}\Run`
/** Here the task manager notes what the user has switched off: its first byte is odd then. */
const APPROVED = String.raw`${CURRENT_VERSION}\Explorer\StartupApproved\Run`

class RunValue implements LoginItem {
  private readonly name: string

  constructor(name: string) {
    this.name = name
  }

  async isSet(): Promise<boolean> {
    if ((await readValue(RUN, this.name)) === undefined) return false
    const approved = await readValue(APPROVED, this.name)
    return Number.parseInt(approved?.slice(0, 2) ?? '0', 16) % 2 === 0
  }

  async set(_title: string, command: readonly string[]): Promise<void> {
    await writeValue(RUN, this.name, unseenCommand(command))
    await deleteValue(APPROVED, this.name)
  }

  async remove(): Promise<void> {
    await deleteValue(RUN, this.name)
  }
}
