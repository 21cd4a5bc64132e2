/** The calls by which the tool signs in, without a session and without the core. */
import config from '../../../../base/config.ts'
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { encrypt } from '../../../../base/node/login_password.ts'
import { textOrNumberOf } from '../../../../base/read_values.ts'
import type { CliSession } from '../cli_session.ts'
import { type FormFields, requestLogin } from './form_post.ts'
import { type RemoteAnswer, createCliRemoteNetworkError, createCliRemoteResponseError } from './remote_request_error.ts'

/** The service's answer as it came; nothing of it has been checked. */
type Unchecked = Readonly<Record<string, unknown>>

export interface CliRemoteLoginApi {
  readonly requestLoginUrl: (fields: FormFields) => Promise<Unchecked>
  readonly requestWebTempToken: (fields: FormFields, userToken: string) => Promise<Unchecked>
  readonly refreshUserToken: (fields: FormFields, userToken: string) => Promise<unknown>
  readonly requestLoginResult: (fields: FormFields) => Promise<Unchecked>
  readonly requestLoginStatus: (fields: FormFields, userToken: string) => Promise<Unchecked>
  readonly requestUserProfile: (userId: string, userToken: string) => Promise<Unchecked>
}

/** One access token serves all calls of the object. */
export async function createCliRemoteLoginApi(): Promise<CliRemoteLoginApi> {
  const token = await getAuthToken()
  const call = async (url: string, label: string, failure: string, fields: FormFields, userToken?: string) => {
    const answer = await requestCliRemoteEndpoint(label, url, fields, { token, ...(userToken ? { userToken } : {}) })
    const { code, data } = fieldsOf(answer.data)
    if (code !== 200 || !data) throw createCliRemoteResponseError(label, answer, failure)
    return fieldsOf(data)
  }
  const { URL_USER, USER_TOKEN } = config
  return {
    requestLoginUrl: (fields) =>
      call(URL_USER.get_cli_login_url, '/user/getCliLoginUrl', '获取 CLI 登录链接失败', fields),
    requestWebTempToken: (fields, userToken) =>
      call(URL_USER.get_cli_web_temp_token, '/user/getCliWebTempToken', '获取 CLI Web 临时凭证失败', fields, userToken),
    refreshUserToken: async (fields, userToken) =>
      (await call(USER_TOKEN, '/user/refreshToken', '刷新 CLI 用户凭据失败', fields, userToken))['userToken'],
    requestLoginResult: async (fields) => ({
      ...(await call(URL_USER.get_cli_login_result, '/user/getCliLoginResult', '查询 CLI 登录结果失败', fields)),
      token,
    }),
    requestLoginStatus: async (fields, userToken) => ({
      ...(await call(URL_USER.get_cli_status, '/user/getCliStatus', '查询 CLI 登录状态失败', fields, userToken)),
      token,
    }),
    async requestUserProfile(userId, userToken) {
      const url = URL_USER.get_user_by_phone_or_user_id
      const { data: answer } = await requestLogin(url, { userInfo: userId, type: '2' }, { token, userToken })
      const { code, data } = fieldsOf(answer)
      const { detail } = fieldsOf(data)
      if (code !== 200 || !isRecord(detail)) throw new Error('获取 CLI 用户资料失败')
      return detail
    },
  }
}

export const loginWithPassword = (account: string, password: string): Promise<CliSession> =>
  signIn('/user/jmqLogin', config.URL_USER.jmq_login, { account, pwd: encrypt(password) })

export const loginWithCode = (account: string, code: string): Promise<CliSession> =>
  signIn('/user/codeLogin', config.URL_USER.code_login, { account, code })

/** Sends a login code to the phone. */
export async function requestLoginCode(mobile: string): Promise<void> {
  const credentials = { token: await getAuthToken() }
  const url = config.URL_COMMON.sms_push_login
  const { data } = await requestCliRemoteEndpoint('/common/sms/pushLogin', url, { mobile }, credentials)
  const { code, message } = fieldsOf(data)
  if (code !== 200) throw new Error(textOrNumberOf(message) || '验证码发送失败')
}

/** Fails with the service's message, which is for the user. */
async function signIn(label: string, url: string, fields: FormFields): Promise<CliSession> {
  const token = await getAuthToken()
  const { code, message, data } = fieldsOf((await requestCliRemoteEndpoint(label, url, fields, { token })).data)
  const { detail } = fieldsOf(data)
  if (code !== 200 || !isRecord(detail)) throw new Error(textOrNumberOf(message) || '登录失败')
  const session = mapLoginDetailToSession(detail)
  return { ...session, token: session.token || token }
}

const mapLoginDetailToSession = (detail: Unchecked): CliSession => ({
  userId: textOrNumberOf(detail['userId']),
  token: textOrNumberOf(detail['token']),
  secret: textOrNumberOf(detail['secret']),
  sn: textOrNumberOf(detail['sn']),
  userToken: textOrNumberOf(detail['userToken']),
  refreshToken: textOrNumberOf(detail['refreshToken']),
})

async function getAuthToken(): Promise<string> {
  const label = '/auth/token'
  const answer = await requestCliRemoteEndpoint(label, config.AUTH_TOKEN)
  const { code, data } = fieldsOf(answer.data)
  const { access_token: token } = fieldsOf(data)
  if (code === 200 && typeof token === 'string' && token.trim()) return token
  throw createCliRemoteResponseError(label, answer, '获取 CLI 远端授权失败')
}

async function requestCliRemoteEndpoint(
  label: string,
  ...call: Parameters<typeof requestLogin>
): Promise<RemoteAnswer> {
  try {
    return await requestLogin(...call)
  } catch (error) {
    throw createCliRemoteNetworkError(label, error)
  }
}
