/** Which model answers. */
import { delay } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { notifyModelConfigUpdated } from '../models/model_config_notice.ts'
import { loadModelSwitchOptions, switchChatModel, syncRemoteSelectedModel } from '../models/switch_model.ts'
import { fetchRuntimeConfig } from '../opencode_bridge/assistant_service.ts'

/** Without its provider, as messages name a model. */
export const normalizeModelCode = (code: string): string =>
  code
    .split('/')
    .flatMap((part) => part.trim() || [])
    .at(-1) ?? ''

/** A question waits this long for the account's choice, which then holds from the next one on. */
const STARTUP_SYNC_MS = 3000
let startupSync: { readonly userId: string; readonly run: Promise<unknown> } | undefined

/** Once for each user and start; again after a failure. */
export function syncStartupRemoteModelSelection(): Promise<unknown> {
  const userId = storag.getUserId()
  if (startupSync?.userId === userId) return startupSync.run
  const run = syncRemoteSelectedModel(userId).then((result) => {
    if (!result.success && !result.skipped) startupSync = undefined
  })
  startupSync = { userId, run }
  return run
}

/** The model for the next question, as the core names it; empty when none is set up. */
export async function resolveReadyModel(): Promise<string> {
  await Promise.race([syncStartupRemoteModelSelection(), delay(STARTUP_SYNC_MS)])
  try {
    const { model, provider } = await fetchRuntimeConfig()
    return !model.includes('/') || Object.keys(provider).length > 0 ? model : ''
  } catch (error) {
    shell.logger.warn(`[mentra] cannot read the model: ${errorMessage(error)}`)
    return ''
  }
}

/** The model that a notebook's question names becomes the user's choice, where the account offers it. */
export async function syncModelSelectionFromWsMessage(named: string): Promise<string> {
  const current = await resolveReadyModel()
  const code = normalizeModelCode(named)
  if (!code || code === normalizeModelCode(current)) return current
  try {
    const choices = await loadModelSwitchOptions()
    const values = choices.modelOptions.map(({ value }) => value)
    const wanted =
      values.find((value) => value === named.trim()) ?? values.find((one) => normalizeModelCode(one) === code)
    const { selectedModel } = await switchChatModel(wanted ?? named, choices)
    notifyModelConfigUpdated({ reason: 'model-selected', selectedModel })
    return selectedModel
  } catch (error) {
    shell.logger.warn(`[mentra] ws sync local selected model failed: ${errorMessage(error)}`)
    return current
  }
}
