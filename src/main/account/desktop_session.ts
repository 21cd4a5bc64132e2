/** Who is signed in on this desktop. */
import { logger } from '../../base/node/logger.ts'
import { isWechatRemoteDesktopLoggedOut } from '../../base/node/wechat_remote_desktop_login_state.ts'
import {
  type LoginSession,
  type StoredSession,
  deleteSession,
  getSessionFilePath,
  loadSession,
  saveSession,
} from '../../base/node/session_store.ts'

export function saveInfo(session: LoginSession): Promise<void> {
  logger.info('offline path', getSessionFilePath())
  return saveSession(session)
}

/** Null also when the user has signed out and the file could not be deleted then. */
export async function loadInfo(): Promise<StoredSession | null> {
  const session = isWechatRemoteDesktopLoggedOut() ? null : await loadSession()
  if (session) logger.info('offline', session.userId)
  return session
}

export const deleteInfo = (): Promise<void> => deleteSession()
