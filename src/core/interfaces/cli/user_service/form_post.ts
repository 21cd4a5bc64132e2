/** Signed form posts to the user service. They need no session and no running core. */
import { fetch } from 'undici'
import { cloudStamp, signCloudFields } from '../../../../base/utils/cloud_signature.ts'
import { type QueryFields, stringifyQuery } from '../../../../base/utils/query_text.ts'
import { parseJsonOrText } from '../../../../base/read_values.ts'
import { getRequestOption } from '../../../platform/http/request_config.ts'
import { resolveRequestSigningCredentials } from '../../../platform/http/request_signing_credentials.ts'
import type { RemoteAnswer } from './remote_request_error.ts'

export type FormFields = Readonly<Record<string, string>>

/** A stalled connection ends after this time. */
export const REQUEST_TIMEOUT_MS = 30_000

interface Credentials {
  readonly token?: string
  readonly userToken?: string
}

/** Fails when no answer comes; any answer counts as one, whatever its status. */
export async function requestLogin(
  url: string,
  fields: FormFields = {},
  { token, userToken }: Credentials = {},
  contentType = 'application/x-www-form-urlencoded;charset=utf-8;',
): Promise<RemoteAnswer> {
  const response = await fetch(url, {
    ...getRequestOption(),
    method: 'POST',
    headers: {
      'Content-Type': contentType,
      ...(token ? { Authorization: token } : {}),
      ...(userToken ? { userToken } : {}),
    },
    body: createSignedFormBody(fields),
    signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
  })
  const text = await response.text()
  return { response, data: parseJsonOrText(text) }
}

const createSignedFormBody = (fields: FormFields): string => stringifyQuery(withSignedPayload(fields))

function withSignedPayload(fields: FormFields): QueryFields {
  const { appKey, appSecret } = resolveRequestSigningCredentials('cli')
  return signCloudFields('post', { istv: 's', appKey, ...cloudStamp(), ...fields }, appSecret)
}
