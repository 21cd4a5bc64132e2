/** The one reader and writer of the assistant's `settings.json`. Nothing is cached: a hand edit counts at once. */
import { KeyedQueue } from '../../../../base/async.ts'
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { appFolders } from '../../../../base/node/app_folders.ts'
import { isProtected, protectSecret, revealSecret } from '../../../../base/node/secrets.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { readJsonFile, readJsonFileForUpdate, writeJsonFile } from '../common/json_file.ts'
import { resolveOpenVidiPath } from '../common/path/strivo_paths.ts'
import { applyProtectedPermissionDefaults } from './opencode_protected_permission_config.ts'

export const VIREDUVU_CONFIG_FILE = 'settings.json'

/** People edit the file, so every section is `unknown` until it is read. API keys stand here in clear. */
export type OpenVidiConfig = Readonly<Record<string, unknown>>

const resolveOpenVidiConfigPath = (): string => resolveOpenVidiPath(VIREDUVU_CONFIG_FILE)

export const normalizeOpenVidiConfig = (value: unknown): OpenVidiConfig => fieldsOf(value)

export async function readOpenVidiConfig(): Promise<OpenVidiConfig> {
  const loggerMessage = '[opencode-config] read json failed'
  return withPlainKeys(await readJsonFile(resolveOpenVidiConfigPath(), {}, { loggerMessage }))
}

const updates = new KeyedQueue()

/**
 * Reads, changes and writes, one such sequence at a time. A damaged file is set aside first; nothing is written when
 * `change` answers what it was given.
 */
export function updateOpenVidiConfig(
  change: (config: OpenVidiConfig) => OpenVidiConfig,
  loggerMessage = '[opencode-config] read json failed',
): Promise<{ updated: boolean; config: OpenVidiConfig }> {
  const path = resolveOpenVidiConfigPath()
  return updates.run(path, async () => {
    const stored = withPlainKeys(await readJsonFileForUpdate(path, {}, { loggerMessage }))
    const before = JSON.stringify(stored)
    const config = change(stored)
    const updated = JSON.stringify(config) !== before
    if (updated) await writeJsonFile(path, mapApiKeys(config, protectKey))
    return { updated, config }
  })
}

export const ensureOpenVidiProtectedPermissionConfig = () =>
  updateOpenVidiConfig(
    applyProtectedPermissionDefaults,
    '[opencode-config] read json failed before protected permission ensure',
  )

const withPlainKeys = (stored: unknown): OpenVidiConfig => mapApiKeys(normalizeOpenVidiConfig(stored), revealKey)

const protectKey = (key: string): string => (isProtected(key) ? key : protectSecret(appFolders().cacheRoot, key))

/** A key that another machine protected stays as it is: the provider refuses it, and the user enters it again. */
function revealKey(stored: string, providerId: string): string {
  try {
    return revealSecret(appFolders().cacheRoot, stored)
  } catch {
    assistantLogger.warn('[opencode-config] the stored key of a provider cannot be read', { providerId })
    return stored
  }
}

function mapApiKeys(config: OpenVidiConfig, map: (key: string, providerId: string) => string): OpenVidiConfig {
  const { models } = config
  if (!isRecord(models) || !isRecord(models.providers)) return config
  const providers = Object.entries(models.providers).map(([id, provider]) => [
    id,
    isRecord(provider) && typeof provider.apiKey === 'string'
      ? { ...provider, apiKey: map(provider.apiKey, id) }
      : provider,
  ])
  return { ...config, models: { ...models, providers: Object.fromEntries(providers) } }
}
