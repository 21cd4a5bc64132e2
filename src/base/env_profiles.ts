import { systemAppData } from './app_data.ts'
import table from './env-urls.json' with { type: 'json' }

/** The base addresses of one cloud, none with a trailing slash. */
export type EnvProfile = (typeof table)['profiles']['production']

/** What a process can tell about the marker file: the page bridge in a page, Node elsewhere. */
interface Surroundings {
  readonly shell?: {
    readonly cachePath?: string
    /** The marker's text, while there is one. */
    readonly devConfig?: string
    cacheJoin?(parts: string[]): string
  }
  readonly process?: {
    readonly argv: readonly string[]
    readonly platform: string
    readonly env: Readonly<Record<string, string | undefined>>
    getBuiltinModule?(name: 'node:fs'): {
      statSync(path: string): { isFile(): boolean }
      readFileSync(path: string, encoding: 'utf8'): string
    }
  }
}

const surroundings = globalThis as unknown as Surroundings

/** The marker "dev.config" in the application's cache folder, or "" when that folder is unknown here. */
export function getDevConfigPath(): string {
  try {
    const { shell, process } = surroundings
    if (shell?.cachePath) return shell.cacheJoin?.([shell.cachePath, 'dev.config']) ?? `${shell.cachePath}/dev.config`
    if (!process) return ''
    const user = process.argv.indexOf('--user')
    const cacheRoot = user < 0 ? undefined : process.argv[user + 2]
    if (cacheRoot) return `${cacheRoot}/dev.config`
    const { env, platform } = process
    const appData = env.APPDATA || systemAppData(env, platform, env.HOME || env.USERPROFILE || '')
    return `${appData}/strivo/dev.config`
  } catch {
    return '' // without a marker the current profile holds
  }
}

/** "test" while the marker exists, else the table's current profile. */
export function getCurrentEnv(): keyof typeof table.profiles {
  const current = table.current === 'test' ? 'test' : 'production'
  try {
    return 'test' in table.profiles && markerExists(getDevConfigPath()) ? 'test' : current
  } catch {
    return current
  }
}

/**
 * The profile of this process. A marker that holds an address, such as "http://127.0.0.1:5000", moves the test
 * profile there, so that several development clouds can run side by side.
 */
export function resolveProfile(): EnvProfile {
  const env = getCurrentEnv()
  const profile = table.profiles[env]
  return env === 'test' ? moveProfile(profile, readMarker(getDevConfigPath())) : profile
}

/** The same profile on another server; a text that is no http address leaves it as it is. */
function moveProfile(profile: EnvProfile, address: string): EnvProfile {
  const server = URL.canParse(address.trim()) ? new URL(address.trim()) : undefined
  if (!server || !/^https?:$/.test(server.protocol)) return profile
  const move = (value: string) =>
    value.replace(/^(http|ws)s?:\/\/[^/]+/, (_all, kind: string) => server.origin.replace(/^http/, kind))
  return Object.fromEntries(Object.entries(profile).map(([name, value]) => [name, move(value)])) as EnvProfile
}

function markerExists(path: string): boolean {
  if (!path) return false
  const { shell, process } = surroundings
  if (shell?.cachePath) return shell.devConfig !== undefined
  return process?.getBuiltinModule?.('node:fs').statSync(path).isFile() ?? false
}

function readMarker(path: string): string {
  try {
    const { shell, process } = surroundings
    if (shell?.cachePath) return shell.devConfig ?? ''
    return process?.getBuiltinModule?.('node:fs').readFileSync(path, 'utf8') ?? ''
  } catch {
    return '' // an unreadable marker still selects the test profile, at its usual address
  }
}
