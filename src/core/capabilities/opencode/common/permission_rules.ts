/** File access rules as the agent server reads them: patterns in order, of which the last matching one wins. */
import { existsSync } from 'node:fs'
import { dirname, join, parse, relative, sep } from 'node:path'
import { fieldsOf } from '../../../../base/is_record.ts'
import {
  PROTECTED_WORKTREE_READ_RULES,
  buildProtectedExternalDirectoryRules,
  isSameOrInsidePath,
} from '../settings/opencode_protected_permission_config.ts'
import { trimText } from './text_utils.ts'

export type PermissionAction = 'allow' | 'ask' | 'deny'
type RuleMap = Readonly<Record<string, PermissionAction>>
type PermissionRule = PermissionAction | RuleMap

export interface FileAccessRules {
  readonly read: PermissionRule
  readonly external_directory: PermissionRule
}

/** Asked for, so that the core can refuse them: they would put a stranger's instructions into the prompt. */
const INSTRUCTION_FILE_RULES: RuleMap = { '*AGENTS.md': 'ask', '*CLAUDE.md': 'ask', '*CONTEXT.md': 'ask' }

export const isPermissionAction = (value: unknown): value is PermissionAction =>
  value === 'allow' || value === 'ask' || value === 'deny'

export const buildMentraReadPermissionRule = (rule: unknown): PermissionRule => normalize(rule, 'allow') ?? 'allow'

export const buildMentraExternalDirectoryPermissionRule = (rule: unknown): PermissionRule | undefined =>
  normalize(rule, 'ask')

/** The settings' rules with the protected denials behind them, where no rule of the user can lift them. */
export function buildFileAccessRules(permission: unknown, cwd = process.cwd()): FileAccessRules {
  const { read, external_directory } = fieldsOf(permission)
  return {
    read: endWith(buildMentraReadPermissionRule(read), { ...readDenials(cwd), ...INSTRUCTION_FILE_RULES }),
    external_directory: endWith(
      buildMentraExternalDirectoryPermissionRule(external_directory) ?? 'ask',
      buildProtectedExternalDirectoryRules(),
    ),
  }
}

/** The protected folders as absolute paths, for the plug-in's own checks. "/proc" shows the memory of our processes. */
export function listClosedFolders(cwd: string): string[] {
  const foldersOf = (denials: object) => Object.keys(denials).filter((pattern) => !pattern.endsWith('/**'))
  return [
    ...foldersOf(PROTECTED_WORKTREE_READ_RULES).map((folder) => join(cwd, folder)),
    // Inside the working folder only the rules above hold.
    ...foldersOf(buildProtectedExternalDirectoryRules()).filter((folder) => !isSameOrInsidePath(cwd, folder)),
    ...(process.platform === 'linux' ? ['/proc'] : []),
  ]
}

function normalize(rule: unknown, fallback: PermissionAction): PermissionRule | undefined {
  if (isPermissionAction(rule)) return rule
  const entries = Object.entries(fieldsOf(rule)).flatMap(([key, action]) => {
    const pattern = trimText(key, 800)
    return pattern && isPermissionAction(action) ? [[pattern, action] as const] : []
  })
  return entries.length ? { '*': fallback, ...Object.fromEntries(entries) } : undefined
}

function endWith(rule: PermissionRule, last: RuleMap): PermissionRule {
  if (rule === 'deny') return rule
  const entries = Object.entries(typeof rule === 'string' ? { '*': rule } : rule)
  return { ...Object.fromEntries(entries.filter(([pattern]) => !Object.hasOwn(last, pattern))), ...last }
}

/** The server matches `read` against paths relative to the git checkout, or to "/" when it sees none. */
function readDenials(cwd: string): RuleMap {
  const prefixes = [findCheckout(cwd) ?? cwd, parse(cwd).root].map((top) => relative(top, cwd).split(sep).join('/'))
  const patterns = Object.keys(PROTECTED_WORKTREE_READ_RULES)
  const prefixed = prefixes.filter(Boolean).flatMap((prefix) => patterns.map((pattern) => `${prefix}/${pattern}`))
  return Object.fromEntries([...patterns, ...prefixed].map((pattern) => [pattern, 'deny']))
}

function findCheckout(folder: string): string | undefined {
  if (existsSync(join(folder, '.git'))) return folder
  return dirname(folder) === folder ? undefined : findCheckout(dirname(folder))
}
