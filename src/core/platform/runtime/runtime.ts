import { EventEmitter } from 'node:events'
import { mkdirSync } from 'node:fs'
import { isAbsolute, join } from 'node:path'
import { coreAppData } from '../../../base/node/app_folders.ts'
import { makePrivateFolder } from '../../../base/node/private_folder.ts'
import { isBareName } from '../../../base/outside_names.ts'
import type { LoginSession, SessionScope } from '../../../base/node/session_store.ts'
import { UserContext } from './user_context.ts'

interface RuntimeOptions {
  appdata?: string
  cacheRoot?: string
  ctxPath?: string
  jmqSN?: string
  port?: number
  sessionScope?: SessionScope
}

/** Where things lie while nobody is signed in. Creates nothing. */
export function initDefaultRuntime(context = UserContext.getInstance()): void {
  context.appdata = coreAppData()
  context.cachePath = join(context.appdata, 'strivo', 'data')
  context.booksPath = join(context.appdata, 'strivo', 'books')
}

/** Fills the context for a signed-in user and creates that user's two folders. */
export function initUserInfoFromSession(
  session: LoginSession,
  options: RuntimeOptions = {},
  context = UserContext.getInstance(),
): void {
  const { userId, token, secret, userToken, sn, refreshToken, account = '' } = session
  const appdata = options.appdata ?? coreAppData()
  const { cacheRoot = '' } = options
  if (!isBareName(userId) || !sn) throw new Error('a session needs a user id and a client serial')
  const root = isAbsolute(cacheRoot) ? cacheRoot : join(appdata, 'strivo')
  Object.assign(context, { appdata, userId, token, secret, userToken, sn, refreshToken, account })
  context.cachePath = join(root, 'data', userId)
  context.booksPath = join(root, 'books', userId)
  context.jmqSN = options.jmqSN ?? (sn.startsWith('gad-tn') ? sn : `jmq-pc_${sn}`)
  context.sessionScope = options.sessionScope || 'desktop'
  context.port = options.port || context.port
  if (options.ctxPath) context.setCtxPath(options.ctxPath)
  makePrivateFolder(root)
  mkdirSync(context.cachePath, { recursive: true })
  mkdirSync(context.booksPath, { recursive: true })
}

const CLI_SESSION_OUTDATED_EVENT = 'cli-session-outdated'
const runtimeSessionEvents = new EventEmitter()

/** The cloud has ended the session: `notify` tells the desktop, subscribers tell the command-line daemon. */
export function notifyRuntimeSessionOutdated(scope: SessionScope, notify: () => void): void {
  notify()
  if (scope === 'cli') runtimeSessionEvents.emit(CLI_SESSION_OUTDATED_EVENT)
}

/** Call the result to stop listening. */
export function onCliSessionOutdated(listener: () => void): () => void {
  const own = () => listener()
  runtimeSessionEvents.on(CLI_SESSION_OUTDATED_EVENT, own)
  return () => void runtimeSessionEvents.off(CLI_SESSION_OUTDATED_EVENT, own)
}

const CLI_SKIPPED_RESOURCE_DIRECTORIES: readonly string[] = ['image', 'audio', 'shorthand']

/** The command-line daemon keeps no pictures and recordings; such a file counts as done. */
export const shouldSkipResourceDownload = (
  directory: string,
  scope: SessionScope = UserContext.getInstance().sessionScope,
): boolean => scope === 'cli' && CLI_SKIPPED_RESOURCE_DIRECTORIES.includes(directory)

export const shouldSkipBookCoverDownload = (scope: SessionScope = UserContext.getInstance().sessionScope): boolean =>
  scope === 'cli'
