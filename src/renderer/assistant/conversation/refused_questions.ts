/** Questions that found no network: the chat keeps what they show, and this what is needed to send them again. */
import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import type { ChatViewMessage } from './conversation.ts'
import { normalizeSendPayload, type SendPayload } from './send_payload.ts'

export const keepRefusedQuestion = (id: string, payload: SendPayload): void =>
  unsentText('refused_question', id).keep(JSON.stringify(payload))

export const forgetRefusedQuestion = (id: string): void => unsentText('refused_question', id).keep('')

/** Gives those among the messages their way to be sent again. */
export const markRefusedQuestions = (messages: readonly ChatViewMessage[]): ChatViewMessage[] =>
  messages.map((message) => {
    const kept =
      message.role === 'user' && !message.retryPayload ? unsentText('refused_question', message.id).read() : ''
    if (!kept) return message
    const payload = normalizeSendPayload(parseIfJson(kept) ?? message.content)
    return { ...message, transientSendState: 'network-failed', retryPayload: payload }
  })
