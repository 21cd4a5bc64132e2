import type { Turn } from './turn.ts'

const STOP_TTL_MS = 600_000

interface Stop {
  readonly since: number
  readonly abort: AbortController
}

/** The turns that have not settled, and the stops that arrived before their turn. */
export class TurnRegistry {
  private readonly turns = new Set<Turn>()
  /** By request id. A stop that came too late leaves one too, so they expire. */
  private readonly stops = new Map<string, Stop>()

  all(): Turn[] {
    return [...this.turns]
  }

  add(turn: Turn): void {
    this.turns.add(turn)
  }

  remove(turn: Turn): void {
    this.turns.delete(turn)
  }

  /** The turn that works in this session, itself or through a sub-agent. One that is stopping does not count. */
  bySession(sessionId: string): Turn | undefined {
    if (!sessionId) return undefined
    for (const turn of this.turns)
      if (!turn.signal.aborted && (turn.sessionId === sessionId || turn.childSessionIds.has(sessionId))) return turn
    return undefined
  }

  /** Only the first id that is given counts: a late stop must not hit the next turn of its chat. */
  find({ requestId = '', sessionId = '', chatId = '' }): Turn | undefined {
    const key = requestId ? 'requestId' : sessionId ? 'sessionId' : 'chatId'
    const wanted = requestId || sessionId || chatId
    const matches = wanted ? this.all().filter((turn) => turn.ids[key] === wanted) : []
    return matches.find((turn) => !turn.signal.aborted) ?? matches[0]
  }

  markStopped(requestId: string): void {
    this.stopOf(requestId).abort()
  }

  takeStopMark(requestId: string): boolean {
    const { signal } = this.stopOf(requestId)
    this.stops.delete(requestId)
    return signal.aborted
  }

  /** For work that is no turn of ours: a stop for its request id aborts it, also one that came before. */
  stopSignalOf(requestId: string): AbortSignal {
    return this.stopOf(requestId).signal
  }

  private stopOf(requestId: string): AbortController {
    for (const [id, { since }] of this.stops) if (Date.now() - since > STOP_TTL_MS) this.stops.delete(id)
    const stop = this.stops.get(requestId) ?? { since: Date.now(), abort: new AbortController() }
    this.stops.set(requestId, stop)
    return stop.abort
  }
}
