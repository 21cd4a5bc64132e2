/** The secret start values: they come in the environment, are read once, and then leave it. */
import { eraseStartEnvironment } from '../../../base/node/start_environment.ts'

export interface StartSecrets {
  readonly token: string
  readonly secret: string
  readonly userToken: string
  readonly refreshToken: string
  readonly sessionToken: string
  readonly signSecret: string
  readonly proxyPassword: string
}

const VARIABLES: Readonly<Record<keyof StartSecrets, string>> = {
  token: 'CORE_LOGIN_TOKEN',
  secret: 'CORE_LOGIN_SECRET',
  userToken: 'CORE_LOGIN_USER_TOKEN',
  refreshToken: 'CORE_LOGIN_REFRESH_TOKEN',
  sessionToken: 'CORE_AUTH_SESSION_TOKEN',
  signSecret: 'CORE_AUTH_SIGN_SECRET',
  proxyPassword: 'CORE_PROXY_PASSWORD',
}

let secrets: StartSecrets | undefined

/** Taken out of the environment at the first call, so that no process which the core starts inherits or finds them. */
export function startSecrets(): StartSecrets {
  if (secrets) return secrets
  secrets = takeSecrets(process.env)
  eraseStartEnvironment(process.pid, (name) => Object.values(VARIABLES).includes(name))
  return secrets
}

/**
 * The request check's pair, for a core without a parent process. To be called before the HTTP server is made: without
 * the pair every route is public.
 */
export function setRequestCheck({ sessionToken, signSecret }: Pick<StartSecrets, 'sessionToken' | 'signSecret'>): void {
  secrets = { ...startSecrets(), sessionToken, signSecret }
}

function takeSecrets(env: NodeJS.ProcessEnv): StartSecrets {
  const take = (name: keyof StartSecrets): string => {
    const value = env[VARIABLES[name]] ?? ''
    delete env[VARIABLES[name]]
    return value
  }
  return {
    token: take('token'),
    secret: take('secret'),
    userToken: take('userToken'),
    refreshToken: take('refreshToken'),
    sessionToken: take('sessionToken'),
    signSecret: take('signSecret'),
    proxyPassword: take('proxyPassword'),
  }
}
