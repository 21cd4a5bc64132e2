import type { CliSession } from '../cli_session.ts'
import type { CliRemoteLoginApi } from './user_service.ts'
import { CliRemoteRequestError, isCliRemoteServiceCode } from './remote_request_error.ts'

const USER_TOKEN_OUTDATED = 406

/** Runs the request, and once more with a new user token when the service refuses the old one. */
export async function requestWithCliUserAuthRetry<T>({
  session,
  refreshEndpoint,
  request,
  refreshUserToken,
  saveSession,
}: {
  readonly session: CliSession
  /** How the log names the refreshing call. */
  readonly refreshEndpoint: string
  readonly request: (userToken: string) => Promise<T>
  readonly refreshUserToken: CliRemoteLoginApi['refreshUserToken']
  readonly saveSession: (session: CliSession) => Promise<void>
}): Promise<{ value: T; session: CliSession }> {
  try {
    return { value: await request(session.userToken), session }
  } catch (error) {
    if (!isCliRemoteServiceCode(error, USER_TOKEN_OUTDATED)) throw error
  }
  const { userId, refreshToken, sn } = session
  const token = await refreshUserToken({ userId, refreshToken, sn }, session.userToken)
  if (typeof token !== 'string' || !token.trim())
    throw new CliRemoteRequestError({ endpoint: refreshEndpoint, serviceMessage: '刷新接口未返回有效的 userToken' })
  const renewed = { ...session, userToken: token.trim() }
  // saved first: the old token has ended, whatever becomes of the request
  await saveSession(renewed)
  return { value: await request(renewed.userToken), session: renewed }
}
