/**
 * Chooses the model that answers. The choice stands in five places, which only this module changes together: the pages'
 * current model, the core's settings, the cloud account, the WeChat channel, and the notice to other windows that its
 * callers send.
 */
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { setting } from '../../shared/clients/settings_api.ts'
import { firstText } from '../history_store/loose_values.ts'
import {
  applyDefaultModel,
  fetchRuntimeConfig,
  requestRuntimeWarmup,
  saveRuntimeProvider,
} from '../opencode_bridge/assistant_service.ts'
import { findCloudList, requireCloudData } from '../opencode_bridge/cloud_reply.ts'
import { forgetChatSession } from '../opencode_bridge/opencode_bridge.ts'
import { storeRemoteConfig } from '../opencode_bridge/remote_control.ts'
import {
  clearCurrentModelState,
  type CurrentModelState,
  readCurrentModelState,
  setCurrentMentraModel,
  writeCurrentModelState,
} from './current_model.ts'
import { notifyModelConfigUpdated } from './model_config_notice.ts'
import {
  buildModelSwitchOptions,
  type ModelSwitchOption,
  pickFallbackModel,
  resolveSelectedModelValue,
} from './model_options.ts'
import { buildProviderKeys, type CloudProviderKey } from './provider_keys.ts'

export interface ModelSwitchChoices {
  readonly userId: string
  /** The value of an option; empty when there is none. */
  readonly selectedModel: string
  readonly modelOptions: readonly ModelSwitchOption[]
  readonly providerKeys: readonly CloudProviderKey[]
  /** The cloud has answered with both lists: a model or key that they lack was deleted. */
  readonly isWhole: boolean
}

type Models = Pick<ModelSwitchChoices, 'modelOptions' | 'providerKeys'>

/** The account's models, and which of them answers. Fails when the cloud does not give them. */
export async function loadModelSwitchOptions(): Promise<ModelSwitchChoices> {
  const userId = firstText(storag.getUserId())
  if (!userId) return { userId, selectedModel: '', modelOptions: [], providerKeys: [], isWhole: false }
  const before = readCurrentModelState(userId)
  const [remote, config] = await Promise.all([
    pullRemoteModelState(userId),
    fetchRuntimeConfig().catch(() => undefined),
  ])
  const { modelOptions, providerKeys, isWhole } = remote
  const loaded = { userId, modelOptions, providerKeys, isWhole }
  if (isChosenSince(before)) return { ...loaded, selectedModel: readCurrentModelState(userId).modelCode }
  const wanted =
    [remote.selected, before.modelCode, config?.model ?? '']
      .map((code) => resolveSelectedModelValue(code, modelOptions))
      .find((code) => modelOptions.some(({ value }) => value === code)) ?? pickFallbackModel(modelOptions)
  const selectedModel = config ? await alignRuntimeModel(wanted, config.model, remote) : wanted
  setCurrentMentraModel(selectedModel, { source: 'runtime', userId })
  // chosen on another computer: the other pages still show the former one
  if (before.modelCode && before.modelCode !== selectedModel)
    notifyModelConfigUpdated({ reason: 'model-selected', selectedModel })
  return { ...loaded, selectedModel }
}

/** The user has switched the model since `before` was read; a cloud answer from that time must not undo the switch. */
function isChosenSince({ userId, modelCode }: CurrentModelState): boolean {
  const now = readCurrentModelState(userId)
  return now.source === 'model-switch' && now.modelCode !== modelCode
}

/**
 * Sets the core to the wanted model, with its present key: both may have been changed on another computer. Gives the
 * model that the core then uses, so that the page shows no other one.
 */
async function alignRuntimeModel(wanted: string, current: string, models: Models): Promise<string> {
  if (!wanted) return wanted
  try {
    await setRuntimeDefaultModel(wanted, models, current)
    return wanted
  } catch (error) {
    warnOf('the core keeps its model')(error)
    return models.modelOptions.some(({ value }) => value === current) ? current : wanted
  }
}

/** Lets another model answer from the next question on. A failed switch leaves the former one everywhere. */
export async function switchChatModel(
  value: string,
  given?: ModelSwitchChoices,
): Promise<{ selectedModel: string; selectedOption: ModelSwitchOption }> {
  const selectedModel = value.trim()
  if (!selectedModel) throw new Error('请选择模型')
  const choices = given?.modelOptions.length ? given : await loadModelSwitchOptions()
  const userId = choices.userId || firstText(storag.getUserId())
  if (!userId) throw new Error('当前账号状态异常，请重新登录后再切换模型')
  const selectedOption = choices.modelOptions.find((option) => option.value === selectedModel)
  if (!selectedOption) throw new Error('当前模型不可用，请刷新模型列表后重试')

  const { model, small_model: smallModel } = await fetchRuntimeConfig()
  const formerState = readCurrentModelState(userId)
  const former = formerState.modelCode || choices.selectedModel
  setCurrentMentraModel(selectedModel, { source: 'model-switch', userId })
  const undo: (() => Promise<unknown>)[] = []
  try {
    await registerCustomModelProvider(selectedOption, choices, '请先在模型设置中检查 Base URL 和 API Key')
    undo.push(() => applyRuntimeModel(model, smallModel))
    await applyRuntimeModel(selectedModel)
    undo.push(() => saveModelSelectionToCloud(userId, former, choices))
    await saveModelSelectionToCloud(userId, selectedModel, choices)
    // Without the WeChat channel the core refuses this; the switch is valid all the same.
    await storeRemoteConfig('wechat', { model: selectedModel, smallModel: selectedModel })
  } catch (error) {
    writeCurrentModelState(formerState)
    const [core, cloud] = undo.map((step) => step().catch(warnOf('the former model is not back')))
    void cloud // not awaited: the cloud may be out of reach, and the user has waited for one time-out already
    await core
    throw error
  }
  forgetChatSession()
  requestRuntimeWarmup().catch(warnOf('warmup after the switch failed'))
  return { selectedModel, selectedOption }
}

