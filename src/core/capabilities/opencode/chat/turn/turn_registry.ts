import type { Turn } from './turn.ts'

const STOP_MARK_TTL_MS = 600_000

/** The turns that have not settled, and the stops that arrived before their turn. */
export class TurnRegistry {
  private readonly turns = new Set<Turn>()
  /** Request id to the time of the stop. A stop that came too late leaves one too, so they expire. */
  private readonly stopMarks = new Map<string, number>()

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
    this.dropExpiredMarks()
    this.stopMarks.set(requestId, Date.now())
  }

  takeStopMark(requestId: string): boolean {
    this.dropExpiredMarks()
    return this.stopMarks.delete(requestId)
  }

  private dropExpiredMarks(): void {
    for (const [requestId, time] of this.stopMarks)
      if (Date.now() - time > STOP_MARK_TTL_MS) this.stopMarks.delete(requestId)
  }
}
