/** A model is a built-in code ("deepseek-v4-flash") or a reference to a provider's model ("provider/model"). */
import { fieldsOf } from '../../../../base/is_record.ts'
import { trimText } from './text_utils.ts'

export const DEFAULT_BUILTIN_MODEL_CODE = 'deepseek-v4-flash'

const MODALITIES = ['text', 'image', 'audio', 'video', 'pdf'] as const
export type Modality = (typeof MODALITIES)[number]

export function isBuiltinSseModelCode(code: unknown): boolean {
  const text = trimText(code, 180)
  return text !== '' && !text.includes('/')
}

export const isLikelyVisionModel = (modelId: unknown): boolean =>
  /^gpt-(?:5|4o|4\.1)(?:[.-]|$)/.test(trimText(modelId, 120).toLowerCase())

export function normalizeModelInputs(list: unknown, modelId: unknown): Modality[] {
  const given = validModalities(list)
  const inputs: Modality[] = given.length ? given : ['text']
  return isLikelyVisionModel(modelId) && !inputs.includes('image') ? [...inputs, 'image'] : inputs
}

export function normalizeModelOutputs(list: unknown): Modality[] {
  const given = validModalities(list)
  return given.length ? given : ['text', 'image']
}

/** Splits at the first "/": model ids may hold further ones. */
export function parseModelRef(reference: unknown): { provider: string; model: string } | undefined {
  const text = trimText(reference, 180)
  const slash = text.indexOf('/')
  const provider = text.slice(0, Math.max(slash, 0)).trim()
  const model = text.slice(slash + 1).trim()
  return provider && model ? { provider, model } : undefined
}

/** The first model of the first provider, or the empty text. Its models are a list of records or a map by id. */
export function buildFallbackModelRef(providers: unknown): string {
  const [providerId, provider] = Object.entries(fieldsOf(providers))[0] ?? []
  const { models } = fieldsOf(provider)
  const model = Array.isArray(models) ? trimText(fieldsOf(models[0]).id, 120) : Object.keys(fieldsOf(models))[0]
  return providerId && model ? `${providerId}/${model}` : ''
}

function validModalities(list: unknown): Modality[] {
  const words = Array.isArray(list) ? list.map((word) => trimText(word, 40).toLowerCase()) : []
  return [...new Set(words)].flatMap((word) => MODALITIES.filter((modality) => modality === word))
}
