import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { systemAppData } from '../app_data.ts'
import { isLinux } from '../env.ts'

const USUAL_NAMES = { DESKTOP: 'Desktop', DOCUMENTS: 'Documents', DOWNLOAD: 'Downloads' } as const

/** One of the user's own folders; on Linux its name follows the language of the system. */
export function userFolder(kind: keyof typeof USUAL_NAMES): string {
  const usual = join(homedir(), USUAL_NAMES[kind])
  if (!isLinux) return usual
  try {
    const settings = readFileSync(
      join(systemAppData(process.env, process.platform, homedir()), 'user-dirs.dirs'),
      'utf8',
    )
    const named = new RegExp(`^XDG_${kind}_DIR="(.+)"$`, 'm').exec(settings)?.[1]
    return named?.replace('$HOME', homedir()) ?? usual
  } catch {
    return usual // many systems have no such file
  }
}
