/** Settles what the agent asks in a turn: by the program's rules, or through the user. */
import type { Event } from '@redizozeza-ai/sdk/v2/client'
import { buildNobodyThereMessage } from '../../../../../base/assistant/dialog_texts.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { buildWaitingPermissionActivity } from '../../../../../base/assistant/step_lines.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { fileStamp } from '../../skills/skill_files.ts'
import { readPermissionAsk } from '../asks/permission_ask.ts'
import { isRemotePermissionAutoAllowSource, resolvePermissionResponse } from '../asks/permission_policy.ts'
import {
  buildDefaultQuestionAnswers,
  buildPermissionRequestView,
  buildQuestionRequestView,
  replyQuestionRequest,
} from '../asks/runtime_permission.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { Turn } from './turn.ts'

type AskOf<T extends Event['type']> = Pick<Extract<Event, { type: T }>, 'type' | 'properties'>
export type AskEvent = AskOf<'permission.asked'> | AskOf<'question.asked'>

/**
 * Of the turn or of one of its sub-agents; each ask arrives once. The agent waits for the answer, however long; where
 * nobody can give one, the turn ends.
 */
export const handleAsk = (ask: AskEvent, turn: Turn, runtime: RuntimeRef): Promise<void> =>
  ask.type === 'permission.asked'
    ? handlePermissionAskedEvent(ask, turn, runtime)
    : handleQuestionAskedEvent(ask, turn, runtime)

async function handlePermissionAskedEvent(
  { properties: request }: AskOf<'permission.asked'>,
  turn: Turn,
  runtime: RuntimeRef,
): Promise<void> {
  const callId = request.tool?.callID
  turn.toolCalls.hold(callId, request.metadata.question)
  const permission = await readPermissionAsk(request, runtime)
  const ask = { id: request.id, sessionId: request.sessionID, callId, permission: permission.permission }
  const automatic = await resolvePermissionResponse(permission, turn, runtime)
  // Neither command nor file: they may hold passwords and the user's words.
  const details = { ...turn.ids, ...ask, reply: automatic?.reply }
  assistantLogger.info('[opencode-chat] permission asked', details)
  if (automatic?.reply === 'once') return turn.permissions.allow(runtime, ask)
  if (automatic) return turn.permissions.refuse(runtime, ask, automatic.message)
  const isUnwatched = turn.context.source === 'automation'
  const describe = () => buildPermissionRequestView(request, permission, turn, runtime)
  // The server has worked out the whole new file before it asks, and writes it over whatever stands there then.
  const readStamps = () => (permission.permission === 'edit' ? permission.paths.map(fileStamp).join('\n') : '')
  const stamps = readStamps()
  const hasChanged = async () => readStamps() !== stamps || (await describe()).detail !== view.detail
  if (!isUnwatched) await turn.pending?.asks.enter({ ...ask, hasChanged })
  const view = await describe()
  if (isUnwatched) {
    // The first line says what a command is for.
    const purpose = view.permission === 'bash' ? view.detail?.split('\n', 1)[0] : undefined
    return turn.stop(buildNobodyThereMessage('同意', purpose ?? view.message))
  }
  if (view.detail) turn.shownAsks.push(view.detail)
  turn.stream.emitToolActivity(buildWaitingPermissionActivity(view.skillName))
  turn.stream.emit('permissionRequest', view)
}

async function handleQuestionAskedEvent(
  { properties: request }: AskOf<'question.asked'>,
  turn: Turn,
  runtime: RuntimeRef,
): Promise<void> {
  const view = buildQuestionRequestView(request, turn.ids)
  const { questions } = view
  const ask = { id: request.id, sessionId: request.sessionID, questions }
  assistantLogger.info('[opencode-chat] question asked', { ...turn.ids, ...ask, questions: questions.length })
  if (isRemotePermissionAutoAllowSource(turn.context.source))
    return replyQuestionRequest(runtime, ask.id, 'reply', buildDefaultQuestionAnswers(questions))
  if (turn.context.source === 'automation') return turn.stop(buildNobodyThereMessage('回答', view.message))
  await turn.pending?.asks.enter(ask)
  turn.stream.emitToolActivity(COPY.waitingContinue)
  turn.stream.emit('questionRequest', view)
}
