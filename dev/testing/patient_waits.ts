import { vi } from 'vitest'
import { WAIT_MS } from '../time_limits.ts'

const { waitFor, waitUntil } = vi
const patient = (options: Parameters<typeof waitFor>[1]) =>
  typeof options === 'number' ? options : { timeout: WAIT_MS, ...options }

// Vitest has no setting for these two; they get the limit of polled expectations.
vi.waitFor = (callback, options) => waitFor(callback, patient(options))
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options))
