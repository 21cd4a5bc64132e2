import { decryptPassword, type Accounts } from './accounts.ts'
import { Refusal, textField, type Call, type Routes } from '../server/call.ts'
import type { Store } from '../server/store.ts'

const CONFIG_VALUES: Readonly<Record<string, readonly string[]>> = {
  jmq_pc_version: ['1.0.0'],
  vidi_model_auto_cycle: [JSON.stringify({ min: 0, max: 300 })],
  vidi_model_detail: [JSON.stringify([{ code: 'deepseek-v4-flash', maxInput: 120_000, maxOutput: 8192 }])],
}

/** Tokens, sign-in, registration and what the login window needs around them. */
export function signInRoutes(accounts: Accounts, store: Store): Routes {
  const devices = store.table<{ userId: string; device: string; deviceName: string; status: number; time: number }>(
    'devices',
  )
  const beforeLogin = (handle: (call: Call) => unknown) => ({ handle, beforeLogin: true })
  const pwd = (call: Call) => decryptPassword(textField(call, 'pwd'))
  const accountFor = (mobile: string) => {
    const account = accounts.byMobile(mobile)
    if (!account) throw new Refusal(500, '该手机号尚未注册')
    return account
  }

  return {
    '/tavik-api/auth/oauth/token': { open: true, handle: () => ({ access_token: accounts.newAccessToken() }) },
    '/tavik-api/user/refreshToken': {
      open: true,
      handle: (call) => ({
        userToken: accounts.refreshUserToken(
          textField(call, 'userId'),
          textField(call, 'refreshToken'),
          textField(call, 'sn'),
        ),
      }),
    },
    '/tavik-api/common/common/getServerTime': { open: true, handle: () => store.now() },

    '/tavik-api/common/sms/pushLogin': beforeLogin((call) => accounts.sendCode(textField(call, 'mobile'))),
    '/tavik-api/user/codeLogin': beforeLogin((call) => {
      const mobile = textField(call, 'account')
      accounts.checkCode(mobile, textField(call, 'code'))
      return accounts.loginAnswer(accounts.logIn(accountFor(mobile).userId))
    }),
    '/tavik-api/user/jmqLogin': beforeLogin((call) => {
      const account = accountFor(textField(call, 'account'))
      if (!accounts.hasPassword(account, pwd(call))) throw new Refusal(500, '账号或密码错误')
      return accounts.loginAnswer(accounts.logIn(account.userId))
    }),
    '/tavik-api/user/registerUser': beforeLogin((call) => {
      const mobile = textField(call, 'account')
      const password = pwd(call)
      const unionid = textField(call, 'unionid')
      const known = accounts.byMobile(mobile)
      if (known && (!unionid || known.unionid)) throw new Refusal(500, '该手机号已注册')
      accounts.checkCode(mobile, textField(call, 'code'))
      const account = known ?? accounts.create(mobile, password)
      accounts.setPassword(account.userId, password)
      accounts.change(account.userId, {
        userName: textField(call, 'uName') || account.userName,
        userPhoto: textField(call, 'uPhoto') || account.userPhoto,
        ...(unionid ? { unionid } : {}),
      })
      return accounts.loginAnswer(accounts.logIn(account.userId))
    }),
    '/tavik-api/user/jmqFindPassWord': beforeLogin((call) => {
      const account = accountFor(textField(call, 'account'))
      const password = pwd(call)
      accounts.checkCode(account.loginMobile, textField(call, 'code'))
      accounts.setPassword(account.userId, password)
    }),

    '/tavik-api/common/common/getWXPCLoginCallBackUrl': beforeLogin(
      (call) => `${call.origin}/tavik-webserver/successPc.action`,
    ),
    // The widget's page gives out codes of the form "wx-" and the WeChat identity.
    '/tavik-api/user/ownerWxLoginPc': beforeLogin((call) => {
      const openId = /^wx-(\w+)$/.exec(textField(call, 'code'))?.[1]
      if (!openId) throw new Refusal(500, '微信授权码无效')
      const account = accounts.byUnionId(openId)
      if (!account) return { needReg: true, detail: { openId, userName: `微信用户${openId.slice(-4)}` } }
      return { needReg: false, ...accounts.loginAnswer(accounts.logIn(account.userId)) }
    }),

    '/tavik-api/common/pushSms/saveDeviceStatus': (call) => {
      const [device, deviceName] = [textField(call, 'device'), textField(call, 'deviceName')]
      const status = Number(textField(call, 'status'))
      devices.set(call.userId, deviceName, { userId: call.userId, device, deviceName, status, time: store.stamp() })
    },
    '/tavik-api/common/config/getConfigListByKey': beforeLogin(
      (call) => CONFIG_VALUES[textField(call, 'key')]?.map((value) => ({ value })) ?? [],
    ),
  }
}
