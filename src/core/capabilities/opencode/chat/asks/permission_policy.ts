/** Which permission requests the program answers by itself. All others are the user's to decide. */
import { isReallyInside } from '../../common/path/file_placement.ts'
import { trimText } from '../../common/text_utils.ts'
import { stripCommandRenderMarkers } from '../commands/command_prompt.ts'
import type { Turn } from '../turn/turn.ts'
import type { PermissionAsk } from './permission_ask.ts'
import { shouldAllowConfirmedSkillPermission } from './skill_permission_policy.ts'
import {
  extractExplicitWebfetchUrlsFromText,
  isWebAccessPermissionEvent,
  shouldAllowExplicitWebfetchPermission,
} from './web_access_policy.ts'

/** For the agent server "always" would hold for all chats, so the program allows only this once. */
type AutomaticReply = { readonly reply: 'once' } | { readonly reply: 'reject'; readonly message: string }

const ALLOWED: AutomaticReply = { reply: 'once' }
const INSTRUCTION_FILE_REFUSED: AutomaticReply = {
  reply: 'reject',
  message: 'Strivo 已禁止读取项目 instruction Markdown 文件（AGENTS.md/CLAUDE.md/CONTEXT.md）。',
}
const WEB_ACCESS_REFUSED: AutomaticReply = {
  reply: 'reject',
  message: 'Strivo 已禁止自动联网；只有用户明确提供的 URL 才允许 webfetch，websearch 始终禁用。',
}

const DEFAULT_ALLOWED_RUNTIME_PERMISSION_KEYS = ['external_directory']
const INSTRUCTION_FILE = /(?:^|[/\\"'\s])(?:agents|claude|context)\.md(?=$|[/\\"'\s])/i
const WRITING = /write|creat|edit|modif|save|patch|mov|renam|delet/

/** WeChat shows no dialogs, so its turns may do everything. */
export const isRemotePermissionAutoAllowSource = (source: string): boolean => source === 'wechat-remote'

export async function resolvePermissionResponse(ask: PermissionAsk, turn: Turn): Promise<AutomaticReply | undefined> {
  const { source, confirmedSkill } = turn.context
  if (isRemotePermissionAutoAllowSource(source)) return ALLOWED
  if (shouldDenyProjectInstructionReadPermission(ask)) return INSTRUCTION_FILE_REFUSED
  if (isWebAccessPermissionEvent(ask))
    return shouldAllowExplicitWebfetchPermission(ask, writtenAddresses(turn)) ? ALLOWED : WEB_ACCESS_REFUSED
  const isAllowed =
    DEFAULT_ALLOWED_RUNTIME_PERMISSION_KEYS.includes(ask.permission) ||
    (isReadPermissionEvent(ask) && ask.paths.length > 0) ||
    (await shouldAllowOrvelWorkspaceWritePermission(ask, turn.prepared?.workspace?.dailyPath)) ||
    (await shouldAllowConfirmedSkillPermission(ask, confirmedSkill))
  return isAllowed ? ALLOWED : undefined
}

const isReadPermissionEvent = ({ permission }: PermissionAsk): boolean =>
  /read|open|file|path/.test(permission) && !WRITING.test(permission)

const shouldDenyProjectInstructionReadPermission = (ask: PermissionAsk): boolean =>
  isReadPermissionEvent(ask) && INSTRUCTION_FILE.test(JSON.stringify([ask.paths, ask.metadata]))

async function shouldAllowOrvelWorkspaceWritePermission(
  { permission, paths }: PermissionAsk,
  workspace: string | undefined,
): Promise<boolean> {
  if (!workspace || !paths.length || !WRITING.test(permission)) return false
  const inside = await Promise.all(paths.map((path) => isReallyInside(path, workspace)))
  return !inside.includes(false)
}

/** Those of the message itself: a quotation was not written by the user. */
function writtenAddresses({ context: { payload } }: Turn): string[] {
  if (payload.isolatedSession) return []
  return extractExplicitWebfetchUrlsFromText(stripCommandRenderMarkers(trimText(payload.userMessage, Infinity)))
}
