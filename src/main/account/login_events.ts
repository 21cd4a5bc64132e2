/** What signing in, signing out and the core's own reports lead to. */
import { setTimeout as delay } from 'node:timers/promises'
import { appEvent } from '../../base/event/app_event.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { logger } from '../../base/node/logger.ts'
import type { LoginSession } from '../../base/node/session_store.ts'
import { isBareName } from '../../base/outside_names.ts'
import {
  clearWechatRemoteDesktopLoggedOut,
  isWechatRemoteDesktopLoggedOut,
  markWechatRemoteDesktopLoggedOut,
} from '../../base/node/wechat_remote_desktop_login_state.ts'
import { deleteInfo, loadInfo, saveInfo } from './desktop_session.ts'
import { saveWindows } from '../lifecycle/last_save.ts'
import { NoteServer } from '../child_processes/note_server.ts'
import { onPageMessage } from '../messaging/page_messages.ts'
import { startDAdozClientForLogin, stopDAdozClientForLogout } from '../push/push_hooks.ts'
import { type MainService, mainContext } from '../main_context.ts'
import { transferServer } from '../child_processes/transfer_server.ts'
import { showTray } from '../lifecycle/tray.ts'
import { desktopNoteManager } from '../windows/desktop_notes.ts'
import { closeAllWindow, loginWindow, mainWindow, tellFailure } from '../windows/first_windows.ts'

/** Between the end of a core and the next start. */
const RESTART_MS = 1000
const ORDINARY_LOGIN = 0
const OUTDATED_LOGIN = 1

/**
 * Other parts hear of a login on `appEvent`: "server_ready" when the core answers, "signed-out" when the account's
 * windows are about to go.
 */
export const loginEvents: MainService = {
  register({ shell: { channels } }) {
    onPageMessage(channels, 'login_success', (_event, record) => {
      signIn(record).catch((error: unknown) => {
        logger.error('[login-handle] login failed', error)
        loginWindow.notify('login-failed')
      })
    })
    onPageMessage(channels, 'logout', () => report('logout', logout()))
    onPageMessage(channels, 'token-outdate', () => report('logout', onOutdated()))
  },
}

/** Before the first start of the core, which does not wait for the shell: each of its reports comes only once. */
export function followCore(): void {
  appEvent.only('token-outdate', () => report('logout', onOutdated()))
  appEvent.only('server_port_error', (data) => report('restart', onPortError(data)))
  appEvent.only('core-ended', () => report('restart', onCoreEnded()))
  appEvent.only('core-failed', (reason) => report('message', tellFailure(reason)))
  appEvent.on('server_ready', () => report('main window', onReady()))
}

async function signIn(record: unknown): Promise<void> {
  const session = readLogin(record)
  await leaving?.catch(() => undefined) // the last account's windows are still saving
  const server = NoteServer.getInstance()
  // a core that still runs may hold the data of the account that was signed in before
  const running = server.getHistoryStorageContext()?.userId
  if (isWechatRemoteDesktopLoggedOut() || (running && running !== session.userId)) server.stopServer()
  await clearWechatRemoteDesktopLoggedOut()
  await saveInfo(session)
  transferServer.allow()
  server.startServer(session).catch(async (error: unknown) => {
    logger.error('[login_success] Error starting note server:', error)
    await logout().catch((failure: unknown) => logger.error('[login-handle] logout failed', failure))
    loginWindow.notify('login-failed')
  })
  startDAdozClientForLogin(session.userId)
  logger.info('[login_success]', session.userId)
}

let leaving: Promise<void> | undefined

/** Leaves only the login window, which says why when the login has run out. The core runs on until the next login. */
function logout(type = ORDINARY_LOGIN): Promise<void> {
  // page and core both find out that a login has run out, with each of their calls
  return (leaving ??= leave(type).finally(() => (leaving = undefined)))
}

async function leave(type: number): Promise<void> {
  stopDAdozClientForLogout('logout')
  await saveWindows()
  ipcClient.send('release_note_history_runtime')
  await deleteInfo()
  await markWechatRemoteDesktopLoggedOut()
  appEvent.emit('signed-out')
  report('transfer server', transferServer.stopServer())
  // first the new window: the program ends with its last one
  await loginWindow.show(type)
  await saveWindows() // until then somebody may have typed on
  closeAllWindow(true)
}

async function onOutdated(): Promise<void> {
  stopDAdozClientForLogout('token outdate')
  await logout(OUTDATED_LOGIN)
}

async function onPortError(data: unknown): Promise<void> {
  logger.info('[login-handle] Server port error, restarting...', data)
  try {
    await startAgain()
  } catch (error) {
    logger.error('[server_port_error] Retry failed:', error)
    await logout()
  }
}

let isAfterCrash = false

/** Without a core nothing that the user writes would be stored. The windows stay as they are. */
async function onCoreEnded(): Promise<void> {
  logger.error('[login-handle] the core has ended by itself')
  isAfterCrash = true
  await startAgain()
}

async function startAgain(): Promise<void> {
  const session = await loadInfo()
  if (!session) return
  await delay(RESTART_MS)
  // a logout or a new login may have come meanwhile
  if ((await loadInfo())?.userId !== session.userId || mainContext?.isQuitting) return
  await NoteServer.getInstance().startServer(session)
}

async function onReady(): Promise<void> {
  const session = await loadInfo()
  // signed out while the core was starting: the login window is on its way
  if (!session) return
  showTray()
  startDAdozClientForLogin(session.userId)
  const wasOpen = isAfterCrash && mainWindow.exist()
  isAfterCrash = false
  if (wasOpen) return
  await mainWindow.show()
  report('desktop notes', desktopNoteManager.login(session.userId))
  // a login that has run out ends as soon as the page asks the cloud; its user needs the login window
  if ((await loadInfo()) && !leaving) loginWindow.destroy()
}

/** What the login page sends decides whose data opens, so an incomplete record signs nobody in. */
function readLogin(record: unknown): LoginSession {
  const fields = (typeof record === 'object' && record !== null ? record : {}) as Record<string, unknown>
  const text = (name: string): string => {
    const value = fields[name] ?? ''
    if (typeof value === 'string' || typeof value === 'number') return String(value)
    throw new TypeError(`login_success: ${name} is no text`)
  }
  const session = {
    userId: text('userId'),
    token: text('token'),
    secret: text('secret'),
    userToken: text('userToken'),
    sn: text('sn'),
    refreshToken: text('refreshToken'),
  }
  // the user's folders are named after the id
  if (!isBareName(session.userId) || !session.sn) throw new TypeError('login_success: no user or serial')
  return session
}

function report(what: string, work: Promise<unknown>): void {
  work.catch((error: unknown) => logger.error(`[login-handle] ${what} failed`, error))
}
