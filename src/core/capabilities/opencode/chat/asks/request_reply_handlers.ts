/** Takes the user's answers to what the agent asks. */
import type {
  PermissionReply,
  PermissionReplyResult,
  QuestionReply,
  QuestionReplyResult,
} from '../../../../../base/assistant/ask_replies.ts'
import { OWN_PERMISSIONS } from '../../../../../base/assistant/own_permissions.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { serializeErrorForLog, trimText } from '../../common/text_utils.ts'
import { refreshLocalMemorySystemPromptSnapshot } from '../../memory/local_memory_system_prompt.ts'
import { setMemoryConfig } from '../../settings/settings_changes.ts'
import { normalizeErrorMessage } from '../error_messages.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { ServerRefusal } from '../server_calls.ts'
import type { TurnRegistry } from '../turn/turn_registry.ts'
import type { OpenAsk } from './ask_queue.ts'
import type { PermissionReplies } from './permission_replies.ts'
import { buildDefaultQuestionAnswers, replyQuestionRequest } from './runtime_permission.ts'

/** For the user and the agent. */
const CHANGED = '等待确认时，用到的文件有了变化，所以没有执行。可以重新申请，届时会显示现在的内容。'

type Unchecked<T> = { readonly [K in keyof T]?: unknown }

interface Delivery<Response> {
  readonly id: string
  readonly requestId: unknown
  readonly isQuestion: boolean
  readonly response: Response
  readonly send: (runtime: RuntimeRef, ask: OpenAsk, permissions: PermissionReplies) => Promise<void>
}

export function createRequestReplyHandlers(turns: TurnRegistry) {
  /** An ask belongs to one prompt and ends with it, so a late answer reaches no other turn. */
  async function deliver<Response extends string>({ id, isQuestion, response, send, ...delivery }: Delivery<Response>) {
    const gone = { success: false, error: `${isQuestion ? '询问' : '权限'}申请不存在或已结束` } as const
    const turn = turns.all().find(({ pending }) => pending?.asks.current?.id === id)
    const asks = turn?.pending?.asks
    const requestId = trimText(delivery.requestId, 120) || turn?.ids.requestId
    if (!asks?.current || !turn?.runtime || requestId !== turn.ids.requestId) return gone
    const ask = asks.current
    if (isQuestion !== (ask.questions !== undefined)) return gone
    let isOutdated: boolean | undefined
    try {
      isOutdated = response !== 'reject' && (await ask.hasChanged?.())
      if (isOutdated) await turn.permissions.refuse(turn.runtime, ask, CHANGED)
      else await send(turn.runtime, ask, turn.permissions)
    } catch (error) {
      assistantLogger.warn(`[opencode-chat] 用户${isQuestion ? '询问' : '权限'}回复失败`, {
        ...turn.ids,
        id,
        response,
        error: serializeErrorForLog(error),
      })
      // Without `response` the page gives up, else the same answer can be given again.
      if (!(error instanceof ServerRefusal && error.status === 404))
        return { success: false, response, error: normalizeErrorMessage(error) } as const
      asks.leave(ask)
      return gone
    }
    asks.leave(ask)
    assistantLogger.info('[opencode-chat] the user has answered', { ...turn.ids, id, response })
    return isOutdated ? ({ success: false, error: CHANGED } as const) : ({ success: true, response } as const)
  }

  return {
    replyOpencodePermissionRequest: async (input: Unchecked<PermissionReply>): Promise<PermissionReplyResult> => {
      const id = trimText(input.permissionRequestId, 120)
      if (!id) return { success: false, error: '缺少 permissionRequestId' }
      const message = trimText(input.message, 300)
      const response = mapPermissionReplyInput(input.reply)
      // For the server "always" would hold in all chats.
      const send = async (runtime: RuntimeRef, ask: OpenAsk, permissions: PermissionReplies) => {
        if (response === 'reject') return permissions.refuse(runtime, ask, message)
        if (ask.permission === OWN_PERMISSIONS.memory) await switchMemoryOn()
        return permissions.allow(runtime, ask)
      }
      const result = await deliver({ id, requestId: input.requestId, isQuestion: false, response, send })
      return { ...result, permissionRequestId: id }
    },

    replyOpencodeQuestionRequest: async (input: Unchecked<QuestionReply>): Promise<QuestionReplyResult> => {
      const id = trimText(input.questionRequestId, 120)
      if (!id) return { success: false, error: '缺少 questionRequestId' }
      const response = mapQuestionReplyInput(input.reply)
      const send = (runtime: RuntimeRef, { questions = [] }: OpenAsk) =>
        replyQuestionRequest(
          runtime,
          id,
          response,
          readAnswers(input.answers) ?? buildDefaultQuestionAnswers(questions),
        )
      const result = await deliver({ id, requestId: input.requestId, isQuestion: true, response, send })
      return { ...result, questionRequestId: id }
    },
  }
}

/** Before the tool that has asked goes on. */
async function switchMemoryOn(): Promise<void> {
  await setMemoryConfig({ enabled: true })
  await refreshLocalMemorySystemPromptSnapshot()
}

function mapPermissionReplyInput(reply: unknown): 'always' | 'once' | 'reject' {
  const word = trimText(reply, 40)
  if (word === 'always' || word === 'allow_always') return 'always'
  return word === 'once' || word === 'allow_once' ? 'once' : 'reject'
}

const mapQuestionReplyInput = (reply: unknown): 'reply' | 'reject' =>
  ['reply', 'allow', 'allow_once'].includes(trimText(reply, 40)) ? 'reply' : 'reject'

/** One list of labels for each question. */
function readAnswers(answers: unknown): string[][] | undefined {
  if (!Array.isArray(answers) || !answers.length) return undefined
  return answers.map((labels) =>
    Array.isArray(labels) ? labels.map((label) => trimText(label, 200)).filter(Boolean) : [],
  )
}
