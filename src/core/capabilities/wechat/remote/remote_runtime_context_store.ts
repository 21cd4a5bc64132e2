/** Who may command this computer from WeChat, and which chat a conversation there goes into. */
import { createHash } from 'node:crypto'
import { v1 as newId } from 'uuid'
import { KeyedQueue } from '../../../../base/async.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { type SavedMessage, keepUnsentMessage, saveMessageToChat } from '../../chat_store/saved_chat_message.ts'
import { MAX_USER_MESSAGE_CHARS } from '../../opencode/chat/prompt/prompt_markers.ts'
import { assistantLogger } from '../../opencode/common/assistant_logger.ts'
import { trimText } from '../../opencode/common/text_utils.ts'
import { notifyWechatRemoteChatUpdated } from './wechat_remote_chat_events.ts'

export interface BuiltinRuntimeRemoteContext {
  readonly accountId: string
  readonly remoteUserId: string
}

interface RemoteSessionContext extends SavedMessage {
  readonly promptHash: string
  readonly updatedAt: number
}

interface RemoteQuestion {
  readonly promptText: string
  readonly modelCode: string
  readonly proxySessionId: string
  readonly attachments?: readonly object[]
}

const LOG = '[opencode-chat][wechat-model]'
/** A conversation that has been silent for so long goes on in a new chat. */
const SESSION_TTL_MS = 600_000
/** Within this time the same words of an agent are the same question. */
const SAME_PROMPT_MS = 60_000

export class RemoteRuntimeContextStore {
  private binding: BuiltinRuntimeRemoteContext | null = null
  private readonly sessions = new Map<string, RemoteSessionContext>()
  /** The first message of a conversation makes the chat that the second one goes into. */
  private readonly saves = new KeyedQueue()
  private readonly save: typeof saveMessageToChat
  private readonly keepUnsent: typeof keepUnsentMessage

  constructor(save = saveMessageToChat, keepUnsent = keepUnsentMessage) {
    this.save = save
    this.keepUnsent = keepUnsent
  }

  /** Another WeChat user never goes on in the chats of the last one. */
  setBuiltinRuntimeRemoteContext(
    context: { readonly enabled: false } | ({ readonly enabled: true } & BuiltinRuntimeRemoteContext),
  ): void {
    const binding = context.enabled
      ? { accountId: trimText(context.accountId, 200), remoteUserId: trimText(context.remoteUserId, 240) }
      : null
    if (binding?.remoteUserId !== this.binding?.remoteUserId) this.sessions.clear()
    this.binding = binding
  }

  getBuiltinRuntimeRemoteContext = (): BuiltinRuntimeRemoteContext | null => this.binding

  isWechatRemoteUserSessionActive = (): boolean => !UserContext.getInstance().isSignedOut()

  /** Writes the question into the conversation's chat. Null when it cannot be stored. */
  saveRemoteRuntimeUserMessage(question: RemoteQuestion): Promise<SavedMessage | null> {
    const key = keyOf(question)
    return this.saves.run(key, async () => {
      const session = this.sessionOf(key)
      const place = { chatId: session?.chatId ?? '', syncTime: session?.syncTime ?? '', uid: newId() }
      const saved = await this.save(toUserMessage(question, place), LOG).catch((error: unknown) => {
        assistantLogger.warn('[opencode-chat] wechat remote saveChat exception', errorMessage(error))
        return null
      })
      if (!saved) return null
      this.sessions.set(key, { ...saved, promptHash: hashPromptText(question.promptText), updatedAt: Date.now() })
      notifyWechatRemoteChatUpdated({ ...saved, role: 'user' })
      return saved
    })
  }

  /** For a model call that names no chat: an agent calls several times for one question, which is stored once. */
  async resolveRemoteRuntimeProxyContext(question: RemoteQuestion): Promise<SavedMessage | null> {
    if (!this.binding) return null
    const hash = hashPromptText(question.promptText)
    const known = () =>
      [...this.sessions.values()].find(
        ({ promptHash, updatedAt }) => promptHash === hash && Date.now() - updatedAt < SAME_PROMPT_MS,
      )
    return this.saves.run(`prompt ${hash}`, async () => known() ?? this.saveRemoteRuntimeUserMessage(question))
  }

  async saveRemoteRuntimeAssistantMessage(
    place: SavedMessage,
    replyText: string,
    question: RemoteQuestion,
    subText?: string,
  ): Promise<void> {
    const key = keyOf(question)
    const content = trimText(replyText, 60_000)
    const message = {
      ...place,
      role: 'assistant',
      content,
      attachments: [],
      model: question.modelCode,
      sid: `${key}-assistant-${Date.now()}`,
      subText,
    } as const
    const saved = content && (await this.saveOrKeep(message))
    if (!saved) return
    const { chatId, syncTime } = saved
    const session = this.sessions.get(key)
    if (session?.chatId === place.chatId)
      this.sessions.set(key, { ...session, chatId, syncTime, updatedAt: Date.now() })
    if (chatId === place.chatId) return
    // A chat that was deleted meanwhile has begun anew, with the answer alone.
    await this.saveOrKeep(toUserMessage(question, { ...place, chatId, syncTime }))
  }

  /** What the cloud does not take is stored here alone. */
  private async saveOrKeep(message: Parameters<typeof saveMessageToChat>[0]): Promise<SavedMessage | null> {
    const saved = await this.save(message, LOG).catch((error: unknown) => {
      assistantLogger.warn(`${LOG} a message is only stored here`, errorMessage(error))
      return null
    })
    if (!saved) await this.keepUnsent(message)
    return saved
  }

  private sessionOf(key: string): RemoteSessionContext | undefined {
    for (const [one, { updatedAt }] of this.sessions)
      if (Date.now() - updatedAt > SESSION_TTL_MS) this.sessions.delete(one)
    return this.sessions.get(key)
  }
}

const keyOf = ({ proxySessionId }: RemoteQuestion): string => trimText(proxySessionId, 200) || 'wechat'

function toUserMessage(question: RemoteQuestion, { chatId, syncTime, uid }: SavedMessage) {
  const { promptText, modelCode: model, attachments = [] } = question
  const content = trimText(promptText, MAX_USER_MESSAGE_CHARS)
  const sid = `${keyOf(question)}-${Date.now()}`
  return {
    chatId,
    syncTime,
    uid,
    role: 'user',
    content,
    attachments,
    model,
    sid,
    chatName: trimText(content, 60),
  } as const
}

/** Empty for an empty text. */
export function hashPromptText(value: string): string {
  const prompt = trimText(value, 60_000)
  return prompt && createHash('sha1').update(prompt).digest('hex')
}

export const remoteContexts = new RemoteRuntimeContextStore()
