/*
 * Keeps the windows that were registered and picks the one a request means. Records enter on
 * registration and leave when their window closes; lookups also pass over destroyed windows.
 * Summaries are built anew for each list, so they show the present state.
 */
import type { SelftestTarget, SelftestWindowSummary } from '../../base/selftest.ts'
import type { ShellWindow } from '../shell/window.ts'

interface RegisteredWindow {
  readonly id: number
  readonly name: string
  readonly createdAt: number
  readonly window: ShellWindow
}

/** The windows that drivers may see, in the order of their registration. */
export class SelftestWindowRegistry {
  private readonly records = new Map<number, RegisteredWindow>()

  register(name: string, window: ShellWindow | undefined): void {
    if (!window || window.destroyed) return
    const { id } = window
    // Registering a number again replaces the record but keeps its place in the order.
    this.records.set(id, { id, name, createdAt: Date.now(), window })
    window.once('closed', () => this.unregister(id))
  }

  unregister(windowId: number): void {
    this.records.delete(windowId)
  }

  /** The newest first. */
  list(): SelftestWindowSummary[] {
    return this.live()
      .map(summaryOf)
      .toReversed() // of one millisecond the later one comes first too
      .toSorted((a, b) => b.createdAt - a.createdAt)
  }

  find({ windowId, windowName }: { readonly [K in keyof SelftestTarget]: unknown }): RegisteredWindow | undefined {
    const live = this.live()
    // A number is binding, with no fallback. A name prefers the focused window, then a visible
    // one, then the first registered; without a match the same preference runs over all live
    // windows.
    if (typeof windowId === 'number') return live.find(({ id }) => id === windowId)
    const named = live.filter(({ name }) => name === windowName)
    const shown = (records: readonly RegisteredWindow[]) => records.find(({ window }) => window.visible)
    if (windowName && named.length) return named.find(({ window }) => window.focused) ?? shown(named) ?? named[0]
    return live.find(({ window }) => window.focused && window.visible) ?? shown(live) ?? live[0]
  }

  private live(): RegisteredWindow[] {
    // A window can be destroyed before its closed event has removed the record.
    return [...this.records.values()].filter(({ window }) => !window.destroyed)
  }
}

function summaryOf({ id, name, createdAt, window }: RegisteredWindow): SelftestWindowSummary {
  const { title, url, visible, focused, destroyed } = window
  return { id, name, title, url, visible, focused, destroyed, bounds: { ...window.getBounds() }, createdAt }
}