export type RemoteModelSyncResult =
  | { readonly success: true; readonly skipped?: true; readonly model: string }
  | { readonly success: false; readonly skipped?: true; readonly error: string }

/** Switches to the model that the cloud account has selected, unless the user switches here meanwhile. Never throws. */
export async function syncRemoteSelectedModel(userId = firstText(storag.getUserId())): Promise<RemoteModelSyncResult> {
  if (!userId) return { success: false, skipped: true, error: 'missing userId' }
  try {
    const before = readCurrentModelState(userId)
    const [remote, config] = await Promise.all([pullRemoteModelState(userId), fetchRuntimeConfig()])
    const { modelOptions, selected } = remote
    const isOffered = modelOptions.some(({ value }) => value === selected)
    const wanted = isOffered ? selected : pickFallbackModel(modelOptions)
    if (!wanted) {
      if (remote.isWhole) clearCurrentModelState(userId)
      return { success: false, skipped: true, error: 'missing remote selected model' }
    }
    const model = setCurrentMentraModel(wanted, { source: 'remote-sidebar', userId })
    if (model !== wanted) return { success: true, skipped: true, model }
    if (!isChosenSince(before)) await setRuntimeDefaultModel(wanted, remote, config.model)
    return { success: true, model }
  } catch (error) {
    warnOf('sync remote selected model failed')(error)
    return { success: false, error: errorMessage(error) }
  }
}

async function pullRemoteModelState(userId: string) {
  const [models, keys, sidebar] = await Promise.all([
    setting.getUserModelList(userId).then((reply) => requireCloudData(reply, '获取模型列表失败')),
    setting.getUserModelKeyList(userId).then((reply) => requireCloudData(reply, '获取供应商配置失败')),
    setting.getUserVidiSidebar(userId).then((reply) => requireCloudData(reply, '获取已选模型失败')),
  ])
  const [rows, keyRows] = [findCloudList(models), findCloudList(keys)]
  const providerKeys = buildProviderKeys(keyRows ?? [])
  return {
    isWhole: !!rows && !!keyRows,
    modelOptions: buildModelSwitchOptions(rows ?? [], providerKeys),
    providerKeys,
    selected: firstText(fieldsOf(fieldsOf(sidebar).tavikUserModelSelected).code),
  }
}

/** The core then answers with this model, and with the key that the account has for it. */
async function setRuntimeDefaultModel(value: string, models: Models, current: string): Promise<void> {
  const option = models.modelOptions.find((one) => one.value === value)
  if (option) await registerCustomModelProvider(option, models, '请先检查 Base URL 和 API Key')
  if (value !== current) await applyRuntimeModel(value)
}

async function applyRuntimeModel(model: string, smallModel = model): Promise<void> {
  const answer = await applyDefaultModel(model, smallModel)
  if (!answer.success) throw new Error(answer.error || '同步默认模型失败')
}

/** Brings the option's provider with all its models into the core's settings. Official models need none. */
async function registerCustomModelProvider(chosen: ModelSwitchOption, models: Models, advice: string): Promise<void> {
  const { isOfficial, providerId, providerName, npm, baseURL, apiKey } = chosen
  if (isOfficial) return
  if (!baseURL || !apiKey) throw new Error(`自定义模型配置不完整，${advice}`)
  const own = models.modelOptions.filter((option) => !option.isOfficial && option.providerId === providerId)
  const answer = await saveRuntimeProvider({
    id: providerId,
    name: providerName,
    npm,
    baseURL,
    apiKey,
    models: Object.fromEntries(
      own.map(({ modelId, modelName, inputModalities, outputModalities }) => [
        modelId,
        { name: modelName, modalities: { input: inputModalities, output: outputModalities } },
      ]),
    ),
  })
  if (!answer.success) throw new Error(answer.error || '同步自定义模型配置失败')
}

async function saveModelSelectionToCloud(userId: string, code: string, { modelOptions }: Models): Promise<void> {
  if (!code) return
  const name = modelOptions.find(({ value }) => value === code)?.modelName ?? code
  requireCloudData(await setting.saveUserModelSelected({ userId, code, name }), '保存已选模型失败')
}

const warnOf = (what: string) => (error: unknown) =>
  shell.logger.warn(`[mentra][model-sync] ${what}: ${errorMessage(error)}`)
