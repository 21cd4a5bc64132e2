import { spawn } from 'node:child_process'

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

function commandFor(platform: NodeJS.Platform, reason: string): string[] {
  if (platform === 'linux') {
    return ['systemd-inhibit', '--what=sleep:idle', '--who=strivo', `--why=${reason}`, '--mode=block', 'cat']
  }
  // "s" holds on mains power only; nothing here tells when a Mac changes to its battery
  return platform === 'darwin' ? ['caffeinate', '-s', 'cat'] : []
}
