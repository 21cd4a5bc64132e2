import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { coreAppData } from '../../../../base/node/app_folders.ts'
import { startSecrets } from '../../../platform/runtime/start_secrets.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

type AuthMode = 'protected' | 'public'

interface RouteRule {
  /** Upper case; absent for any method. */
  readonly method?: string
  /** A trailing "*" stands for any rest. */
  readonly path: string
}

export interface CoreAuthRuntime {
  readonly enabled: boolean
  /** The mode of a route that no rule names. */
  readonly defaultMode: AuthMode
  readonly publicRoutes: readonly RouteRule[]
  readonly sessionToken: string
  readonly signSecret: string
  /** How far a request's time may lie from ours, before or after. */
  readonly maxSkewMs: number
  /** For so long no nonce is accepted twice. */
  readonly replayWindowMs: number
}

const DEFAULT_PUBLIC_ROUTES: readonly RouteRule[] = [
  { path: '/common/testProxy' },
  { path: '/open-model/sync' },
  { method: 'GET', path: '/sync/status' },
  { path: '/open-model-note/*' },
  { path: '/open-model-book/*' },
  { path: '/open-model-schedule/*' },
  { path: '/open-model-office/*' },
  { path: '/open-model-common/*' },
  { method: 'GET', path: '/opencode/home-welcome-icons/*' },
]

export const DEFAULT_RUNTIME: CoreAuthRuntime = {
  enabled: true,
  defaultMode: 'protected',
  publicRoutes: DEFAULT_PUBLIC_ROUTES,
  sessionToken: '',
  signSecret: '',
  maxSkewMs: 300_000,
  replayWindowMs: 300_000,
}

let coreAuthRuntime = DEFAULT_RUNTIME

export const getCoreAuthRuntime = (): CoreAuthRuntime => coreAuthRuntime

/** Reads the start values, the environment and the configuration file; once, when the server is made. */
export function initCoreAuthContextFromProcessArgs(
  env: Readonly<Record<string, string | undefined>> = process.env,
  { sessionToken, signSecret }: Pick<CoreAuthRuntime, 'sessionToken' | 'signSecret'> = startSecrets(),
): void {
  const file = readConfigFile(join(coreAppData(env), 'strivo', 'core_auth_config.json'))
  const ownPaths = (env.CORE_AUTH_PUBLIC_PATHS ?? '').split(',').flatMap((path) => routeRule({ path }))
  coreAuthRuntime = {
    ...DEFAULT_RUNTIME,
    enabled: (asSwitch(env.CORE_AUTH_ENABLED) ?? file.enabled ?? true) && sessionToken !== '' && signSecret !== '',
    defaultMode: env.CORE_AUTH_DEFAULT_MODE === 'public' ? 'public' : (file.defaultMode ?? 'protected'),
    publicRoutes: ownPaths.length ? ownPaths : (file.publicRoutes ?? DEFAULT_PUBLIC_ROUTES),
    sessionToken,
    signSecret,
  }
}

export const isCoreAuthEnabled = ({ enabled, sessionToken, signSecret } = coreAuthRuntime): boolean =>
  enabled && sessionToken !== '' && signSecret !== ''

export function getRequestAuthMode(method: string, path: string, runtime = coreAuthRuntime): AuthMode {
  if (!isCoreAuthEnabled(runtime)) return 'public'
  const [bare = ''] = path.split('?')
  const wanted = bare.startsWith('/') ? bare : `/${bare}`
  const isPublic = runtime.publicRoutes.some(
    (rule) =>
      (!rule.method || rule.method === method.toUpperCase()) &&
      (rule.path.endsWith('*') ? wanted.startsWith(rule.path.slice(0, -1)) : wanted === rule.path),
  )
  const mode = isPublic ? 'public' : runtime.defaultMode
  // the windows that close after a logout sign what they save
  return UserContext.getInstance().isSignedOut() ? 'protected' : mode
}

interface ConfigFile {
  enabled?: boolean | undefined
  defaultMode?: AuthMode | undefined
  publicRoutes?: RouteRule[] | undefined
}

function readConfigFile(path: string): ConfigFile {
  try {
    const value: unknown = JSON.parse(readFileSync(path, 'utf8'))
    if (typeof value !== 'object' || value === null) return {}
    const { enabled, defaultMode, publicRoutes } = value as Record<string, unknown>
    return {
      enabled: typeof enabled === 'boolean' ? enabled : undefined,
      defaultMode: defaultMode === 'public' ? 'public' : undefined,
      publicRoutes: Array.isArray(publicRoutes) ? publicRoutes.flatMap(routeRule) : undefined,
    }
  } catch {
    return {} // the file is optional, and a broken one must not open or close anything
  }
}

/** The rule in its normal form, or nothing when it names no path. */
function routeRule(item: unknown): RouteRule[] {
  const { method, path } = (typeof item === 'object' && item !== null ? item : {}) as Record<string, unknown>
  const [bare = ''] = typeof path === 'string' ? path.trim().split('?') : []
  if (!bare) return []
  const rule = { path: bare.startsWith('/') ? bare : `/${bare}` }
  const name = typeof method === 'string' ? method.trim().toUpperCase() : ''
  return [name ? { method: name, ...rule } : rule]
}

function asSwitch(value: string | undefined): boolean | undefined {
  const word = value?.trim().toLowerCase() ?? ''
  if (['1', 'true', 'yes', 'on'].includes(word)) return true
  if (['0', 'false', 'no', 'off'].includes(word)) return false
  return undefined
}
