/** The local login page and its server, which ends with "完成", when its last page is closed after signing in, or when nobody signs in. */
import { errorMessage } from '../../../../base/error_message.ts'
import { maskAccountForLog } from '../cli_log.ts'
import { cliTerminalLog } from '../terminal.ts'
import { Deadline } from './deadline.ts'
import { LocalPageServer, accepted, newPageToken, refused } from './local_page_server.ts'
import { renderCliWebLoginPage } from './login_page.ts'
import { type ShownPage, openDefaultBrowser } from './open_browser.ts'
import { type CliWebLoginDependencies, answerSignInCall } from './sign_in_calls.ts'

const CLI_WEB_LOGIN_TIMEOUT_MS = 900_000
const BODY_LIMIT = 8192

interface CliWebLoginHandle {
  readonly url: string
  readonly csrfToken: string
  /** Settles when the server has closed: true when the user finished. */
  readonly completed: Promise<boolean>
  readonly close: () => Promise<void>
}

/** Fulfilled when the server listens. */
export async function startCliWebLoginServer(
  dependencies: CliWebLoginDependencies,
  { loginTimeoutMs = CLI_WEB_LOGIN_TIMEOUT_MS } = {},
): Promise<CliWebLoginHandle> {
  const { loadSession, deleteSession, logger } = dependencies
  const csrfToken = newPageToken()
  let isCompleted = false
  /** One that is loaded anew is asked for before its last form is left. */
  let openPages = 0
  const deadline = new Deadline(loginTimeoutMs, () => {
    logger.warn('[CLI 登录] 15 分钟内未完成登录，登录页面已超时关闭')
    server.close()
  })

  const answer: LocalPageServer['answer'] = async (request) => {
    try {
      if (request.method === 'GET' && request.path === '/') {
        openPages += 1
        return { html: renderCliWebLoginPage(csrfToken, server.nonce, await loadSession(), deadline.expiresAt) }
      }
      if (request.method !== 'POST' || request.header('x-strivo-login-token') !== csrfToken)
        return refused(403, '请求校验失败，请刷新登录页面后重试')
      if (request.path === '/api/switch-account') return await switchAccount()
      if (request.path === '/api/complete') return complete()
      if (request.path === '/api/leave') {
        openPages -= 1
        // whoever closes the last page after signing in has finished
        return openPages <= 0 && (await loadSession()) ? complete() : accepted()
      }
      return (await answerSignInCall(request, dependencies, deadline)) ?? refused(404, '页面接口不存在')
    } catch (error) {
      const message = errorMessage(error) || '登录失败，请稍后重试'
      logger.error(`[CLI 登录] 登录或页面操作失败：${message}`)
      return refused(400, message)
    }
  }
  const complete = () => {
    isCompleted = true
    logger.info('[CLI 登录] 用户已完成登录页面操作，正在关闭临时登录服务')
    return { ...accepted(), isLast: true }
  }
  const switchAccount = async () => {
    const session = await loadSession()
    await deleteSession()
    const loginExpiresAt = deadline.arm()
    logger.info(`[CLI 登录] 已清除当前账号 ${maskAccountForLog(session?.account)} 的 CLI 会话，等待切换账号`)
    return accepted({ loginExpiresAt })
  }

  const server = new LocalPageServer(answer, BODY_LIMIT, '仅允许从本机登录地址访问')
  await server.listen()
  const session = await loadSession()
  if (session) {
    const account = maskAccountForLog(session.account)
    logger.info(`[CLI 登录] 检测到已登录账号 ${account}，用户 ID ${session.userId}`)
  } else {
    deadline.arm()
    logger.info('[CLI 登录] 当前没有可用的 CLI 登录会话')
  }
  const completed = server.closed.then(() => {
    deadline.clear()
    return isCompleted
  })
  return {
    url: server.url,
    csrfToken,
    completed,
    async close() {
      server.close()
      await completed
    },
  }
}

/** Shows the page in the user's browser and waits for its end: true when the user finished. */
export async function runCliWebLogin(
  dependencies: CliWebLoginDependencies,
  onShown: (page: ShownPage) => void,
): Promise<boolean> {
  const { logger } = dependencies
  const handle = await startCliWebLoginServer(dependencies)
  cliTerminalLog(`CLI 登录页面：${handle.url}`)
  cliTerminalLog('请在浏览器中完成登录。')
  logger.info('[CLI 登录] 临时登录服务已启动')
  onShown(await openDefaultBrowser(handle.url))
  logger.info('[CLI 登录] 已请求使用系统默认浏览器打开登录页面')
  return handle.completed
}
