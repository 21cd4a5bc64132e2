/** What the settings window changes in the assistant's settings file. Fields that are not named here stay. */
import type { ConfigChange } from '../../../../base/assistant/assistant_settings.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import {
  DEFAULT_BUILTIN_MODEL_CODE,
  buildFallbackModelRef,
  normalizeModelInputs,
  normalizeModelOutputs,
  parseModelRef,
} from '../common/model_utils.ts'
import { isPermissionAction } from '../common/permission_rules.ts'
import { normalizeProviderSdkNpm, resolveProviderStoredApi } from '../common/provider_protocol.ts'
import { trimText } from '../common/text_utils.ts'
import { buildGlobalConfigView, chosenModelsOf, providersOf } from './global_config_view.ts'
import type { OpenVidiConfig } from './account_settings.ts'
import { updateOpenVidiConfig } from './opencode_global_config_service.ts'

type Fields = Readonly<Record<string, unknown>>

export async function setDefaultModel(request: Fields): Promise<ConfigChange> {
  const model = trimText(request.model, 180)
  if (!model) return { success: false, error: '缺少 model 参数' }
  return change((config) => withChosenModels(config, model, trimText(request.smallModel, 180) || model))
}

export const setMemoryConfig = ({ enabled }: Fields): Promise<ConfigChange> =>
  change((config) => withFieldsAt(config, ['memory'], { enabled: enabled === true }))

export async function updateSkillPermission(request: Fields): Promise<ConfigChange> {
  const [name, action] = [trimText(request.skillName, 120), trimText(request.permission, 20)]
  if (!name) return { success: false, error: '缺少 skillName' }
  if (!isPermissionAction(action)) return { success: false, error: 'permission 参数不合法' }
  return change((config) => withFieldsAt(config, ['permission', 'skill'], { [name]: action }))
}

/** Also changes a stored provider. Address, key and models stay as stored where the request has none. */
export async function addCustomProvider(request: Fields): Promise<ConfigChange> {
  const id = trimText(request.id ?? request.originalId, 120)
  if (!id) return { success: false, error: '缺少 provider id' }
  const models = normalizeProviderModels(request.models)
  return change((config) => {
    const stored = fieldsOf(providersOf(config)[id])
    const npm = normalizeProviderSdkNpm(trimText(request.npm, 160) || stored.npm, 160)
    return ensurePrimaryModel(
      withFieldsAt(config, ['models', 'providers', id], {
        name: trimText(request.name, 120) || stored.name || id,
        npm,
        baseUrl: trimText(request.baseURL ?? request.baseUrl, 600) || stored.baseUrl || '',
        apiKey: trimText(request.apiKey, 1200) || stored.apiKey || '',
        api: resolveProviderStoredApi(npm, stored.api),
        models: models.length || !Array.isArray(stored.models) ? models : stored.models,
      }),
    )
  })
}

export async function deleteProvider(providerId: unknown): Promise<ConfigChange> {
  const id = trimText(providerId, 120)
  if (!id) return { success: false, error: '缺少 providerId' }
  return change((config) => {
    const { [id]: _deleted, ...providers } = providersOf(config)
    return ensurePrimaryModel(withFieldsAt(config, ['models'], { providers }))
  })
}

/** Picks the default model anew when there is none or its provider is gone. */
export function ensurePrimaryModel(config: OpenVidiConfig): OpenVidiConfig {
  const providers = providersOf(config)
  const { primary, small } = chosenModelsOf(config)
  const reference = parseModelRef(primary)
  if (primary && (!reference || Object.hasOwn(providers, reference.provider))) return config
  if (Object.keys(providers).length) {
    const first = buildFallbackModelRef(providers)
    return withChosenModels(config, first, first)
  }
  // A choice without a provider stays: turning to the built-in models unasked would send the chat somewhere else.
  const kept = primary || DEFAULT_BUILTIN_MODEL_CODE
  return withChosenModels(config, kept, small || kept)
}

function normalizeProviderModels(models: unknown) {
  return Object.entries(fieldsOf(models)).flatMap(([key, value]) => {
    const id = trimText(key, 120)
    const { name, modalities, limit } = fieldsOf(value)
    const input = normalizeModelInputs(fieldsOf(modalities).input, id)
    const output = normalizeModelOutputs(fieldsOf(modalities).output)
    return id ? [{ id, name: trimText(name, 120) || id, input, output, limit }] : []
  })
}

async function change(apply: (config: OpenVidiConfig) => OpenVidiConfig): Promise<ConfigChange> {
  const { config } = await updateOpenVidiConfig(apply)
  return { success: true, config: buildGlobalConfigView(config) }
}

const withChosenModels = (config: OpenVidiConfig, primary: string, small: string): OpenVidiConfig =>
  withFieldsAt(config, ['agents', 'defaults', 'model'], { primary, fallbacks: small ? [small] : [] })

/** A copy with `fields` laid over the record at `path`; missing records on the way are made. */
function withFieldsAt(record: unknown, [key, ...rest]: readonly string[], fields: Fields): Fields {
  const own = fieldsOf(record)
  return key === undefined ? { ...own, ...fields } : { ...own, [key]: withFieldsAt(own[key], rest, fields) }
}
