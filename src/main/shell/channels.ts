import { EventEmitter } from 'node:events'
import type { ShellWindow } from './window.ts'

export interface PageEvent {
  readonly sender: ShellWindow
}

/** Answers `invoke` and `sendSync` of a page. Arguments come from outside: check them. */
export type Handler = (event: PageEvent, ...args: unknown[]) => unknown

/** The main process's ends of the message channels that pages speak on. */
export class Channels {
  private readonly handlers = new Map<string, Handler>()
  private readonly events = new EventEmitter()

  handle(channel: string, handler: Handler): void {
    if (this.handlers.has(channel)) throw new Error(`A handler for '${channel}' is registered already`)
    this.handlers.set(channel, handler)
  }

  removeHandler(channel: string): void {
    this.handlers.delete(channel)
  }

  /** Listens to what pages `send`. */
  on(channel: string, listener: (event: PageEvent, ...args: unknown[]) => void): void {
    this.events.on(eventName(channel), listener)
  }

  /** Raises a message as if the page of `event.sender` had sent it; false when nobody listens. */
  emit(channel: string, event: PageEvent, ...args: unknown[]): boolean {
    return this.events.emit(eventName(channel), event, ...args)
  }

  async call(channel: string, event: PageEvent, args: readonly unknown[]): Promise<unknown> {
    const handler = this.handlers.get(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    return handler(event, ...args)
  }
}

/** Keeps a channel that a page calls 'error' from being the emitter's own, which throws when nobody listens. */
function eventName(channel: string): string {
  return `page:${channel}`
}
