import { spawn } from 'node:child_process'
import { runProgram } from './programs.ts'

/**
 * Keeps the computer from suspending until `stop` is called or this program ends. Where the system has no such
 * service, nothing happens.
 */
export function keepAwake(reason: string): { stop(): void } {
  const [program, ...args] = commandFor(process.platform, reason)
  if (!program) return { stop() {} }
  // it holds as long as the child lives, and the child lives as long as its input is open
  const child = spawn(program, args, { stdio: ['pipe', 'ignore', 'ignore'] })
  child.on('error', () => {}) // not installed
  child.stdin.on('error', () => {}) // it has ended by itself
  return { stop: () => void child.stdin.end() }
}

/** Whether the system has such a service, and lets this program use it. */
export async function canKeepAwake(): Promise<boolean> {
  const [program, ...args] = commandFor(process.platform, '')
  if (!program) return false
  // without input it ends at once
  return runProgram(program, args, '').then(
    ({ code }) => code === 0,
    () => false,
  )
}

function commandFor(platform: NodeJS.Platform, reason: string): string[] {
  if (platform === 'linux') {
    return ['systemd-inhibit', '--what=sleep:idle', '--who=strivo', `--why=${reason}`, '--mode=block', 'cat']
  }
  // "s" holds on mains power only; nothing here tells when a Mac changes to its battery
  return platform === 'darwin' ? ['caffeinate', '-s', 'cat'] : []
}
