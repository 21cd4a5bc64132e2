/** Which model answers. */
import { errorMessage } from '../../../base/error_message.ts'
import { fetchRuntimeConfig } from '../opencode_bridge/assistant_service.ts'

/** Without its provider, as messages name a model. */
export const normalizeModelCode = (code: string): string =>
  code
    .split('/')
    .flatMap((part) => part.trim() || [])
    .at(-1) ?? ''

/** The model for the next question, as the core names it; empty when none is set up. */
export async function resolveReadyModel(): Promise<string> {
  try {
    const { model, provider } = await fetchRuntimeConfig()
    return !model.includes('/') || Object.keys(provider).length > 0 ? model : ''
  } catch (error) {
    shell.logger.warn(`[mentra] cannot read the model: ${errorMessage(error)}`)
    return ''
  }
}
