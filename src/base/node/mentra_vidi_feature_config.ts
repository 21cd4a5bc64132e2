/**
 * Whether the assistant's agent is switched on. Main process and core read and write the same file, so each question
 * reads it anew. Where the assistant cannot run, the switch reads off and the file keeps what the user chose.
 */
import { readFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { isAssistantOff, isHar, isMas, isWin7 } from '../env.ts'
import type { MentraVidiFeatureConfig } from '../page_records.ts'
import { appFolders } from './app_folders.ts'
import { writeWholeFile } from './whole_file.ts'

const MENTRA_VIDI_FEATURE_CONFIG_FILE_NAME = 'mentra_vidi_feature_config.json'
const DATA_DIR_NAME = 'data'
const STRIVO_DIR_NAME = 'strivo'

export const isMentraDistributionBlocked = (): boolean => isMas || isHar || isWin7 || isAssistantOff

/** `userCachePath` is the folder of the user's data, for a core that was told one. */
export function getMentraVidiFeatureConfigPath(userCachePath = ''): string {
  const root = resolveCacheRootFromUserCachePath(userCachePath) ?? appFolders().cacheRoot
  return join(root, 'config', MENTRA_VIDI_FEATURE_CONFIG_FILE_NAME)
}

export function loadMentraVidiFeatureConfig(userCachePath?: string): MentraVidiFeatureConfig {
  return applyMentraDistributionGate(loadStoredMentraVidiFeatureConfig(userCachePath))
}

export const isMentraVidiFeatureEnabled = (): boolean => loadMentraVidiFeatureConfig().enabled

/** Answers what holds now, which need not be what was stored. */
export async function saveMentraVidiFeatureConfig(
  patch: unknown,
  userCachePath?: string,
): Promise<MentraVidiFeatureConfig> {
  const path = getMentraVidiFeatureConfigPath(userCachePath)
  const next = mergeMentraVidiFeatureConfig(loadStoredMentraVidiFeatureConfig(userCachePath), patch)
  await mkdir(dirname(path), { recursive: true })
  await writeWholeFile(path, JSON.stringify(next, null, 2), { isShared: true })
  return applyMentraDistributionGate(next)
}

export function mergeMentraVidiFeatureConfig(base: MentraVidiFeatureConfig, patch: unknown): MentraVidiFeatureConfig {
  const { enabled } = (patch ?? {}) as { enabled?: unknown }
  return typeof enabled === 'boolean' ? { enabled } : base
}

/** What is missing or no boolean counts as on. */
function loadStoredMentraVidiFeatureConfig(userCachePath?: string): MentraVidiFeatureConfig {
  return mergeMentraVidiFeatureConfig({ enabled: true }, readStoredMentraVidiFeatureConfig(userCachePath))
}

function readStoredMentraVidiFeatureConfig(userCachePath?: string): unknown {
  try {
    return JSON.parse(readFileSync(getMentraVidiFeatureConfigPath(userCachePath), 'utf8'))
  } catch {
    return undefined // never saved, or not to be read: the default holds
  }
}

const applyMentraDistributionGate = ({ enabled }: MentraVidiFeatureConfig): MentraVidiFeatureConfig => ({
  enabled: enabled && !isMentraDistributionBlocked(),
})

function resolveCacheRootFromUserCachePath(userCachePath: string): string | undefined {
  const path = userCachePath.trim()
  if (!path) return undefined
  const parent = dirname(path)
  if (basename(parent) === DATA_DIR_NAME) return dirname(parent)
  if (basename(path) === DATA_DIR_NAME) return parent
  return basename(path) === STRIVO_DIR_NAME ? path : undefined
}
