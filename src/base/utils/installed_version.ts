import type { Shell } from '../bridge_types.ts'
import { pageStorage } from '../page_storage.ts'

type VersionShell = Pick<
  Shell,
  'isHar' | 'isMac' | 'isLinux' | 'getDirname' | 'cacheJoin' | 'existsSync' | 'readFileSync'
>

type VersionResult = { code: 0; data: string } | { code: -1; data: unknown }

/** The record of the installed version, as text. It also lies in page storage afterwards, for the cloud client. */
export function readInstalledVersion(shell: VersionShell): VersionResult {
  try {
    const path = versionPath(shell)
    console.log('[version] file', path)
    const text = shell.readFileSync(path)
    if (!text) throw new Error(`no version record at ${path}`)
    console.log('[version]', text)
    pageStorage.setText('version', text)
    return { code: 0, data: text }
  } catch (error) {
    return { code: -1, data: error }
  }
}

/** Windows has the file in the working folder, the others near the program's scripts. */
function versionPath({ isHar, isMac, isLinux, getDirname, cacheJoin, existsSync }: VersionShell): string {
  const name = isHar ? 'harmony' : isMac ? 'mac' : isLinux ? 'linux' : undefined
  if (!name) return './version.json'
  const candidates = [1, 2, 3, 4].map((levels) =>
    cacheJoin([getDirname(), ...Array<string>(levels).fill('..'), 'platform', name, `version_${name}.json`]),
  )
  return candidates.slice(0, 3).find((path) => existsSync(path)) ?? candidates[3] ?? ''
}
