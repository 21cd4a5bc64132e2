/** The folder that holds the copies of attachments and everything that the assistant produces for the user. */
import { mkdir } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { OrvelWorkspaceInfo } from '../../../../base/assistant/assistant_turn_routes.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { filterTime } from '../../../../base/utils/time_utils.ts'
import {
  STRIVO_SKILL_HOME_DIR,
  STRIVO_WORKSPACE_DIR,
  resolveHomeDir,
  resolveUserStrivoPath,
} from '../common/path/strivo_paths.ts'
import { decodeUri } from '../common/text_utils.ts'

export const formatOrvelWorkspaceCurrentTimePoint = (date = new Date()): string => filterTime(date)
export const formatOrvelWorkspaceDate = (date = new Date()): string => filterTime(date).slice(0, 10)
export const formatOrvelWorkspaceFileTimestamp = (date = new Date()): string =>
  filterTime(date).slice(11).replaceAll(':', '-')

/** Absolute, with "/" on every system. */
export function normalizeWorkspacePath(value: string): string {
  const text = value.trim()
  return text && resolve(text.startsWith('file://') ? decodeUri(text.slice(7)) : text).replaceAll('\\', '/')
}

/** The folder of a permission pattern: "/docs/**" gives "/docs". */
export const trimGlobPatternSuffix = (value: string): string =>
  normalizeWorkspacePath(value)
    .replace(/[?*]+$/, '')
    .replace(/\/+$/, '')

/** By text only; `isReallyInside` resolves links. */
export function isPathInsideDirectory(path: string, folder: string): boolean {
  const [inner, outer] = [trimGlobPatternSuffix(path), trimGlobPatternSuffix(folder)]
  return inner !== '' && outer !== '' && (inner === outer || inner.startsWith(`${outer}/`))
}

/** The first candidate that can be created. */
export async function ensureOrvelWorkspaceInfo(
  options: { now?: Date; homeDir?: string; documentsDir?: string; strivoRootDir?: string } = {},
): Promise<OrvelWorkspaceInfo> {
  const { now, homeDir, strivoRootDir, documentsDir = homeDir && join(homeDir, 'Documents') } = options
  const home = homeDir || resolveHomeDir() || homedir()
  const below = (folder: string) => join(folder, STRIVO_SKILL_HOME_DIR, STRIVO_WORKSPACE_DIR)
  const candidates = [
    ...(strivoRootDir ? [join(strivoRootDir, STRIVO_WORKSPACE_DIR)] : []),
    ...(documentsDir ? [below(documentsDir)] : []),
    resolveUserStrivoPath(STRIVO_WORKSPACE_DIR),
    ...[join(home, 'Documents'), home, tmpdir()].map(below),
  ]
  let failure: unknown
  for (const rootPath of new Set(candidates.map(normalizeWorkspacePath))) {
    try {
      await mkdir(rootPath, { recursive: true })
      return { rootPath, dailyPath: rootPath, date: formatOrvelWorkspaceDate(now) }
    } catch (error) {
      failure = error
    }
  }
  throw new Error(errorMessage(failure) || '无法创建 OrvelWorkspace 目录', { cause: failure })
}

export const getOrvelWorkspaceView = () =>
  ensureOrvelWorkspaceInfo().then(
    (info) => ({ success: true, ...info }) as const,
    (error: unknown) => ({ success: false, error: errorMessage(error) || 'OrvelWorkspace 目录不可用' }) as const,
  )
