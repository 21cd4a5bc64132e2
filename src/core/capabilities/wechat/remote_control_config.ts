/**
 * The messaging channels as this machine stores them. Only WeChat has a service behind it, and a binding for each
 * account: `accounts` holds it by user id.
 */
import type { RemoteControlConfig, RemoteProvider, WechatChannel } from '../../../base/assistant/remote_control.ts'
import { KeyedQueue } from '../../../base/async.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { appFolders } from '../../../base/node/app_folders.ts'
import { protectSecret, revealSecret } from '../../../base/node/secrets.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { readJsonFile, readJsonFileForUpdate, writeJsonFile } from '../opencode/common/json_file.ts'
import { resolveOpenVidiPath } from '../opencode/common/path/strivo_paths.ts'
import { trimText } from '../opencode/common/text_utils.ts'

const VIREDUVU_REMOTE_CONFIG_FILE = 'remote-control.json'
const LOGGING = { loggerMessage: '[opencode-bridge] read json failed' }

const resolveRemoteConfigPath = (): string => resolveOpenVidiPath(VIREDUVU_REMOTE_CONFIG_FILE)

export const normalizeRemoteConfig = (value: unknown): RemoteControlConfig => {
  const { feishu, qq, dingtalk, wechat } = fieldsOf(value)
  return {
    feishu: readAppChannel(feishu),
    qq: readAppChannel(qq),
    dingtalk: {
      enabled: isOn(dingtalk),
      clientId: trimText(fieldsOf(dingtalk).clientId, 180),
      clientSecret: trimText(fieldsOf(dingtalk).clientSecret, 400),
    },
    wechat: readWechatChannel(wechat),
  }
}

export const readRemoteConfig = async (): Promise<RemoteControlConfig> =>
  normalizeRemoteConfig(withSecrets(forAccount(await readJsonFile(resolveRemoteConfigPath(), {}, LOGGING)), reveal))

export const readWechatRemoteConfig = async (): Promise<WechatChannel> => (await readRemoteConfig()).wechat

const saves = new KeyedQueue()

/** Lays the patch over what is stored; a damaged file is set aside first. */
export function saveSingleRemoteConfig<P extends RemoteProvider>(
  provider: P,
  patch: Readonly<Record<string, unknown>>,
): Promise<RemoteControlConfig[P]> {
  const path = resolveRemoteConfigPath()
  return saves.run(path, async () => {
    const raw = fieldsOf(await readJsonFileForUpdate(path, {}, LOGGING))
    const stored = normalizeRemoteConfig(withSecrets(forAccount(raw), reveal))
    const config = normalizeRemoteConfig({ ...stored, [provider]: { ...stored[provider], ...patch } })
    // What cannot be read now may be readable again when the key file is.
    const keepOrProtect = (secret: string, section: SecretSection, field: string) =>
      secret || section === provider ? protect(secret) : trimText(fieldsOf(raw[section])[field])
    const { wechat, ...shared } = withSecrets(config, keepOrProtect)
    await writeJsonFile(path, withBinding({ ...raw, ...shared }, UserContext.getInstance().userId, wechat))
    return config[provider]
  })
}

const forAccount = (stored: unknown) => {
  const { accounts, ...shared } = fieldsOf(stored)
  return { ...shared, wechat: fieldsOf(fieldsOf(accounts)[UserContext.getInstance().userId]).wechat }
}

const withBinding = (stored: Readonly<Record<string, unknown>>, userId: string, wechat: unknown) => ({
  ...stored,
  accounts: { ...fieldsOf(stored.accounts), [userId]: { wechat } },
})

/** The binding of earlier versions, which was everybody's. */
export function giveSharedWechatSection(userId: string): Promise<void> {
  const path = resolveRemoteConfigPath()
  return saves.run(path, async () => {
    const { wechat, ...shared } = fieldsOf(await readJsonFileForUpdate(path, {}, LOGGING))
    if (wechat) await writeJsonFile(path, withBinding(shared, userId, wechat))
  })
}

export const saveWechatRemoteConfig = (patch: Partial<WechatChannel>): Promise<WechatChannel> =>
  saveSingleRemoteConfig('wechat', patch)

export const resolveWechatConfigured = (section: unknown): boolean => {
  const { pairToken, linkedAt } = readWechatChannel(section)
  return pairToken !== '' && linkedAt > 0
}

/** Whether the section says everything that its channel needs. */
export function resolveRemoteConfigured(provider: RemoteProvider, section: unknown): boolean {
  if (provider === 'wechat') return resolveWechatConfigured(section)
  const { appId, appSecret, clientId, clientSecret } = fieldsOf(section)
  const needed = provider === 'dingtalk' ? [clientId, clientSecret] : [appId, appSecret]
  return needed.every((value) => trimText(value))
}

const isOn = (section: unknown): boolean => Boolean(fieldsOf(section).enabled)

const readAppChannel = (section: unknown) => ({
  enabled: isOn(section),
  appId: trimText(fieldsOf(section).appId, 180),
  appSecret: trimText(fieldsOf(section).appSecret, 400),
})

function readWechatChannel(section: unknown): WechatChannel {
  const { pairToken, pairUri, linkedAt, model, smallModel } = fieldsOf(section)
  const time = isRecord(linkedAt) || Array.isArray(linkedAt) ? 0 : Number(linkedAt ?? 0)
  return {
    enabled: isOn(section),
    pairToken: trimText(pairToken, 400),
    pairUri: trimText(pairUri, 1200),
    linkedAt: Number.isFinite(time) ? time : 0,
    model: trimText(model, 180),
    smallModel: trimText(smallModel, 180),
  }
}

const SECRETS = { feishu: 'appSecret', qq: 'appSecret', dingtalk: 'clientSecret' } as const
type SecretSection = keyof typeof SECRETS

function withSecrets(
  config: unknown,
  map: (secret: string, section: SecretSection, field: string) => string,
): Record<string, unknown> {
  const changed = { ...fieldsOf(config) }
  for (const section of ['feishu', 'qq', 'dingtalk'] as const) {
    const field = SECRETS[section]
    const own = fieldsOf(changed[section])
    changed[section] = { ...own, [field]: map(trimText(own[field]), section, field) }
  }
  return changed
}

const protect = (secret: string): string => protectSecret(appFolders().cacheRoot, secret)

function reveal(stored: string): string {
  try {
    return revealSecret(appFolders().cacheRoot, stored)
  } catch {
    assistantLogger.warn('[opencode-bridge] a channel has a secret that this machine cannot read')
    return ''
  }
}

export const DEFAULT_REMOTE_CONFIG = normalizeRemoteConfig({})
