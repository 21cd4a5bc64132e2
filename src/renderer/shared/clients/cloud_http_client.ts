import { errorMessage } from '../../../base/error_message.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import type { UserRecord } from '../../../base/bridge_types.ts'
import { cloudStamp, signCloudFields } from '../../../base/utils/cloud_signature.ts'
import { queryFields, type QueryFields, stringifyQuery } from '../../../base/utils/query_text.ts'
import rendererConfig from '../../../base/config.ts'
import { DoneMessage } from '../reset_message.ts'
import { callHttp, causeOf, FORM_HEADERS, type HttpReply, NoAnswerError } from './http_call.ts'

/** The body of every answer of the cloud; code 200 is success. */
export interface CloudBody<T = unknown> {
  code: number
  message?: string
  data: T
}

/** The whole answer; `data` is its body. */
export type CloudReply<T = unknown> = HttpReply<CloudBody<T>>

interface CloudRequestOptions {
  /** The query of a GET. */
  params?: object
  headers?: Record<string, string>
  signal?: AbortSignal
  /** Three minutes by default. */
  timeoutMs?: number
}

interface CloudRequest {
  readonly method: 'GET' | 'POST'
  readonly url: string
  readonly options: CloudRequestOptions
  /** The signed fields of the first attempt; a second one keeps its time and nonce. */
  fields: QueryFields
  readonly form?: FormData
}

type TokenKind = 'access' | 'user'

const TIMEOUT_MS = 180_000
const { APP_KEY, APP_SECRET } = rendererConfig.APP

/** Calls the cloud for the signed-in user. Nothing is repeated on failure: most of these calls write. */
export const cloudHttpClient = {
  post: <T = unknown>(url: string, fields: object = {}, options: CloudRequestOptions = {}): Promise<CloudReply<T>> =>
    send({ method: 'POST', url, options, fields: queryFields(fields) }),

  get: <T = unknown>(url: string, options: CloudRequestOptions = {}): Promise<CloudReply<T>> =>
    send({ method: 'GET', url, options, fields: queryFields(options.params ?? {}) }),

  /** A multipart form; it travels with the tokens but unsigned. */
  postData: <T = unknown>(url: string, form: FormData, options: CloudRequestOptions = {}): Promise<CloudReply<T>> =>
    send({ method: 'POST', url: `${url}?appKey=${APP_KEY}`, options, fields: {}, form }),
}

export const isCloudSuccess = (reply: { status: number; data: { code: number } }): boolean =>
  reply.status === 200 && reply.data.code === 200

/** The cloud refuses the call as a whole (code 4011); `reply` is its answer. */
class CloudRefusal extends Error {
  readonly reply: CloudReply

  constructor(reply: CloudReply) {
    super(reply.data.message || '请求失败')
    this.reply = reply
  }
}

async function send<T>(request: CloudRequest, refreshed: readonly TokenKind[] = []): Promise<CloudReply<T>> {
  const used = tokens()
  const reply = await exchange<T>(request, used).catch((error: unknown) => {
    logFailure(request, error)
    if (error instanceof NoAnswerError) return noAnswer<T>()
    throw error
  })
  switch (reply.data.code) {
    case 401:
    case 406: {
      const kind = reply.data.code === 401 ? 'access' : 'user'
      // a token that is refused right after its refresh will not get better by another one
      if (refreshed.includes(kind)) return reply
      return (await renew(kind, used)) ? send(request, [...refreshed, kind]) : reply
    }
    case 407:
    case 409:
    case 410:
      endLogin(used)
      return reply
    case 504:
      DoneMessage.error(reply.data.message ?? '')
      return reply
    case 4011:
      console.error('[cloud_client] 异常跳转', pathOf(request.url))
      throw new CloudRefusal(reply)
    default:
      return reply
  }
}

