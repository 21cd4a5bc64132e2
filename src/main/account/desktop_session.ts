/** Who is signed in on this desktop, and the mark that the last one has signed out. */
import { mkdir, readFile, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import {
  type LoginSession,
  type StoredSession,
  deleteSession,
  getSessionFilePath,
  loadSession,
  saveSession,
} from '../../base/node/session_store.ts'
import { writeWholeFile } from '../../base/node/whole_file.ts'

export function saveInfo(session: LoginSession): Promise<void> {
  logger.info('offline path', getSessionFilePath())
  return saveSession(session)
}

export async function loadInfo(): Promise<StoredSession | null> {
  const session = await loadSession()
  if (session) logger.info('offline', session.userId)
  return session
}

export const deleteInfo = (): Promise<void> => deleteSession()

/** The core's remote control reads and writes this file as well. */
const markFile = () => join(appFolders().cacheRoot, 'vidi', 'wechat-remote-desktop-login-state.json')

export async function markWechatRemoteDesktopLoggedOut(): Promise<void> {
  await mkdir(dirname(markFile()), { recursive: true })
  await writeWholeFile(markFile(), JSON.stringify({ loggedOut: true, updatedAt: Date.now() }), { isShared: true })
}

export const clearWechatRemoteDesktopLoggedOut = (): Promise<void> => rm(markFile(), { force: true })

export async function isWechatRemoteDesktopLoggedOut(): Promise<boolean> {
  try {
    const { loggedOut } = JSON.parse(await readFile(markFile(), 'utf8')) as { loggedOut?: unknown }
    return loggedOut === true
  } catch {
    return false // no mark, or none that can be read
  }
}
