import type { LoginSession } from '../../base/node/session_store.ts'
import type { CoreSessionSecurity } from '../../base/node/core_request_signature.ts'
import type { ProxyInfo } from '../../base/page_records.ts'

export interface CoreStart {
  readonly session: LoginSession
  readonly security: CoreSessionSecurity
  readonly port: number
  readonly cacheRoot: string
  readonly distributionFolder: string
  /** Where the program is installed. */
  readonly appPath: string
  readonly isOpenModelBlocked: boolean
  readonly proxy: ProxyInfo | undefined
}

/** How the core is started. It reads most values by their position; secrets go into its environment alone. */
export function coreCommandLine(start: CoreStart): { args: string[]; secrets: Record<string, string> } {
  const { session, security, proxy } = start
  const { userId, sn } = session
  return {
    args: [
      '--port',
      String(start.port),
      '--user',
      userId,
      start.cacheRoot,
      sn,
      start.distributionFolder,
      jmqSerial(sn),
      '--app-path',
      start.appPath,
      '--resources-path',
      '',
      ...(start.isOpenModelBlocked ? ['--disable-open-model-service'] : []),
      ...(proxy ? ['--proxy', proxy.type, proxy.host, String(proxy.port), proxy.username] : []),
    ],
    secrets: {
      CORE_LOGIN_TOKEN: session.token,
      CORE_LOGIN_SECRET: session.secret,
      CORE_LOGIN_USER_TOKEN: session.userToken,
      CORE_LOGIN_REFRESH_TOKEN: session.refreshToken,
      CORE_AUTH_SESSION_TOKEN: security.sessionToken,
      CORE_AUTH_SIGN_SECRET: security.signSecret,
      ...(proxy ? { CORE_PROXY_PASSWORD: proxy.password } : {}),
    },
  }
}

/** The serial under which the cloud knows this computer. */
const jmqSerial = (sn: string): string => (sn.startsWith('gad-tn') ? sn : `jmq-pc_${sn}`)
