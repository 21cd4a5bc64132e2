import { hostname, tmpdir } from 'node:os'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BridgeConstants } from '../../base/bridge_calls.ts'
import * as env from '../../base/env.ts'
import { getDevConfigPath } from '../../base/env_profiles.ts'
import { language, locale } from '../../base/locales/lang.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { getCachePath } from '../../base/node/cache_path.ts'
import { userFolder } from '../../base/node/user_folder.ts'
import { ANALYTICS } from '../../base/settings.ts'
import type { BridgeServices } from './services.ts'

/** Everything that does not change while a page is open, and the core's port, which is pushed when it does. */
export function bridgeConstants({
  programFolder,
  corePort,
  fontSize,
  isAssistantBlocked,
}: BridgeServices): BridgeConstants {
  const { isMac, isWin, isWin7, isDev, isMas, isLinux, isHar, updatePKGName } = env
  const { appData, corePorts } = appFolders()
  const cacheDir = getCachePath()
  const inCache = (...names: string[]) => join(cacheDir, ...names)
  return {
    platform: env.hostPlatform,
    flags: { isMac, isWin, isWin7, isDev, isMas, isLinux, isHar, isMentraDistributionBlocked: isAssistantBlocked() },
    paths: {
      appData,
      cachePath: cacheDir,
      opencodeDataPath: inCache('vidi', 'data', 'opencode'),
      logMkdirPath: inCache('log'),
      tempPath: inCache('temp'),
      updaterInstallLogPath: join(tmpdir(), 'strivo-updater-install.log'),
      pkgPath: inCache(updatePKGName),
      allLogPath: [inCache('log', 'app.log'), inCache('log', 'note.log')],
      zipLogPath: inCache('log', 'log.zip'),
      imagePath: inCache('data'),
    },
    versions: Object.fromEntries(Object.entries(process.versions).map(([name, version]) => [name, version ?? ''])),
    updatePKGName,
    port: corePort(),
    firstCorePort: corePorts.first,
    cacheDir,
    bookPath: inCache('books'),
    docuPath: isWin ? join(userFolder('DOCUMENTS'), 'StrivoFiles') : inCache('StrivoFiles'),
    dirname: programFolder,
    deviceName: hostname(),
    language,
    locale,
    fontSize: fontSize(),
    devConfig: readDevConfig(),
    analytics: ANALYTICS.host ? ANALYTICS : undefined,
  }
}

function readDevConfig(): string | undefined {
  try {
    return readFileSync(getDevConfigPath(), 'utf8')
  } catch {
    return undefined // as in every installed program
  }
}
