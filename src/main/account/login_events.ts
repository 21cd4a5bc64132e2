/** What signing in, signing out and the core's own reports lead to. */
import { setTimeout as delay } from 'node:timers/promises'
import { appEvent } from '../../base/event/app_event.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { logger } from '../../base/node/logger.ts'
import type { LoginSession } from '../../base/node/session_store.ts'
import { tryStep } from '../../base/node/steps.ts'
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

/** Between the end of a core and each new start of one. */
const RESTARTS_MS = [1000, 2000, 4000, 8000, 16_000] as const
/** A core that has run for so long was started well: the next one has all tries again. */
const STEADY_MS = 60_000
/** For one step of signing out; the last save has limits of its own. */
const STEP_MS = 15_000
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
  appEvent.only('server_port_error', () => report('restart', startAfterEnd()))
  appEvent.only('core-ended', () => report('restart', onCoreEnded()))
  appEvent.only('core-failed', (reason) => report('restart', reason ? giveUp(reason) : startAfterEnd()))
  appEvent.on('quit-refused', () => report('restart', onKeptRunning()))
  appEvent.on('server_ready', () => report('main window', onReady().catch(onUnopened)))
}

async function signIn(record: unknown): Promise<void> {
  const session = readLogin(record)
  await leaving?.catch(() => undefined) // the last account's windows are still saving
  const server = NoteServer.getInstance()
  // a core that still runs may hold the data of the account that was signed in before
  const running = server.getHistoryStorageContext()?.userId
  if (isWechatRemoteDesktopLoggedOut() || (running && running !== session.userId)) server.stopServer()
  await saveInfo(session)
  // only now: a former session that could not be deleted would count again
  await clearWechatRemoteDesktopLoggedOut()
  transferServer.allow()
  isAfterCrash = false
  restarts = 0
  server.startServer(session).catch(async (error: unknown) => {
    logger.error('[login_success] Error starting note server:', error)
    await logout().catch((failure: unknown) => logger.error('[login-handle] logout failed', failure))
    loginWindow.notify('login-failed')
  })
  startDAdozClientForLogin(session.userId)
  logger.info('[login_success]', session.userId)
}

let leaving: Promise<void> | undefined

/**
 * Leaves only the login window, which says why when the login has run out. The core runs on until the next login, and
 * serves nobody.
 */
function logout(type = ORDINARY_LOGIN): Promise<void> {
  // page and core both find out that a login has run out, with each of their calls
  return (leaving ??= leave(type).finally(() => (leaving = undefined)))
}

async function leave(type: number): Promise<void> {
  const step = (what: string, work: () => unknown) => tryStep(`[login-handle] logout: ${what}`, work, STEP_MS)
  await step('push client', () => stopDAdozClientForLogout('logout'))
  await saveWindows()
  await step('note history', () => ipcClient.send('release_note_history_runtime'))
  const isDeleted = await step('session', deleteInfo)
  const isMarked = await step('mark', markWechatRemoteDesktopLoggedOut)
  await step('other parts', () => appEvent.emit('signed-out'))
  report('transfer server', transferServer.stopServer())
  // first the new window: the program ends with its last one
  if (!(await step('login window', () => loginWindow.show(type)))) return tellFailure('no-login-window')
  await saveWindows() // until then somebody may have typed on
  closeAllWindow(true)
  // without the mark it would go on serving
  if (!isDeleted || !isMarked) NoteServer.getInstance().stopServer()
}

async function onOutdated(): Promise<void> {
  stopDAdozClientForLogout('token outdate')
  await logout(OUTDATED_LOGIN)
}

let isAfterCrash = false
let readyAt = 0
let restarts = 0
let hasGivenUp = false

/** Without a core nothing that the user writes would be stored. The windows stay as they are. */
async function onCoreEnded(): Promise<void> {
  logger.error('[login-handle] the core has ended by itself')
  isAfterCrash = true
  if (performance.now() - readyAt > STEADY_MS) restarts = 0
  await startAfterEnd()
}

async function startAfterEnd(): Promise<void> {
  const pause = RESTARTS_MS[restarts++]
  if (pause === undefined) return giveUp('core-ends')
  try {
    await startAgain(pause)
  } catch (error) {
    logger.error('[login-handle] no new core yet', error)
    await startAfterEnd()
  }
}

async function giveUp(reason: Parameters<typeof tellFailure>[0]): Promise<void> {
  hasGivenUp = true
  await tellFailure(reason)
}

/** Whoever does not quit then has words in the windows that only a core can store. */
async function onKeptRunning(): Promise<void> {
  if (!hasGivenUp) return
  hasGivenUp = false
  restarts = 0
  await startAfterEnd()
}

async function startAgain(pauseMs: number): Promise<void> {
  const session = await loadInfo()
  if (!session) return
  await delay(pauseMs)
  // a logout or a new login may have come meanwhile
  if ((await loadInfo())?.userId !== session.userId || mainContext?.isQuitting) return
  await NoteServer.getInstance().startServer(session)
}

async function onReady(): Promise<void> {
  readyAt = performance.now()
  const session = await loadInfo()
  // signed out while the core was starting: the login window is on its way
  if (!session) return
  showTray()
  startDAdozClientForLogin(session.userId)
  const wasOpen = isAfterCrash && mainWindow.exist()
  isAfterCrash = false
  if (wasOpen) return
  // its page has asked a core that has ended
  if (restarts) await mainWindow.reload()
  await mainWindow.show()
  report('desktop notes', desktopNoteManager.login(session.userId))
  // a login that has run out ends as soon as the page asks the cloud; its user needs the login window
  if ((await loadInfo()) && !leaving) loginWindow.destroy()
}

/** Whoever has just signed in can try again; nobody else would see anything of the program. */
async function onUnopened(error: unknown): Promise<void> {
  logger.error('[login-handle] main window failed', error)
  if (loginWindow.exist()) loginWindow.notify('login-failed')
  else await tellFailure()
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
