import { Readable } from 'node:stream'
import { buffer, text as readText } from 'node:stream/consumers'
import { type Dispatcher, fetch, request as sendStream } from 'undici'
import config from '../../../base/config.ts'
import type { CoreEvents } from '../../../base/core_events.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { maskValue } from '../../../base/log_mask.ts'
import { cloudStamp, signCloudFields } from '../../../base/utils/cloud_signature.ts'
import { type QueryFields, parseQuery, stringifyQuery } from '../../../base/utils/query_text.ts'
import { LOG_ERR, LOG_INF, logLine } from '../logging/core_log.ts'
import { notifyRuntimeSessionOutdated } from '../runtime/runtime.ts'
import { UserContext } from '../runtime/user_context.ts'
import { type CloudAnswer, type CloudResponse, isAnswered, readAnswer } from './cloud_answer.ts'
import { type UploadFields, multipartBody } from './multipart.ts'
import { CLOUD_IDLE_TIMEOUT_MS, getRequestOption } from './request_config.ts'
import { resolveRequestSigningCredentials } from './request_signing_credentials.ts'
import { IdleTimeout } from './idle_timeout.ts'

interface CallOptions {
  readonly headers?: Readonly<Record<string, string>>
  /** How long the cloud may be silent, in ms. */
  readonly timeout?: number
}

/** What became of an upload; it never throws. */
export type UploadAnswer =
  | { readonly code: 0; readonly response: string; readonly data: unknown }
  | { readonly code: -1; readonly err?: unknown; readonly statusCode?: number; readonly response?: string }

type TokenKind = 'access' | 'user'

interface CloudCall {
  readonly form: 'get' | 'post'
  readonly url: string
  readonly fields: QueryFields
  readonly options: CallOptions
  /** A call that fetches a token never waits for one. */
  readonly isRefresh?: boolean
}

type Announce = <K extends 'accesstoken-update' | 'usertoken-update' | 'token-outdate'>(
  event: K,
  data: CoreEvents[K],
) => void

/**
 * The core's only way to the maker's cloud: signs each call, fetches a new token when the cloud asks for one, and
 * tells the main process when the session has ended.
 */
export class CloudClient {
  private readonly user: UserContext
  private readonly announce: Announce
  private readonly route: () => { dispatcher: Dispatcher }
  private readonly idleTimeoutMs: number
  /** One refresh of each kind at a time; whoever was refused meanwhile waits for its outcome. */
  private readonly refreshing = new Map<TokenKind, Promise<boolean>>()

  constructor(
    user = UserContext.getInstance(),
    announce: Announce = (event, data) => {
      if (!user.isSignedOut()) ipcServer.send(event, data)
    },
    route = getRequestOption,
    idleTimeoutMs = CLOUD_IDLE_TIMEOUT_MS,
  ) {
    this.user = user
    this.announce = announce
    this.route = route
    this.idleTimeoutMs = idleTimeoutMs
  }

  get<T = unknown>(url: string, options: CallOptions & { params?: object } = {}): Promise<CloudResponse<T>> {
    return this.call<T>({ form: 'get', url, fields: formFields(options.params ?? {}), options })
  }

  /** Fields without a value are not sent; null travels as the empty text, a list as a repeated field. */
  post<T = unknown>(url: string, data: object = {}, options: CallOptions = {}): Promise<CloudResponse<T>> {
    return this.call<T>({ form: 'post', url, fields: formFields(data), options })
  }

