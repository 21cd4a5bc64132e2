import { EventEmitter, type EventTable, type Listener } from '../../base/event/event_emitter.ts'

/** Whoever emits hears of a listener that throws, and `off` knows listeners by identity. */
export class ExportEventEmitter<
  Events extends Record<keyof Events, unknown[]> = EventTable,
> extends EventEmitter<Events> {
  /** One listener for several names, given as one text with blanks between them. */
  ons<K extends keyof Events & string>(names: string, listener: Listener<Events[K]>): this {
    for (const name of names.split(' ').filter(Boolean)) this.on(name as K, listener)
    return this
  }

  override off<K extends keyof Events>(name: K, listener: Listener<Events[K]>): this {
    const list = this.listeners.get(name) ?? []
    const index = list.indexOf(listener)
    if (index >= 0) this.listeners.set(name, list.toSpliced(index, 1))
    return this
  }

  override emit<K extends keyof Events>(name: K, ...args: Events[K]): this {
    for (const listener of this.listeners.get(name) ?? []) (listener as Listener<Events[K]>)(...args)
    return this
  }
}
