import type { UserRecord } from '../../../base/bridge_types.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { userActions } from '../../shared/store/user_state.ts'
import { reportLoginDevice } from '../../shared/utils/common_utils.ts'
import { pause } from '../../shared/utils/time-utils.ts'

export const OUTDATED_MESSAGE = '您的设备在其他设备登录或长时间未登录，请重新登录！'

const LOGGED_IN = 1
/** The reading service is usually through in a blink. One that hangs must not keep anybody from the notes. */
const READER_WAIT_S = 3

export interface LoginSettings {
  readonly rememberPsw?: boolean
  readonly autologin?: boolean
}

/** The last step of each login: the main process takes over, starts the core and closes this window. */
export async function afterLogin({ detail }: UserRecord): Promise<void> {
  const token = pageStorage.getText('refresh_token') ?? ''
  const { userId, secret = '', userToken = '', refreshToken = '', sn = '' } = detail
  await Promise.race([userActions.saveReaderUserInfo(userId), pause(READER_WAIT_S * 1000)])
  reportLoginDevice(userId, LOGGED_IN)
  shell.send('login_success', { userId, token, secret, userToken, refreshToken, sn })
}

type LoginMethod = 'email_verify_code_login' | 'email_pwd_login' | 'sso_login'

/** `failReason` only for a failed login. */
export function reportLogin(method: LoginMethod, failReason?: 'account_error' | 'network_error'): void {
  try {
    const fields = {
      login_method: method,
      is_success: failReason ? 0 : 1,
      ...(failReason && { fail_reason: failReason }),
    }
    globalThis.VexoCollector?.onEvent('app_login', fields, 'user_account')
  } catch (error) {
    console.error('[login] the usage event is lost', error)
  }
}
