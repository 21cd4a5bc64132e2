/** The daemon's one remote login, which all commands that ask for a link share. */
import { setTimeout as delay } from 'node:timers/promises'
import { saveCliNoteQuerySettings } from '../../../base/node/cli_settings.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { cliLog } from './cli_log.ts'
import { type CliSession, loadCliSession, saveCliSession, updateActiveCliRuntimeCredentials } from './cli_session.ts'
import { loadCliRemoteLoginIdentitySn, saveCliRemoteLoginIdentitySn } from './remote_login/identity.ts'
import { runCliRemoteLogin } from './remote_login/run_remote_login.ts'
import { formatCliRemoteRequestError } from './user_service/remote_request_error.ts'
import { createCliRemoteLoginApi } from './user_service/user_service.ts'

interface SharedRemoteLogin {
  /** At the end of the link: whether somebody is signed in. */
  readonly completed: Promise<boolean>
  /** The block for the user; undefined when the run failed before it had a link. */
  readonly markdown: Promise<string | undefined>
  startedWithSession: boolean
  requestStop(): void
}

let activeRemoteLogin: SharedRemoteLogin | undefined

export const isSharedRemoteLoginActive = (): boolean => activeRemoteLogin !== undefined

export async function endSharedRemoteLogin(): Promise<void> {
  activeRemoteLogin?.requestStop()
  await activeRemoteLogin?.completed
}

/** The running login; a new one when there is none, or when a session has come or gone since it began. */
export async function startSharedRemoteLogin(): Promise<SharedRemoteLogin> {
  const session = await loadCliSession()
  const running = activeRemoteLogin
  if (running && running.startedWithSession === (session !== null)) return running
  if (running) {
    running.requestStop()
    cliLog.info('[CLI 远端登录] 检测到登录态变化，正在切换远端票据')
  }
  return (activeRemoteLogin = createSharedRemoteLogin(session, running?.completed))
}

function createSharedRemoteLogin(session: CliSession | null, previous?: Promise<boolean>): SharedRemoteLogin {
  const stop = new AbortController()
  const markdown = Promise.withResolvers<string | undefined>()
  const run = async (): Promise<boolean> => {
    let initialSession = session
    if (previous) {
      await previous
      initialSession = await loadCliSession()
      login.startedWithSession = initialSession !== null
    }
    return runCliRemoteLogin({
      ...(await createCliRemoteLoginApi()),
      initialSession,
      loadStableSn: loadCliRemoteLoginIdentitySn,
      saveStableSn: saveCliRemoteLoginIdentitySn,
      saveSession: saveCliSession,
      async saveRefreshedSession(renewed) {
        await saveCliSession(renewed)
        updateActiveCliRuntimeCredentials(UserContext.getInstance(), renewed)
      },
      saveSettings: saveCliNoteQuerySettings,
      print: markdown.resolve,
      wait: (ms) => delay(ms, undefined, { signal: stop.signal }).catch(() => undefined), // stopped: the run looks itself
      shouldStop: () => stop.signal.aborted,
      logger: cliLog,
    })
  }
  const completed = run()
    .catch((error: unknown) => {
      cliLog.error(`[CLI 远端登录] 初始化失败：${formatCliRemoteRequestError(error) ?? '远端登录初始化失败'}`)
      return false
    })
    // a login that was completed before the run failed counts
    .then(async (isDone) => isDone || (await loadCliSession()) !== null)
    .finally(() => {
      markdown.resolve(undefined)
      if (activeRemoteLogin === login) activeRemoteLogin = undefined
    })
  const login: SharedRemoteLogin = {
    completed,
    markdown: markdown.promise,
    startedWithSession: session !== null,
    requestStop: () => stop.abort(),
  }
  return login
}
