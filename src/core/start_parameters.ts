import { mkdirSync } from 'node:fs'
import { isAbsolute, join } from 'node:path'
import { coreAppData } from '../base/node/app_folders.ts'
import { type ProxySetting, initProxyInfo } from './platform/runtime/proxy_context.ts'
import { initDefaultRuntime, initUserInfoFromSession } from './platform/runtime/runtime.ts'
import { type StartSecrets, startSecrets } from './platform/runtime/start_secrets.ts'
import { UserContext } from './platform/runtime/user_context.ts'

/** The core's command line; each switch is followed by its values, by position. Secrets never stand there. */
export interface CoreCommandLine {
  readonly port?: number | undefined
  readonly user?: { userId: string; cacheRoot: string; sn: string; ctxPath?: string; jmqSN?: string } | undefined
  readonly proxy?: ProxySetting | undefined
}

export function readCommandLine(args: readonly string[]): CoreCommandLine {
  const valuesOf = (name: string): readonly string[] | undefined => {
    const place = args.indexOf(name)
    return place < 0 ? undefined : args.slice(place + 1)
  }
  const user = valuesOf('--user')
  const proxy = valuesOf('--proxy')
  const port = Number.parseInt(valuesOf('--port')?.[0] ?? '', 10)
  return {
    port: Number.isNaN(port) ? undefined : port,
    user: user && readUser(user),
    proxy: proxy && { type: proxy[0], host: proxy[1], port: proxy[2], username: proxy[3] },
  }
}

/** Completes the runtime context and returns the folder of the logs. */
export function initRuntime(
  { port, user, proxy }: CoreCommandLine,
  secrets: StartSecrets = startSecrets(),
  context = UserContext.getInstance(),
): string {
  initDefaultRuntime(context)
  const appdata = coreAppData()
  const ownRoot = join(appdata, 'strivo')
  const cacheRoot = user && isAbsolute(user.cacheRoot) ? user.cacheRoot : ownRoot
  if (user) {
    const { userId, sn, ctxPath, jmqSN } = user
    const { token, secret, userToken, refreshToken } = secrets
    const options = { appdata, cacheRoot, ctxPath, jmqSN, port, sessionScope: 'desktop' } as const
    initUserInfoFromSession({ userId, sn, token, secret, userToken, refreshToken }, options, context)
  }
  // The stores open for nobody too, in a folder of their own.
  else mkdirSync(context.cachePath, { recursive: true })
  if (proxy) initProxyInfo({ ...proxy, password: secrets.proxyPassword })
  if (port !== undefined) context.port = port
  return join(cacheRoot, user ? 'log' : 'logs')
}

function readUser([userId = '', cacheRoot = '', sn = '', ctxPath, jmqSN]: readonly string[]): CoreCommandLine['user'] {
  return { userId, cacheRoot, sn, ctxPath, jmqSN }
}
