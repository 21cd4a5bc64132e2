/** The one reader and writer of the assistant's `settings.json`. Nothing is cached: a hand edit counts at once. */
import { readdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { KeyedQueue } from '../../../../base/async.ts'
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { appFolders } from '../../../../base/node/app_folders.ts'
import { isProtected, protectSecret, revealSecret } from '../../../../base/node/secrets.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { readJsonFile, readJsonFileForUpdate, writeJsonFile } from '../common/json_file.ts'
import { resolveOpenVidiRoot } from '../common/path/strivo_paths.ts'
import { type OpenVidiConfig, settingsOfAccount, withSettingsOfAccount } from './account_settings.ts'
import { applyProtectedPermissionDefaults } from './opencode_protected_permission_config.ts'

const configPathOf = (root: string): string => join(root, 'settings.json')

/** The present user's settings, with API keys in clear. */
export async function readOpenVidiConfig(root = resolveOpenVidiRoot()): Promise<OpenVidiConfig> {
  const loggerMessage = '[opencode-config] read json failed'
  const stored = fieldsOf(await readJsonFile(configPathOf(root), {}, { loggerMessage }))
  return ownConfigOf(await divideByAccount(stored))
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
  const path = configPathOf(resolveOpenVidiRoot())
  return updates.run(path, async () => {
    const stored = fieldsOf(await readJsonFileForUpdate(path, {}, { loggerMessage }))
    const divided = await divideByAccount(stored)
    const own = ownConfigOf(divided)
    const before = JSON.stringify(own)
    const config = change(own)
    const updated = divided !== stored || JSON.stringify(config) !== before
    const { userId } = UserContext.getInstance()
    if (updated) await writeJsonFile(path, withSettingsOfAccount(divided, userId, mapApiKeys(config, protectKey)))
    return { updated, config }
  })
}

export const ensureOpenVidiProtectedPermissionConfig = () =>
  updateOpenVidiConfig(
    applyProtectedPermissionDefaults,
    '[opencode-config] read json failed before protected permission ensure',
  )

const ownConfigOf = (stored: OpenVidiConfig): OpenVidiConfig =>
  mapApiKeys(settingsOfAccount(stored, UserContext.getInstance().userId), revealKey)

/**
 * What an older version has stored is that of the only account on this computer. Where there are several, it does not say
 * whose providers it names: each account gets its own again from the cloud. The memory switch held for all of them.
 */
async function divideByAccount(stored: OpenVidiConfig): Promise<OpenVidiConfig> {
  const { models, agents, memory, ...others } = stored
  if (!models && !agents && !memory) return stored
  const folders = await readdir(dirname(UserContext.getInstance().cachePath), { withFileTypes: true })
  const users = folders.flatMap((entry) => (entry.isDirectory() ? entry.name : []))
  const own = users.length === 1 ? { models, agents, memory } : { memory }
  const divided = Object.fromEntries(users.map((userId) => [userId, own]))
  return { ...others, accounts: { ...divided, ...fieldsOf(others.accounts) } }
}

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
