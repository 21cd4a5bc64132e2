import { onScopeDispose } from 'vue'

const PRELOAD_AFTER_MS = 2000

/** Loads in an idle moment after the start what a view will need, as long as the calling component lives. */
export function preloadWhenIdle(what: string, load: () => Promise<unknown>): void {
  const run = () => {
    load().catch((error: unknown) => shell.logger.warn(`[preload] ${what} failed`, error))
  }
  const timer = window.setTimeout(() => requestIdleCallback(run), PRELOAD_AFTER_MS)
  onScopeDispose(() => window.clearTimeout(timer))
}
