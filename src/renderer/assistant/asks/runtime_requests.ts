/** Puts what the agent asks to the user, and brings his answer to the core. */
import type { PermissionReplyResult, QuestionReplyResult } from '../../../base/assistant/ask_replies.ts'
import type { PermissionRequest, QuestionRequest } from '../../../base/assistant/chat_stream.ts'
import { buildPermissionDialogMessage } from '../../../base/assistant/dialog_texts.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { OWN_PERMISSIONS } from '../../../base/assistant/own_permissions.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { extractBridgeErrorMessage } from '../opencode_bridge/bridge_error.ts'
import { sendPermissionReply, sendQuestionReply } from '../opencode_bridge/opencode_bridge.ts'
import AskDialog from './ask_dialog.vue'
import { openDialog } from './open_dialog.ts'
import { type QuestionAnswer, recallAnswer, rememberAnswer } from './question_answers.ts'
import OpencodeRuntimeQuestionDialog from './runtime_question_dialog.vue'

const GENERAL_BUTTONS = { confirmText: COPY.allowOnceButton, cancelText: COPY.rejectButton }
const OWN_BUTTONS: Readonly<Record<string, object>> = {
  [OWN_PERMISSIONS.delete]: { confirmText: '删除', cancelText: '不删除', isDanger: true },
  [OWN_PERMISSIONS.upload]: { confirmText: '上传', cancelText: '不上传' },
  [OWN_PERMISSIONS.memory]: { confirmText: '开启并记住', cancelText: '不开启' },
}

interface AskOptions {
  /** Takes the dialog away, since its chat has left the screen. Nothing is answered then. */
  readonly signal: AbortSignal
  /** The user has decided; the answer is on its way. */
  readonly onAnswered: () => void
}

/** Whether the request is settled. When the answer has not reached the agent, it can be given again. */
export async function handleRuntimePermissionRequest(
  request: PermissionRequest,
  { signal, onAnswered }: AskOptions,
): Promise<boolean> {
  const { permissionRequestId, requestId, sessionId } = request
  const { title, permission, skillName: name = permission } = request
  const ownButtons = OWN_BUTTONS[permission]
  const message = ownButtons ? request.message : buildPermissionDialogMessage(request.message, name)
  // The message leaves out a long name, and of a skill that is all there is.
  const detail = request.detail ?? (ownButtons || message.includes(name) ? undefined : name)
  const props = { title, message, detail, ...(ownButtons ?? GENERAL_BUTTONS) }
  const isAllowed = await openDialog<boolean>(AskDialog, props, signal)
  if (isAllowed === undefined) return false
  onAnswered()
  const reply = isAllowed ? 'allow_once' : 'reject'
  return deliver(sendPermissionReply({ permissionRequestId, requestId, sessionId, reply }), COPY.permissionReplyFailed)
}

export async function handleRuntimeQuestionRequest(
  request: QuestionRequest,
  { signal, onAnswered }: AskOptions,
): Promise<boolean> {
  const { questionRequestId, requestId, sessionId } = request
  const answer =
    recallAnswer(request) ?? (await openDialog<QuestionAnswer>(OpencodeRuntimeQuestionDialog, { request }, signal))
  if (!answer) return false
  onAnswered()
  const reply = sendQuestionReply({ questionRequestId, requestId, sessionId, ...answer })
  const isSettled = await deliver(reply, COPY.questionReplyFailed)
  if (isSettled) rememberAnswer(request, answer)
  return isSettled
}

async function deliver(
  reply: Promise<PermissionReplyResult | QuestionReplyResult>,
  fallback: string,
): Promise<boolean> {
  try {
    const result = await reply
    shell.logger.info('[mentra] runtime ask replied', JSON.stringify(result))
    if (result.success) return true
    DoneMessage.error(result.error || fallback)
    return result.response === undefined
  } catch (error) {
    DoneMessage.error(extractBridgeErrorMessage(error) || fallback)
    return false
  }
}
