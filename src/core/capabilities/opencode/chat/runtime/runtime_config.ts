/** From the assistant's settings to what the agent server runs with. */
import { fieldsOf, isRecord } from '../../../../../base/is_record.ts'
import { timeZoneHere } from '../../../../../base/schedule/event_clock.ts'
import type { BuiltinBaseUrlResolver } from '../../common/builtin_provider.ts'
import {
  type ModelOverrides,
  buildOpencodeProviderConfig,
  buildOpencodeSkillRuntimeConfig,
} from '../../common/opencode_runtime_config_builder.ts'
import { resolveOpencodeRuntimeRoot } from '../../common/path/strivo_paths.ts'
import { trimText } from '../../common/text_utils.ts'
import { isStrivoBrowserToolsEnabled } from '../../plugins/browser/browser_runtime_config.ts'
import { ensureOpenVidiProtectedPermissionConfig } from '../../settings/opencode_global_config_service.ts'
import { MENTRA_AGENT_PROMPT_VERSION, resolveMentraAgentPromptHash } from './primary_agent_prompt.ts'
import { MENTRA_PRIMARY_AGENT_NAME, buildMentraRuntimeAgentConfig } from './runtime_agent_config.ts'
import { resolveStrivoOpenModelBaseUrl } from './strivo_function_tools_runtime_plugin.ts'

export type BuiltRuntimeConfig = Awaited<ReturnType<typeof buildRuntimeConfig>>
export type RuntimeConfig = BuiltRuntimeConfig['config']

export async function buildRuntimeConfig(
  overrides: ModelOverrides,
  { resolveBuiltinRuntimeBaseURL, cwd }: { resolveBuiltinRuntimeBaseURL: BuiltinBaseUrlResolver; cwd: string },
) {
  const { config: settings } = await ensureOpenVidiProtectedPermissionConfig()
  const [models, { skills, permission, skillDiscoverySignature }] = await Promise.all([
    buildOpencodeProviderConfig(settings, overrides, { resolveBuiltinRuntimeBaseURL }),
    buildOpencodeSkillRuntimeConfig(settings),
  ])
  const { defaultModel, selectedModel, smallModel, providerConfig } = models
  const builtinAgents = buildMentraRuntimeAgentConfig(defaultModel, settings.permission, settings.browser, cwd)
  const agent: Record<string, unknown> = { ...builtinAgents, ...fieldsOf(settings.agent) }
  const browserToolsEnabled = isStrivoBrowserToolsEnabled(settings.browser)
  return {
    defaultModel,
    selectedModel,
    runtimeRoot: resolveOpencodeRuntimeRoot(),
    openModelBaseUrl: resolveStrivoOpenModelBaseUrl(),
    browserToolsEnabled,
    promptLayerVersion: MENTRA_AGENT_PROMPT_VERSION,
    stablePromptHash: resolveMentraAgentPromptHash(settings.browser),
    config: {
      model: defaultModel,
      small_model: smallModel,
      default_agent: trimText(settings.default_agent, 120) || MENTRA_PRIMARY_AGENT_NAME,
      provider: providerConfig,
      agent,
      browser: { enabled: browserToolsEnabled },
      ...(isRecord(settings.memory) ? { memory: { ...settings.memory } } : {}),
      skills,
      permission,
    },
    /** The agent section without what the user has laid over it. */
    builtinAgents,
    skillDiscoverySignature,
  }
}

/** A running server is reused as long as this text stays the same. It keeps the clock of its start. */
export const buildConfigSignature = ({ config, runtimeRoot, skillDiscoverySignature }: BuiltRuntimeConfig): string =>
  JSON.stringify({ config, runtimeRoot, skillDiscoverySignature, timeZone: timeZoneHere() })
