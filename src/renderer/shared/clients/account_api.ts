import type { UserRecord } from '../../../base/bridge_types.ts'
import rendererConfig from '../../../base/config.ts'
import { cloudTime } from '../../../base/utils/cloud_signature.ts'
import { encodeReaderPhone } from '../../../base/utils/reader_phone.ts'
import { type CloudReply, cloudHttpClient, isCloudSuccess } from './cloud_http_client.ts'
import { readerHttpClient } from './reader_http_client.ts'
import { setting } from './settings_api.ts'

const { post } = cloudHttpClient
const { READER_API, URL_COMMON, URL_USER } = rendererConfig

/** The user's account in the cloud, and the one of the reading service. */
export const accountApi = {
  jmqLogin: async (account: string, pwd: string) => post<UserRecord>(URL_USER.jmq_login, { account, pwd }),
  pwd_login: async (account: string, password: string) =>
    keepUser(post<UserRecord>(URL_USER.jmq_login, { account, pwd: shell.encrypt(password) })),
  codeLogin: async (account: string, code: string) =>
    keepUser(post<UserRecord>(URL_USER.code_login, { account, code })),
  register: async (
    account: string,
    code: string,
    pwd: string,
    unionid = '',
    loginType = '',
    uName = '',
    uPhoto = '',
  ) => {
    const fields = { account, code, pwd: shell.encrypt(pwd), unionid, loginType, uName, uPhoto }
    return keepUser(post<UserRecord>(URL_USER.register_user, fields))
  },
  find_password: async (account: string, code: string, pwd: string) =>
    post(URL_USER.jmq_find_password, { account, code, pwd: shell.encrypt(pwd) }),
  /** The cloud sends the phone a code. */
  pushLogin: async (mobile: string) => post(URL_COMMON.sms_push_login, { mobile }),
  /** Where a sign-in with WeChat ends; the configured address when the cloud names none. */
  getWXaddress: async (): Promise<string> => {
    try {
      const reply = await post<string>(URL_COMMON.get_weixin_url)
      return reply.data.code === 200 ? reply.data.data : rendererConfig.weixin_redirect_uri
    } catch (error) {
      console.error('[account_api] no WeChat address', error)
      return rendererConfig.weixin_redirect_uri
    }
  },
  weixin_login: async (fields: { code: string; sn: string }) =>
    post<UserRecord & { needReg?: boolean }>(URL_USER.owner_wx_login, fields),
  checkOldMobile: async (userId: string, oldMobile: string, code: string) =>
    post<{ tempToken: string }>(URL_USER.check_old_mobile, { userId, oldMobile, code }),
  updateNewMobile: async (userId: string, tempToken: string, mobile: string, code: string) =>
    post(URL_USER.updateNewMobile, { userId, tempToken, mobile, code }),
  getAuditConfig: async () => setting.getCommonConfigByKey('jmq_pc_version'),
  userFeedbackUnread: setting.userFeedbackUnread,
  saveDeviceStatus: async (device: string, userId: string, status: number) =>
    post(URL_COMMON.saveDeviceStatus, { userId, device, deviceName: shell.getDeviceName(), status }),

  getUserId: async (phone: string) =>
    readerHttpClient.get(READER_API.getUserId, {
      phoneString: encodeReaderPhone(`${cloudTime()}_${phone}`),
    }),
  readerLogin: async (phone: string, userId: string) =>
    readerHttpClient.post(READER_API.login, {
      loginName: phone,
      sendCode: '',
      loginType: '5',
      appName: '',
      phoneString: encodeReaderPhone(phone),
      userId,
      unionId: phone,
    }),
}

/** Hands the user of a good answer to the login window's bridge before the form sees the answer. */
async function keepUser(call: Promise<CloudReply<UserRecord>>): Promise<CloudReply<UserRecord>> {
  const reply = await call
  if (isCloudSuccess(reply) && isLoginAnswer(reply.data.data)) {
    shell.logger.info('[account] signed in userId=', reply.data.data.detail.userId)
    loginBridge.saveUserInfo(reply.data.data)
  }
  return reply
}

/** A good answer names the user and this device and carries their tokens; with anything less nobody is signed in. */
export function isLoginAnswer(data: unknown): data is UserRecord {
  const { detail } = (data ?? {}) as Partial<UserRecord>
  return Boolean(detail?.userId && detail.sn && detail.userToken && detail.refreshToken)
}
