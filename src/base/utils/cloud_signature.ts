import { md5Encrypt, sha256Encrypt } from './digest.ts'
import { type QueryFields, stringifyQuery } from './query_text.ts'
import { randomString } from './string_utils.ts'
import { getTimeByTimeZone } from './time_utils.ts'

/**
 * The fields of a signed cloud call in the order in which they travel, `sign` last. A POST signs its values as plain
 * text, a GET as its query encodes them. Empty values travel but are not signed; the secret is signed but never sent.
 */
export function signCloudFields(form: 'get' | 'post', fields: QueryFields, secret: string): QueryFields {
  const ordered = Object.entries(fields)
    .filter(([name]) => name !== 'sign')
    .toSorted(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0))
  const signed = [...new Map([...ordered, ['secret', secret] as const])].filter(([, value]) => String(value) !== '')
  const text =
    form === 'get'
      ? stringifyQuery(Object.fromEntries(signed))
      : signed.map(([name, value]) => `${name}=${String(value)}`).join('&')
  return { ...Object.fromEntries(ordered), sign: sha256Encrypt(text).toUpperCase() }
}

/** The time and the nonce of a signed call. */
export function cloudStamp(): { timestamp: string; nonce: string } {
  return { timestamp: String(cloudTime()), nonce: md5Encrypt(`${cloudTime()}${randomString(10)}`) }
}

/** What a clock at UTC+8 shows, in ms: the maker's services count so. */
export const cloudTime = (): number => getTimeByTimeZone(Date.now(), 8)
