import { errorMessage } from '../../../base/error_message.ts'
import { isPageBuilt } from '../../shared/built_pages.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { createId } from '../history_store/loose_values.ts'
import { requestCore } from '../opencode_bridge/opencode_bridge.ts'
import type { ChatViewMessage, Conversation } from './conversation.ts'
import { runAssistantReply } from './reply_runner.ts'
import { trackUsage } from './usage.ts'

export interface Send {
  readonly conversation: Conversation
  readonly isShown: () => boolean
  /** The question is on screen, so the composer may let go of it. */
  readonly onAccepted?: () => void
}

const REMINDER_EVERY_TURNS = 10
const MODEL_SETUP_HINT = '当前尚未配置默认模型，请先在设置中完成模型与 API 配置后再开始对话。'

/** Whether the turn has started; it then runs on by itself. */
export async function handleSend(text: string, { conversation, isShown, onAccepted }: Send): Promise<boolean> {
  const content = text.trim()
  if (!content || conversation.pendingSend || conversation.reply) return false
  const message = () => ({ id: createId(), uid: crypto.randomUUID(), createTime: Date.now(), isOwn: true }) as const
  const append = (added: ChatViewMessage) => (conversation.messages = [...conversation.messages, added])
  if (!navigator.onLine) {
    append({ ...message(), role: 'user', content, transientSendState: 'network-failed' })
    onAccepted?.()
    DoneMessage.error('网路异常请重试')
    return false
  }

  conversation.pendingSend = true
  const model = await readReadyModel()
  conversation.pendingSend = false
  conversation.messages = conversation.messages.filter((one) => one.transientSendState !== 'model-missing')
  if (!model) {
    const hint = { content: MODEL_SETUP_HINT, subText: '模型未配置', transientSendState: 'model-missing' } as const
    append({ ...message(), role: 'assistant', ...hint })
    openSettings('model')
    return false
  }

  onAccepted?.()
  runAssistantReply({ conversation, isShown, question: { ...message(), role: 'user', content, model } }).catch(
    (error: unknown) => shell.logger.error('[mentra] the reply failed', errorMessage(error)),
  )
  trackUsage('tessary_message_send', { llm_model: model })
  if (conversation.messages.filter(({ role }) => role === 'user').length % REMINDER_EVERY_TURNS === 0)
    DoneMessage.warning('当前会话上下文已较长，继续问答可能消耗更多积分。建议新建会话以降低成本。')
  return true
}

/** The failed question stays in its place until its new send is accepted. */
export async function retryNetworkFailedMessage(failed: ChatViewMessage, send: Send): Promise<void> {
  const { conversation } = send
  const onAccepted = () => (conversation.messages = conversation.messages.filter(({ id }) => id !== failed.id))
  if (navigator.onLine) await handleSend(failed.content, { ...send, onAccepted })
  else DoneMessage.error('网络异常请重试')
}

export function openSettings(initialTab: string): void {
  if (isPageBuilt('mentra-settings')) shell.send('new_window', { name: 'mentraSettings', initialTab })
}

/** The short code of the model that will answer; empty when none is set up. */
async function readReadyModel(): Promise<string> {
  try {
    const { model, provider } = await requestCore('GET /config')
    const isReady = !model.includes('/') || Object.keys(provider).length > 0
    return isReady ? model.slice(model.indexOf('/') + 1) : ''
  } catch (error) {
    shell.logger.warn(`[mentra] cannot read the model: ${errorMessage(error)}`)
    return ''
  }
}
