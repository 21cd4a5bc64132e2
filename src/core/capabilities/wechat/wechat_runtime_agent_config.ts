/** What the WeChat bridge gets for an agent of its own: model, configuration, prompt and skills. Nothing here fails. */
import { cp, mkdir, rm, symlink } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { buildRuntimeConfig } from '../opencode/chat/runtime/runtime_config.ts'
import { MENTRA_PRIMARY_AGENT_NAME } from '../opencode/chat/runtime/runtime_agent_config.ts'
import { resolveStrivoOpenModelBaseUrl } from '../opencode/chat/runtime/strivo_function_tools_runtime_plugin.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { resolveOpencodeRuntimeRoot, resolveSupportedSkillRoots } from '../opencode/common/path/strivo_paths.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { getGlobalConfig } from '../opencode/settings/global_config_view.ts'
import { listBuiltinSkillDirs } from '../opencode/skills/skill_utils.ts'
import { resolveMentraRemoteConversationContext } from './remote/remote_conversation_context.ts'

const MAX_PROMPT = 50_000
const CONSTRAINTS = [
  'Remote WeChat constraints:',
  '- This request comes from WeChat, but you must behave like the normal Mentra PC assistant.',
  '- Output only the final user-facing result. Do not narrate intermediate progress, tool calls, checks, endpoints, debug logs, or reasoning steps.',
  '- If tools or skills were used, summarize only the final conclusion and key result for the user.',
  '- If a request fails, reply with one short user-facing error sentence.',
  'Your working directory is an isolated remote runtime workspace, not the user project context.',
  'When a Strivo skill document references .strivo/skills/..., skills/..., or .vireduvu/skills/..., those paths are available under the current working directory.',
  'Never answer user-data questions from project files, source paths, controllers, routes, or code structure.',
  'For real app data requests about schedules, todos, tasks, reminders, notes, folders, books, or shelves, use the same Strivo native tools / local skills that the normal Mentra PC assistant would use before final answer.',
  'Strivo book upload tools only support importing/uploading into the bookshelf; they do not support uploading to Strivo cloud drive.',
  'For schedule/todo queries, query the real data through the available Strivo schedule tools or matching local Strivo skill before final answer.',
  'For schedule/todo creation, update, deletion, or completion, success wording is allowed only after the current turn receives a successful Strivo tool/skill/API result. If the operation is not actually executed or the result cannot be verified, explicitly say it was not completed.',
  'For batch schedule/todo creation, create and verify every item separately. In the final answer, only successful items may be described as created; list failed or skipped items separately.',
  'Before solving directly, first consider whether an available local skill can handle the request more accurately or efficiently.',
  'Prefer a suitable local custom skill over a builtin project skill. Continue without a skill only when no suitable skill is available.',
  'Do not expose internal file paths, endpoint routes, script names, or debug process unless the user explicitly asks for technical details.',
]

/** Not the model that is stored with the binding: another account of this computer may have chosen that one. */
export const resolveWechatRuntimeModel = async (): Promise<string> => (await getGlobalConfig()).model

export async function buildWechatRuntimeEnvPatch(model: string): Promise<Record<string, string>> {
  const address = { STRIVO_OPEN_MODEL_BASE_URL: resolveStrivoOpenModelBaseUrl() }
  try {
    const { resolveBuiltinRuntimeBaseURL } = await import('../opencode/chat/opencode_chat_service.ts')
    const { config } = await buildRuntimeConfig(
      { selectedModelOverride: model, fallbackModelOverride: model },
      {
        resolveBuiltinRuntimeBaseURL: () => resolveBuiltinRuntimeBaseURL({ wechatRemote: true }),
        cwd: resolveOpencodeRuntimeRoot(),
      },
    )
    const context = await resolveMentraRemoteConversationContext('')
    const withPrompt = (name: string, fallbackMode?: string) => {
      const agent = fieldsOf(fieldsOf(config.agent)[name])
      const prompt = buildWechatRuntimePrompt(agent.prompt, context)
      return { ...agent, mode: fallbackMode ? agent.mode || fallbackMode : 'primary', prompt }
    }
    const agent = {
      ...config.agent,
      [MENTRA_PRIMARY_AGENT_NAME]: withPrompt(MENTRA_PRIMARY_AGENT_NAME, 'primary'),
      build: withPrompt('build'),
      general: withPrompt('general'),
    }
    const { memory: _memory, ...shared } = config
    const content = { ...shared, default_agent: MENTRA_PRIMARY_AGENT_NAME, agent }
    return { ...address, OPENCODE_CONFIG_CONTENT: `${JSON.stringify(content)}\n` }
  } catch (error) {
    assistantLogger.warn('[opencode-bridge] build wechat provider config failed', errorMessage(error))
    return address
  }
}

export const buildWechatRuntimePrompt = (basePrompt: unknown, remoteContext = ''): string =>
  [trimText(basePrompt, MAX_PROMPT), ...CONSTRAINTS, remoteContext].filter(Boolean).join('\n\n')

/** Shows the program's own skills below the bridge's working folder. */
export async function ensureWechatRuntimeSkillWorkspace(runtimeRoot: string): Promise<void> {
  const skills = listBuiltinSkillDirs()
  if (!skills.length) return
  for (const folder of resolveSupportedSkillRoots(runtimeRoot)) {
    const fill = async (place: (skill: string, path: string) => Promise<void>) => {
      await rm(folder, { recursive: true, force: true })
      await mkdir(folder, { recursive: true })
      for (const skill of skills) await place(skill, join(folder, basename(skill)))
    }
    try {
      await fill((skill, path) => symlink(skill, path, process.platform === 'win32' ? 'junction' : 'dir')).catch(() =>
        fill((skill, path) => cp(skill, path, { recursive: true, force: true })),
      )
    } catch (error) {
      assistantLogger.warn('[opencode-bridge] prepare wechat runtime skill workspace failed', { folder, error })
    }
  }
}
