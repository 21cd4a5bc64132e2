import { execFileSync } from 'node:child_process'
import type { ProgramProcess } from '../../src/main/testing/program_process.ts'

/** Of the largest page process: `performance.memory` gave the same figure at every turn. */
export function pageMemoryMb(program: ProgramProcess): number {
  const pids = program.processes().flatMap(({ pid, command }) => (command.includes('--type=renderer') ? pid : []))
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', pids.join()], { encoding: 'utf8' })
  return Math.max(...sizes.trim().split(/\s+/).map(Number)) / 1024
}
