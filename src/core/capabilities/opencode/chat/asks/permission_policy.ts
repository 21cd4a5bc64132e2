/** Which permission requests the program answers by itself. All others are the user's to decide. */
import { OWN_PERMISSIONS } from '../../../../../base/assistant/own_permissions.ts'
import { isReallyInside } from '../../common/path/file_placement.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { Turn } from '../turn/turn.ts'
import { isDocumentCommandAllowed } from './document_scripts.ts'
import { isGivenFile, mayRead, ownWordsOf } from './given_files.ts'
import { type PermissionAsk, isSearch } from './permission_ask.ts'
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
const PRIVATE_FILE_REFUSED: AutomaticReply = {
  reply: 'reject',
  message:
    '这里存放程序数据、登录信息或密钥，禁止读取。只有用户附上该文件，或在自己的消息中写出它的完整路径，才可以读取；不要用其他方式绕过。',
}
const WEB_ACCESS_REFUSED: AutomaticReply = {
  reply: 'reject',
  message: 'Strivo 已禁止自动联网；只有用户明确提供的 URL 才允许 webfetch，websearch 始终禁用。',
}

const MEMORY_REFUSED: AutomaticReply = { reply: 'reject', message: '本地记忆是关闭的，没有记录。' }

const DEFAULT_ALLOWED_RUNTIME_PERMISSION_KEYS = ['external_directory']
const INSTRUCTION_FILE = /(?:^|[/\\"'\s])(?:agents|claude|context)\.md(?=$|[/\\"'\s])/i
const WRITING = /write|creat|edit|modif|save|patch|mov|renam|delet/

/** WeChat shows no dialogs, so what would be asked about is allowed there. */
export const isRemotePermissionAutoAllowSource = (source: string): boolean => source === 'wechat-remote'

export async function resolvePermissionResponse(
  ask: PermissionAsk,
  turn: Turn,
  runtime: RuntimeRef,
): Promise<AutomaticReply | undefined> {
  const { source, confirmedSkill } = turn.context
  if (await readsPrivateFile(ask, turn, runtime)) return PRIVATE_FILE_REFUSED
  if (isWebAccessPermissionEvent(ask))
    return shouldAllowExplicitWebfetchPermission(ask, extractExplicitWebfetchUrlsFromText(ownWordsOf(turn)))
      ? ALLOWED
      : WEB_ACCESS_REFUSED
  if (isRemotePermissionAutoAllowSource(source)) return ALLOWED
  // Nobody is there to switch it on, and the task can go on without.
  if (ask.permission === OWN_PERMISSIONS.memory && source === 'automation') return MEMORY_REFUSED
  if (shouldDenyProjectInstructionReadPermission(ask)) return INSTRUCTION_FILE_REFUSED
  const isAllowed =
    DEFAULT_ALLOWED_RUNTIME_PERMISSION_KEYS.includes(ask.permission) ||
    (isReadPermissionEvent(ask) && ask.paths.length > 0) ||
    shouldAllowOrvelWorkspaceWritePermission(ask, turn.prepared?.workspace?.dailyPath) ||
    (ask.permission === OWN_PERMISSIONS.upload && ask.paths.every((path) => isGivenFile(path, turn))) ||
    (ask.permission === 'bash' && (await isDocumentCommandAllowed(String(ask.metadata.command), turn, runtime))) ||
    (await shouldAllowConfirmedSkillPermission(ask, confirmedSkill))
  return isAllowed ? ALLOWED : undefined
}

const isReadPermissionEvent = ({ permission }: PermissionAsk): boolean =>
  (/read|open|file|path/.test(permission) && !WRITING.test(permission)) || isSearch(permission)

/** The upload sends what it reads. */
async function readsPrivateFile(ask: PermissionAsk, turn: Turn, runtime: RuntimeRef): Promise<boolean> {
  if (!isReadPermissionEvent(ask) && ask.permission !== OWN_PERMISSIONS.upload) return false
  const allowed = await Promise.all(ask.paths.map((path) => mayRead(path, turn, runtime)))
  return allowed.includes(false)
}

/** Of a search, the hits in such files are left out. */
const shouldDenyProjectInstructionReadPermission = (ask: PermissionAsk): boolean =>
  isReadPermissionEvent(ask) &&
  !isSearch(ask.permission) &&
  INSTRUCTION_FILE.test(JSON.stringify([ask.paths, ask.metadata]))

function shouldAllowOrvelWorkspaceWritePermission(
  { permission, paths }: PermissionAsk,
  workspace: string | undefined,
): boolean {
  if (!workspace || !paths.length || !WRITING.test(permission)) return false
  return paths.every((path) => isReallyInside(path, workspace))
}
