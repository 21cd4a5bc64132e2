/** Where the program's own files lie: in development its sources and what was built of them, else only the latter. */
import { basename, extname, join, resolve } from 'node:path'
import { appFolders } from '../base/node/app_folders.ts'
import { findInstallRoot, readClientVersion } from '../base/node/install_root.ts'

/** Holds the folders of the main process and the core. */
export const distributionFolder = resolve(import.meta.dirname, '..')
export const runsFromSources = basename(distributionFolder) === 'src'
const builtFolder = runsFromSources ? join(distributionFolder, '../dist') : distributionFolder

export const pagesFolder = join(builtFolder, 'renderer')
export const pageBridgeFile = join(builtFolder, 'page_bridge', 'index.js')

/** The processes beside the main one. */
export const CHILD_SCRIPTS = {
  core: 'core/index',
  mirrorEngine: 'mirror/index',
  transferServer: 'core/capabilities/transfer/pipe_adapter/server',
}

export const scriptPath = (name: string): string => join(distributionFolder, `${name}${extname(import.meta.filename)}`)

/** What the browser behind the windows keeps, and settings that belong to it. */
export const userDataFolder = (): string => join(appFolders().cacheRoot, 'browser')

/** Keeps scripts in the form that the next start loads at once; only this user may write there. */
export const compileCacheFolder = (): string => join(appFolders().cacheRoot, 'compiled')

export const installFolder = (): string => findInstallRoot(distributionFolder)

export const iconFile = (): string => join(installFolder(), 'platform', 'tray', 'trayTemplate.png')

export const clientVersion = (): string => readClientVersion(installFolder())
