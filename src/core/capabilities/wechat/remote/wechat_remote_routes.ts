/** Answers what the WeChat bridge posts to the core. */
import type { WechatRemoteStage } from '../../../../base/assistant/remote_control.ts'
import { KeyedQueue } from '../../../../base/async.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import type { WechatAnswer } from '../../opencode/chat/builtin/builtin_runtime_proxy.ts'
import { assistantLogger } from '../../opencode/common/assistant_logger.ts'
import { sanitizeWechatOutgoingText, trimText } from '../../opencode/common/text_utils.ts'
import { remoteContexts } from './remote_runtime_context_store.ts'
import {
  type WechatChatBinding,
  rememberIncomingMessage,
  resolveWechatProxySessionKey,
  senderOf,
} from './wechat_incoming_contexts.ts'
import { notifyWechatRemoteChatStream } from './wechat_remote_chat_events.ts'
import {
  WECHAT_REMOTE_LOGGED_OUT_REPLY,
  buildRemoteConversationRequestId,
  runWechatRemoteConversationTurn,
} from './wechat_remote_turn.ts'

type Fields = Readonly<Record<string, unknown>>

const LOG = '[opencode-chat][remote-control]'

/** A conversation's turns run one after the other. */
const turns = new KeyedQueue()

export async function answerWechatBridge(path: string, body: Fields): Promise<WechatAnswer> {
  const binding = remoteContexts.getBuiltinRuntimeRemoteContext()
  if (!binding) return refuse(409, 'wechat remote context missing')
  const sender = senderOf(body)
  // Nothing of it is kept: else the next message to the bound user would go out in a stranger's context.
  if (!sender || sender !== binding.remoteUserId) {
    assistantLogger.warn(`${LOG} refused a message that is not the bound user's`)
    return refuse(403, 'wechat sender is not bound')
  }
  if (path !== '/remote-control/wechat/run') return refuse(404, 'Not found')
  if (!(await remoteContexts.isWechatRemoteUserSessionActive()))
    return { status: 200, body: { success: true, reply: WECHAT_REMOTE_LOGGED_OUT_REPLY, stopped: false, error: '' } }
  return runRemoteControl(body)
}

async function runRemoteControl(body: Fields): Promise<WechatAnswer> {
  const message = rememberIncomingMessage(body)
  if (!message) return refuse(409, 'wechat remote context missing')
  // The bridge may ask again when its connection was lost.
  const answer = (message.answer ??= answerOnce(body, message.binding)) as Promise<WechatAnswer>
  const given = await answer
  // A turn that has failed may be tried again; its question stands already.
  if (given.status !== 200) message.answer = undefined
  return given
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
  const { chatId, uid, syncTime, promptText } = place
  const requestId = buildRemoteConversationRequestId(chatId, uid)
  const tell = (stage: WechatRemoteStage) => notifyWechatRemoteChatStream({ ...stage, chatId, requestId, uid })
  assistantLogger.info(`${LOG} wechat run`, { chatId, requestId, length: promptText.length })
  tell({ stage: 'start', promptText: trimText(promptText, 4000) })
  const result = await runWechatRemoteConversationTurn({ ...place, requestId }, tell)
  const { success, reply, stopped, error, sessionId } = result
  const ids = { sessionId, requestId, chatId, uid, syncTime, contextSource: 'direct-runtime' }
  respond({
    status: success ? 200 : 500,
    body: { success, reply: sanitizeWechatOutgoingText(reply), stopped, error, ...ids },
  })
  if (!success) return tell({ stage: 'error', error })
  if (reply)
    await remoteContexts.saveRemoteRuntimeAssistantMessage(place, reply, place).catch((failure: unknown) => {
      assistantLogger.warn(`${LOG} the reply is not stored`, { chatId, error: errorMessage(failure) })
    })
  tell({ stage: 'done', replyText: reply })
}

const refuse = (status: number, error: string): WechatAnswer => ({
  status,
  body: { success: false, reply: '', stopped: false, error },
})
