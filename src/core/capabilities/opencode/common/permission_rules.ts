/** File access rules as the agent server reads them: patterns in order, of which the last matching one wins. */
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join, parse, relative, sep } from 'node:path'
import { fieldsOf } from '../../../../base/is_record.ts'
import { isSameOrInsidePath } from '../../../../base/node/path_inside.ts'
import {
  PROTECTED_WORKTREE_READ_RULES,
  buildProtectedExternalDirectoryRules,
} from '../settings/opencode_protected_permission_config.ts'
import { KEY_PLACES, type PlaceLists } from './path/places.ts'
import {
  STRIVO_WORKSPACE_DIR,
  resolveHomeDir,
  resolveOpencodeRuntimeRoot,
  resolveUserStrivoPath,
} from './path/strivo_paths.ts'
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

/**
 * The settings' rules with the protected denials behind them, where no rule of the user can lift them. What they allow
 * to be read is asked for: only the core knows what the user has named, and answers at once.
 */
export function buildFileAccessRules(permission: unknown, cwd = process.cwd()): FileAccessRules {
  const { read, external_directory } = fieldsOf(permission)
  const denials = Object.keys(buildProtectedExternalDirectoryRules())
  const isData = (pattern: string) => isSameOrInsidePath(pattern, programDataFolder())
  return {
    read: endWith(askInsteadOfAllow(buildMentraReadPermissionRule(read)), {
      ...readDenials(cwd),
      ...INSTRUCTION_FILE_RULES,
    }),
    external_directory: endWith(
      buildMentraExternalDirectoryPermissionRule(external_directory) ?? 'ask',
      Object.fromEntries(denials.map((pattern) => [pattern, isData(pattern) ? 'ask' : 'deny'])),
    ),
  }
}

function askInsteadOfAllow(rule: PermissionRule): PermissionRule {
  const ask = (action: PermissionAction) => (action === 'allow' ? 'ask' : action)
  if (typeof rule === 'string') return ask(rule)
  return Object.fromEntries(Object.entries(rule).map(([pattern, action]) => [pattern, ask(action)]))
}

/** For a server with this working folder and this serve root. */
export function listPlaces(cwd: string, serveRoot: string): PlaceLists {
  const foldersOf = (denials: object) => Object.keys(denials).filter((pattern) => !pattern.endsWith('/**'))
  const dataFolder = programDataFolder()
  return {
    closed: [
      ...foldersOf(PROTECTED_WORKTREE_READ_RULES).map((folder) => join(cwd, folder)),
      // Inside the working folder only the rules above hold.
      ...foldersOf(buildProtectedExternalDirectoryRules()).filter(
        (folder) => !isSameOrInsidePath(cwd, folder) && !isSameOrInsidePath(folder, dataFolder),
      ),
      // It shows the memory of our processes.
      ...(process.platform === 'linux' ? ['/proc'] : []),
    ],
    private: [dataFolder, ...KEY_PLACES.map((place) => join(resolveHomeDir() || homedir(), place))],
    // The server keeps there what was too long for a tool's answer.
    open: [resolveUserStrivoPath(STRIVO_WORKSPACE_DIR), join(serveRoot, 'data', 'opencode', 'tool-output')],
  }
}

/** Holds the logins, keys and settings of all accounts, and their data. */
const programDataFolder = (): string => dirname(resolveOpencodeRuntimeRoot())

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
