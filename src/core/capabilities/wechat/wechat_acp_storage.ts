/** The folder that the core shares with the WeChat bridge, a program of its own. */
import { appendFile, mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { OUTSIDE_HOSTS } from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { removeLeftover } from '../../../base/node/whole_file.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { readJsonFile, readJsonFileForUpdate, writeJsonFile } from '../opencode/common/json_file.ts'
import { resolveOpencodeRuntimeRoot } from '../opencode/common/path/strivo_paths.ts'
import { trimText } from '../opencode/common/text_utils.ts'

export const WECHAT_ACP_BASE_URL = OUTSIDE_HOSTS.weixinBot
export const WECHAT_ACP_CHANNEL_VERSION = '1.0.2'
export const WECHAT_TEXT_CHUNK_LIMIT = 4000
const RECENT_CONTEXT_MS = 82_800_000

export const resolveWechatAcpRoot = (): string => join(resolveOpencodeRuntimeRoot(), 'vireduvu-wechat-acp')
/** The binding of one account. What lies beside the accounts belongs to the bridge that runs, whoever it is for. */
export const resolveWechatBindingRoot = (userId = UserContext.getInstance().userId): string =>
  join(resolveWechatAcpRoot(), 'accounts', userId)
const inBinding = (name: string) => () => join(resolveWechatBindingRoot(), name)
export const resolveWechatAcpTokenPath = inBinding('token.json')
export const resolveWechatRecentContextPath = inBinding('recent-context.json')
export const resolveWechatAcpSyncBufferPath = inBinding('sync-buf.json')
const inRoot = (name: string) => () => join(resolveWechatAcpRoot(), name)
export const resolveWechatAcpPidPath = inRoot('daemon.pid')
export const resolveWechatAcpRuntimeConfigPath = inRoot('runtime-config.json')
export const resolveWechatRuntimeProfilePath = inRoot('runtime-profile.json')
export const resolveWechatDiagnosticLogPath = inRoot('diagnostics.log')
export const resolveWechatRuntimeLogPath = inRoot('wechat-acp.log')

/** The bot's login, as the bridge reads it too. */
export interface WechatToken {
  readonly token: string
  readonly baseUrl: string
  readonly accountId: string
  /** Who has bound the bot: nobody else may command this computer. */
  readonly userId: string
  readonly savedAt: string
}

interface WechatRecentContext {
  readonly contextToken: string
  readonly userId: string
  readonly savedAt: string
}

export async function ensureWechatAcpStorageRoot(): Promise<void> {
  const root = resolveWechatBindingRoot()
  try {
    await mkdir(root, { recursive: true, mode: 0o700 })
  } catch (error) {
    const cause = trimText(errorMessage(error), 500)
    throw new Error(`wechat-acp stable storage root is not writable: ${root}; ${cause}`, { cause: error })
  }
}

/** One line for people. Never fails. */
export async function writeWechatDiagnosticLog(message: string, details?: object): Promise<void> {
  const text = details ? ` ${JSON.stringify(details, (_key, value: unknown) => maskText(value))}` : ''
  try {
    await ensureWechatAcpStorageRoot()
    const line = `[${new Date().toISOString()}] ${message}${text}\n`
    await appendFile(resolveWechatDiagnosticLogPath(), line, { mode: 0o600 })
  } catch {
    // what it would say stands in the core's log as well, where that matters
  }
}

export async function saveWechatToken(login: Omit<WechatToken, 'savedAt'>): Promise<void> {
  await removeWechatSyncBuffer().catch((error: unknown) =>
    assistantLogger.warn('[opencode-bridge] remove stale wechat sync buffer before saving token failed', error),
  )
  const accountId = trimText(login.accountId, 200)
  const userId = trimText(login.userId, 200)
  const baseUrl = resolveBotBaseUrl(login.baseUrl)
  const savedAt = new Date().toISOString()
  await writeJsonFile(resolveWechatAcpTokenPath(), {
    token: trimText(login.token, 1200),
    baseUrl,
    accountId,
    userId,
    savedAt,
  })
  await writeWechatDiagnosticLog('wechat token saved', { accountId, userId, baseUrl })
}

/** Null when there is none. A file that cannot be read is a failure: the binding may be as good as ever. */
export async function readWechatToken(): Promise<WechatToken | null> {
  const stored = fieldsOf(await readJsonFileForUpdate(resolveWechatAcpTokenPath(), {}))
  const token = trimText(stored.token, 1200)
  if (!token) return null
  return {
    token,
    baseUrl: resolveBotBaseUrl(stored.baseUrl),
    accountId: trimText(stored.accountId, 200),
    userId: trimText(stored.userId, 220),
    savedAt: trimText(stored.savedAt, 80),
  }
}

export async function removeWechatToken(): Promise<void> {
  await rm(resolveWechatAcpTokenPath(), { force: true })
  await removeWechatSyncBuffer()
}

/** Belongs to one login: the next must not go on where another has stopped. */
export const removeWechatSyncBuffer = (): Promise<void> => rm(resolveWechatAcpSyncBufferPath(), { force: true })

export const cleanupWechatAcpPidFile = (): Promise<boolean> => removeLeftover(resolveWechatAcpPidPath())
export const cleanupWechatRuntimeProfileFile = (): Promise<boolean> => removeLeftover(resolveWechatRuntimeProfilePath())

/** Of the last message that came; whoever writes to WeChat first has to name it. */
export async function saveWechatRecentContext(message: Readonly<Record<string, unknown>>): Promise<void> {
  const contextToken = trimText(message.contextToken, 500)
  const userId = trimText(message.userId, 220)
  if (!contextToken || !userId) return
  const ids = { userId, messageId: trimText(message.messageId, 120), seq: trimText(message.seq, 120) }
  const promptTextPreview = trimText(message.promptText, 120)
  const savedAt = new Date().toISOString()
  await writeJsonFile(resolveWechatRecentContextPath(), { contextToken, ...ids, promptTextPreview, savedAt })
  await writeWechatDiagnosticLog('wechat recent context saved', { ...ids, hasContextToken: true })
}

/** Null when it is too old, or somebody else's. */
export async function readWechatRecentContext(
  userId = '',
  maxAgeMs = RECENT_CONTEXT_MS,
): Promise<WechatRecentContext | null> {
  const loggerMessage = '[opencode-bridge] read wechat recent context failed'
  const stored = fieldsOf(await readJsonFile(resolveWechatRecentContextPath(), {}, { loggerMessage }))
  const contextToken = trimText(stored.contextToken, 500)
  const sender = trimText(stored.userId, 220)
  const savedAt = trimText(stored.savedAt, 80)
  const isFresh = Date.now() - Date.parse(savedAt) <= maxAgeMs
  if (!contextToken || !sender || (userId && sender !== trimText(userId, 220)) || !isFresh) return null
  return { contextToken, userId: sender, savedAt }
}

/** An answer from outside does not lead the bot's token over an open line. */
function resolveBotBaseUrl(given: unknown): string {
  const url = URL.parse(trimText(given, 600))
  const isLoopback = /^(?:127\.\d+\.\d+\.\d+|localhost|\[::1\])$/.test(url?.hostname ?? '')
  const isSafe = url?.protocol === 'https:' || (url?.protocol === 'http:' && isLoopback)
  return url && isSafe ? trimText(given, 600) : WECHAT_ACP_BASE_URL
}

const maskText = (value: unknown): unknown =>
  typeof value === 'string' ? trimText(value.replace(/(Bearer)\s+[\w.-]+/gi, '$1 ***'), 1200) : value
