/** The model providers that the user has set up, as the cloud account lists them. */
import { fieldsOf } from '../../../base/is_record.ts'
import { firstText } from '../history_store/loose_values.ts'

export interface CloudProviderKey {
  /** Of the cloud's record. */
  readonly id: string
  /** The provider, as the core's settings name it. */
  readonly supplierId: string
  readonly name: string
  readonly baseURL: string
  readonly apiKey: string
  readonly npm: string
  readonly configured: boolean
}

export const DEFAULT_SDK = '@ai-sdk/openai-compatible'

const reservedProviderIds = new Set(['official', 'builtin', 'system', 'mentra', 'imodel'])

/** These names stand for the built-in models and are never a provider of the user. */
export const isReservedProvider = (id: string): boolean => reservedProviderIds.has(id.trim().toLowerCase())

const SDK_BY_PROTOCOL: Readonly<Record<string, string>> = {
  openai: '@ai-sdk/openai',
  'openai sdk': '@ai-sdk/openai',
  google: '@ai-sdk/google',
  gemini: '@ai-sdk/google',
  'google-gemini': '@ai-sdk/google',
  anthropic: '@ai-sdk/anthropic',
  claude: '@ai-sdk/anthropic',
}

/** The SDK package that speaks the protocol. */
export function normalizeProviderProtocol(protocol: unknown): string {
  const text = firstText(protocol)
  return text.startsWith('@ai-sdk/') ? text : (SDK_BY_PROTOCOL[text.toLowerCase()] ?? DEFAULT_SDK)
}

export function buildProviderKeys(rows: readonly unknown[]): CloudProviderKey[] {
  const keys = new Map<string, CloudProviderKey>()
  for (const row of rows.map(fieldsOf)) {
    const id = firstText(row.id)
    const supplierId = firstText(row.supplierId, row.supplier_id, row.providerId, row.provider_id, row.name) || id
    const place = JSON.stringify([supplierId, id])
    if (firstText(row.isDel, row.is_del) === '1' || !id || keys.has(place)) continue
    const [baseURL, apiKey] = [firstText(row.baseUrl, row.base_url), firstText(row.apiKey, row.api_key)]
    keys.set(place, {
      id,
      supplierId,
      name: firstText(row.name) || supplierId,
      baseURL,
      apiKey,
      npm: normalizeProviderProtocol(row.protocol),
      configured: !!(baseURL || apiKey),
    })
  }
  return [...keys.values()]
}

/** The key of the provider, which may be named by its own id or by that of its record. */
export const findProviderKey = (keys: readonly CloudProviderKey[], providerId: string): CloudProviderKey | undefined =>
  keys.find(({ id, supplierId }) => providerId && (supplierId === providerId || id === providerId))
