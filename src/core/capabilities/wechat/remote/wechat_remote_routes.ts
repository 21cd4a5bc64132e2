/** Answers what the WeChat bridge posts to the core. */
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../../base/assistant/opencode_chat_step_copy.ts'
import { KeyedQueue } from '../../../../base/async.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import type { WechatAnswer } from '../../opencode/chat/builtin/builtin_runtime_proxy.ts'
import { assistantLogger } from '../../opencode/common/assistant_logger.ts'
import { sanitizeWechatOutgoingText, trimText } from '../../opencode/common/text_utils.ts'
import { remoteContexts } from './remote_runtime_context_store.ts'
import {
  type WechatChatBinding,
  forgetIncomingMessage,
  matchIncomingContext,
  rememberIncomingMessage,
  resolveWechatProxySessionKey,
  senderOf,
} from './wechat_incoming_contexts.ts'
import { buildRemoteConversationRequestId, followerOf } from './wechat_remote_chat_events.ts'
import { parseWechatCoreAgentPromptText } from './wechat_remote_image_attachment.ts'
import {
  WECHAT_REMOTE_LOGGED_OUT_REPLY,
  type WechatRemoteTurnResult,
  runWechatRemoteConversationTurn,
} from './wechat_remote_turn.ts'

type Fields = Readonly<Record<string, unknown>>

const REMOTE_RUN = '/remote-control/wechat/run'
const LOG = '[opencode-chat][remote-control]'

/** A conversation's turns run one after the other. */
const turns = new KeyedQueue()

export async function answerWechatBridge(path: string, body: Fields): Promise<WechatAnswer> {
  const binding = remoteContexts.getBuiltinRuntimeRemoteContext()
  if (!binding) return refuse(409, 'wechat remote context missing')
  const sender = senderOf(body)
  // Nothing of it is kept: else the next message to the bound user would go out in a stranger's context.
  // Only what follows a message that was taken may leave him out.
  const isFollowing = path !== REMOTE_RUN && body.type !== 'incoming'
  if (sender ? sender !== binding.remoteUserId : !isFollowing) {
    assistantLogger.warn(`${LOG} refused a message that is not the bound user's`)
    return refuse(403, 'wechat sender is not bound')
  }
  if (!remoteContexts.isWechatRemoteUserSessionActive())
    return { status: 200, body: { success: true, reply: WECHAT_REMOTE_LOGGED_OUT_REPLY, stopped: false, error: '' } }
  if (path === REMOTE_RUN) return runRemoteControl(body)
  return path === '/wechat/remote-sync' ? syncRemoteMessage(body) : runCoreAgentTurn(body)
}

async function runRemoteControl(body: Fields): Promise<WechatAnswer> {
  const message = rememberIncomingMessage(body)
  if (!message) return refuse(409, 'wechat remote context missing')
  // The bridge may ask again when its connection was lost.
  const answer = (message.answer ??= answerOnce(body, message.binding)) as Promise<WechatAnswer>
  const given = await answer
  message.answeredAt ??= Date.now()
  // A turn that has failed may be tried again; its question stands already, unless it could not be stored.
  if (given.status !== 200) message.answer = undefined
  if (!(await message.binding)) forgetIncomingMessage(message)
  return given
}

/** A bridge with an agent of its own tells of each message, and later of its answer. */
async function syncRemoteMessage(body: Fields): Promise<WechatAnswer> {
  const accepted =
    body.type === 'incoming' ? acceptMessage(body) : body.type === 'reply' ? acceptFinalReply(body) : false
  return { status: 200, body: { success: true, accepted } }
}

function acceptMessage(body: Fields): boolean {
  const message = tokenOf(body) ? rememberIncomingMessage(body) : undefined
  void message?.binding.then((place) => place && tellStart(place))
  return message !== undefined
}

/** Each message has one answer, however often it is told. */
function acceptFinalReply(body: Fields): boolean {
  const reply = trimText(body.replyText ?? body.text, 60_000)
  const message = reply ? matchIncomingContext(tokenOf(body), '') : undefined
  if (!message || message.answer) return false
  message.answeredAt = Date.now()
  message.answer = message.binding
    .then(async (place) => {
      if (!place) throw new Error('chat context missing')
      await remoteContexts.saveRemoteRuntimeAssistantMessage(place, reply, place, message.subText)
      followerOf(place)({ stage: 'done', replyText: reply })
    })
    .catch((error: unknown) => {
      message.answer = undefined
      assistantLogger.warn('[opencode-chat] wechat remote final reply not stored', errorMessage(error))
    })
  return true
}

