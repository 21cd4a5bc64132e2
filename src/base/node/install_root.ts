import { readFileSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** Where the program is installed: a folder "platform" marks it, at or above the folder of its scripts. */
export function findInstallRoot(scriptFolder: string): string {
  const candidates: string[] = []
  for (let folder = dirname(scriptFolder); candidates.length < 5; folder = dirname(folder)) candidates.push(folder)
  return candidates.find((folder) => isFolder(join(folder, 'platform'))) ?? candidates.at(-1) ?? ''
}

/** The program's version as the cloud sees it. Fails without a version record. */
export function readClientVersion(installRoot: string): string {
  const { ver } = JSON.parse(readFileSync(versionFilePath(installRoot), 'utf8')) as { ver?: unknown }
  if (typeof ver !== 'string') throw new TypeError('no field "ver"')
  return ver
}

export function versionFilePath(installRoot: string): string {
  const platform: string = process.platform
  if (platform === 'darwin') return join(installRoot, 'platform', 'mac', 'version_mac.json')
  if (platform === 'linux') return join(installRoot, 'platform', 'linux', 'version_linux.json')
  if (platform === 'openharmony') return join(installRoot, 'platform', 'harmony', 'version_harmony.json')
  return join(installRoot, 'version.json')
}

const isFolder = (path: string): boolean => statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false
