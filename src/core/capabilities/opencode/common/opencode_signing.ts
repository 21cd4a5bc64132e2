/** Signs the assistant's cloud calls. Unlike all others they leave out empty values. */
import config from '../../../../base/config.ts'
import { cloudStamp, cloudTime, signCloudFields } from '../../../../base/utils/cloud_signature.ts'

type FormParams = Readonly<Record<string, string | number | boolean>>

/** The time that signed calls carry. */
export const getGmt8TimestampMs = cloudTime

export function signMentraParams(params: FormParams): { payload: FormParams; sign: string; sortedKeys: string[] } {
  const { nonce, timestamp } = cloudStamp()
  const payload = { ...params, appKey: config.APP.APP_KEY, istv: 's', nonce, timestamp: Number(timestamp) }
  const fields = Object.fromEntries(Object.entries(payload).map(([name, value]) => [name, String(value)]))
  const { sign, ...sorted } = signCloudFields('post', fields, config.APP.APP_SECRET)
  return { payload, sign: String(sign), sortedKeys: Object.keys(sorted).filter((name) => sorted[name] !== '') }
}

export function buildSignedFormBody(params: FormParams): URLSearchParams {
  const { payload, sign, sortedKeys } = signMentraParams(params)
  const form = new URLSearchParams()
  for (const name of sortedKeys) form.append(name, String(payload[name]))
  form.append('sign', sign)
  return form
}
