import { existsSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { AssistantLogger } from './assistant_logger.ts'

const OPENCODE_ZOD_DEPENDENCY_REQUIRED_FILES = ['package.json', 'index.js', join('v4', 'classic', 'external.js')]

/** A package cache that an interrupted installation left would break the server. Keep nothing of ours in that folder. */
export async function resetIncompleteOpencodeRuntimeDependencyCache(configHome: string, logger: AssistantLogger) {
  const cacheDir = join(configHome, 'opencode')
  if (!existsSync(cacheDir)) return
  const packageDir = join(cacheDir, 'node_modules', 'zod')
  const missing = OPENCODE_ZOD_DEPENDENCY_REQUIRED_FILES.filter((file) => !existsSync(join(packageDir, file)))
  if (!missing.length) return
  const details = { cacheDir, packageDir, missing }
  try {
    await rm(cacheDir, { recursive: true, force: true })
    logger.warn('[opencode-chat] reset incomplete OpenCode runtime dependency cache before start', details)
  } catch (error) {
    logger.warn('[opencode-chat] reset incomplete OpenCode runtime dependency cache failed', { ...details, error })
  }
}
