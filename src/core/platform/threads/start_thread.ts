import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'

/**
 * Starts the module `name` of a source folder in a thread of its own. Once the program is built, it lies beside the
 * core's entry.
 */
export function startThread(folder: string, name: string, workerData: unknown): Worker {
  const source = join(folder, `${name}.ts`)
  const script = existsSync(source) ? source : join(import.meta.dirname, '../core', `${name}.js`)
  return new Worker(script, { workerData, execArgv: [] })
}
