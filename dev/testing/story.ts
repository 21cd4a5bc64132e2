import { test } from 'vitest'

/**
 * For tests that are the steps of one long road, where each needs what the ones before it have left. A step first
 * runs those that have not run yet, so that it passes alone and in any order; behind a failed one it is skipped.
 * Tests that can make their own fixture do that instead.
 */
export function story(): (name: string, run: () => Promise<void>) => void {
  let last = async () => {}
  let reportedError: unknown
  return (name, run) => {
    const before = last
    let result: Promise<void> | undefined
    const reach = () => (result ??= before().then(run))
    last = reach
    // a second try would only repeat the first one's result
    // oxlint-disable-next-line vitest/expect-expect -- the step has them
    test(`${name}`, { retry: 0 }, ({ skip }) =>
      reach().catch((error: unknown) => {
        if (reportedError && error === reportedError) skip('an earlier step has failed')
        reportedError = error
        throw error
      }),
    )
  }
}
