/** Where the assistant's files lie. */
import { homedir, tmpdir } from 'node:os'
import { basename, dirname, join, resolve, sep } from 'node:path'
import { coreAppData } from '../../../../../base/node/app_folders.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { trimText } from '../text_utils.ts'

export const STRIVO_SKILL_HOME_DIR = '.strivo'
export const STRIVO_WORKSPACE_DIR = 'workspace'
/** In the runtime root: a file for each agent server that has been started and not ended. */
export const AGENT_RUNS_DIR = 'running'
const VIREDUVU_SKILL_HOME_DIR = '.vireduvu'
const SKILLS_DIR_NAME = 'skills'
const OPENCODE_RUNTIME_DIR = 'vidi'
const COMMON_BUILTIN_SKILL_GROUP_DIR = 'common'
const MAC_BUILTIN_SKILL_GROUP_DIR = 'mac'

export const PRIMARY_USER_SKILL_RELATIVE_PATH = join(STRIVO_SKILL_HOME_DIR, SKILLS_DIR_NAME)
const SUPPORTED_SKILL_ROOT_RELATIVE_PATHS = [
  PRIMARY_USER_SKILL_RELATIVE_PATH,
  SKILLS_DIR_NAME,
  join(VIREDUVU_SKILL_HOME_DIR, SKILLS_DIR_NAME),
]

/** "vidi" beside the cache root's "data": all accounts of one cache root share it. */
export function resolveOpencodeRuntimeRoot(context = UserContext.getInstance()): string {
  const cachePath = trimText(context.cachePath, 1200)
  if (cachePath) return join(dirname(dirname(cachePath)), OPENCODE_RUNTIME_DIR)
  return join(trimText(context.appdata || coreAppData(), 600) || tmpdir(), 'strivo', OPENCODE_RUNTIME_DIR)
}

export const resolveOpenVidiRoot = resolveOpencodeRuntimeRoot
export const resolveOpenVidiPath = (...parts: string[]): string => join(resolveOpenVidiRoot(), ...parts)

/** The empty text when the environment says that there is none. */
export const resolveHomeDir = (): string => trimText(process.env.USERPROFILE ?? process.env.HOME ?? homedir(), 1200)

export function resolveDocumentsDir(): string {
  const home = resolveHomeDir()
  return trimText(process.env.STRIVO_DOCUMENTS_DIR, 1200) || (home ? join(home, 'Documents') : tmpdir())
}

export const resolveUserStrivoRoot = (): string => join(resolveDocumentsDir(), STRIVO_SKILL_HOME_DIR)
export const resolveUserStrivoPath = (...parts: string[]): string => join(resolveUserStrivoRoot(), ...parts)

/** Adds the folders below `base` in which skills that come with the program may lie. */
export function appendSupportedSkillRootCandidates(list: string[], base: string): void {
  if (!base) return
  list.push(resolve(base, PRIMARY_USER_SKILL_RELATIVE_PATH, COMMON_BUILTIN_SKILL_GROUP_DIR))
  if (process.platform === 'darwin')
    list.push(resolve(base, PRIMARY_USER_SKILL_RELATIVE_PATH, MAC_BUILTIN_SKILL_GROUP_DIR))
  list.push(resolve(base, SKILLS_DIR_NAME))
}

export function resolveSupportedSkillRootBase(path: string): string {
  const root = resolve(path)
  // The longest first: "skills" alone would also fit ".vireduvu/skills".
  const ending = SUPPORTED_SKILL_ROOT_RELATIVE_PATHS.toSorted((a, b) => b.length - a.length).find((relative) =>
    root.endsWith(sep + relative),
  )
  if (ending) return resolve(root.slice(0, -ending.length))
  const parent = dirname(root)
  return basename(parent).startsWith('.') ? dirname(parent) : parent
}

export const buildSupportedSkillRootCandidatesFromKnownRoot = (path: string): string[] =>
  path ? resolveSupportedSkillRoots(resolveSupportedSkillRootBase(path)) : []

export const resolveSupportedSkillRoots = (base: string): string[] =>
  SUPPORTED_SKILL_ROOT_RELATIVE_PATHS.map((relative) => join(base, relative))
