/** Programs that start when the user signs in to the desktop (Linux). */
import { existsSync } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { desktopCommand } from './links.ts'

/** One entry in the folder of the user's settings, `configHome`. */
export class LoginItem {
  private readonly folder: string
  private readonly name: string

  constructor(configHome: string, name: string) {
    this.folder = join(configHome, 'autostart')
    this.name = name
  }

  isSet(): boolean {
    return existsSync(this.file)
  }

  async set(title: string, command: readonly string[]): Promise<void> {
    await mkdir(this.folder, { recursive: true })
    const entry = ['[Desktop Entry]', 'Type=Application', `Name=${title}`, `Exec=${desktopCommand(command)}`]
    await writeFile(this.file, `${entry.join('\n')}\n`)
  }

  async remove(): Promise<void> {
    await rm(this.file, { force: true })
  }

  private get file(): string {
    return join(this.folder, `${this.name}.desktop`)
  }
}
