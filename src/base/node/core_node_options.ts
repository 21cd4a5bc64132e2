import { setFlagsFromString } from 'node:v8'

/**
 * How Node runs the core. Its short-lived data is small; with V8's usual room for it, a first sync holds 150 MB more
 * and is no faster.
 */
export const CORE_NODE_OPTIONS: readonly string[] = ['--max-semi-space-size=4']

/**
 * To be called before the first request. The HTTP client reads answers with WebAssembly. After some fifty of them V8
 * would compile that again, which takes a quarter of a second of a processor and 25 MB, much of it for good, for a gain
 * that nobody notices.
 *
 * Not earlier than that: V8 takes what it has compiled for Node, and in an earlier start, only under the same settings.
 */
export const compileHttpClientOnce = () => setFlagsFromString('--wasm-tiering-budget=2000000000')

/**
 * For the environment that the core starts with. Linux keeps the space of freed buffers for the process once it has seen
 * large ones, about 25 MB after a start with 10,000 notes. With a fixed limit (64 KB) it takes it back at once.
 */
export const CORE_MEMORY: Readonly<Record<string, string>> = { MALLOC_MMAP_THRESHOLD_: '65536' }

/** The core ends with this code when another one does not let go of the user's data. */
export const DATA_IN_USE_EXIT = 75
