export type EventTable = Record<string, unknown[]>
export type Listener<Args extends unknown[]> = (...args: Args) => void

/**
 * Publish and subscribe by event name, within one process.
 *
 * `off` knows a listener by its name and source text, not by identity: a closure made anew by the same code removes
 * the one registered before it.
 */
export class EventEmitter<Events extends Record<keyof Events, unknown[]> = EventTable> {
  protected readonly listeners = new Map<keyof Events, Listener<never>[]>()

  on<K extends keyof Events>(event: K, listener: Listener<Events[K]>): this {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener])
    return this
  }

  /** Makes this the event's one listener. */
  only<K extends keyof Events>(event: K, listener: Listener<Events[K]>): this {
    this.listeners.set(event, [listener])
    return this
  }

  off<K extends keyof Events>(event: K, listener: Listener<Events[K]>): this {
    const list = this.listeners.get(event) ?? []
    const index = list.findIndex((one) => one.name === listener.name && String(one) === String(listener))
    if (index >= 0) this.listeners.set(event, list.toSpliced(index, 1))
    return this
  }

  offAll(event: keyof Events): this {
    this.listeners.delete(event)
    return this
  }

  listenerCount(event: keyof Events): number {
    return this.listeners.get(event)?.length ?? 0
  }

  /** Calls the listeners in order; one that throws ends this emit, and the caller never notices. */
  emit<K extends keyof Events>(event: K, ...args: Events[K]): this {
    const list = (this.listeners.get(event) ?? []) as Listener<Events[K]>[]
    try {
      for (const listener of list) listener(...args)
    } catch (error) {
      console.error(error)
    }
    return this
  }
}
