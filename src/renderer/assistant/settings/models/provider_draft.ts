/** A provider while the user edits it. */
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import { setting } from '../../../shared/clients/settings_api.ts'
import { firstText } from '../../history_store/loose_values.ts'
import { DEFAULT_SDK, normalizeProviderProtocol } from '../../models/provider_keys.ts'
import type { ModelSwitchChoices } from '../../models/switch_model.ts'
import { fetchRuntimeConfig, saveRuntimeProvider } from '../../opencode_bridge/assistant_service.ts'
import { findCloudList, requireCloudData } from '../../opencode_bridge/cloud_reply.ts'
import { deriveProviderNameFromUrl, type ProviderCard } from './provider_catalog.ts'

export interface ProviderDraft {
  readonly id: string
  /** Empty before the account has a record of it. */
  readonly recordId: string
  readonly builtIn: boolean
  readonly wasConfigured: boolean
  name: string
  baseURL: string
  apiKey: string
  npm: string
  models: readonly string[]
}

export type DraftField = 'baseURL' | 'apiKey'

const LONGEST_NAME = 50
const MODALITIES = { input: ['text', 'image'], output: ['text', 'image'] }

export function createProviderDraft(taken: readonly ProviderCard[]): ProviderDraft {
  const id = generateCustomProviderId(taken.map((card) => card.id))
  const texts = { name: '', baseURL: '', apiKey: '', npm: DEFAULT_SDK }
  return { id, recordId: '', builtIn: false, wasConfigured: false, ...texts, models: [] }
}

function generateCustomProviderId(taken: readonly string[]): string {
  const id = `custom_${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8)}`
  return taken.includes(id) ? generateCustomProviderId(taken) : id
}

/** With key and models as the account holds them. When it does not answer, the models are those of the model list. */
export async function openProviderDraft(card: ProviderCard, choices: ModelSwitchChoices): Promise<ProviderDraft> {
  const detail = card.recordId
    ? await readKeyDetail(card.recordId).catch((error: unknown) =>
        shell.logger.warn(`[mentra] the provider's record is not read: ${errorMessage(error)}`),
      )
    : undefined
  return draftOf(card, fieldsOf(detail), choices)
}

/** As the account holds it now. Fails unless that can be had. */
export async function readProviderDraft(card: ProviderCard, choices: ModelSwitchChoices): Promise<ProviderDraft> {
  const detail = fieldsOf(await readKeyDetail(card.recordId))
  if (!firstText(detail['id'])) throw new Error(NO_DETAIL)
  return draftOf(card, detail, choices)
}

function draftOf(card: ProviderCard, detail: Record<string, unknown>, choices: ModelSwitchChoices): ProviderDraft {
  const { recordId, id, builtIn, configured, name, baseURL, npm } = card
  const listed = choices.modelOptions.filter((option) => !option.isOfficial && option.providerId === id)
  const models = findCloudList(detail['models'])
    ?.map(fieldsOf)
    .filter(({ isDel }) => firstText(isDel) !== '1')
    .map(({ code }) => firstText(code))
  return {
    id: firstText(detail['supplierId'], detail['supplier_id']) || id,
    recordId: firstText(detail['id']) || recordId,
    builtIn,
    wasConfigured: configured,
    name: firstText(detail['name']) || name,
    baseURL: firstText(detail['baseUrl']) || baseURL,
    apiKey: firstText(detail['apiKey']),
    npm: normalizeProviderProtocol(firstText(detail['protocol']) || npm),
    models: addModels([], models ?? listed.map(({ modelId }) => modelId)),
  }
}

const NO_DETAIL = '获取供应商详情失败'

const readKeyDetail = async (id: string): Promise<unknown> =>
  requireCloudData(await setting.getUserModelKeyInfo({ userId: storag.getUserId(), id }), NO_DETAIL)

/** Each once, in the order in which they came. */
export const addModels = (models: readonly string[], added: readonly string[]): readonly string[] => [
  ...new Set([...models, ...added.map((id) => id.trim())].filter(Boolean)),
]

/** What is missing, by field; nothing for a complete draft. */
export function findMissingFields({ builtIn, baseURL, apiKey }: ProviderDraft): Partial<Record<DraftField, string>> {
  return {
    ...(!builtIn && !baseURL.trim() && { baseURL: '请填写 Base URL' }),
    ...(!apiKey.trim() && { apiKey: '请填写 API Key' }),
  }
}

/** Into the account and, where the core uses it already or nobody else knows it, into the core's settings. */
export async function saveProviderDraft(draft: ProviderDraft, { modelOptions }: ModelSwitchChoices): Promise<void> {
  const { id, recordId, builtIn, npm, models } = draft
  const [baseURL, apiKey] = [draft.baseURL.trim(), draft.apiKey.trim()]
  const name = draft.name.trim() || deriveProviderNameFromUrl(baseURL) || id
  if (!builtIn && name.length > LONGEST_NAME) throw new Error(`供应商名称不能超过 ${LONGEST_NAME} 个字符`)
  const userId = storag.getUserId()
  if (!userId) throw new Error('未获取到用户信息，请重新登录后重试')
  const nameOf = (code: string) => modelOptions.find((option) => option.modelCode === code)?.modelName ?? code
  const record = {
    ...(recordId && { id: recordId }),
    userId,
    supplierId: id,
    name,
    baseUrl: baseURL,
    protocol: npm,
    apiKey,
    status: '1',
    models: JSON.stringify(models.map((code) => ({ code, name: nameOf(code) }))),
  }
  requireCloudData(await setting.saveUserModel(record), '保存提供商失败')
  if (builtIn && !(id in (await fetchRuntimeConfig()).provider)) return
  const runtimeModels = Object.fromEntries(models.map((model) => [model, { name: model, modalities: MODALITIES }]))
  const answer = await saveRuntimeProvider({ id, name, npm, baseURL, apiKey, models: runtimeModels })
  if (!answer.success) throw new Error(answer.error || '同步本地供应商配置失败')
}
