/**
 * The local page for what outside tools may reach. To switch the account, its server shows the login page in the same
 * tab, and ends with that.
 */
import { errorMessage } from '../../../../base/error_message.ts'
import {
  type CliNoteQuerySettings,
  isCliDataAccessCapabilities,
  isCliNoteQueryRangeDays,
} from '../../../../base/node/cli_settings.ts'
import { maskAccountForLog } from '../cli_log.ts'
import type { CliSession } from '../cli_session.ts'
import { cliTerminalLog } from '../terminal.ts'
import { Deadline } from './deadline.ts'
import {
  LocalPageServer,
  type PageAnswer,
  type PageRequest,
  accepted,
  newPageToken,
  refused,
} from './local_page_server.ts'
import { renderCliWebLoginPage } from './login_page.ts'
import { openDefaultBrowser } from './open_browser.ts'
import { renderCliWebSettingsPage } from './settings_page.ts'
import { type CliWebLoginDependencies, type SignInOperations, answerSignInCall } from './sign_in_calls.ts'

const CLI_WEB_SETTINGS_TIMEOUT_MS = 900_000
const BODY_LIMIT = 4096
const ACCOUNT_CHANGED = refused(409, 'CLI 账号已变化，请重新打开设置页面')

interface CliWebSettingsDependencies
  extends
    SignInOperations,
    Pick<CliWebLoginDependencies, 'loadSession' | 'logger'>,
    Partial<Pick<CliWebLoginDependencies, 'deleteSession'>> {
  readonly loadSettings: (userId: string) => CliNoteQuerySettings
  readonly saveSettings: (userId: string, settings: unknown) => Promise<CliNoteQuerySettings>
}

export type CliWebSettingsOutcome = 'saved' | 'closed' | 'switch-account'

interface CliWebSettingsHandle {
  readonly url: string
  readonly csrfToken: string
  readonly loginCsrfToken: string
  /** Settles when the server has closed. */
  readonly result: Promise<CliWebSettingsOutcome>
  readonly close: () => Promise<void>
}

