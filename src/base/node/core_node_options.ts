/**
 * How Node runs the core. Its short-lived data is small; with V8's usual room for it, a first sync holds 150 MB more
 * and is no faster.
 */
export const CORE_NODE_OPTIONS: readonly string[] = ['--max-semi-space-size=4']

/** The core ends with this code when another one does not let go of the user's data. */
export const DATA_IN_USE_EXIT = 75
