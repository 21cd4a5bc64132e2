/** A permission request of the agent server in the form in which the rules judge it. */
import { isAbsolute, resolve } from 'node:path'
import type { PermissionRequest as ServerPermissionRequest } from '@redizozeza-ai/sdk/v2/client'
import { OWN_PERMISSIONS } from '../../../../../base/assistant/own_permissions.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { listOf } from '../../../../../base/read_values.ts'
import { trimText } from '../../common/text_utils.ts'
import { trimGlobPatternSuffix } from '../../workspace/orvel_workspace.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { answerOf } from '../server_calls.ts'

export interface PermissionAsk {
  /** What is to be done, in lower case: "bash", "edit", "webfetch", "skill" … */
  readonly permission: string
  /** The command's pieces, or the file, address or skill. */
  readonly patterns: readonly string[]
  readonly metadata: Readonly<Record<string, unknown>>
  /** The files that are touched, as absolute paths. `patterns` may have them relative to the server's work tree. */
  readonly paths: readonly string[]
}

export async function readPermissionAsk(
  { permission, patterns, metadata }: ServerPermissionRequest,
  { client, cwd }: RuntimeRef,
): Promise<PermissionAsk> {
  const { worktree } = await answerOf(client.path.get({ directory: cwd }))
  const paths = collectPermissionCandidatePaths(hasPlainPatterns(permission) ? [] : patterns, metadata, worktree)
  return { permission: trimText(permission, 160).toLowerCase(), patterns, metadata, paths }
}

export const isSearch = (permission: string): boolean => permission === 'grep' || permission === 'glob'

/** Words to search for, or ids. */
const hasPlainPatterns = (permission: string): boolean =>
  isSearch(permission) || Object.values<string>(OWN_PERMISSIONS).includes(permission)

/** Absolute, with "/" on every system. */
function collectPermissionCandidatePaths(
  patterns: readonly string[],
  { path, filePath, filepath, paths, files }: Readonly<Record<string, unknown>>,
  worktree: string,
): string[] {
  // A patch of several files names them here once more, in one text and relative.
  const named = [path, filePath, filepath, ...listOf(paths)].filter(
    (one): one is string => typeof one === 'string' && isAbsolute(one),
  )
  // Its patterns leave out where it moves a file to.
  const patched = listOf(files).flatMap((file) => [fieldsOf(file).filePath, fieldsOf(file).movePath])
  const all = [...patterns.map((pattern) => resolve(worktree, pattern)), ...named, ...patched]
  return [...new Set(all.map((one) => (typeof one === 'string' ? trimGlobPatternSuffix(one) : '')).filter(Boolean))]
}
