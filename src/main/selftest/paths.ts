import { existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { SelftestPathInfo } from '../../base/selftest.ts'
import { type AppFolders, appFolders } from '../../base/node/app_folders.ts'

let pathInfo: SelftestPathInfo | undefined

/** Where the automation bridge keeps its files; its folders exist after the first call. */
export const getSelftestPathInfo = (): SelftestPathInfo => (pathInfo ??= buildPathInfo())

export function buildPathInfo(folders: AppFolders = appFolders()): SelftestPathInfo {
  const { cacheRoot } = folders
  const primaryLogDir = join(cacheRoot, 'log')
  const legacyLogDir = join(cacheRoot, 'logs')
  const selftestRoot = join(cacheRoot, 'selftest')
  const screenshotDir = join(selftestRoot, 'screenshots')
  for (const folder of [primaryLogDir, screenshotDir]) mkdirSync(folder, { recursive: true })
  return {
    cacheRoot,
    primaryLogDir,
    legacyLogDir,
    availableLogDirs: [primaryLogDir, legacyLogDir].filter((folder) => existsSync(folder)),
    selftestRoot,
    screenshotDir,
    bridgeManifestPath: join(selftestRoot, 'bridge.json'),
    bridgeSocketPath: folders.socketPath('strivo-selftest-main'),
  }
}