/** Fulfilled when the server listens; fails while nobody is signed in. */
export async function startCliWebSettingsServer(
  dependencies: CliWebSettingsDependencies,
  { settingsTimeoutMs = CLI_WEB_SETTINGS_TIMEOUT_MS } = {},
): Promise<CliWebSettingsHandle> {
  const { loadSession, loadSettings, saveSettings, logger } = dependencies
  const owner = await loadSession()
  if (!owner) throw new Error('当前没有可用的 CLI 登录账号，请先运行 strivo-cli --login')
  const [csrfToken, loginCsrfToken] = [newPageToken(), newPageToken()]
  let mode: 'settings' | 'login' = 'settings'
  let outcome: CliWebSettingsOutcome = 'closed'
  const expire = (text: string) => () => {
    logger.warn(text)
    server.close(true)
  }
  const settingsLimit = new Deadline(settingsTimeoutMs, expire('[CLI 设置] 15 分钟内未完成设置，临时设置服务已关闭'))
  const loginLimit = new Deadline(settingsTimeoutMs, expire('[CLI 登录] 15 分钟内未完成账号切换，临时页面服务已关闭'))

  /** Somebody else may have signed in since the page was opened. */
  const ownSession = async (): Promise<CliSession | undefined> => {
    const session = await loadSession()
    return session?.userId === owner.userId ? session : undefined
  }

  const answerInSettings = async (request: PageRequest): Promise<PageAnswer> => {
    if (request.method === 'GET' && request.path === '/') {
      const session = await ownSession()
      if (!session) return ACCOUNT_CHANGED
      return { html: renderCliWebSettingsPage(csrfToken, server.nonce, session, loadSettings(session.userId)) }
    }
    if (request.method !== 'POST' || request.header('x-strivo-settings-token') !== csrfToken)
      return refused(403, '请求校验失败，请重新打开设置页面')
    switch (request.path) {
      case '/api/settings': {
        const session = await ownSession()
        if (!session) return ACCOUNT_CHANGED
        const { noteQueryRangeDays, capabilities } = await request.readBody()
        if (!isCliNoteQueryRangeDays(noteQueryRangeDays) || !isCliDataAccessCapabilities(capabilities))
          throw new Error('访问能力配置无效，请重新打开设置页面')
        const settings = await saveSettings(session.userId, { noteQueryRangeDays, capabilities })
        outcome = 'saved'
        logger.info(`[CLI 设置] 已保存数据访问权限，笔记范围为 ${settings.noteQueryRangeDays} 天`)
        return accepted({ settings })
      }
      case '/api/switch-account': {
        const { login, saveSession, deleteSession } = dependencies
        if (!login || !saveSession || !deleteSession) throw new Error('当前 CLI 设置服务未配置同端口登录页面')
        const session = await ownSession()
        if (!session) return ACCOUNT_CHANGED
        await deleteSession()
        settingsLimit.clear()
        mode = 'login'
        loginLimit.arm()
        const account = maskAccountForLog(session.account)
        logger.info(`[CLI 设置] 已清除账号 ${account} 的 CLI 会话，当前标签进入登录页面`)
        return accepted({ loginPath: '/login' })
      }
      case '/api/close':
        outcome = 'closed'
        return { ...accepted(), isLast: true }
      default:
        return refused(404, '页面接口不存在')
    }
  }

  const answerInLogin = async (request: PageRequest): Promise<PageAnswer> => {
    if (request.method === 'GET' && request.path === '/') return { location: '/login' }
    if (request.method === 'GET' && request.path === '/login')
      return { html: renderCliWebLoginPage(loginCsrfToken, server.nonce, await loadSession(), loginLimit.expiresAt) }
    if (request.method !== 'POST' || request.header('x-strivo-login-token') !== loginCsrfToken)
      return refused(403, '请求校验失败，请刷新登录页面后重试')
    if (request.path === '/api/switch-account') {
      await dependencies.deleteSession?.()
      return accepted({ loginExpiresAt: loginLimit.arm() })
    }
    if (request.path === '/api/complete' || (request.path === '/api/leave' && (await loadSession()))) {
      outcome = 'switch-account'
      logger.info('[CLI 登录] 当前标签已完成账号切换，正在关闭同端口临时服务')
      return { ...accepted(), isLast: true }
    }
    return (await answerSignInCall(request, dependencies, loginLimit)) ?? refused(404, '页面接口不存在')
  }

  const server = new LocalPageServer(
    async (request) => {
      const [name, answer, otherwise] =
        mode === 'settings'
          ? (['设置', answerInSettings, '设置保存失败，请稍后重试'] as const)
          : (['登录', answerInLogin, '登录失败，请稍后重试'] as const)
      try {
        return await answer(request)
      } catch (error) {
        const message = errorMessage(error) || otherwise
        logger.error(`[CLI ${name}] 页面操作失败：${message}`)
        return refused(400, message)
      }
    },
    BODY_LIMIT,
    '仅允许从本机设置地址访问',
  )
  settingsLimit.arm()
  await server.listen()
  const result = server.closed.then(() => {
    settingsLimit.clear()
    loginLimit.clear()
    return outcome
  })
  return {
    url: server.url,
    csrfToken,
    loginCsrfToken,
    result,
    async close() {
      server.close()
      await result
    },
  }
}

/** Shows the page in the user's browser and waits for its end. */
export async function runCliWebSettings(dependencies: CliWebSettingsDependencies): Promise<CliWebSettingsOutcome> {
  const { logger } = dependencies
  const { url, result } = await startCliWebSettingsServer(dependencies)
  cliTerminalLog(`CLI 设置页面：${url}`)
  logger.info('[CLI 设置] 临时设置服务已启动')
  await openDefaultBrowser(url)
  logger.info('[CLI 设置] 已请求使用系统默认浏览器打开设置页面')
  return result
}
