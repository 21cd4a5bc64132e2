/** The state of the model tab: what the account offers, what answers, and the provider that is being edited. */
import { computed, onActivated, onUnmounted, ref, shallowRef } from 'vue'
import type { GlobalConfigView } from '../../../../base/assistant/assistant_settings.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { setting } from '../../../shared/clients/settings_api.ts'
import { confirmDeletion } from '../../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import {
  isOwnModelConfigEvent,
  notifyModelConfigUpdated,
  watchModelConfigUpdated,
} from '../../models/model_config_notice.ts'
import { pickFallbackModel } from '../../models/model_options.ts'
import { loadModelSwitchOptions, type ModelSwitchChoices, switchChatModel } from '../../models/switch_model.ts'
import { fetchRuntimeConfig, removeRuntimeProvider } from '../../opencode_bridge/assistant_service.ts'
import { requireCloudData } from '../../opencode_bridge/cloud_reply.ts'
import { buildProviderCards, isOwnProvider } from './provider_catalog.ts'
import { touchedFields } from '../touched_fields.ts'
import { type ProviderDraft, readProviderDraft, saveProviderDraft } from './provider_draft.ts'

type RuntimeProviders = GlobalConfigView['provider']

const HINT_MS = 2500
const NO_CHOICES: ModelSwitchChoices = {
  userId: '',
  selectedModel: '',
  modelOptions: [],
  providerKeys: [],
  isWhole: false,
}

export function useModelSettings() {
  const choices = shallowRef(NO_CHOICES)
  const providers = shallowRef<RuntimeProviders>({})
  const selected = ref('')
  const hint = ref('')
  const failure = ref('')
  const isLoading = ref(false)
  const isSwitching = ref(false)
  const cards = computed(() => buildProviderCards(providers.value, choices.value.providerKeys))
  let hintTimer = 0

  async function load() {
    isLoading.value = true
    failure.value = ''
    try {
      providers.value = (await fetchRuntimeConfig()).provider
      choices.value = await loadModelSwitchOptions()
      selected.value = choices.value.selectedModel
      providers.value = await pruneStaleProviders((await fetchRuntimeConfig()).provider, choices.value)
    } catch (error) {
      shell.logger.warn(`[mentra][model-settings] ${errorMessage(error)}`)
      failure.value = errorMessage(error) || '读取模型配置失败'
    }
    isLoading.value = false
  }

  async function selectDefaultModel(value: string) {
    if (!value || isSwitching.value || value === selected.value) return
    isSwitching.value = true
    selected.value = value
    try {
      await switchChatModel(value, choices.value)
      notifyModelConfigUpdated({ reason: 'model-selected', selectedModel: value })
      showHint('模型配置已保存')
    } catch (error) {
      DoneMessage.error(errorMessage(error) || '保存默认模型失败')
    }
    await load()
    isSwitching.value = false
  }

  function showHint(text: string) {
    clearTimeout(hintTimer)
    hint.value = text
    hintTimer = window.setTimeout(() => (hint.value = ''), HINT_MS)
  }

  /** Whether the draft is saved. A provider that is set up for the first time also gets to answer. */
  async function saveProvider(draft: ProviderDraft, opened: ProviderDraft): Promise<boolean> {
    try {
      await saveProviderDraft(await overNewest(draft, opened), choices.value)
    } catch (error) {
      DoneMessage.error(`保存失败：${errorMessage(error) || '保存模型配置失败'}`)
      return false
    }
    await load()
    const isFirst = draft.builtIn ? !draft.wasConfigured : !draft.recordId
    const isApplied = isFirst && (await applyFirstModel(draft))
    const saved = draft.recordId ? '供应商配置已更新' : '供应商已保存'
    DoneMessage.success(isApplied ? `${saved}并已应用` : isFirst ? `${saved}，暂未自动应用` : saved)
    notifyModelConfigUpdated({ reason: 'provider-saved', selectedModel: selected.value })
    return true
  }

  /** A provider is saved whole: what was changed since it was opened goes over what the account has by now. */
  async function overNewest(draft: ProviderDraft, opened: ProviderDraft): Promise<ProviderDraft> {
    const card = draft.recordId && cards.value.find(({ id }) => id === draft.id)
    if (!card) return draft
    return { ...(await readProviderDraft(card, choices.value)), ...touchedFields(opened, draft) }
  }

  async function applyFirstModel({ id, models }: ProviderDraft): Promise<boolean> {
    const own = choices.value.modelOptions.filter((option) => !option.isOfficial && option.providerId === id)
    const offered = models.flatMap(
      (model) => own.find((option) => [option.modelId, option.modelCode].includes(model)) ?? [],
    )
    const [first] = offered
    if (!first) return false
    try {
      await switchChatModel(first.value, choices.value)
      selected.value = first.value
      return true
    } catch (error) {
      shell.logger.warn(`[mentra][model-switch] the new provider does not answer yet: ${errorMessage(error)}`)
      return false
    }
  }

  /** Whether the provider is gone. When it was answering, an official model takes over. */
  async function deleteProvider({ id, recordId }: ProviderDraft): Promise<boolean> {
    const question = { title: '删除', question: '是否删除该供应商？', action: '确定', isForGood: true }
    if (!(await confirmDeletion(question))) return false
    const { userId, modelOptions } = choices.value
    try {
      if (!userId) throw new Error('未获取到用户信息，请重新登录后重试')
      requireCloudData(await setting.delUserModelKey({ userId, id: recordId || id }), '删除提供商失败')
      if (selected.value.startsWith(`${id}/`)) {
        const fallback = pickFallbackModel(modelOptions.filter((option) => option.providerId !== id))
        if (fallback) await switchChatModel(fallback, choices.value)
      }
      const answer = await removeRuntimeProvider(id)
      if (!answer.success) throw new Error(answer.error || '本地供应商配置删除失败')
    } catch (error) {
      shell.logger.warn(`[mentra][model-delete] failed id=${id} ${errorMessage(error)}`)
      DoneMessage.error(errorMessage(error) || '删除提供商失败')
      return false
    }
    shell.logger.info(`[mentra][model-delete] done id=${id}`)
    await load()
    notifyModelConfigUpdated({ reason: 'provider-deleted', selectedModel: selected.value })
    DoneMessage.success('提供商已删除')
    return true
  }

  onActivated(load)
  const stopWatching = watchModelConfigUpdated((notice) => {
    if (isOwnModelConfigEvent(notice) || isSwitching.value) return
    if (notice.selectedModel) selected.value = notice.selectedModel
    void load()
  })
  onUnmounted(() => {
    stopWatching()
    clearTimeout(hintTimer)
  })

  return {
    choices,
    cards,
    selected,
    hint,
    failure,
    isLoading,
    isSwitching,
    load,
    selectDefaultModel,
    saveProvider,
    deleteProvider,
  }
}

/** The core forgets providers that the account no longer has. */
async function pruneStaleProviders(
  providers: RuntimeProviders,
  { isWhole, providerKeys, modelOptions }: ModelSwitchChoices,
): Promise<RuntimeProviders> {
  const known = [
    ...providerKeys.map(({ supplierId }) => supplierId),
    ...modelOptions.map(({ providerId }) => providerId),
  ]
  const stale = Object.keys(providers).filter((id) => isWhole && isOwnProvider(id) && !known.includes(id))
  for (const id of stale) {
    shell.logger.info(`[mentra] the account no longer has the provider ${id}`)
    await removeRuntimeProvider(id)
  }
  return stale.length ? (await fetchRuntimeConfig()).provider : providers
}
