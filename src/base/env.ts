/**
 * What this machine and build are. Pages have no `process`: there the page bridge publishes the main process's
 * `hostPlatform` as the global `strivoPlatform` before the page's own scripts run.
 */

export interface HostPlatform {
  /** as Node names it: "win32", "linux", "darwin", "openharmony" */
  readonly platform: string
  /** the system's release, such as "6.1.7601" */
  readonly release: string
  readonly mode: string
  readonly isMas: boolean
  /** flags to override for development and tests, such as "isAssistantOff=0,isUpdaterOff=0" */
  readonly overrides: string
}

interface PlatformFlags {
  /** Windows, and Linux too: it goes the Windows ways. Windows alone is `isWin && !isLinux`. */
  readonly isWin: boolean
  readonly isHar: boolean
  readonly isWin7: boolean
  readonly isMac: boolean
  readonly isLinux: boolean
  readonly isMas: boolean
  /** True on Linux, where these three features are missing. */
  readonly isAssistantOff: boolean
  readonly isOpenModelOff: boolean
  readonly isUpdaterOff: boolean
  /** On Linux no menu offers the export as PDF. */
  readonly isPdfExportOff: boolean
  readonly isDev: boolean
  readonly isTest: boolean
  readonly isPro: boolean
}

export function platformFlags(host: HostPlatform): PlatformFlags {
  const isLinux = host.platform === 'linux'
  const flags: PlatformFlags = {
    isWin: host.platform === 'win32' || isLinux,
    isHar: host.platform === 'openharmony',
    isWin7: host.platform === 'win32' && host.release.startsWith('6.1'),
    isMac: host.platform === 'darwin',
    isLinux,
    isMas: host.isMas,
    isAssistantOff: isLinux,
    isOpenModelOff: isLinux,
    isUpdaterOff: isLinux,
    isPdfExportOff: isLinux,
    isDev: host.mode === 'development',
    isTest: host.mode === 'test',
    isPro: host.mode !== 'development' && host.mode !== 'test',
  }
  const overrides = host.overrides
    .split(',')
    .map((item) => item.trim().split('='))
    .filter(([name = '']) => Object.hasOwn(flags, name))
    .map(([name, value]) => [name, value !== '0'])
  return { ...flags, ...Object.fromEntries(overrides) }
}

export function updatePackageName(flags: PlatformFlags): string {
  const ending = flags.isHar ? 'hap' : flags.isMac ? 'pkg' : flags.isLinux ? 'deb' : 'exe'
  return `墨笺笔记PC端更新包.${ending}`
}

export const hostPlatform = findHost()
const flags = platformFlags(hostPlatform)

export const {
  isWin,
  isHar,
  isWin7,
  isMac,
  isLinux,
  isMas,
  isAssistantOff,
  isOpenModelOff,
  isUpdaterOff,
  isPdfExportOff,
  isDev,
  isTest,
  isPro,
} = flags
export const updatePKGName = updatePackageName(flags)
/** The system draws the title bars. On Windows the browser cannot leave them out, so pages have none of their own. */
export const useNativeFrame = isHar || (isWin && !isLinux)
export const windowTitleBarStyle = useNativeFrame ? 'default' : 'hidden'

console.log('runtimeMode', hostPlatform.mode)

function findHost(): HostPlatform {
  const { process, strivoPlatform, navigator } = globalThis as {
    process?: {
      platform?: string
      mas?: boolean
      env?: Record<string, string | undefined>
      getBuiltinModule?: (name: 'os') => { release(): string }
    }
    strivoPlatform?: HostPlatform
    navigator?: { userAgent?: string }
  }
  if (strivoPlatform) return strivoPlatform
  if (process?.platform)
    return {
      platform: process.platform,
      release: process.getBuiltinModule?.('os').release() ?? '',
      mode: process.env?.MODE || process.env?.NODE_ENV || '',
      isMas: process.mas === true,
      overrides: process.env?.STRIVO_FLAGS ?? '',
    }
  const agent = navigator?.userAgent ?? ''
  const platform = /Windows/.test(agent) ? 'win32' : /Mac OS X/.test(agent) ? 'darwin' : 'linux'
  return { platform, release: '', mode: '', isMas: false, overrides: '' }
}
