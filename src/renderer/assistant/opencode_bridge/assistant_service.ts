/** The assistant's settings in the core: models, memory, skills, commands. */
import type { AssistantRoutes } from '../../../base/assistant/assistant_routes.ts'
import type { CommandSaveRequest } from '../../../base/assistant/assistant_turn_routes.ts'
import type { HubInstall, IconCacheResult, ProviderRequest } from '../../../base/assistant/assistant_settings.ts'
import type { OpenModelConfig } from '../../../base/page_records.ts'
import { coreUrl, requestCore } from './opencode_bridge.ts'

const UNINSTALL_TIMEOUT_MS = 15_000

export const fetchRuntimeConfig = () => requestCore('GET /config')
export const applyDefaultModel = (model: string, smallModel?: string) =>
  requestCore('POST /config/default-model', { model, smallModel })
export const requestRuntimeWarmup = () => requestCore('GET /runtime/warmup')
export const fetchOrvelWorkspace = () => requestCore('GET /orvel-workspace')
export const fetchOpenModelConfig = () => requestCore('GET /open-model/config')
export const storeOpenModelConfig = (config: Partial<OpenModelConfig>) => requestCore('POST /open-model/config', config)

export const saveRuntimeProvider = (provider: ProviderRequest) => requestCore('POST /config/providers', provider)
export const removeRuntimeProvider = (providerId: string) =>
  requestCore('DELETE /config/providers/:providerId', { providerId })
export const probeProviderModels = (baseURL: string, apiKey: string) =>
  requestCore('POST /config/providers/fetch-models', { baseURL, apiKey })

export const applyMemoryEnabled = (enabled: boolean) => requestCore('POST /config/memory', { enabled })
export const fetchLocalMemoryEntries = () => requestCore('GET /config/memory/entries')
export const clearLocalMemoryStore = () => requestCore('DELETE /memory/local')
export const removeLocalMemoryEntry = (entryId: string, digest?: string) =>
  requestCore('DELETE /memory/local/entries/:entryId', { entryId, digest })

export const fetchCommandPrompts = () => requestCore('GET /commands')
export const saveCommandPrompt = (command: CommandSaveRequest) => requestCore('POST /commands', command)

export const fetchInstalledSkills = () => requestCore('GET /skills')
export const applySkillPermission = (skillName: string, permission: 'allow' | 'ask' | 'deny') =>
  requestCore('POST /config/skills/permission', { skillName, permission })
export const installHubSkill = (skill: AssistantRoutes['POST /skills/install/skills-hub']['params']) =>
  requestCore('POST /skills/install/skills-hub', skill)
export const installSkillFromFolder = (sourceDir: string, overwrite = false) =>
  requestCore('POST /skills/install/local', { sourceDir, overwrite })
export const installSkillFromZip = (packagePath: string, overwrite = false) =>
  requestCore('POST /skills/install/package', { packagePath, overwrite })

export async function uninstallSkill(skillLocation: string) {
  const signal = AbortSignal.timeout(UNINSTALL_TIMEOUT_MS)
  try {
    return await requestCore('DELETE /skills', { skillLocation }, signal)
  } catch (error) {
    if (signal.aborted) throw new Error('卸载技能超时，请稍后重试', { cause: error })
    throw error
  }
}

/** Asks before a skill of the same name is replaced. */
export async function installSkillWithOverwriteConfirm<Answer extends HubInstall>(steps: {
  install(overwrite: boolean): Promise<Answer>
  confirmOverwrite(): Promise<boolean>
  refresh(): Promise<unknown>
}): Promise<{ status: 'cancelled' } | { status: 'installed'; result: Answer }> {
  const install = async (overwrite: boolean) => {
    const answer = await steps.install(overwrite)
    if (!answer.success && answer.cleanupFailed)
      throw new Error(answer.warning || answer.error || '技能安装临时文件清理失败')
    return answer
  }
  let result = await install(false)
  if (!result.success && result.code === 'SKILL_EXISTS') {
    if (!(await steps.confirmOverwrite())) return { status: 'cancelled' }
    result = await install(true)
  }
  if (!result.success) throw new Error(result.error || '技能安装失败')
  await steps.refresh()
  return { status: 'installed', result }
}

/** With `localUrl`, under which a page can show the core's copy. */
export async function cacheHomeWelcomeIconUrl(iconUrl: string): Promise<IconCacheResult & { localUrl?: string }> {
  const answer = await requestCore('POST /home-welcome-icons/cache', { iconUrl })
  return answer.success ? { ...answer, localUrl: coreUrl(answer.publicPath) } : answer
}
