/** The settings as the settings window shows them. */
import type { GlobalConfigView, ModelView, ProviderView } from '../../../../base/assistant/assistant_settings.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { resolveModelLimitView } from '../common/model_limit.ts'
import {
  DEFAULT_BUILTIN_MODEL_CODE,
  buildFallbackModelRef,
  normalizeModelInputs,
  normalizeModelOutputs,
} from '../common/model_utils.ts'
import { normalizeProviderSdkNpm } from '../common/provider_protocol.ts'
import { trimText } from '../common/text_utils.ts'
import type { OpenVidiConfig } from './account_settings.ts'
import { readOpenVidiConfig } from './opencode_global_config_service.ts'

export const getGlobalConfig = async (): Promise<GlobalConfigView> => buildGlobalConfigView(await readOpenVidiConfig())

export function buildGlobalConfigView(config: OpenVidiConfig): GlobalConfigView {
  const provider = Object.fromEntries(
    Object.entries(providersOf(config)).map(([id, stored]) => [id, providerView(id, fieldsOf(stored))]),
  )
  const { primary, small } = chosenModelsOf(config)
  const model = primary || buildFallbackModelRef(provider) || DEFAULT_BUILTIN_MODEL_CODE
  return { ...config, model, small_model: small || model, provider }
}

export const providersOf = (config: OpenVidiConfig): Record<string, unknown> =>
  fieldsOf(fieldsOf(config.models).providers)

/** Empty texts where the file names none. */
export function chosenModelsOf(config: OpenVidiConfig): { primary: string; small: string } {
  const { primary, fallbacks } = fieldsOf(fieldsOf(fieldsOf(config.agents).defaults).model)
  return { primary: trimText(primary, 180), small: trimText(Array.isArray(fallbacks) ? fallbacks[0] : '', 180) }
}

function providerView(id: string, { name, npm, baseUrl, apiKey, models }: Record<string, unknown>): ProviderView {
  const views = (Array.isArray(models) ? models.map(fieldsOf) : []).flatMap((entry): [string, ModelView][] => {
    const modelId = trimText(entry.id, 120)
    const modalities = {
      input: normalizeModelInputs(entry.input, modelId),
      output: normalizeModelOutputs(entry.output),
    }
    const view = { name: trimText(entry.name, 120) || modelId, limit: resolveModelLimitView(entry), modalities }
    return modelId ? [[modelId, view]] : []
  })
  return {
    name: trimText(name, 120) || id,
    npm: normalizeProviderSdkNpm(npm, 120),
    options: { baseURL: trimText(baseUrl, 600), apiKey: trimText(apiKey, 1200) },
    models: Object.fromEntries(views),
  }
}
