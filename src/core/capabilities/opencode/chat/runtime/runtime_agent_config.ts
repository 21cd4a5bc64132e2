import { buildFileAccessRules } from '../../common/permission_rules.ts'
import { buildMentraPrimaryAgentPrompt } from './primary_agent_prompt.ts'

export const MENTRA_PRIMARY_AGENT_NAME = 'mentra'

/** The agent section of the server's configuration; `permission` and `browser` are those sections of the settings. */
export function buildMentraRuntimeAgentConfig(model: string, permission: unknown, browser: unknown, cwd?: string) {
  return {
    [MENTRA_PRIMARY_AGENT_NAME]: {
      mode: 'primary',
      prompt: buildMentraPrimaryAgentPrompt(browser),
      model,
      // "question" is the model's tool for asking the user; it is left out unless it is allowed here.
      permission: { question: 'allow', ...buildFileAccessRules(permission, cwd) },
    },
  }
}
