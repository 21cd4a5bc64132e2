import rendererConfig from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { cloudStamp } from '../../../base/utils/cloud_signature.ts'
import { md5Encrypt } from '../../../base/utils/digest.ts'
import { parseQuery, type QueryFields, stringifyQuery } from '../../../base/utils/query_text.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { pause } from '../utils/time-utils.ts'
import { callHttp, causeOf, FORM_HEADERS, type HttpReply, NoAnswerError } from './http_call.ts'

/** The body of every answer of the reading service; returnCode "0000" is success. */
interface ReaderBody {
  returnCode: string
  data?: Record<string, unknown>
}

export type ReaderReply = HttpReply<ReaderBody>

const TIMEOUT_MS = 180_000
const ATTEMPTS = 5
const { READER } = rendererConfig

/** Calls the reading service, the store of e-books. All its calls only read, so failed ones are repeated. */
export const readerHttpClient = {
  get(url: string, params: object = {}): Promise<ReaderReply> {
    const fields = sortFields(params)
    const sign = md5Encrypt(`${stringifyQuery(fields)}&${READER.SECRET}`)
    return send('GET', `${url}?${stringifyQuery({ ...fields, sign })}`, undefined, {})
  },

  post(url: string, data: object = {}, options: { headers?: Record<string, string> } = {}): Promise<ReaderReply> {
    const fields = sortFields(data)
    const pairs = Object.entries(fields).map(([name, value]) => `${name}=${String(value)}`)
    const sign = md5Encrypt([...pairs, READER.SECRET].join('&'))
    return send('POST', url, stringifyQuery({ ...fields, sign }), options.headers ?? {})
  },
}

function sortFields(own: object): QueryFields {
  const given = Object.entries(own).filter(([name, value]) => name !== 'sign' && value !== undefined && value !== null)
  const fields = { ...commonFields(), ...parseQuery(stringifyQuery(Object.fromEntries(given))) }
  return Object.fromEntries(Object.entries(fields).toSorted(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0)))
}

function commonFields(): QueryFields {
  const { timestamp, nonce } = cloudStamp()
  return {
    timestamp,
    apiKey: READER.KEY,
    nouce: nonce,
    channelId: READER.CHANNEL_ID,
    version: READER.VER,
    appId: READER.APPID,
    osType: READER.OS_TYPE,
    userType: READER.USER_TYPE,
    v: READER.V,
    algorithm: 'MD5',
    userId: storag.getReaderUserId() || '000000000000',
    sid: 'SID',
  }
}

async function send(
  method: 'GET' | 'POST',
  url: string,
  body: string | undefined,
  headers: Record<string, string>,
): Promise<ReaderReply> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await callHttp<ReaderBody>({
        method,
        url,
        headers: { ...(body !== undefined && FORM_HEADERS), ...headers },
        ...(body !== undefined && { body }),
        timeoutMs: TIMEOUT_MS,
      })
    } catch (error) {
      const text = errorMessage(error)
      console.error(`[reader_client] ${method} ${url.split('?')[0]} failed attempt=${attempt}`, text, causeOf(error))
      if (error instanceof NoAnswerError && !error.isTimeout) return unreachable(error.message)
      if (attempt === ATTEMPTS) throw error
      await pause(1)
    }
  }
}

const unreachable = (message: string): ReaderReply => ({
  status: 0,
  headers: new Headers(),
  data: { code: 500, message, returnCode: '' } as ReaderBody,
})
