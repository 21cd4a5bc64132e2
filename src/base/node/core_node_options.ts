/**
 * The HTTP client reads answers with WebAssembly. After some fifty of them V8 would compile that again, which takes a
 * quarter of a second of a processor and 25 MB, much of it for good, for a gain that nobody notices.
 */
export const NO_SECOND_COMPILATION = '--wasm-tiering-budget=2000000000'

/**
 * How Node runs the core. Its short-lived data is small; with V8's usual room for it, a first sync holds 150 MB more
 * and is no faster. It gives memory back itself when it has been idle, which nothing else would do then.
 */
export const CORE_NODE_OPTIONS: readonly string[] = ['--max-semi-space-size=4', '--expose-gc', NO_SECOND_COMPILATION]

/**
 * For the environment that the core starts with. Linux keeps the space of freed buffers for the process once it has seen
 * large ones, about 25 MB after a start with 10,000 notes. With a fixed limit (64 KB) it takes it back at once.
 */
export const CORE_MEMORY: Readonly<Record<string, string>> = { MALLOC_MMAP_THRESHOLD_: '65536' }

/** The core ends with this code when another one does not let go of the user's data. */
export const DATA_IN_USE_EXIT = 75
