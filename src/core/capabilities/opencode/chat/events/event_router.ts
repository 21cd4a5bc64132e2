/** Leads each event of the agent server to the turn that it belongs to. */
import type { Event } from '@redizozeza-ai/sdk/v2/client'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { serializeErrorForLog, trimText } from '../../common/text_utils.ts'
import { normalizeErrorMessage } from '../error_messages.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { answerOf } from '../server_calls.ts'
import { readStoredMessages } from '../session_views.ts'
import type { Turn } from '../turn/turn.ts'
import { type AskEvent, handleAsk } from '../turn/turn_asks.ts'
import type { TurnRegistry } from '../turn/turn_registry.ts'
import type { EventHandler } from './event_subscription.ts'

/**
 * Finds turns through the shared registry and holds no other state. A turn is reached by its own
 * session or by those in its `childSessionIds`, which is how a sub-agent's asks and tool calls
 * arrive at the turn that started it.
 */
export class EventRouter implements EventHandler {
  private readonly turns: TurnRegistry

  constructor(turns: TurnRegistry) {
    this.turns = turns
  }

  /**
   * Asks return a promise because finding their turn may need calls to the server. Other events
   * are handled before this returns, which keeps them in order.
   */
  handle(event: Event, runtime: RuntimeRef): Promise<void> | undefined {
    if (event.type === 'permission.asked' || event.type === 'question.asked') return this.routeAsk(event, runtime)
    if (event.type === 'session.created') {
      const { id, parentID = '' } = event.properties.info
      return void this.turns.bySession(parentID)?.childSessionIds.add(id)
    }
    const { sessionID, info, part } = fieldsOf(event.properties)
    const sessionId = trimText(sessionID ?? fieldsOf(info).sessionID ?? fieldsOf(part).sessionID, 120)
    const turn = this.turns.bySession(sessionId)
    // The registry also finds a turn by a sub-agent's session. Only events of the turn's own
    // session go to the pending request, so a sub-agent's text does not enter the reply; of a
    // sub-agent, just the tool parts are taken.
    if (turn?.sessionId === sessionId) turn.pending?.handle(event)
    else if (event.type === 'message.part.updated' && event.properties.part.type === 'tool')
      turn?.toolCalls.take(event.properties.part)
    return undefined
  }

  async catchUp(runtime: RuntimeRef): Promise<void> {
    const { client, cwd: directory } = runtime
    // Must finish before the asks are routed: it fills in the messages by which `routeAsk` tells a
    // current ask from a stale one.
    await logFailures(this.turns.all().map((turn) => catchUpTurn(turn, runtime)))
    const route = (asks: AskEvent[]) => logFailures(asks.map((ask) => this.routeAsk(ask, runtime)))
    await logFailures([
      answerOf(client.permission.list({ directory })).then((list) =>
        route(list.map((properties) => ({ type: 'permission.asked', properties }))),
      ),
      answerOf(client.question.list({ directory })).then((list) =>
        route(list.map((properties) => ({ type: 'question.asked', properties }))),
      ),
    ])
  }

  private async routeAsk(ask: AskEvent, runtime: RuntimeRef): Promise<void> {
    const { id, sessionID, tool } = ask.properties
    const turn = await this.findTurn(sessionID, runtime)
    const pending = turn?.pending
    if (!turn || !pending || pending.seenAskIds.has(id)) return
    // Applies to the turn's own session only, since a sub-agent's message ids are not among those
    // that the pending request owns.
    const isStale = sessionID === turn.sessionId && tool && !pending.messages.owns(tool.messageID)
    if (isStale) return
    // No await lies between the check and this line, so an ask that comes both as an event and
    // from the list is handled once.
    pending.seenAskIds.add(id)
    // Not awaited: the other turns' events go on. Unanswered, the agent would wait for ever.
    handleAsk(ask, turn, runtime).catch((error: unknown) => {
      assistantLogger.warn('[opencode-chat] an ask was not answered', serializeErrorForLog(error))
      if (!isGone(error)) pending.fail(normalizeErrorMessage(error))
    })
  }

  /** A sub-agent's session may be older than the turn, or its announcement lost. */
  private async findTurn(sessionID: string, runtime: RuntimeRef): Promise<Turn | undefined> {
    // Climbs the parents until a session is known or has no parent. If C asks, its parent is B,
    // and B's parent A is known, B and then C are added to A's turn, and the next lookup of either
    // needs no call.
    const known = this.turns.bySession(sessionID)
    if (known) return known
    const { parentID } = await answerOf(runtime.client.session.get({ sessionID, directory: runtime.cwd }))
    const turn = parentID ? await this.findTurn(parentID, runtime) : undefined
    turn?.childSessionIds.add(sessionID)
    return turn
  }
}

async function catchUpTurn({ pending, sessionId }: Turn, runtime: RuntimeRef): Promise<void> {
  if (!pending) return
  // Lists busy sessions only. Read first: after "idle" the messages must be whole.
  const statuses = await answerOf(runtime.client.session.status({ directory: runtime.cwd }))
  for (const message of await readStoredMessages(runtime, sessionId)) pending.messages.takeStored(message)
  // A session missing from the statuses is idle. Without an assistant message it may also be a
  // prompt that has not started yet, so the turn is left waiting.
  if (pending.messages.assistantMessageId && !statuses[sessionId]) pending.onStatus({ type: 'idle' })
}

/** One refusal takes the session's other open asks along. */
const isGone = (error: unknown): boolean => fieldsOf(error).status === 404

/**
 * Waits for each task and logs rejections instead of passing them on, so one turn's failure does
 * not stop the others from catching up.
 */
async function logFailures(tasks: Promise<unknown>[]): Promise<void> {
  for (const outcome of await Promise.allSettled(tasks))
    if (outcome.status === 'rejected')
      assistantLogger.warn('[opencode-chat] catching up failed', serializeErrorForLog(outcome.reason))
}
