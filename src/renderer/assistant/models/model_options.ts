/** The models that the account offers: the official ones, and those of the user's own providers. */
import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { firstText } from '../history_store/loose_values.ts'
import {
  type CloudProviderKey,
  findProviderKey,
  isReservedProvider,
  normalizeProviderProtocol,
} from './provider_keys.ts'

export interface ModelSwitchOption {
  /** As the core names the model: the bare code of an official one, else the provider, "/" and the model. */
  readonly value: string
  /** "official" for the built-in models. */
  readonly providerId: string
  readonly modelId: string
  /** As the cloud's list has it. */
  readonly modelCode: string
  readonly isOfficial: boolean
  readonly providerName: string
  readonly modelName: string
  /** How fast an official model uses up the account's points. */
  readonly tokenRate: string
  /** Empty for official models, like the key. */
  readonly baseURL: string
  readonly apiKey: string
  readonly npm: string
  readonly inputModalities: readonly string[]
  readonly outputModalities: readonly string[]
}

const FALLBACK_MODEL = 'deepseek-v4-flash'
const MODALITIES = ['text', 'image', 'audio', 'video', 'pdf']
const DEFAULT_MODALITIES = ['text', 'image']

type Row = Readonly<Record<string, unknown>>

export function buildModelSwitchOptions(
  rows: readonly unknown[],
  keys: readonly CloudProviderKey[],
): ModelSwitchOption[] {
  const known = keys.filter(({ supplierId }) => !isReservedProvider(supplierId))
  const options = new Map<string, ModelSwitchOption>()
  for (const row of rows.map(fieldsOf)) {
    const option = readModelOption(row, known)
    if (option && !options.has(option.value)) options.set(option.value, option)
  }
  return [...options.values()]
}

function readModelOption(row: Row, keys: readonly CloudProviderKey[]): ModelSwitchOption | undefined {
  const code = firstText(row.code, row.modelCode)
  if (!code) return undefined
  const [prefix, modelPart] = splitModelCode(code)
  const { isOfficial, provider } = resolveModelProvider(row, prefix, keys)
  const value = provider ? `${provider}/${modelPart}` : code
  const [valuePrefix, valueModel] = splitModelCode(value)
  const providerId =
    provider || firstText(row.providerId, row.provider_id) || valuePrefix || (isOfficial ? 'official' : value)
  const key = findProviderKey(keys, providerId)
  const modelId = firstText(row.modelId, row.model_id, row.modelCode) || valueModel
  const modalities = fieldsOf(parseIfJson(row.modalities))
  return {
    value,
    providerId,
    modelId,
    modelCode: code,
    isOfficial,
    providerName: firstText(row.providerName, row.provider_name, key?.name) || (isOfficial ? 'Mentra' : providerId),
    modelName: firstText(row.name, row.modelName) || modelId,
    tokenRate: firstText(row.tokenRate),
    baseURL: firstText(row.baseUrl, row.base_url, key?.baseURL),
    apiKey: firstText(row.apiKey, row.api_key, key?.apiKey),
    npm: normalizeProviderProtocol(firstText(row.protocol, key?.npm)),
    inputModalities: readModalities(modalities.input ?? row.input),
    outputModalities: readModalities(modalities.output ?? row.output),
  }
}

/** The part before the first "/" and the rest; a code without provider has no first part. */
function splitModelCode(code: string): [provider: string, model: string] {
  const end = code.indexOf('/')
  return end > 0 ? [code.slice(0, end), code.slice(end + 1)] : ['', code]
}

function resolveModelProvider(row: Row, prefix: string, keys: readonly CloudProviderKey[]) {
  const supplier = firstText(row.supplierId, row.supplier_id)
  const named = [supplier, firstText(row.providerId, row.provider_id), prefix].filter(Boolean)
  const mapped = named.map((id) => findProviderKey(keys, id)?.supplierId).find(Boolean)
  const any = mapped ?? named[0] ?? ''
  const isOfficial = resolveOfficialModelFlag(row)
  if (isOfficial !== undefined) return { isOfficial, provider: isOfficial ? '' : any }

  const hasEndpoint = firstText(row.baseUrl, row.base_url, row.apiKey, row.api_key, row.protocol) !== ''
  const guesses = [mapped, supplier, hasEndpoint && any, prefix]
  const provider = guesses.find((id) => id && !isReservedProvider(id)) || ''
  return { isOfficial: !provider, provider }
}

/** Undefined when the row does not say. */
function resolveOfficialModelFlag(row: Row): boolean | undefined {
  const flagOf = (value: unknown) => {
    const text = String(value).trim()
    return /^(?:1|true|yes|on)$/i.test(text) || (/^(?:0|false|no|off)$/i.test(text) ? false : undefined)
  }
  const flag = flagOf(row.isSystem ?? row.is_system) ?? flagOf(row.isOfficial ?? row.official)
  if (flag !== undefined) return flag
  const sourceType = firstText(row.sourceType, row.source_type)
  if (sourceType === '1' || sourceType === '2') return sourceType === '1'
  const source = firstText(row.source).toLowerCase()
  if (/official|builtin|官网|官方/.test(source)) return true
  return /custom|private|自定义/.test(source) ? false : undefined
}

function readModalities(value: unknown): readonly string[] {
  const given = (Array.isArray(value) ? value : []).map((one) => firstText(one).toLowerCase())
  const found = [...new Set(given)].filter((one) => MODALITIES.includes(one))
  return found.length ? found : DEFAULT_MODALITIES
}

/** The model to turn to when the chosen one is gone; empty when there is none. */
export function pickFallbackModel(options: readonly ModelSwitchOption[]): string {
  const official = options.filter(({ isOfficial }) => isOfficial)
  const isPreferred = ({ modelName, modelCode, modelId, value }: ModelSwitchOption) =>
    [modelName, modelCode, modelId, value].some((name) => new RegExp(`(?:^|_)${FALLBACK_MODEL}$`, 'i').test(name))
  return (official.find(isPreferred) ?? official[0] ?? options[0])?.value ?? ''
}

/** A stored code as the value of an option. Without a match the code stays as it is. */
export function resolveSelectedModelValue(code: string, options: readonly ModelSwitchOption[]): string {
  if (!code || options.some(({ value }) => value === code)) return code
  const [provider, model] = splitModelCode(code)
  const found = options.filter(({ modelCode, modelId }) => model && (modelCode === model || modelId === model))
  return (found.find(({ providerId }) => providerId === provider) ?? found[0])?.value ?? code
}
