import { createDecipheriv, randomBytes, randomInt, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto'
import { DES_KEY } from '../../../src/base/settings.ts'
import { Refusal } from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'

export interface Account {
  readonly userId: string
  readonly loginMobile: string
  readonly userName: string
  readonly userPhoto: string
  /** Salt and digest, never the password itself. */
  readonly password: string
  /** The WeChat identity bound to the account. */
  readonly unionid?: string
  readonly readPwd?: string
  readonly createTime: number
}

/** One device's login: what the login answer carries, beside the account. */
export interface Login {
  readonly userId: string
  /** The serial that the cloud gives a client when it logs in. */
  readonly sn: string
  readonly userToken: string
  readonly refreshToken: string
  readonly secret: string
  /** Set once the login was ended from elsewhere. */
  readonly ended?: boolean
}

const SMS_LIFE_MS = 5 * 60_000
const SMS_TRIES = 5

/** Accounts, logins, tokens and login codes. */
export class Accounts {
  private readonly store: Store
  private readonly accounts: Table<Account>
  private readonly logins: Table<Login>
  private readonly accessTokens: Table<string>
  private readonly byToken = new Map<string, Login>()
  private readonly codes = new Map<string, { code: string; sent: number; tries: number }>()
  /** Called with each code that would go out as a text message. */
  onSms: (mobile: string, code: string) => void = () => {}

  constructor(store: Store) {
    this.store = store
    this.accounts = store.table('accounts')
    this.logins = store.table('logins')
    this.accessTokens = store.table('accessTokens')
    for (const userId of this.logins.users())
      for (const login of this.logins.all(userId)) this.byToken.set(login.userToken, login)
  }

  create(mobile: string, password: string, more: Partial<Account> = {}): Account {
    if (this.byMobile(mobile)) throw new Refusal(500, '该手机号已注册')
    const userId = String(5_000_000_000 + this.accounts.all('').length * 7919 + randomInt(7919))
    return this.accounts.set('', userId, {
      userId,
      loginMobile: mobile,
      userName: `用户${mobile.slice(-4)}`,
      userPhoto: '',
      createTime: this.store.now(),
      ...more,
      password: digest(password),
    })
  }

  all(): Account[] {
    return this.accounts.all('')
  }

  get(userId: string): Account {
    const account = this.accounts.get('', userId)
    if (!account) throw new Refusal(500, '账号不存在')
    return account
  }

  byMobile(mobile: string): Account | undefined {
    return this.accounts.all('').find((account) => account.loginMobile === mobile)
  }

  byUnionId(unionid: string): Account | undefined {
    return this.accounts.all('').find((account) => account.unionid === unionid)
  }

  change(userId: string, fields: Partial<Omit<Account, 'userId'>>): Account {
    return this.accounts.set('', userId, { ...this.get(userId), ...fields })
  }

  setPassword(userId: string, password: string): void {
    this.change(userId, { password: digest(password) })
  }

  hasPassword(account: Account, password: string): boolean {
    const [salt = '', expected = ''] = account.password.split(':')
    return timingSafeEqual(Buffer.from(digest(password, salt).split(':')[1] ?? ''), Buffer.from(expected))
  }

  /** A new device of the account, or the one that has this serial; its earlier login no longer counts. */
  logIn(userId: string, sn = `sn-${randomBytes(8).toString('hex')}`): Login {
    const earlier = this.logins.get(userId, sn)
    if (earlier) this.byToken.delete(earlier.userToken)
    const login: Login = {
      userId: this.get(userId).userId,
      sn,
      userToken: token(),
      refreshToken: token(),
      secret: token(),
    }
    return this.keep(login)
  }

  /** What the sign-in calls answer. */
  loginAnswer(login: Login): { detail: object } {
    const { userId, userName, userPhoto, loginMobile } = this.get(login.userId)
    const { secret, userToken, refreshToken, sn } = login
    return {
      detail: {
        userId,
        userName,
        userPhoto,
        loginMobile,
        secret,
        userToken,
        refreshToken,
        sn,
        cbgSession: `cbg-${sn}`,
      },
    }
  }

  loginOf(userToken: string): Login | undefined {
    return this.byToken.get(userToken)
  }

  loginsOf(userId: string): Login[] {
    return this.logins.all(userId)
  }

  refreshUserToken(userId: string, refreshToken: string, sn: string): string {
    const login = this.logins.get(userId, sn)
    if (!login || login.ended || login.refreshToken !== refreshToken) throw new Refusal(407, '登录已失效，请重新登录')
    this.byToken.delete(login.userToken)
    return this.keep({ ...login, userToken: token() }).userToken
  }

  /** Makes the next call of a device answer 406 (its token is outdated) or 407 (its login is over). */
  outdate(login: Login, how: 'token' | 'login'): void {
    this.byToken.delete(login.userToken)
    if (how === 'login') this.keep({ ...login, ended: true })
    else this.logins.set(login.userId, login.sn, { ...login, userToken: token() })
  }

  newAccessToken(): string {
    const value = token()
    return this.accessTokens.set('', value, value)
  }

  isAccessToken(value: string): boolean {
    return this.accessTokens.get('', value) !== undefined
  }

  outdateAccessTokens(): void {
    for (const value of this.accessTokens.all('')) this.accessTokens.delete('', value)
  }

  sendCode(mobile: string): void {
    if (!/^1[3-9]\d{9}$/.test(mobile)) throw new Refusal(500, '请输入正确的手机号')
    const code = String(randomInt(1_000_000)).padStart(6, '0')
    this.codes.set(mobile, { code, sent: Date.now(), tries: 0 })
    this.onSms(mobile, code)
  }

  lastCode(mobile: string): string | undefined {
    return this.codes.get(mobile)?.code
  }

  /** Uses up the code sent to that number. */
  checkCode(mobile: string, code: string): void {
    const sent = this.codes.get(mobile)
    if (!sent || Date.now() - sent.sent > SMS_LIFE_MS) throw new Refusal(700001, '验证码错误或已失效')
    if (sent.tries >= SMS_TRIES) throw new Refusal(700002, '验证码错误次数过多，请重新获取')
    if (sent.code !== code) {
      sent.tries++
      throw new Refusal(700001, '验证码错误')
    }
    this.codes.delete(mobile)
  }

  private keep(login: Login): Login {
    this.byToken.set(login.userToken, login)
    return this.logins.set(login.userId, login.sn, login)
  }
}

/** The login password as the clients send it: DES in ECB mode, in hexadecimal. */
export function decryptPassword(pwd: string): string {
  try {
    const key = Buffer.from(DES_KEY.repeat(3)) // the same cipher as single DES, which OpenSSL no longer offers
    const decipher = createDecipheriv('des-ede3', key, null)
    const password = decipher.update(pwd, 'hex', 'utf8') + decipher.final('utf8')
    if (password) return password
  } catch {
    // refused below, like an empty one
  }
  throw new Refusal(500, '密码格式错误')
}

const token = () => randomUUID().replaceAll('-', '')

function digest(password: string, salt = randomBytes(8).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32, { N: 1024 }).toString('hex')}`
}
