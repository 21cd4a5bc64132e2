import { spawn } from 'node:child_process'

/**
 * Begins a command line of Windows whose program writes to a console: without it a black window would open, and closing
 * that would end the program.
 */
export const UNSEEN_CONSOLE = ['conhost.exe', '--headless'] as const

export interface Ended {
  readonly code: number | null
  readonly output: Buffer
}

/** Runs one of the system's small tools to its end. Arguments go over as they are; no command line is parsed. */
export function runProgram(
  program: string,
  args: readonly string[],
  input?: string | Uint8Array,
  env = process.env,
): Promise<Ended> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      stdio: [input === undefined ? 'ignore' : 'pipe', 'pipe', 'ignore'],
      windowsHide: true,
      env,
    })
    const parts: Buffer[] = []
    child.stdout?.on('data', (part: Buffer) => parts.push(part))
    child.once('error', (error) => reject(new Error(`需要安装 ${program} 才能完成此操作`, { cause: error })))
    child.once('close', (code) => resolve({ code, output: Buffer.concat(parts) }))
    child.stdin?.on('error', () => {}) // it ended without reading everything; its exit code says whether that matters
    child.stdin?.end(input)
  })
}

/**
 * Some openers end at once, others with the program that they have started, perhaps hours later. xdg-open first looks
 * through all that might open the file, which takes it seconds on a busy computer.
 */
const FAILS_WITHIN_MS = 10_000

/**
 * Starts a program that goes on by itself; false when it cannot be started or fails at once. Some programs of Windows
 * read their command line in a way of their own: for these the arguments are quoted already (`isQuoted`).
 */
export function startDetached(
  program: string,
  args: readonly string[],
  isQuoted = false,
  failsWithinMs = FAILS_WITHIN_MS,
): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(program, args, { detached: true, stdio: 'ignore', windowsVerbatimArguments: isQuoted })
    const timer = setTimeout(() => resolve(true), failsWithinMs)
    const end = (hasWorked: boolean) => {
      clearTimeout(timer)
      resolve(hasWorked)
    }
    child.once('error', () => end(false)).once('exit', (code) => end(code === 0))
    child.unref()
  })
}
