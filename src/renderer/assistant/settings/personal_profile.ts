/** The user's profile as a form: what is typed lies over what the account holds. */
import { computed, reactive, ref, watch } from 'vue'
import { readVidiSettings, type VidiSettings } from '../../../base/assistant/vidi_settings.ts'
import { errorMessage } from '../../../base/error_message.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { setting } from '../../shared/clients/settings_api.ts'
import { requestRuntimeWarmup } from '../opencode_bridge/assistant_service.ts'
import { requireCloudData } from '../opencode_bridge/cloud_reply.ts'

export const PRESET_NAMES = ['先生', '女士', '老板', '老大'] as const

interface ProfileForm {
  preset: string
  /** Goes before the preset. */
  customName: string
  userInfo: string
  howToAnswer: string
}

/** What is not saved yet stays while the user looks at another tab. */
let unsaved: Partial<ProfileForm> = {}

export function usePersonalProfile() {
  const stored = ref<VidiSettings>()
  const typed = reactive(unsaved)
  watch(typed, () => (unsaved = typed), { flush: 'sync' })

  const shown = computed((): ProfileForm => {
    const { name = '', userInfo = '', howToAnswer = '' } = stored.value ?? {}
    const preset = PRESET_NAMES.find((one) => one === name)
    return {
      preset: preset ?? PRESET_NAMES[0],
      customName: preset ? '' : name,
      userInfo,
      howToAnswer,
      ...typed,
    }
  })
  const name = computed(() => shown.value.customName.trim() || shown.value.preset)

  async function load() {
    const failure = '获取个性化设置失败'
    const data = requireCloudData(await setting.getVidiSettings(requireUser()), failure)
    // An account without a profile has no data; one that has shown some has not lost it.
    if (!data && Object.values(stored.value ?? {}).some(Boolean)) throw new Error(failure)
    stored.value = readVidiSettings(data)
  }

  /** Reads first what another computer may have saved: the profile goes up whole, also fields that nobody has touched. */
  async function save() {
    await load()
    const profile = {
      name: name.value,
      userInfo: shown.value.userInfo.trim(),
      howToAnswer: shown.value.howToAnswer.trim(),
    }
    const sent = { ...typed }
    unsaved = {}
    try {
      requireCloudData(await setting.saveVidiSettings(requireUser(), profile), '个性化设置保存失败')
    } catch (error) {
      unsaved = typed
      throw error
    }
    stored.value = profile
    // what was typed meanwhile still has to be saved
    for (const [field, value] of Object.entries(sent) as [keyof ProfileForm, string][])
      if (typed[field] === value) delete typed[field]
    requestRuntimeWarmup().catch((error: unknown) =>
      shell.logger.warn(`[mentra] the next question may not know the new profile: ${errorMessage(error)}`),
    )
  }

  return { shown, typed, name, load, save }
}

function requireUser(): string {
  const userId = storag.getUserId()
  if (!userId) throw new Error('未获取到用户ID')
  return userId
}
