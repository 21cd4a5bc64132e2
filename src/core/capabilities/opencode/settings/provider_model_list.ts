import type { ProviderModelListResult } from '../../../../base/assistant/assistant_settings.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { proxyFetch } from '../../../platform/http/proxy_fetch.ts'
import { trimText } from '../common/text_utils.ts'

const MODEL_LIST_TIMEOUT_MS = 15_000
const CHECK_ADDRESS = 'Please check Base URL accessibility.'
const CONNECTION_CODES = ['enotfound', 'econnrefused', 'eai_again', 'etimedout', 'econnreset', 'ehostunreach']

/** Asks a provider for its models. Never fails, and logs nothing: the request holds the key. */
export async function fetchProviderModels(
  { baseURL, apiKey }: Readonly<Record<string, unknown>>,
  timeoutMs = MODEL_LIST_TIMEOUT_MS,
): Promise<ProviderModelListResult> {
  const [base, key] = [trimText(baseURL, 600).replace(/\/+$/, ''), trimText(apiKey, 1200)]
  if (!base || !key) return { success: false, error: 'Missing Base URL or API Key' }
  const signal = AbortSignal.timeout(timeoutMs)
  try {
    const response = await proxyFetch(`${base}/models`, { headers: { Authorization: `Bearer ${key}` }, signal })
    // Half a list must not pass for an empty one; of a refusal the status is enough.
    const text = await (response.ok ? response.text() : response.text().catch(() => ''))
    const rawData = parseJson(text) ?? {}
    const { data, error, message, msg } = fieldsOf(rawData)
    if (response.ok) return { success: true, models: modelsOf(data), rawData }
    const reason = trimText(fieldsOf(error).message ?? message ?? msg ?? text, 400)
    return { success: false, error: reason || `HTTP ${response.status}`, rawData }
  } catch (error) {
    return { success: false, error: signal.aborted ? `Connection timeout. ${CHECK_ADDRESS}` : describeFailure(error) }
  }
}

function modelsOf(data: unknown) {
  return (Array.isArray(data) ? data.map(fieldsOf) : []).flatMap((entry) => {
    const id = trimText(entry.id, 120)
    return id ? [{ id, name: trimText(entry.name, 120) || id }] : []
  })
}

function describeFailure(error: unknown): string {
  const { message, code, cause } = fieldsOf(error)
  const text = trimText(message, 400)
  if (/fetch fail|failed to fetch/i.test(text)) return `Connection failed. ${CHECK_ADDRESS}`
  const reason = trimText(code ?? fieldsOf(cause).code, 80).toLowerCase()
  if (CONNECTION_CODES.includes(reason)) return `Connection failed (${reason}). ${CHECK_ADDRESS}`
  return text || 'Failed to fetch models list'
}
