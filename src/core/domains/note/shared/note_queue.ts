import { AsyncLocalStorage } from 'node:async_hooks'
import { getRealId } from './note_id_map.ts'

interface Turn {
  readonly noteId: string
  isOver: boolean
}

const lastTurns = new Map<string, Promise<unknown>>()
const running = new AsyncLocalStorage<Turn | undefined>()

/**
 * Runs `work` when every earlier work on the note is done. Whoever reads a note's content, changes it and writes it
 * back does so in here, whatever the route, or two changes at once lose one.
 *
 * Calls from within `work` for the same note run at once, and `work` must wait for them. A note's old and new id share their queue.
 */
export function inNoteQueue<T>(noteId: string, work: () => Promise<T>): Promise<T> {
  const key = getRealId(noteId)
  const current = running.getStore()
  if (current && !current.isOver && getRealId(current.noteId) === key) return work()
  const turn = takeTurn(key, work, lastTurns.get(key))
  remember(key, turn)
  return turn
}

/** For telling others, whose work must not count as part of the turn that tells them. */
export const outsideNoteQueue = <T>(tell: () => T): T => running.run(undefined, tell)

/** The note has a new id: what comes under the new one waits for what came under the old one. */
export function joinNoteQueues(oldId: string, newId: string): void {
  const turns = [lastTurns.get(oldId), lastTurns.get(newId)].filter((turn) => turn !== undefined)
  if (turns.length) remember(newId, Promise.allSettled(turns))
}

async function takeTurn<T>(noteId: string, work: () => Promise<T>, earlier?: Promise<unknown>): Promise<T> {
  // The earlier work's caller hears of its failure; here it only has to be over.
  await earlier?.catch(() => undefined)
  const turn: Turn = { noteId, isOver: false }
  try {
    return await running.run(turn, work)
  } finally {
    turn.isOver = true
  }
}

function remember(key: string, turn: Promise<unknown>): void {
  lastTurns.set(key, turn)
  const forget = () => {
    if (lastTurns.get(key) === turn) lastTurns.delete(key)
  }
  turn.then(forget, forget)
}
