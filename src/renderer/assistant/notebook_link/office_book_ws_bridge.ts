/** Takes the notebook's questions and stops in their order: one answer at a time, and one for each question. */
import { delay, KeyedQueue } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { MentraWsMessageType, type ReadWsMessage } from '../../../base/assistant/notebook_link.ts'
import type { LatestQuestion } from './latest_question.ts'
import type { reportMentraWsMessage } from './notebook_reports.ts'

export interface NotebookQuestion {
  readonly chatId: string
  /** Tells it from the chat's other questions; empty when the notebook has asked nothing there. */
  readonly signature: string
  readonly state: LatestQuestion['state']
}

export type OpenQuestion<Question extends NotebookQuestion> = Question & { readonly state: 'open' }

export interface NotebookAnswer {
  readonly ended: Promise<void>
  readonly stop: () => void
}

interface BridgePorts<Question extends NotebookQuestion> {
  /** What the notebook has asked last in the chat; undefined when it cannot be read. `known` is the one of the last look. */
  readonly resolve: (chatId: string, known?: string) => Promise<Question | undefined>
  /** Fulfilled when the chat is free for a turn. */
  readonly untilIdle: (chatId: string) => Promise<void>
  readonly answer: (question: OpenQuestion<Question>) => NotebookAnswer
  /** The list of chats has news from the cloud. */
  readonly refreshHistory: (reason: string) => void
  readonly report: typeof reportMentraWsMessage
}

/** WeChat answers its own questions, and the gateway announces those too. */
const WECHAT_GRACE_MS = 90_000
/** The chat may lag behind its announcement, or not load just then. */
const LOOK_AGAIN_MS = [1000, 3000]

const isOpen = <Question extends NotebookQuestion>(question?: Question): question is OpenQuestion<Question> =>
  question?.state === 'open'

export function createOfficeBookWsBridge<Question extends NotebookQuestion>(ports: BridgePorts<Question>) {
  const queue = new KeyedQueue()
  /** How often something was asked or stopped in a chat; what has been overtaken is not answered. */
  const versions = new Map<string, number>()
  const activeReplies = new Map<string, NotebookAnswer & { signature: string }>()
  /** The notebook's last question of each chat that was taken, or that somebody else has answered. */
  const knownQuestions = new Map<string, string>()
  const wechatUpdates = new Map<string, number>()

  function overtake(chatId: string): () => boolean {
    const version = (versions.get(chatId) ?? 0) + 1
    versions.set(chatId, version)
    return () => versions.get(chatId) === version
  }

  async function enqueueWsQuestionTask(chatId: string): Promise<void> {
    if (Date.now() - (wechatUpdates.get(chatId) ?? 0) < WECHAT_GRACE_MS) return
    const isLatest = overtake(chatId)
    const look = async () => {
      const found = await ports.resolve(chatId, knownQuestions.get(chatId))
      if (found && !isOpen(found) && isLatest()) knownQuestions.set(chatId, found.signature)
      return found
    }
    let question = await look()
    for (const waitMs of LOOK_AGAIN_MS) {
      if (isOpen(question)) break
      await delay(waitMs)
      if (isLatest()) question = await look()
    }
    if (!isLatest()) return
    if (!isOpen(question)) {
      ports.refreshHistory(question ? 'ws-question-already-answered' : 'ws-question-detail-pending')
      if (question?.state === 'answered') ports.report('Answer', chatId)
      return
    }
    const active = activeReplies.get(chatId)
    // The gateway may say it twice.
    if (active?.signature === question.signature) return
    ports.refreshHistory('ws-question-arrived')
    active?.stop()
    // before its turn, too: the chat may wait for somebody at the computer
    await ports.untilIdle(chatId)
    await queue.run('answers', async () => {
      await ports.untilIdle(chatId)
      // The answer that was stopped for this question has been stored since, with what it has changed.
      const newest = active && (await ports.resolve(chatId, knownQuestions.get(chatId)))
      if (!isLatest()) return
      knownQuestions.set(chatId, question.signature)
      const answer = ports.answer(isOpen(newest) ? newest : question)
      activeReplies.set(chatId, { ...answer, signature: question.signature })
      try {
        await answer.ended
      } finally {
        activeReplies.delete(chatId)
      }
    })
  }

  /** What still waits is dropped too. The answer itself reports how it has ended. */
  function stopIncoming(chatId: string): void {
    overtake(chatId)
    knownQuestions.delete(chatId)
    const active = activeReplies.get(chatId)
    if (active) active.stop()
    else ports.report('Stop', chatId)
  }

  const handleWsIncomingMessage = ({ type, chatId }: ReadWsMessage): void => {
    if (!chatId) return
    if (type === MentraWsMessageType.Stop) stopIncoming(chatId)
    if (type !== MentraWsMessageType.Question) return
    enqueueWsQuestionTask(chatId).catch((error: unknown) => {
      shell.logger.warn(`[mentra] ws question task failed chatId=${chatId} ${errorMessage(error)}`)
    })
  }

  /** For the WeChat flow, when it has announced a user's message of this chat. */
  const markRecentWechatRemoteChatUpdated = (chatId: string): void => void wechatUpdates.set(chatId, Date.now())

  return { handleWsIncomingMessage, markRecentWechatRemoteChatUpdated }
}
