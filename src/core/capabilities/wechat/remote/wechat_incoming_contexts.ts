/** The messages of the last minutes, so that one which comes twice is stored and answered once. */
import { errorMessage } from '../../../../base/error_message.ts'
import type { SavedMessage } from '../../chat_store/saved_chat_message.ts'
import { assistantLogger } from '../../opencode/common/assistant_logger.ts'
import { trimText } from '../../opencode/common/text_utils.ts'
import {
  ensureOrvelWorkspaceInfo,
  formatOrvelWorkspaceFileTimestamp,
} from '../../opencode/workspace/orvel_workspace.ts'
import { saveWechatRecentContext } from '../wechat_acp_storage.ts'
import { hashPromptText, remoteContexts } from './remote_runtime_context_store.ts'
import {
  type StagedWechatImage,
  type StagedWechatImages,
  type WechatRemoteImageCandidate,
  buildWechatRemotePromptTextAfterImageStaging,
  parseWechatCoreAgentPromptText,
  parseWechatRemotePromptParts,
  stageWechatRemoteImageCandidatesToAttachments,
} from './wechat_remote_image_attachment.ts'
import { resolveWechatRemoteControlModelCode } from './wechat_remote_turn.ts'

type Fields = Readonly<Record<string, unknown>>

/** A message with its place in the chat. */
export interface WechatChatBinding extends SavedMessage {
  /** With a line for each picture. */
  readonly promptText: string
  readonly modelCode: string
  readonly proxySessionId: string
  readonly attachments: readonly StagedWechatImage[]
  /** Whether the bridge told of the message before it asked for an answer. */
  readonly contextSource: 'legacy-sync-context' | 'direct-runtime'
}

export interface WechatIncomingContext {
  readonly contextToken: string
  readonly messageId: string
  readonly promptHash: string
  readonly updatedAt: number
  /** Null when the message could not be stored. */
  readonly binding: Promise<WechatChatBinding | null>
  /** When an agent of the bridge last worked on it; 0 before the first time. */
  matchedAt: number
  /** What the bridge was answered, or will be. */
  answer?: Promise<unknown> | undefined
  answeredAt?: number
  /** The small lines at the end of an answer that a turn of ours has given. */
  subText?: string
}

const KEPT_MS = 600_000
/** A bridge that has lost its connection asks again soon; later, a person says the same once more. */
const ASKS_AGAIN_MS = 60_000

let messages: readonly WechatIncomingContext[] = []

/** The sender as the bridge names him. */
export const senderOf = (body: Fields): string =>
  trimText(body.fromUserId ?? body.from_user_id ?? body.userId ?? body.user_id, 240)

export function resolveWechatProxySessionKey(body: Fields): string {
  const given = body.proxySessionId ?? body.proxy_session_id ?? body.sessionId ?? body.session_id
  const sender = senderOf(body)
  return trimText(given, 200) || (sender ? `wechat:${sender}` : 'wechat')
}

/** The message in this request; it is stored when it comes for the first time. Undefined without any words. */
export function rememberIncomingMessage(body: Fields): WechatIncomingContext | undefined {
  const { promptText, imageCandidates } = parseWechatRemotePromptParts(body)
  if (!promptText) return undefined
  const marked = parseWechatCoreAgentPromptText(body.promptText ?? body.text).contextToken
  const contextToken = marked || trimText(body.contextToken ?? body.context_token, 500)
  const messageId = trimText(body.messageId ?? body.message_id, 120)
  const promptHash = hashPromptText(promptText)
  messages = messages.filter(({ updatedAt }) => Date.now() - updatedAt < KEPT_MS)
  const known = messages.find(
    (one) =>
      one.contextToken === contextToken &&
      one.promptHash === promptHash &&
      (one.messageId && messageId ? one.messageId === messageId : contextToken !== '' && isRecent(one)),
  )
  if (known) return known
  const binding = bindIncomingChat(body, promptText, imageCandidates).catch((error: unknown) => {
    assistantLogger.warn('[opencode-chat] wechat incoming context failed', errorMessage(error))
    return null
  })
  const message = { contextToken, messageId, promptHash, updatedAt: Date.now(), matchedAt: 0, binding }
  messages = [...messages, message]
  const ids = { contextToken, userId: senderOf(body), messageId, seq: body.seq }
  saveWechatRecentContext({ ...ids, promptText }).catch((error: unknown) =>
    assistantLogger.warn('[opencode-chat] wechat recent context not saved', errorMessage(error)),
  )
  return message
}

const isRecent = ({ answeredAt }: WechatIncomingContext): boolean =>
  answeredAt === undefined || Date.now() - answeredAt < ASKS_AGAIN_MS

/** One that could not be stored may come again. */
export function forgetIncomingMessage(message: WechatIncomingContext): void {
  messages = messages.filter((one) => one !== message)
}

/** The message that an agent of the bridge works on: by its token, else by its words, the oldest unmatched one first. */
export function matchIncomingContext(contextToken: string, promptText: string): WechatIncomingContext | undefined {
  const hash = hashPromptText(promptText)
  const matches = messages.filter((one) => (contextToken ? one.contextToken === contextToken : one.promptHash === hash))
  const match = matches.find(({ matchedAt }) => !matchedAt) ?? matches.toSorted((a, b) => b.matchedAt - a.matchedAt)[0]
  if (match) match.matchedAt = Date.now()
  return match
}

async function bindIncomingChat(
  body: Fields,
  given: string,
  images: readonly WechatRemoteImageCandidate[],
): Promise<WechatChatBinding | null> {
  const named = trimText(body.modelCode ?? body.model, 160)
  const modelCode = (await resolveWechatRemoteControlModelCode().catch(() => '')) || named
  const staged = await stageIncomingImages(images)
  const promptText = buildWechatRemotePromptTextAfterImageStaging(given, images, staged)
  const question = { promptText, modelCode, proxySessionId: resolveWechatProxySessionKey(body) }
  const { attachments } = staged
  const saved = await remoteContexts.saveRemoteRuntimeUserMessage({ ...question, attachments })
  const contextSource = body.type === 'incoming' ? 'legacy-sync-context' : 'direct-runtime'
  return saved && { ...saved, ...question, attachments, contextSource }
}

/** Never fails: the text then says that the pictures are missing. */
async function stageIncomingImages(images: readonly WechatRemoteImageCandidate[]): Promise<StagedWechatImages> {
  if (!images.length) return { attachments: [], failures: [] }
  try {
    const { dailyPath: outputDir } = await ensureOrvelWorkspaceInfo()
    const options = { outputDir, timestamp: formatOrvelWorkspaceFileTimestamp }
    const staged = await stageWechatRemoteImageCandidatesToAttachments(images, options)
    if (staged.failures.length) assistantLogger.warn('[opencode-chat] wechat images not saved', staged.failures)
    return staged
  } catch (failure) {
    const error = trimText(errorMessage(failure), 600)
    assistantLogger.warn('[opencode-chat] no place for wechat images', error)
    return {
      attachments: [],
      failures: images.map(({ index, name }) => ({ index, name, reason: 'write-failed', error })),
    }
  }
}
