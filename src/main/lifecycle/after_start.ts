import { setTimeout as delay } from 'node:timers/promises'
import { mainReady } from '../main_context.ts'

/** Longer than the first window's page needs from here on, unless the computer is busy. */
const FIRST_PAGE_MS = 1000

/**
 * For what nobody waits for at the start: starting another program, or loading a large package, holds the main process
 * up for some 50 ms, and the first page has questions to it all the time.
 */
export const afterStart: Promise<void> = mainReady.then(() => delay(FIRST_PAGE_MS, undefined, { ref: false }))
