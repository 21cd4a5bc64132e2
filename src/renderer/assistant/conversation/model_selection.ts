/** Which model answers. */
import { errorMessage } from '../../../base/error_message.ts'
import { applyDefaultModel, fetchRuntimeConfig } from '../opencode_bridge/assistant_service.ts'
import { forgetChatSession } from '../opencode_bridge/opencode_bridge.ts'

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

/**
 * Answers with the model that a notebook's question names, and keeps it for what is asked next. Messages name a model
 * without its provider; the core's settings know whose it is.
 */
export async function syncModelSelectionFromWsMessage(named: string): Promise<string> {
  const code = named.trim()
  try {
    const { model, provider } = await fetchRuntimeConfig()
    if (!code || normalizeModelCode(code) === normalizeModelCode(model)) return model
    const owner = Object.entries(provider).find(([, { models }]) => code in models)?.[0]
    const next = owner && !code.includes('/') ? `${owner}/${code}` : code
    const answer = await applyDefaultModel(next, next)
    if (answer.success) {
      forgetChatSession()
      return next
    }
    shell.logger.warn(`[mentra] ws sync local selected model failed: ${answer.error}`)
    return model
  } catch (error) {
    shell.logger.warn(`[mentra] ws sync local selected model failed: ${errorMessage(error)}`)
    return code
  }
}
