import { delay } from '../../base/async.ts'
import { type LastSave, LAST_SAVE_EVENT, LAST_SAVE_PART_MS } from '../../base/last_save.ts'

/**
 * The window waits for `save`, a few seconds at most, before a logout or the program's end takes it away; one that hangs
 * leaves the answer to `late`. Unless that is true, the user is asked before the program ends. Gives the way to stop this.
 */
export function beforeWindowEnds(
  save: () => LastSave | Promise<LastSave>,
  late: () => LastSave | Promise<LastSave> = () => false,
): () => void {
  const onEnd = (event: Event) => {
    const hangs = delay(LAST_SAVE_PART_MS).then(late)
    const saved = (async () => save())().catch((error: unknown) => {
      shell.logger.error('[last_save] something is not stored', error)
      return false
    })
    ;(event as CustomEvent<Promise<LastSave>[]>).detail.push(Promise.race([saved, hangs]))
  }
  window.addEventListener(LAST_SAVE_EVENT, onEnd)
  return () => window.removeEventListener(LAST_SAVE_EVENT, onEnd)
}

/** Saves that nobody waits for until the window ends. Each answers whether it was stored. */
export class RunningSaves {
  private readonly saves = new Set<Promise<boolean>>()

  add(save: Promise<boolean>): void {
    const running = save.finally(() => this.saves.delete(running))
    this.saves.add(running)
  }

  /** Whether those that still run are stored in the end. */
  async areStored(): Promise<boolean> {
    return !(await Promise.all(this.saves)).includes(false)
  }
}