/** Runs a turn for a message that was told before. Its answer comes back as the final reply. */
async function runCoreAgentTurn(body: Fields): Promise<WechatAnswer> {
  const { promptText, contextToken } = parseWechatCoreAgentPromptText(body.promptText ?? body.text)
  const message = matchIncomingContext(contextToken || tokenOf(body), promptText)
  const place = await message?.binding
  if (!message || !place || !promptText) return refuse(409, 'wechat remote context missing')
  const requestId = buildRemoteConversationRequestId(place.chatId, place.uid)
  const result = await runWechatRemoteConversationTurn({ ...place, promptText, requestId }, followerOf(place))
  const { success, error, subText } = result
  const told = toWechat(result)
  message.subText = subText
  if (!success) followerOf(place)({ stage: 'error', error, subText })
  // of a stop that has changed nothing no final reply comes
  else if (!told.reply) followerOf(place)({ stage: 'done', replyText: '' })
  return { status: success ? 200 : 500, body: { ...told, requestId } }
}

/** The answer goes out before it is stored, but the conversation's next turn waits for that. */
function answerOnce(body: Fields, stored: Promise<WechatChatBinding | null>): Promise<WechatAnswer> {
  const { promise, resolve } = Promise.withResolvers<WechatAnswer>()
  const turn = turns.run(resolveWechatProxySessionKey(body), async () => {
    const place = await stored
    if (!place) return resolve(refuse(409, 'wechat remote context missing'))
    await runRemoteControlTurn(place, resolve)
  })
  turn.catch((error: unknown) => {
    assistantLogger.error(`${LOG} wechat run failed before response`, error)
    resolve(refuse(500, trimText(errorMessage(error), 600) || '微信远控执行失败'))
  })
  return promise
}

async function runRemoteControlTurn(place: WechatChatBinding, respond: (answer: WechatAnswer) => void): Promise<void> {
  const { chatId, uid, syncTime, promptText, contextSource } = place
  const requestId = buildRemoteConversationRequestId(chatId, uid)
  const tell = followerOf(place)
  assistantLogger.info(`${LOG} wechat run`, { chatId, requestId, length: promptText.length })
  tellStart(place)
  const result = await runWechatRemoteConversationTurn({ ...place, requestId }, tell)
  const { success, reply, error, subText } = result
  const ids = { requestId, chatId, uid, syncTime, contextSource }
  const told = toWechat(result)
  const texts = { reply: sanitizeWechatOutgoingText(told.reply), error: sanitizeWechatOutgoingText(told.error) }
  respond({ status: success ? 200 : 500, body: { ...told, ...texts, ...ids } })
  if (!success) return tell({ stage: 'error', error, subText })
  if (reply)
    await remoteContexts
      .saveRemoteRuntimeAssistantMessage(place, told.reply, place, subText)
      .catch((failure: unknown) => {
        assistantLogger.warn(`${LOG} the reply is not stored`, { chatId, error: errorMessage(failure) })
      })
  tell({ stage: 'done', replyText: reply, subText })
}

/** Only text can be shown there, so the small lines end it. A stop is told when there are any. */
function toWechat({ subText, ...result }: WechatRemoteTurnResult) {
  const { success, reply, stopped, error } = result
  const withLines = (text: string) => [text, subText].filter(Boolean).join('\n\n')
  if (!success) return { ...result, error: withLines(error) }
  return { ...result, reply: stopped && subText ? withLines(COPY.resultStopped) : withLines(reply) }
}

function tellStart(place: WechatChatBinding): void {
  const tell = followerOf(place)
  tell({ stage: 'start', promptText: trimText(place.promptText, 4000) })
  tell({ stage: 'progress', progress: { kind: 'heartbeat', message: '正在思考', phase: 'thinking' } })
}

const tokenOf = (body: Fields): string => trimText(body.contextToken ?? body.context_token, 500)

const refuse = (status: number, error: string): WechatAnswer => ({
  status,
  body: { success: false, reply: '', stopped: false, error },
})
