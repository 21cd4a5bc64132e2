/** What the agent may never touch, whatever the user has configured: the program's own files and the user's data. */
import { existsSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { fieldsOf } from '../../../../base/is_record.ts'
import { isSameOrInsidePath } from '../../../../base/node/path_inside.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import {
  distinctPaths,
  packagedApplicationDirs,
  resolveRuntimeResourcesPath,
} from '../common/path/runtime_path_resolver.ts'
import { resolveOpencodeRuntimeRoot } from '../common/path/strivo_paths.ts'

type Denials = Readonly<Record<string, 'deny'>>

export const PROTECTED_WORKTREE_READ_RULES = denyTrees([
  'src',
  'dist',
  'build',
  'platform',
  'node_modules',
  'app.asar',
  'app.asar.unpacked',
  'Resources/app',
  'redizozeza',
])

/** Idempotent, or each call would write the settings file. */
export function applyProtectedPermissionDefaults(settings: unknown): Record<string, unknown> {
  const permission = fieldsOf(fieldsOf(settings).permission)
  const read = mergeRequiredPermissionRules(permission.read, 'allow', PROTECTED_WORKTREE_READ_RULES, false)
  const external = buildProtectedExternalDirectoryRules()
  const external_directory = mergeRequiredPermissionRules(permission.external_directory, 'ask', external, true)
  return { ...fieldsOf(settings), permission: { ...permission, read, external_directory } }
}

export function buildProtectedExternalDirectoryRules(context = UserContext.getInstance()): Denials {
  const resources = resolveRuntimeResourcesPath()
  const roots = distinctPaths([
    resolveProtectedStrivoDataRoot(context),
    ...distinctPaths([process.cwd(), context.ctxPath]).filter(isStrivoSourceWorktreeRoot),
    ...(resources ? packagedApplicationDirs(resources) : []),
  ]).toSorted((a, b) => a.length - b.length)
  return denyTrees(roots.filter((root, place) => !roots.slice(0, place).some((kept) => isSameOrInsidePath(root, kept))))
}

function mergeRequiredPermissionRules(stored: unknown, fallback: string, required: Denials, dropsCovered: boolean) {
  if (stored === 'deny') return stored
  const rules = { '*': stored === 'allow' || stored === 'ask' ? stored : fallback, ...fieldsOf(stored) }
  const bases = dropsCovered ? Object.keys(required).map(treeOf) : []
  const kept = Object.entries(rules).filter(
    ([pattern]) => pattern === '*' || !bases.some((base) => isSameOrInsidePath(treeOf(pattern), base)),
  )
  return { ...Object.fromEntries(kept), ...required }
}

function resolveProtectedStrivoDataRoot(context: UserContext): string {
  const named = [context.cachePath, dirname(context.cachePath)].find((folder) => basename(folder) === 'data')
  return named ?? join(dirname(resolveOpencodeRuntimeRoot(context)), 'data')
}

const isStrivoSourceWorktreeRoot = (folder: string): boolean =>
  ['package.json', 'src', 'platform'].every((name) => existsSync(join(folder, name)))

const treeOf = (pattern: string): string => pattern.replace(/\/\*\*$/, '')

function denyTrees(folders: readonly string[]): Denials {
  return Object.fromEntries(folders.flatMap((folder) => [folder, `${folder}/**`]).map((pattern) => [pattern, 'deny']))
}