  /** A signed upload. The signature covers its stamp only, so the files are read while they go out. */
  async requestData(url: string, fields: UploadFields): Promise<UploadAnswer> {
    const { appKey, appSecret } = resolveRequestSigningCredentials(this.user.sessionScope)
    const { timestamp, nonce } = cloudStamp()
    const { sign } = signCloudFields('post', { appKey, nonce, timestamp }, appSecret)
    const idleTimeout = new IdleTimeout(this.idleTimeoutMs)
    try {
      const body = await multipartBody({ timestamp, appKey, nonce, ...fields, istv: 's', sign: String(sign) })
      const answer = await sendStream(`${url}?appKey=${encodeURIComponent(appKey)}`, {
        ...this.route(),
        method: 'POST',
        headers: { ...this.tokenHeaders(), ...body.headers },
        body: Readable.from(idleTimeout.watch(body.pieces)),
        signal: idleTimeout.signal,
      })
      const response = await readText(idleTimeout.watch(answer.body))
      const { statusCode } = answer
      if (statusCode >= 200 && statusCode < 300) return { code: 0, response, data: parsedOrText(response) }
      logLine('network', 'error', `requestData 服务异常 ${url} ${statusCode}`)
      return { code: -1, statusCode, response }
    } catch (err) {
      logLine('network', 'error', `requestData 网络错误 ${url} ${String(err)}`)
      return { code: -1, err }
    } finally {
      idleTimeout.end()
    }
  }

  /** A plain JSON call to some other service: no signature, no tokens, no proxy. */
  async http<T = unknown>(
    url: string,
    data: object,
    { headers = {} }: Pick<CallOptions, 'headers'> = {},
  ): Promise<CloudResponse<T>> {
    const type = { 'Content-Type': 'application/json' }
    return asResponse<T>(
      await fetch(url, { method: 'POST', headers: { ...type, ...headers }, body: JSON.stringify(data) }),
    )
  }

  private async call<T>(call: CloudCall, sentAgainFor: readonly TokenKind[] = []): Promise<CloudResponse<T>> {
    const { token, userToken } = this.user
    const signed = token ? this.sign(call) : call
    const response = await this.send<T>(signed)
    const outdated = this.judge(response.data)
    if (!outdated || call.isRefresh || sentAgainFor.includes(outdated)) return response
    if (!this.user.userId) {
      LOG_ERR('没有登录信息')
      this.notifyTokenOutdated()
      return response
    }
    // Another call's refresh may have ended while this one was still under way.
    const isRenewed = outdated === 'access' ? this.user.token !== token : this.user.userToken !== userToken
    if (!isRenewed && !(await this.refresh(outdated))) return response
    return this.call<T>(signed, [...sentAgainFor, outdated])
  }

  /** Which token the cloud refuses, if that is what the answer says. */
  private judge({ code }: CloudAnswer): TokenKind | undefined {
    if (code === 401) return 'access'
    if (code === 406) {
      logLine('network', 'info', 'usertoken error')
      return 'user'
    }
    if (code === 407 || code === 409 || code === 410) this.notifyTokenOutdated()
    if (code === 502 || code === 504) logLine('network', 'error', `服务异常 code=${code}`)
    return undefined
  }

  /** When a call is repeated, its fields hold the first time and nonce, which win here. */
  private sign(call: CloudCall): CloudCall {
    const { appKey, appSecret } = resolveRequestSigningCredentials(this.user.sessionScope)
    const stamp = { istv: 's', appKey, ...cloudStamp() }
    return { ...call, fields: signCloudFields(call.form, { ...stamp, ...call.fields }, appSecret) }
  }

  private async send<T>({ form, url, fields, options }: CloudCall): Promise<CloudResponse<T>> {
    const query = stringifyQuery(fields)
    const isGet = form === 'get'
    logLine('network', 'info', `http 请求数据 ${form} ${url} ${JSON.stringify(maskValue(shortened(fields)))}`)
    const idleTimeout = new IdleTimeout(options.timeout ?? this.idleTimeoutMs)
    try {
      const response = await fetch(isGet && query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, {
        ...this.route(),
        method: form.toUpperCase(),
        headers: {
          'Content-Type': 'application/x-www-form-urlencoded; charset=utf-8;',
          quilletVersion: this.user.version,
          ...(this.user.token ? this.tokenHeaders() : {}),
          ...options.headers,
        },
        ...(isGet ? {} : { body: query }),
        signal: idleTimeout.signal,
      })
      const answer = await asResponse<T>(response, idleTimeout)
      tellReach(answer.data.code)
      return answer
    } catch (error) {
      logLine('network', 'error', `统一错误处理: ${url} ${errorMessage(error)}`)
      tellReach(error instanceof CloudHttpError ? error.status : undefined)
      if (!(error instanceof CloudHttpError) || error.status !== 502) throw error
      logLine('network', 'error', '服务异常')
      return { status: 502, headers: {}, data: { code: 502 } }
    } finally {
      idleTimeout.end()
    }
  }

