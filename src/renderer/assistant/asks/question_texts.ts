import type { QuestionRequest } from '../../../base/assistant/chat_stream.ts'
import { buildQuestionDialogMessage } from '../../../base/assistant/dialog_texts.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'

type Request = Pick<QuestionRequest, 'title' | 'message' | 'questions'>

const COSTLY_READ = '高成本读取'
const STOP_WORDS = /停止|取消|拒绝|不继续|终止|放弃/

/** What the dialog asks: the request's questions, or its message as the only one. */
export function normalizeDialogQuestions({ questions, message }: Request): QuestionRequest['questions'] {
  if (questions.length) return questions
  return [{ header: '', question: message || COPY.questionMessageFallback, options: [], multiple: false, custom: true }]
}

export const questionDialogTitle = ({ title, questions }: Request): string =>
  questions[0]?.header === COSTLY_READ ? '读取大量笔记？' : title || COPY.questionTitleFallback

/** A single question with choices stands for itself. */
export function questionDialogSummary({ message, questions }: Request): string {
  if (message && questions.length > 1) return message
  return questions.some(({ options }) => options.length)
    ? ''
    : buildQuestionDialogMessage(message || COPY.questionMessageFallback, questions)
}

/** A choice that ends the work. It refuses the question instead of answering it. */
export const isStopChoice = (labels: readonly string[]): boolean => labels.some((label) => STOP_WORDS.test(label))
