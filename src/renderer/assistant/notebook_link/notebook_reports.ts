/** What the notebook is told of the conversations on this computer, and which questions were asked on it. */
import { MentraWsMessageType } from '../../../base/assistant/notebook_link.ts'
import { mentraWs } from './mentra_ws.ts'

const MAX_SIGNATURES = 2000
const handledSignatures = new Set<string>()

/** The same for a question as it was asked and as the cloud gives it back. Empty when nothing tells it from others. */
export function buildLatestUserSignature(chatId: string, question: { sid?: string; content: string }): string {
  const content = question.content.trim()
  if (!chatId || !(question.sid || content)) return ''
  return [chatId, ...(question.sid ? [question.sid] : [content.slice(0, 240), content.length])].join('::')
}

export function rememberWsHandledQuestionSignature(signature: string): void {
  if (signature) handledSignatures.add(signature)
  const [oldest = ''] = handledSignatures
  if (handledSignatures.size > MAX_SIGNATURES) handledSignatures.delete(oldest)
}

export const hasWsHandledQuestionSignature = (signature: string): boolean => handledSignatures.has(signature)

/** Whether the message went out or will. */
export function reportMentraWsMessage(type: 'Question' | 'Answer' | 'Stop', chatId: string): boolean {
  if (!chatId) return false
  const data = { chatId }
  const isSent = mentraWs.send({ code: '0', type: MentraWsMessageType[type], data, status: '2', message: '' })
  if (!isSent) shell.logger.warn('[mentra] ws send failed', { type, chatId, wsStatus: mentraWs.getStatus() })
  return isSent
}
