/** The daemon's one local login page and one local settings page. */
import { loadCliNoteQuerySettings, saveCliNoteQuerySettings } from '../../../base/node/cli_settings.ts'
import { cliLog } from './cli_log.ts'
import { deleteCliSession, loadCliSession, saveCliSession } from './cli_session.ts'
import { type ShownPage, openDefaultBrowser } from './local_pages/open_browser.ts'
import type { CliWebLoginDependencies } from './local_pages/sign_in_calls.ts'
import { runCliWebLogin } from './local_pages/web_login.ts'
import { type CliWebSettingsOutcome, runCliWebSettings } from './local_pages/web_settings.ts'
import { loginWithCode, loginWithPassword, requestLoginCode } from './user_service/user_service.ts'

const DEPENDENCIES: CliWebLoginDependencies = {
  loadSession: loadCliSession,
  saveSession: saveCliSession,
  deleteSession: deleteCliSession,
  login: loginWithPassword,
  loginWithCode,
  requestLoginCode,
  logger: cliLog,
}

interface ActiveWebLogin {
  readonly completed: Promise<boolean>
  /** Nothing when the login has ended before it came up. */
  readonly page: Promise<ShownPage | undefined>
}

let activeWebLogin: ActiveWebLogin | undefined
let activeWebSettings: Promise<CliWebSettingsOutcome> | undefined

export const isSharedWebLoginActive = (): boolean => activeWebLogin !== undefined

/** Whether the user finished. */
export function runSharedWebLogin(): Promise<boolean> {
  if (activeWebLogin) {
    cliLog.info('[CLI 本机登录] 登录页面已在运行，复用当前登录服务')
    return activeWebLogin.completed
  }
  const { promise: page, resolve } = Promise.withResolvers<ShownPage | undefined>()
  const completed = runCliWebLogin(DEPENDENCIES, resolve).finally(() => {
    resolve(undefined)
    activeWebLogin = undefined
  })
  activeWebLogin = { completed, page }
  return completed
}

/** The login page, once it is shown; nothing when there is none. */
export const waitForSharedWebLoginReady = async (): Promise<ShownPage | undefined> => activeWebLogin?.page

/** The same, and opens the page once more. */
export async function reopenSharedWebLogin(): Promise<ShownPage | undefined> {
  const page = await waitForSharedWebLoginReady()
  if (!page) return undefined
  cliLog.info('[CLI 本机登录] 已重新使用当前临时登录服务打开浏览器页面')
  return openDefaultBrowser(page.address)
}

/** Settings on this computer. No command opens them: `--settings` gives a link to the page of the cloud. */
export function runSharedWebSettings(): Promise<CliWebSettingsOutcome> {
  if (activeWebSettings) {
    cliLog.info('[CLI 设置] 设置页面已在运行，复用当前设置服务')
    return activeWebSettings
  }
  activeWebSettings = runCliWebSettings({
    ...DEPENDENCIES,
    loadSettings: loadCliNoteQuerySettings,
    saveSettings: saveCliNoteQuerySettings,
  }).finally(() => {
    activeWebSettings = undefined
  })
  return activeWebSettings
}
