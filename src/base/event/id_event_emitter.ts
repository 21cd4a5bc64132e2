import type { EventTable, Listener } from './event_emitter.ts'

interface ListenerRecord<Args extends unknown[]> {
  readonly callback: Listener<Args>
  readonly once: boolean
  readonly id: string
}

/** Listeners are removed by id, so they can be inline functions. */
export class IdEventEmitter<Events extends Record<keyof Events, unknown[]> = EventTable> {
  private readonly events = new Map<keyof Events, readonly ListenerRecord<never>[]>()
  private eventIdCounter = 0

  on<K extends keyof Events>(name: K, callback: Listener<Events[K]>): string {
    return this.addListener(name, callback)
  }

  once<K extends keyof Events>(name: K, callback: Listener<Events[K]>): string {
    return this.addListener(name, callback, true)
  }

  addListener<K extends keyof Events>(name: K, callback: Listener<Events[K]>, once = false): string {
    const id = `event_${++this.eventIdCounter}`
    this.events.set(name, [...(this.events.get(name) ?? []), { callback, once, id }])
    return id
  }

  /** False when nobody listens or every listener threw. A throw stops no other listener. */
  emit<K extends keyof Events>(name: K, ...args: Events[K]): boolean {
    let isDelivered = false
    for (const { callback } of this.listeners(name)) {
      try {
        callback(...args)
        isDelivered = true
      } catch (error) {
        console.error(`Error in event listener for ${String(name)}:`, error)
      }
    }
    if (isDelivered) this.keep(name, ({ once }) => !once)
    return isDelivered
  }

  removeListener(name: keyof Events, id: string): boolean {
    const before = this.listenerCount(name)
    this.keep(name, (record) => record.id !== id)
    return this.listenerCount(name) < before
  }

  /** How many were removed. */
  removeAllListeners(name?: keyof Events): number {
    const count = name === undefined ? this.totalListenerCount : this.listenerCount(name)
    if (name === undefined) this.events.clear()
    else this.events.delete(name)
    return count
  }

  listenerCount(name: keyof Events): number {
    return this.events.get(name)?.length ?? 0
  }

  eventNames(): (keyof Events)[] {
    return [...this.events.keys()]
  }

  listeners<K extends keyof Events>(name: K): ListenerRecord<Events[K]>[] {
    return [...(this.events.get(name) ?? [])] as ListenerRecord<Events[K]>[]
  }

  hasListeners(name: keyof Events): boolean {
    return this.events.has(name)
  }

  get totalListenerCount(): number {
    return [...this.events.values()].reduce((sum, { length }) => sum + length, 0)
  }

  clear(): void {
    this.events.clear()
    this.eventIdCounter = 0
  }

  private keep(name: keyof Events, stays: (record: ListenerRecord<never>) => boolean): void {
    const left = this.events.get(name)?.filter(stays) ?? []
    if (left.length) this.events.set(name, left)
    else this.events.delete(name)
  }
}
