import { buildStale } from '../../scripts/build_stale.ts'

/** Tests that start the program show the pages that users get. */
export const setup = (): Promise<void> => buildStale()
