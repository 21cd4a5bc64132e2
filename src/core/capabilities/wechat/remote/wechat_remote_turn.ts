/** A question from WeChat as an ordinary turn of the assistant, with the few words that need no model. */
import type { WechatRemoteStage } from '../../../../base/assistant/remote_control.ts'
import { type ChatStreamEvent, TURN_STOPPED_MESSAGE } from '../../../../base/assistant/chat_stream.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { bootstrap, runOpencodeAgent } from '../../opencode/chat/opencode_chat_service.ts'
import { onAssistantStop } from '../../opencode/assistant_stop.ts'
import { assistantLogger } from '../../opencode/common/assistant_logger.ts'
import { trimText } from '../../opencode/common/text_utils.ts'
import { resolveMentraRemoteConversationContext } from './remote_conversation_context.ts'

export interface WechatRemoteTurnRequest {
  readonly chatId: string
  readonly requestId: string
  readonly uid: string
  /** Whole: a long question also goes along as a file. */
  readonly promptText: string
  readonly modelCode: string
  readonly attachments: readonly object[]
}

export interface WechatRemoteTurnResult {
  /** True for a turn that the user has stopped, too. */
  readonly success: boolean
  readonly reply: string
  readonly stopped: boolean
  readonly error: string
  /** The small lines: what was changed, what was not, and what nobody knows. */
  readonly subText: string
  readonly sessionId: string
}

export const WECHAT_REMOTE_LOGGED_OUT_REPLY = '当前电脑端账号已退出登录，请在墨笺笔记 PC 端重新登录后再使用微信助手。'

const WECHAT_REMOTE_GREETING_INTRO_REPLY = [
  '你好，我是溪溪，你的专属办公助手 ✨',
  '已连接你的墨屏本 📓  ',
  '',
  '接下来，这些我来帮你处理好：',
  '',
  '🧾 会议整理｜提炼重点与结论',
  '📌 事项跟进｜待办 & 进展提醒',
  '📅 日程管理｜创建、修改和查看安排',
  '🔍 笔记检索｜快速找到关键信息',
  '⏰ 定时汇总｜按节奏主动推送',
  '',
  '试试这样用我👇',
  '👉 明天上午加一个客户拜访',
  '👉 把明天下午3点的会议改到4点',
  '👉 最近一次的笔记主要记录了什么？',
  '',
  '剩下的，交给我就好 😊',
  '需要调整，随时告诉我',
].join('\n')

const WECHAT_REMOTE_GREETING_TRIGGER_RE =
  /^(?:(?:你好|您好|嗨|嘿|哈喽|哈啰|早安|早上好|早|午安|晚上好|晚安|在吗|在么|在不在|在哪|在不|在线吗)[呀哈]*)+$/
const WECHAT_REMOTE_GREETING_SEPARATOR_RE = /[\s,.!?:;~`'"[\]()<>？！，。：、；～“”‘’·…（）【】《》]+/g

const CONSTRAINTS = [
  '这是微信远控入口，但本轮必须复用普通 Mentra PC 助手的执行语义。',
  '只输出最终给微信用户看的结果；不要输出调试日志、接口名、工具名、内部路径或执行过程。',
  '如果需要查询、创建或更新真实笔记/日程/任务，必须通过可用的 Strivo 工具或技能完成并验证后再给成功结论。',
  '如果操作没有真实完成或无法验证，请明确说明未完成，并提示用户重试或打开应用确认。',
]

/** The agent's sessions by chat, so that it remembers what was said there. */
const wechatRemoteSessionByChatId = new Map<string, string>()
onAssistantStop(async () => wechatRemoteSessionByChatId.clear())

/** Empty unless the text is nothing but a greeting. */
export function resolveWechatRemoteGreetingIntroReply(value: string): string {
  const words = trimText(value, 200).replace(WECHAT_REMOTE_GREETING_SEPARATOR_RE, '')
  return WECHAT_REMOTE_GREETING_TRIGGER_RE.test(words) ? WECHAT_REMOTE_GREETING_INTRO_REPLY : ''
}

/** The model that answers when nobody has chosen one. */
export async function resolveWechatRemoteControlModelCode(): Promise<string> {
  const { selectedModel } = await bootstrap.buildRuntimeConfig({ deferBuiltinProxy: true })
  return selectedModel
}

/** Never fails. */
export async function runWechatRemoteConversationTurn(
  { chatId, requestId, uid, promptText, modelCode, attachments }: WechatRemoteTurnRequest,
  onUpdate: (update: WechatRemoteStage) => void,
): Promise<WechatRemoteTurnResult> {
  const knownSession = wechatRemoteSessionByChatId.get(chatId) ?? ''
  const greeting = attachments.length ? '' : resolveWechatRemoteGreetingIntroReply(promptText)
  if (greeting)
    return { success: true, reply: greeting, stopped: false, error: '', subText: '', sessionId: knownSession }
  const context = await resolveMentraRemoteConversationContext(promptText, { hasProfile: true }).catch(
    (error: unknown) => {
      assistantLogger.warn('[opencode-chat][remote-control] no remote context', errorMessage(error))
      return ''
    },
  )
  const payload = {
    userMessage: promptText,
    requestId,
    chatId,
    uid,
    attachments,
    conversationContext: [...CONSTRAINTS, context].filter(Boolean).join('\n\n'),
    ...(knownSession && { sessionId: knownSession }),
    ...(modelCode && { selectedModel: modelCode }),
  }
  const emit = (event: ChatStreamEvent) => {
    const update = toStage(event)
    if (update) onUpdate(update)
  }
  const result = await runOpencodeAgent(payload, { emit }, { source: 'wechat-remote' })
  const { ok, reply = '', error, subText = '', sessionId = '' } = result
  if (sessionId) wechatRemoteSessionByChatId.set(chatId, sessionId)
  const stopped = !ok && error === TURN_STOPPED_MESSAGE
  return {
    success: ok || stopped,
    reply: ok ? trimText(reply, 60_000) : '',
    stopped,
    // An answer that broke off is sent as far as it came.
    error: ok || stopped ? '' : [reply, trimText(error, 600) || '微信远控执行失败'].filter(Boolean).join('\n\n'),
    subText,
    sessionId,
  }
}

/** What the pages show of a turn that runs for WeChat. It asks nobody anything. */
function toStage({ event, data }: ChatStreamEvent): WechatRemoteStage | undefined {
  if (event === 'delta') {
    const { delta, replaceContent } = data
    return { stage: 'delta', delta, ...(replaceContent && { replaceContent }) }
  }
  if (event === 'toolActivity') return { stage: 'activity', ...data }
  return event === 'progress' && data.message ? { stage: 'progress', progress: data } : undefined
}
