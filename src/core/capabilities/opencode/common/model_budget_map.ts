/** The token limits that the maker's cloud publishes. Asked for once in a core; a copy on disk serves offline. */
import config from '../../../../base/config.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { cloudClient } from '../../../platform/http/core_http_client.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { assistantLogger } from './assistant_logger.ts'
import { readJsonFile, writeJsonFile } from './json_file.ts'
import { normalizeModelKey } from './model_limit.ts'
import { resolveOpenVidiPath } from './path/strivo_paths.ts'

export const VIDI_MODEL_DETAIL_CONFIG_KEY = 'vidi_model_detail'
const LOG = '[opencode-context-budget]'
/** The first turn waits for this call, also when its model is not the cloud's. */
const FETCH_TIMEOUT_MS = 5000

/** By lower-case model code. */
export type BudgetMap = ReadonlyMap<string, { readonly input: number; readonly output: number }>

interface ModelDetailEntry {
  readonly code: string
  readonly maxInput: number
  readonly maxOutput: number
}

let loading: Promise<BudgetMap> | undefined

export const resolveModelContextBudgetMap = (): Promise<BudgetMap> => (loading ??= loadBudgetMap(fetchModelDetails))
export const preloadModelContextBudgetMap = resolveModelContextBudgetMap

/** Never fails. The copy is read only when the cloud cannot be reached. */
export async function loadBudgetMap(fetchReply: () => Promise<unknown>): Promise<BudgetMap> {
  const file = resolveOpenVidiPath('config', 'model-context-budget.json')
  let items: ModelDetailEntry[]
  try {
    const body = await fetchReply()
    items = validEntries([fieldsOf(body).result, body].flatMap(normalizeConfigPayloadList))
    await writeCache(file, items)
  } catch (error) {
    assistantLogger.warn(`${LOG} 获取模型上下文配置失败，尝试读取缓存 error=${errorMessage(error)}`)
    items = await readCache(file)
  }
  const codes = items.map(({ code }) => code).join('|') || '(empty)'
  assistantLogger.info(`${LOG} loaded model detail count=${items.length} budgetCount=${items.length} codes=${codes}`)
  return new Map(items.map((one) => [one.code, { input: Math.floor(one.maxInput), output: Math.floor(one.maxOutput) }]))
}

async function fetchModelDetails(): Promise<unknown> {
  if (!UserContext.getInstance().userId) throw new Error('nobody is signed in')
  const form = { key: VIDI_MODEL_DETAIL_CONFIG_KEY }
  return (await cloudClient.post(config.URL_COMMON.get_audit_config, form, { timeout: FETCH_TIMEOUT_MS })).data
}

async function writeCache(file: string, items: readonly ModelDetailEntry[]): Promise<void> {
  if (!items.length) return assistantLogger.info(`${LOG} skip cache write reason=empty file=${file}`)
  try {
    await writeJsonFile(file, { key: VIDI_MODEL_DETAIL_CONFIG_KEY, cachedAt: Date.now(), items })
    assistantLogger.info(`${LOG} cache write file=${file} itemCount=${items.length}`)
  } catch (error) {
    assistantLogger.warn(`${LOG} 写入模型上下文缓存失败 error=${errorMessage(error)}`)
  }
}

async function readCache(file: string): Promise<ModelDetailEntry[]> {
  const loggerMessage = `${LOG} 读取模型上下文缓存失败`
  const { key, items, cachedAt } = fieldsOf(await readJsonFile(file, {}, { loggerMessage }))
  if (key !== VIDI_MODEL_DETAIL_CONFIG_KEY || !Array.isArray(items)) {
    assistantLogger.info(`${LOG} cache miss file=${file}`)
    return []
  }
  const entries = validEntries(items)
  assistantLogger.info(`${LOG} cache hit file=${file} cachedAt=${Number(cachedAt) || 0} budgetCount=${entries.length}`)
  return entries
}

/** The elements of every list in the payload, which nests records and JSON texts in several ways. */
function normalizeConfigPayloadList(payload: unknown): unknown[] {
  if (payload === undefined) return []
  if (typeof payload === 'string') return normalizeConfigPayloadList(parseJson(payload))
  if (Array.isArray(payload)) return payload.flatMap((item: unknown) => [item, ...normalizeConfigPayloadList(item)])
  const { data, value, configValue, config_value, content, json } = fieldsOf(payload)
  return [data, value ?? configValue ?? config_value, content ?? json].flatMap(normalizeConfigPayloadList)
}

/** Of several with one code the last counts. */
function validEntries(list: readonly unknown[]): ModelDetailEntry[] {
  const entries = list
    .map(fieldsOf)
    .map((one) => ({
      code: normalizeModelKey(one.code),
      maxInput: Number(one.maxInput),
      maxOutput: Number(one.maxOutput),
    }))
    .filter(({ code, maxInput, maxOutput }) => code && [maxInput, maxOutput].every((n) => Number.isFinite(n) && n > 0))
  return [...new Map(entries.map((entry) => [entry.code, entry])).values()]
}