  private refresh(kind: TokenKind): Promise<boolean> {
    const running = this.refreshing.get(kind)
    if (running) return running
    const started = (kind === 'access' ? this.refreshToken() : this.refreshUserToken())
      .catch((error: unknown) => {
        LOG_ERR(kind === 'access' ? '请求失败' : 'refresh user token err', error)
        return false
      })
      .finally(() => this.refreshing.delete(kind))
    this.refreshing.set(kind, started)
    return started
  }

  private async refreshToken(): Promise<boolean> {
    const { data } = await this.fetchToken<{ access_token?: unknown }>(config.AUTH_TOKEN, {})
    const token = data.code === 200 ? data.data?.access_token : undefined
    if (typeof token !== 'string' || !token) {
      LOG_ERR('登录失败', data.code)
      return false
    }
    this.user.token = token
    this.announce('accesstoken-update', token)
    return true
  }

  private async refreshUserToken(): Promise<boolean> {
    const { userId, refreshToken, sn } = this.user
    const { data } = await this.fetchToken<{ userToken?: unknown }>(config.USER_TOKEN, { userId, refreshToken, sn })
    const token = data.code === 200 ? data.data?.userToken : undefined
    if (typeof token !== 'string' || !token) return false
    LOG_INF('new userToken')
    this.user.userToken = token
    this.announce('usertoken-update', token)
    return true
  }

  private fetchToken<T>(url: string, fields: QueryFields): Promise<CloudResponse<T>> {
    return this.call<T>({ form: 'post', url, fields, options: {}, isRefresh: true })
  }

  private notifyTokenOutdated(): void {
    LOG_INF('token-outdate')
    notifyRuntimeSessionOutdated(this.user.sessionScope, () => this.announce('token-outdate', ''))
  }

  private tokenHeaders(): Record<string, string> {
    return { Authorization: this.user.token, userToken: this.user.userToken }
  }
}

export const cloudClient = new CloudClient()

/** An HTTP status that is no success: the cloud did not handle the call. */
class CloudHttpError extends Error {
  readonly status: number

  constructor(status: number) {
    super(`连接错误${status}`)
    this.status = status
  }
}

function tellReach(code: number | undefined): void {
  appEvent.emit(isAnswered(code) ? 'cloud-answered' : 'cloud-unreachable')
}

async function asResponse<T>(
  response: Awaited<ReturnType<typeof fetch>>,
  idleTimeout?: IdleTimeout,
): Promise<CloudResponse<T>> {
  const { status, ok, url, body } = response
  const bytes = body ? await buffer(idleTimeout ? idleTimeout.watch(body) : body) : Buffer.alloc(0)
  if (!ok) throw new CloudHttpError(status)
  const data = readAnswer(bytes.toString('utf8')) as CloudAnswer<T>
  logLine('network', 'info', `http网络请求结果 ${url} code=${data.code} bytes=${bytes.length}`)
  return { status, headers: Object.fromEntries(response.headers), data }
}

/** The fields as the cloud will read them from the form. */
function formFields(data: object): QueryFields {
  return parseQuery(stringifyQuery(Object.fromEntries(Object.entries(data).filter(([, value]) => value !== undefined))))
}

const LOGGED_CHARACTERS = 64

/** Ids and flags are worth a line in the log; texts of notes are not. */
function shortened(fields: QueryFields): Record<string, string> {
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => {
      const text = String(value)
      return [name, text.length <= LOGGED_CHARACTERS ? text : `(${text.length} characters)`]
    }),
  )
}

function parsedOrText(text: string): unknown {
  try {
    return JSON.parse(text) as unknown
  } catch {
    logLine('network', 'error', 'note_request requestData解析错误')
    return text
  }
}
