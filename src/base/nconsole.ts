/** A page's way into the program's log. Where no page bridge is, as in tests, the console stands in. */
type Log = Record<'log' | 'info' | 'warn' | 'error', (...values: unknown[]) => void>

export const nconsole: Log = (globalThis as { shell?: { logger?: Log } }).shell?.logger ?? console
