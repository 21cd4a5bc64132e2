/*
 * Answers what the settings window asks about models, providers, memory, card pictures and the API
 * for outside tools. Most routes hand the body or a path value to one function and return its
 * answer. Three do more: the memory switch may refresh the prompt snapshot, the picture route
 * writes to the response itself, and saving the open model settings also brings the note index
 * into line.
 */
import {
  loadOpenModelConfig,
  saveOpenModelConfig,
  shouldDisableOpenModelServiceFromArgs,
} from '../../../../base/node/open_model_config.ts'
import {
  cacheMentraHomeWelcomeIcon,
  serveMentraHomeWelcomeIcon,
} from '../../../capabilities/opencode/home_icons/mentra_home_welcome_icon_cache.ts'
import { listLocalMemoryEntries } from '../../../capabilities/opencode/memory/local_memory_entries.ts'
import { refreshLocalMemorySystemPromptSnapshot } from '../../../capabilities/opencode/memory/local_memory_system_prompt.ts'
import {
  clearLocalMemory,
  deleteLocalMemoryEntry,
} from '../../../capabilities/opencode/memory/opencode_local_memory_management.ts'
import { getGlobalConfig } from '../../../capabilities/opencode/settings/global_config_view.ts'
import { fetchProviderModels } from '../../../capabilities/opencode/settings/provider_model_list.ts'
import {
  addCustomProvider,
  deleteProvider,
  setDefaultModel,
  setMemoryConfig,
  updateSkillPermission,
} from '../../../capabilities/opencode/settings/settings_changes.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import type { AssistantHandlers } from './assistant_handler.ts'

export const SETTINGS_ROUTES = {
  'GET /config': getGlobalConfig,
  'POST /config/default-model': ({ body }) => setDefaultModel(body),
  'POST /config/providers': ({ body }) => addCustomProvider(body),
  'DELETE /config/providers/:providerId': ({ path }) => deleteProvider(path.providerId),
  'POST /config/providers/fetch-models': ({ body }) => fetchProviderModels(body),
  'POST /config/skills/permission': ({ body }) => updateSkillPermission(body),

  'POST /config/memory': async ({ body }) => {
    const answer = await setMemoryConfig(body)
    // Runs after the save, and also when `enabled` is missing, since only an exact `true` skips
    // it.
    if (body.enabled !== true) await refreshLocalMemorySystemPromptSnapshot()
    return answer
  },
  'GET /config/memory/entries': listLocalMemoryEntries,
  'DELETE /memory/local': clearLocalMemory,
  'DELETE /memory/local/entries/:entryId': ({ path, query }) =>
    deleteLocalMemoryEntry({ id: path.entryId, digest: query.digest }),

  'POST /home-welcome-icons/cache': ({ body }) => cacheMentraHomeWelcomeIcon(body.iconUrl),
  'GET /home-welcome-icons/:fileName': async ({ path, response }) => {
    // A false result means that no picture was served, so the 404 is sent here.
    if (!(await serveMentraHomeWelcomeIcon(path.fileName, response)))
      response.status(404).send(ResponseUtils.error(404, 'icon not found'))
  },

  'GET /open-model/config': () => loadOpenModelConfig(),
  'POST /open-model/config': async ({ body }) => {
    const config = await saveOpenModelConfig(body)
    // The settings are stored even when the arguments switch the service off; only the index is
    // then left alone. The runtime is imported on demand, and because its sync is awaited, a
    // failure there fails the request although the settings are already saved.
    if (shouldDisableOpenModelServiceFromArgs()) return config
    const { OpenModelNoteIndexRuntime } = await import('../../../open_model/note/search/runtime.ts')
    await OpenModelNoteIndexRuntime.getInstance().syncFeatureState()
    return config
  },
} satisfies Partial<AssistantHandlers>
