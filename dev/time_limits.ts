/**
 * Every time limit of a test, in Node and in the browser. A limit only ends a test that hangs: it is generous, since a
 * busy machine is no fault of the program, and speed is measured by the benchmark.
 */

/** Nobody waits in front of CI, and its machine may be a slow one. `PATIENCE=0.2` makes a failing test end sooner. */
export const PATIENCE = readPatience()

/** For any state that a test waits for: the default of `expect.poll`, `vi.waitFor` and the driver. */
export const WAIT_MS = 30_000 * PATIENCE

/** For one try of an action that is repeated until it takes effect. */
export const ATTEMPT_MS = 5000 * PATIENCE

/** For a browser, or the whole program, to start. */
export const START_MS = 60_000 * PATIENCE

/** For a test or a hook. Several waits fit in, so that a failure names the wait and not the test. */
export const TEST_MS = 120_000 * PATIENCE

/** The options of a random test that guards against lost text: a second try would hide what the first has found. */
export const RANDOM_WALK = { timeout: 300_000 * PATIENCE, retry: 0 }

function readPatience(): number {
  const { process } = globalThis as { process?: { env?: Record<string, string | undefined> } }
  // A page has no environment. In Node `import.meta.env` is that of the run which filled vitest's cache of modules.
  const ofRun = process?.env?.VITE_PATIENCE ?? (import.meta as { env?: { VITE_PATIENCE?: string } }).env?.VITE_PATIENCE
  return Number(ofRun ?? process?.env?.PATIENCE) || (process?.env?.CI ? 3 : 1)
}
