/** The agent may ask the same again, in the words it has just been answered. */
import type { QuestionRequest } from '../../../base/assistant/chat_stream.ts'

export type QuestionAnswer =
  | { readonly reply: 'reject' }
  | { readonly reply: 'allow_once'; readonly answers: readonly (readonly string[])[] }

const REMEMBERED_MS = 30_000

const answered = new Map<string, { readonly expiresAt: number; readonly answer: QuestionAnswer }>()

export function recallAnswer(request: QuestionRequest): QuestionAnswer | undefined {
  const key = buildQuestionAnswerKey(request)
  const { expiresAt = 0, answer } = answered.get(key) ?? {}
  if (Date.now() < expiresAt) return answer
  answered.delete(key)
  return undefined
}

export function rememberAnswer(request: QuestionRequest, answer: QuestionAnswer): void {
  answered.set(buildQuestionAnswerKey(request), { expiresAt: Date.now() + REMEMBERED_MS, answer })
}

/** Without the question's own id, which is new each time. */
const buildQuestionAnswerKey = ({ requestId, sessionId, title, message, questions }: QuestionRequest): string =>
  JSON.stringify([requestId, sessionId, title, message, questions])
