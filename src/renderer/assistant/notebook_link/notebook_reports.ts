/** What the notebook is told of the conversations on this computer. */
import { MentraWsMessageType } from '../../../base/assistant/notebook_link.ts'
import { mentraWs } from './mentra_ws.ts'

/** Whether the message went out or will. */
export function reportMentraWsMessage(type: 'Question' | 'Answer' | 'Stop', chatId: string): boolean {
  if (!chatId) return false
  const data = { chatId }
  const isSent = mentraWs.send({ code: '0', type: MentraWsMessageType[type], data, status: '2', message: '' })
  if (!isSent) shell.logger.warn('[mentra] ws send failed', { type, chatId, wsStatus: mentraWs.getStatus() })
  return isSent
}
