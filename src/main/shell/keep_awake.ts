import { spawn } from 'node:child_process'

let isRefused = false

/**
 * Keeps the computer from suspending until `stop` is called or this program ends. Where the system has no such
 * service, nothing happens.
 */
export function keepAwake(reason: string): { stop(): void } {
  const [program, ...args] = commandFor(process.platform, reason)
  if (!program) return { stop() {} }
  // it holds as long as the child lives, and the child lives as long as its input is open
  const child = spawn(program, args, { stdio: ['pipe', 'ignore', 'ignore'] })
  child.on('error', () => (isRefused = true)) // not installed
  child.on('exit', (code) => (isRefused ||= !!code))
  child.stdin.on('error', () => {}) // it has ended by itself
  return { stop: () => void child.stdin.end() }
}

/** Whether the system has such a service, and has let this program use it so far. */
export const canKeepAwake = (): boolean => !isRefused && commandFor(process.platform, '').length > 0

function commandFor(platform: NodeJS.Platform, reason: string): string[] {
  if (platform === 'linux') {
    return ['systemd-inhibit', '--what=sleep:idle', '--who=strivo', `--why=${reason}`, '--mode=block', 'cat']
  }
  // "s" holds on mains power only; nothing here tells when a Mac changes to its battery
  return platform === 'darwin' ? ['caffeinate', '-s', 'cat'] : []
}
