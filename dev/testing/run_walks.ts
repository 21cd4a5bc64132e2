import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

/** Random walks that change the clock and the time zone of their process, so they have one of their own. Answers which have failed. */
export async function runWalks(kind: string, count: number, ...options: readonly string[]): Promise<string> {
  const seed = process.env['VITE_FRESH_SEED'] ?? '1'
  const walks = ['dev/bench/walks.ts', kind, seed, String(count), ...options]
  return (await promisify(execFile)(process.execPath, walks)).stdout
}
