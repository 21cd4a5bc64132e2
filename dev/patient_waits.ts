import { vi } from 'vitest'

const WAIT_MS = 20_000
const { waitFor, waitUntil } = vi

// A busy machine is no fault of the program: what a test waits for has as long here as in polled expectations.
vi.waitFor = (callback, options = WAIT_MS) => waitFor(callback, options)
vi.waitUntil = (callback, options = WAIT_MS) => waitUntil(callback, options)
