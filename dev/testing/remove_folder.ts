import { rm } from 'node:fs/promises'

/** Removes what a test has made, though somebody may still write into it for a moment. */
export const removeFolder = (folder: string): Promise<void> =>
  rm(folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 20 })
