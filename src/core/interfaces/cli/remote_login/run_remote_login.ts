/**
 * One remote login: a link and its QR code for the user, and then polls of the user service until the link expires, so
 * that what the user does on the page behind it reaches this installation.
 */
import type { CliLogger } from '../cli_log.ts'
import type { CliSession } from '../cli_session.ts'
import { requestWithCliUserAuthRetry } from '../user_service/auth_retry.ts'
import { CliRemoteRequestError, formatCliRemoteRequestError } from '../user_service/remote_request_error.ts'
import type { CliRemoteLoginApi } from '../user_service/user_service.ts'
import { createCliLoginQrDataUrl, renderCliRemoteLoginMarkdown } from './markdown.ts'
import { type CliRemoteSettings, parseCliRemoteSettings } from './settings_snapshot.ts'
import {
  type CliLoginTicket,
  getLoginResultValidationFailure,
  getStatusValidationFailure,
  isFilled,
  readTicket,
  ticketFieldTypes,
} from './ticket.ts'

/** The last pause ends when the link expires. */
const CLI_REMOTE_LOGIN_POLL_INTERVAL_MS = 3000

export interface CliRemoteLoginOptions extends CliRemoteLoginApi {
  /** With one, the link serves its account; without, it is a plain login. */
  readonly initialSession: CliSession | null
  readonly loadStableSn: () => string | null
  readonly saveStableSn: (sn: string) => Promise<void>
  readonly saveSession: (session: CliSession) => Promise<void>
  /** After a new user token. */
  readonly saveRefreshedSession: (session: CliSession) => Promise<void>
  readonly saveSettings: (userId: string, settings: CliRemoteSettings) => Promise<unknown>
  /** Called once, with the block for the user; polling begins after it. */
  readonly print: (markdown: string) => void
  readonly createQrDataUrl?: (link: string) => Promise<string>
  /** A pause that a stop request ends early. */
  readonly wait: (ms: number) => Promise<void>
  readonly shouldStop: () => boolean
  readonly now?: () => number
  readonly logger: CliLogger
}

/** True when the link ended with somebody signed in. Never fails; a login that was completed stays stored. */
export async function runCliRemoteLogin(options: CliRemoteLoginOptions): Promise<boolean> {
  const { info, warn, error: fail } = options.logger
  const log: CliLogger = {
    info: (text) => info(`[CLI 远端登录] ${text}`),
    warn: (text) => warn(`[CLI 远端登录] ${text}`),
    error: (text) => fail(`[CLI 远端登录] ${text}`),
  }
  try {
    return await new RemoteLoginRun(options, log).run()
  } catch (error) {
    if (error instanceof RunEnded) log[error.level](error.message)
    else log.error(`请求失败：${formatCliRemoteRequestError(error) ?? '远端登录请求失败'}`)
    return false
  }
}

/** Ends a run without a login; its message is the line in the log. */
class RunEnded extends Error {
  readonly level: 'warn' | 'error'

  constructor(message: string, level: 'warn' | 'error' = 'error') {
    super(message)
    this.level = level
  }
}

type Answer = Readonly<Record<string, unknown>>

class RemoteLoginRun {
  private readonly options: CliRemoteLoginOptions
  private readonly log: CliLogger
  private readonly now: () => number
  private session: CliSession | null
  private isSignedIn: boolean
  /** What was stored last in this run, by account. */
  private readonly savedSettings = new Map<string, string>()

  constructor(options: CliRemoteLoginOptions, log: CliLogger) {
    this.options = options
    this.log = log
    this.now = options.now ?? Date.now
    this.session = options.initialSession
    this.isSignedIn = this.session !== null
  }

  async run(): Promise<boolean> {
    const ticket = this.session ? await this.temporaryTicket(this.session) : await this.plainTicket()
    await this.show(ticket)
    const { shouldStop, wait } = this.options
    while (!shouldStop() && this.now() < ticket.expireAt) {
      const isPauseDue = this.session ? await this.pollStatus(ticket, this.session) : await this.pollLogin(ticket)
      const pause = Math.min(CLI_REMOTE_LOGIN_POLL_INTERVAL_MS, ticket.expireAt - this.now())
      if (isPauseDue && pause > 0) await wait(pause)
    }
    this.log.info(shouldStop() ? '登录态已变化，旧票据同步结束' : '登录链接已到期，远端同步结束')
    return this.isSignedIn
  }

  private async temporaryTicket(initial: CliSession): Promise<CliLoginTicket> {
    const { requestWebTempToken, refreshUserToken, saveRefreshedSession } = this.options
    const { value, session } = await requestWithCliUserAuthRetry({
      session: initial,
      refreshEndpoint: '/user/refreshToken',
      refreshUserToken,
      saveSession: saveRefreshedSession,
      request: (userToken) => requestWebTempToken({ userId: initial.userId.trim(), sn: initial.sn }, userToken),
    })
    this.session = session
    const ticket = isFilled(value['token']) ? readTicket(value, this.now()) : { failure: 'token 为空或类型错误' }
    if (!('failure' in ticket)) return ticket
    throw new CliRemoteRequestError({
      endpoint: '/user/getCliWebTempToken',
      serviceMessage: `临时票据响应无效：${ticket.failure}`,
    })
  }

