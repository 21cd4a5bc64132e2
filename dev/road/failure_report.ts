import { mkdirSync, readFileSync, readdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { afterEach } from 'vitest'
import { errorMessage } from '../../src/base/error_message.ts'
import type { Computer } from './computer.ts'

const FOLDER = resolve(import.meta.dirname, '../../.vitest/road')
const LOG_LINES = 40

/** After a failed test: a picture of each window that shows, and the last lines of each log with a fault in it. */
export function reportFailures(computers: () => Readonly<Record<string, Computer | undefined>>): void {
  afterEach(async ({ task }) => {
    if (task.result?.state !== 'fail') return
    for (const [name, computer] of Object.entries(computers())) {
      if (!computer?.program.isRunning) continue
      const pictures = join(FOLDER, `${task.name.replace(/[^\w]+/g, '-').slice(0, 60)}-${name}`)
      mkdirSync(pictures, { recursive: true })
      const windows = await computer.capture(pictures).catch((error: unknown) => [errorMessage(error)])
      console.error(`${name}: ${windows.join(', ')}\n${faultsIn(join(computer.program.folders.cacheRoot, 'log'))}`)
    }
  })
}

function faultsIn(folder: string): string {
  const logs = readdirSync(folder).filter((name) => name.endsWith('.log'))
  return logs
    .flatMap((name) => {
      const lines = readFileSync(join(folder, name), 'utf8').split('\n')
      const faults = lines.filter((line) => /\[(error|warn)\]/i.test(line)).slice(-LOG_LINES)
      return faults.length ? [`${name}:`, ...faults] : []
    })
    .join('\n')
}
