/** The core's side of the function tools, which run as a plug-in inside the agent server. */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import { CORE_CODE_DIR } from '../../common/path/runtime_path_resolver.ts'
import { serializeErrorForLog, trimText } from '../../common/text_utils.ts'
import { isStrivoBrowserToolsEnabled } from '../../plugins/browser/browser_runtime_config.ts'
import { STRIVO_BROWSER_STATUS_TOOL } from '../../plugins/browser/browser_tool_protocol.ts'

const REQUIRED_TOOLS = [
  'strivo_note_read',
  'strivo_note_list',
  'strivo_note_create_file',
  'strivo_schedule_overview',
  'strivo_schedule_create',
  'strivo_book_upload',
]

/** This core's own port. The one in the API's settings file may be that of the command-line daemon. */
export const resolveStrivoOpenModelBaseUrl = (): string => `http://127.0.0.1:${UserContext.getInstance().port}`

/** The server runs TypeScript itself, so a core that runs from its sources needs no build. */
export function resolveFunctionToolsPluginUrl(): string {
  const source = join(CORE_CODE_DIR, 'capabilities/opencode/function_tools/plugin.ts')
  return pathToFileURL(existsSync(source) ? source : join(CORE_CODE_DIR, '../core/function_tools.js')).href
}

/** Logs which required tools the server lacks. Never fails. */
export async function verifyStrivoFunctionToolsRegistration(
  listToolIds: () => Promise<unknown>,
  startDetails: object,
  logger: AssistantLogger,
  browser: unknown,
) {
  const browserToolsEnabled = isStrivoBrowserToolsEnabled(browser)
  const required = [...REQUIRED_TOOLS, ...(browserToolsEnabled ? [STRIVO_BROWSER_STATUS_TOOL] : [])]
  const label = '[opencode-chat] Strivo builtin function tools'
  try {
    const answer = await listToolIds()
    const ids: unknown[] = [answer, fieldsOf(answer).data].find(Array.isArray) ?? []
    const availableToolIds = ids.map((id) => trimText(id, 200)).filter(Boolean)
    const strivoToolIds = availableToolIds.filter((id) => id.startsWith('strivo_'))
    const missingToolIds = required.filter((id) => !availableToolIds.includes(id))
    const registered = missingToolIds.length === 0
    const details = { ...startDetails, browserToolsEnabled, strivoToolIds }
    const lacking = { ...details, availableToolIds, missingToolIds }
    if (registered) logger.info(`${label} registered`, details)
    else logger.warn(`${label} registration missing, continue without hard failure`, lacking)
    return { registered, availableToolIds, strivoToolIds, missingToolIds }
  } catch (error) {
    logger.warn(`${label} registration check failed`, serializeErrorForLog(error))
    return { registered: false, availableToolIds: [], strivoToolIds: [], missingToolIds: required }
  }
}
