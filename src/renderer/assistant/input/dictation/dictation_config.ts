/** Where to dictate, as the cloud says. */
import config from '../../../../base/config.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { cloudHttpClient } from '../../../shared/clients/cloud_http_client.ts'
import { firstText } from '../../history_store/loose_values.ts'

export interface DictationConfig {
  readonly appId: string
  /** A WebSocket, used as given. */
  readonly url: string
  /** The service takes them unchanged. */
  readonly params: Readonly<Record<string, unknown>>
}

const LIFETIME_MS = 120_000

let latest: { readonly at: number; readonly config: Promise<DictationConfig> } | undefined

/** Only a good answer is kept, and all who ask meanwhile share it. */
export function fetchDictationConfig(now = Date.now()): Promise<DictationConfig> {
  if (latest && now - latest.at < LIFETIME_MS) return latest.config
  const asked = { at: now, config: ask() }
  latest = asked
  asked.config.catch(() => {
    if (latest === asked) latest = undefined
  })
  return asked.config
}

export const preloadDictationConfig = (): Promise<unknown> => fetchDictationConfig()

async function ask(): Promise<DictationConfig> {
  const { data: body } = await cloudHttpClient.post(config.URL_COMMON.getDtvV2Url)
  if (body.code !== 200) throw new Error(body.message || '获取听写配置失败')
  const { appId, url, params } = fieldsOf(body.data)
  const found = { appId: firstText(appId), url: firstText(url), params: fieldsOf(params) }
  if (!found.appId || !found.url) throw new Error('听写配置缺少 appId 或 url')
  return found
}
