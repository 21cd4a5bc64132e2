/**
 * How Node runs the core. Its short-lived data is small; with V8's usual room for it, a first sync holds 150 MB more
 * and is no faster.
 */
export const CORE_NODE_OPTIONS: readonly string[] = ['--max-semi-space-size=4']

/**
 * For the environment that the core starts with. Linux keeps the space of freed buffers for the process once it has seen
 * large ones, about 25 MB after a start with 10,000 notes. With a fixed limit (256 KB) it takes it back at once.
 */
export const CORE_MEMORY: Readonly<Record<string, string>> = { MALLOC_MMAP_THRESHOLD_: '262144' }

/** The core ends with this code when another one does not let go of the user's data. */
export const DATA_IN_USE_EXIT = 75