  private async plainTicket(): Promise<CliLoginTicket> {
    const { loadStableSn, saveStableSn, requestLoginUrl } = this.options
    const stableSn = loadStableSn()
    const answer = await requestLoginUrl(stableSn ? { sn: stableSn } : {})
    const ticket = readTicket(answer, this.now())
    if ('failure' in ticket) {
      const types = ticketFieldTypes(answer)
      throw new RunEnded(`登录链接响应无效：${ticket.failure}；字段类型：${types}；未输出登录信息`, 'warn')
    }
    if (stableSn && ticket.sn !== stableSn) throw new RunEnded('普通登录地址返回的 SN 与本机身份不一致')
    if (!stableSn) await saveStableSn(ticket.sn.trim())
    return ticket
  }

  private async show({ url }: CliLoginTicket): Promise<void> {
    const { createQrDataUrl = createCliLoginQrDataUrl, print } = this.options
    const qr = await createQrDataUrl(url).catch(() => {
      throw new RunEnded('二维码生成异常，未输出登录信息')
    })
    if (!qr.startsWith('data:image/png;base64,')) throw new RunEnded('二维码生成失败，未输出部分登录信息')
    print(renderCliRemoteLoginMarkdown(url, qr))
    this.log.info('已签发登录链接，开始同步远端账号与设置')
  }

  /** True when a pause is due. */
  private async pollLogin({ sn, pollKey }: CliLoginTicket): Promise<boolean> {
    const result = await this.options.requestLoginResult({ sn, pollKey })
    const failure = getLoginResultValidationFailure(result)
    if (failure) throw new RunEnded(`登录结果字段无效：${failure}`)
    switch (result['status']) {
      case 0:
        return true
      case -1:
        throw new RunEnded('登录链接已失效', 'warn')
      case 2:
        await this.signIn(result['userId'], result, '登录成功结果缺少完整会话字段')
        this.log.info('首次登录会话已同步，切换到 CLI 状态轮询')
        return false
      default:
        throw new RunEnded('登录结果状态无法识别')
    }
  }

  /** True when a pause is due. */
  private async pollStatus({ sn }: CliLoginTicket, session: CliSession): Promise<boolean> {
    const userId = session.userId.trim()
    const status = await this.options.requestLoginStatus({ userId, sn }, session.userToken)
    const failure = getStatusValidationFailure(status)
    if (failure) throw new RunEnded(`状态响应字段无效：${failure}`)
    const { loginUserId, userChange, cliSettings } = status
    const reportedUser = isFilled(loginUserId) ? loginUserId.trim() : undefined
    if (userChange) {
      await this.signIn(loginUserId, status, '账号变化结果缺少完整会话字段')
      this.log.info('远端账号已同步，继续等待页面变更')
    } else if (reportedUser && reportedUser !== userId) throw new RunEnded('状态响应账号归属不一致')
    await this.keepSettings(reportedUser ?? userId, cliSettings)
    return true
  }

  /** Stores the session that the answer carries, complete with what the service knows of its user. */
  private async signIn(userId: unknown, answer: Answer, failure: string): Promise<void> {
    const { token, sn, userToken, refreshToken } = answer
    if (!isFilled(userId) || !isFilled(token) || !isFilled(sn) || !isFilled(userToken) || !isFilled(refreshToken))
      throw new RunEnded(failure)
    const session = { userId: userId.trim(), token, secret: '', sn, userToken, refreshToken }
    this.session = { ...session, ...(await this.profileOf(session)) }
    await this.options.saveSession(this.session)
    this.isSignedIn = true
  }

  /** Without a profile the login counts all the same. */
  private async profileOf({ userId, userToken }: CliSession): Promise<Partial<CliSession>> {
    try {
      const profile = await this.options.requestUserProfile(userId, userToken)
      if (!isFilled(profile['userId']) || profile['userId'].trim() !== userId) {
        this.log.warn('用户资料身份不一致，已忽略展示资料')
        return {}
      }
      const { loginMobile, userName, userPhoto } = profile
      this.log.info('用户展示资料已补全')
      return {
        ...(isFilled(loginMobile) && { account: loginMobile.trim() }),
        ...(isFilled(userName) && { userName: userName.trim() }),
        ...(isFilled(userPhoto) && { userPhoto: userPhoto.trim() }),
      }
    } catch {
      this.log.warn('用户资料补拉失败，已保留完整登录会话')
      return {}
    }
  }

  private async keepSettings(userId: string, snapshot: unknown): Promise<void> {
    const settings = readSettings(snapshot)
    const text = JSON.stringify(settings)
    if (!settings || this.savedSettings.get(userId) === text) return
    await this.options.saveSettings(userId, settings)
    this.savedSettings.set(userId, text)
    this.log.info('远端设置已同步')
  }
}

function readSettings(snapshot: unknown): CliRemoteSettings | null {
  try {
    return parseCliRemoteSettings(snapshot)
  } catch {
    throw new RunEnded('远端设置快照无效，已停止本次同步')
  }
}
