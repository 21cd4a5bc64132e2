/** Sends one prompt of a turn and waits until the agent has left the session, whatever the outcome. */
import { setTimeout as sleep } from 'node:timers/promises'
import type { FilePartInput, TextPartInput } from '@redizozeza-ai/sdk/v2/client'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { isMentraVidiFeatureEnabled } from '../../common/assistant_switch.ts'
import { serializeErrorForLog } from '../../common/text_utils.ts'
import { FEATURE_OFF_MESSAGE, normalizeErrorMessage } from '../error_messages.ts'
import { CUT_OFF_MARK, GO_ON_PROMPT } from '../reply/cut_off.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { ServerRefusal, answerOf } from '../server_calls.ts'
import { readStoredMessages } from '../session_views.ts'
import { PendingRequest, type PromptOptions } from './pending_request.ts'
import { type PendingResult, choosePendingResult, finishNote } from './reply_choice.ts'
import type { Turn } from './turn.ts'

const ABORT_REPEAT_MS = 100
/** How long an ended turn waits for a server that does not answer its abort. */
const ABORT_WAIT_MS = 3000

/** By session. A prompt sent before the abort is through would queue behind the old one, or be hit by the abort. */
const openAborts = new Map<string, Promise<void>>()

export interface AgentPromptPayload {
  readonly parts: (TextPartInput | FilePartInput)[]
  readonly system?: string
  readonly model?: { providerID: string; modelID: string }
}

/** A failure in the middle of an answer, with what had been written by then. */
export class BrokenAnswer extends Error {
  /** Private, so that it gets into no log. */
  readonly #written: string

  constructor(written: string, cause: unknown) {
    super(normalizeErrorMessage(cause), { cause })
    this.#written = written
  }

  get written(): string {
    return this.#written
  }
}

/** Fails with the stop's text when the turn is stopped, and with the model's failure. */
export async function runPrompt(
  turn: Turn,
  runtime: RuntimeRef,
  prompt: AgentPromptPayload,
  options: PromptOptions = {},
): Promise<PendingResult> {
  const earlier = openAborts.get(turn.sessionId)
  if (earlier) await turn.unlessStopped(earlier)
  if (!isMentraVidiFeatureEnabled()) turn.stop(FEATURE_OFF_MESSAGE)
  const pending = new PendingRequest(turn, options)
  turn.beginPrompt(pending)
  const session = { sessionID: turn.sessionId, directory: runtime.cwd }
  let isOut = false
  let returned = Promise.resolve()
  const wait = <T>(work: Promise<T>) => turn.unlessStopped(Promise.race([pending.failure, work]))

  async function send(asked: AgentPromptPayload): Promise<void> {
    const call = answerOf(runtime.client.session.prompt({ ...session, ...asked }))
    isOut = true
    returned = Promise.allSettled([call]).then(() => void (isOut = false))
    const answer = await wait(call).catch(async (error: unknown) => {
      // The reason for a status 500, such as an unknown model, comes only as an event.
      if (error instanceof ServerRefusal && error.status === 500) await wait(pending.waitForLastEvent())
      throw error
    })
    if (!(await wait(pending.waitForLastEvent())))
      for (const message of await wait(readStoredMessages(runtime, turn.sessionId)))
        pending.messages.takeStored(message)
    pending.messages.takeAnswer(answer)
    if (answer.info.error && !pending.messages.isAnswered) throw new Error(normalizeErrorMessage(answer.info.error))
    turn.signal.throwIfAborted()
  }

  /** Whether the answer now has its end. What has been written stays, whatever happens. */
  async function goOn(): Promise<boolean> {
    assistantLogger.info('[opencode-chat] the answer was cut off, going on', turn.ids)
    pending.renew()
    try {
      await send({ ...prompt, parts: [{ type: 'text', text: GO_ON_PROMPT }] })
      return !pending.messages.isCutOff
    } catch (error) {
      turn.signal.throwIfAborted()
      assistantLogger.warn('[opencode-chat] the answer stays cut off', serializeErrorForLog(error))
      pending.renew()
      return false
    }
  }

  try {
    await send(prompt).catch((error: unknown) => {
      const written = turn.signal.aborted ? '' : pending.messages.writtenText
      throw written ? new BrokenAnswer(finishNote(turn, pending, written), error) : error
    })
    const isWhole = !pending.messages.isCutOff || (await goOn())
    const result = await wait(choosePendingResult(turn, runtime, pending, nameOf(prompt)))
    return isWhole || result.kind !== 'reply' ? result : { ...result, text: result.text + CUT_OFF_MARK }
  } finally {
    turn.endPrompt()
    pending.dispose()
    if (isOut) {
      const abort = abortUntilReturned(runtime, session, () => isOut, returned)
      openAborts.set(session.sessionID, abort)
      const aborted = abort.then(() => openAborts.delete(session.sessionID))
      await Promise.race([aborted, sleep(ABORT_WAIT_MS, undefined, { ref: false })])
    }
  }
}

const nameOf = ({ model }: AgentPromptPayload): string | undefined => model && `${model.providerID}/${model.modelID}`

/** An abort that reaches the server before the prompt has begun does nothing, so it is repeated. */
async function abortUntilReturned(
  { client }: RuntimeRef,
  session: { sessionID: string; directory: string },
  isOut: () => boolean,
  returned: Promise<void>,
): Promise<void> {
  try {
    while (isOut()) {
      await answerOf(client.session.abort(session))
      await Promise.race([returned, sleep(ABORT_REPEAT_MS)])
    }
  } catch (error) {
    assistantLogger.warn('[opencode-chat] session not aborted', { ...session, error: serializeErrorForLog(error) })
  }
}
