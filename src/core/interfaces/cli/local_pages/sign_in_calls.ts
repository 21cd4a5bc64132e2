/** The calls by which a local page signs in; the login page makes them on either server. */
import type { CliSession } from '../cli_session.ts'
import { type CliLogger, maskAccountForLog } from '../cli_log.ts'
import type { Deadline } from './deadline.ts'
import { type ApiAnswer, type PageRequest, accepted, refused } from './local_page_server.ts'

/** How the pages reach the session store and the cloud. What fails here fails with a message for the user. */
export interface CliWebLoginDependencies {
  readonly loadSession: () => Promise<CliSession | null>
  readonly saveSession: (session: CliSession) => Promise<void>
  readonly deleteSession: () => Promise<void>
  readonly login: (account: string, password: string) => Promise<CliSession>
  readonly loginWithCode: (account: string, code: string) => Promise<CliSession>
  readonly requestLoginCode: (account: string) => Promise<void>
  readonly logger: CliLogger
}

interface CliLoginAccountView {
  readonly account: string
  readonly userId: string
}

/** What a page learns of a session: no token. */
export const toCliLoginAccountView = (session: CliSession | null): CliLoginAccountView | null =>
  session && { account: session.account ?? '', userId: session.userId }

const MOBILE = /^\d{11}$/
const NOT_CONFIGURED = '当前 CLI 登录服务未配置账号认证'

/** The settings page works without them, but cannot switch accounts then. */
export type SignInOperations = Partial<
  Pick<CliWebLoginDependencies, 'saveSession' | 'login' | 'loginWithCode' | 'requestLoginCode'>
>

/** Undefined for a path that is none of these calls. */
export async function answerSignInCall(
  request: PageRequest,
  dependencies: SignInOperations & Pick<CliWebLoginDependencies, 'logger'>,
  deadline: Deadline,
): Promise<ApiAnswer | undefined> {
  const { login, loginWithCode, requestLoginCode, saveSession, logger } = dependencies
  const invalid = (message: string, what: string) => {
    logger.warn(`[CLI 登录] ${what}参数校验失败`)
    return refused(400, message)
  }
  const signIn = async (account: string, kind: string, ask: (() => Promise<CliSession>) | undefined) => {
    if (!ask || !saveSession) throw new Error(NOT_CONFIGURED)
    logger.info(`[CLI 登录] 开始${kind}登录账号 ${maskAccountForLog(account)}`)
    const session = { ...(await ask()), account }
    await saveSession(session)
    deadline.clear()
    logger.info(`[CLI 登录] ${kind}登录成功，账号 ${maskAccountForLog(account)}，用户 ID ${session.userId}`)
    return accepted({ account: toCliLoginAccountView(session), loginExpiresAt: null })
  }
  switch (request.path) {
    case '/api/login': {
      const { account, password } = await readFields(request)
      if (!MOBILE.test(account) || password.length < 6 || password.length > 16)
        return invalid('手机号或密码格式不正确', '登录')
      return signIn(account, '', login && (() => login(account, password)))
    }
    case '/api/code-login': {
      const { account, code } = await readFields(request)
      if (!MOBILE.test(account) || !/^\d{6}$/.test(code)) return invalid('手机号或验证码格式不正确', '验证码登录')
      return signIn(account, '验证码', loginWithCode && (() => loginWithCode(account, code)))
    }
    case '/api/request-code': {
      const { account } = await readFields(request)
      if (!MOBILE.test(account)) return invalid('请输入正确的 11 位手机号', '验证码发送')
      if (!requestLoginCode) throw new Error(NOT_CONFIGURED)
      await requestLoginCode(account)
      logger.info(`[CLI 登录] 已请求向账号 ${maskAccountForLog(account)} 发送验证码`)
      return accepted()
    }
    default:
      return undefined
  }
}

async function readFields(request: PageRequest): Promise<{ account: string; code: string; password: string }> {
  const { account, code, password } = await request.readBody()
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  // blanks around a password belong to it
  return { account: text(account).trim(), code: text(code).trim(), password: text(password) }
}
