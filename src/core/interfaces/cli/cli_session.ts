/** The command-line tool's login, as its session file keeps it. */
import { type LoginSession, deleteSession, loadSession, saveSession } from '../../../base/node/session_store.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'

export interface CliSession extends LoginSession {
  userName?: string
  userPhoto?: string
}

export const saveCliSession = (session: CliSession): Promise<void> => saveSession(session, 'cli')
export const deleteCliSession = (): Promise<void> => deleteSession('cli')

/** The stored session; the running core may have renewed its tokens since it was stored. */
export async function loadCliSession(context = UserContext.getInstance()): Promise<CliSession | null> {
  const session = await loadSession('cli')
  if (!session || !isSessionOf(session, context)) return session
  return { ...session, token: context.token, userToken: context.userToken }
}

/** Whether the running core was started with this login, and not with one that came later. */
export const isSessionOf = (session: LoginSession, { sessionScope, userId, sn, refreshToken }: UserContext): boolean =>
  sessionScope === 'cli' && session.userId === userId && session.sn === sn && session.refreshToken === refreshToken

/** Lets the running core use what was renewed for its user. False when it runs for nobody or for somebody else. */
export function updateActiveCliRuntimeCredentials(context: UserContext, session: CliSession): boolean {
  if (context.sessionScope !== 'cli' || context.userId !== session.userId) return false
  context.userToken = session.userToken
  context.refreshToken = session.refreshToken
  return true
}