/** Signs and sends, and gives whatever the cloud says. */
async function exchange<T>(request: CloudRequest, { access, user }: Tokens): Promise<CloudReply<T>> {
  const { method, url, options, form } = request
  if (!url.includes(APP_KEY)) request.fields = signCloudRequest(request)
  const version = installedVersion()
  const text = stringifyQuery(request.fields)
  const query = method === 'GET' && text ? `${url.includes('?') ? '&' : '?'}${text}` : ''
  return callHttp<CloudBody<T>>({
    method,
    url: url + query,
    headers: {
      ...(!form && FORM_HEADERS),
      ...(version && { quilletVersion: version }),
      ...(access && { Authorization: access }),
      ...(user && { userToken: user }),
      ...options.headers,
    },
    ...(method === 'POST' && { body: form ?? text }),
    timeoutMs: options.timeoutMs ?? TIMEOUT_MS,
    signal: options.signal,
  })
}

function signCloudRequest({ method, fields }: CloudRequest): QueryFields {
  const stamped = { istv: 's', appKey: APP_KEY, ...cloudStamp(), ...fields }
  return signCloudFields(method === 'GET' ? 'get' : 'post', stamped, APP_SECRET)
}

/** Read for every request: another window may have signed in or refreshed them. */
interface Tokens {
  readonly access: string
  readonly user: string
}

const userRecord = () => pageStorage.getJson('userInfo') as UserRecord | undefined

const tokens = (): Tokens => ({
  access: pageStorage.getText('refresh_token') ?? '',
  user: userRecord()?.detail?.userToken ?? '',
})

const refreshes = new Map<TokenKind, Promise<boolean>>()

/** Gets a fresh token in place of the refused one; requests refused together wait for the same refresh. */
async function renew(kind: TokenKind, used: Tokens): Promise<boolean> {
  const running = refreshes.get(kind)
  if (running) return running
  if (tokens()[kind] !== used[kind]) return true // somebody has refreshed it since this request left
  const refresh = askForToken(kind, used).finally(() => refreshes.delete(kind))
  refreshes.set(kind, refresh)
  return refresh
}

async function askForToken(kind: TokenKind, used: Tokens): Promise<boolean> {
  const { userId, refreshToken, sn } = userRecord()?.detail ?? {}
  if (kind === 'user' && !userId) return endLogin(used)
  const request: CloudRequest = {
    method: 'POST',
    url: kind === 'access' ? rendererConfig.AUTH_TOKEN : rendererConfig.USER_TOKEN,
    options: {},
    fields: kind === 'access' ? {} : queryFields({ userId, refreshToken, sn }),
  }
  try {
    const { data: body } = await exchange<{ access_token?: string; userToken?: string } | null>(request, used)
    const token = kind === 'access' ? body.data?.access_token : body.data?.userToken
    return body.code === 200 && token ? keepToken(kind, token) : endLogin(used)
  } catch (error) {
    // without an answer nobody knows whether the login still holds, so it stays
    logFailure(request, error)
    DoneMessage.error('请求失败!')
    return false
  }
}

function keepToken(kind: TokenKind, token: string): true {
  if (kind === 'access') pageStorage.setText('refresh_token', token)
  else {
    const record = userRecord()
    if (record) pageStorage.setJson('userInfo', { ...record, detail: { ...record.detail, userToken: token } })
  }
  return true
}

let endedLogin: Tokens | undefined

/** Says that the login has ended and lets the main process lead out; once for each login. */
function endLogin(used: Tokens): false {
  if (endedLogin?.access === used.access && endedLogin.user === used.user) return false
  endedLogin = used
  DoneMessage.error('登录已失效，请重新登录！')
  shell.send('token-outdate')
  return false
}

function installedVersion(): string | undefined {
  const text = pageStorage.getText('version')
  if (!text) return undefined
  try {
    return (JSON.parse(text) as { ver?: string } | null)?.ver
  } catch (error) {
    console.error('[cloud_client] the version record is damaged', error)
    return undefined
  }
}

const noAnswer = <T>(): CloudReply<T> => ({
  status: 0,
  headers: new Headers(),
  data: { code: 500, message: '网络连接超时，请稍后重试', data: undefined as T },
})

const pathOf = (url: string): string => url.split('?')[0] ?? url

function logFailure({ method, url }: CloudRequest, error: unknown): void {
  console.error(`[cloud_client] ${method} ${pathOf(url)} failed`, errorMessage(error), causeOf(error))
}
