import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Readable } from 'node:stream'

export interface VirtualDesktop {
  /** The value for `DISPLAY`, such as ":3". */
  readonly display: string
  close(): void
}

/** An X server on a free display number, with a window manager that is ready for windows. */
export async function startVirtualDesktop(size = '1600x1000'): Promise<VirtualDesktop> {
  // without -noreset the server starts anew, and refuses clients, whenever its last client has left
  const server = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', `${size}x24`, '-nolisten', 'tcp', '-noreset'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  try {
    const display = `:${await firstOutput(server)}`
    const manager = spawn('openbox', ['--startup', 'echo ready'], {
      env: { ...process.env, DISPLAY: display },
      stdio: ['ignore', 'pipe', 'ignore'],
    })
    await firstOutput(manager)
    return { display, close: () => [manager, server].forEach((child) => child.kill()) }
  } catch (error) {
    server.kill()
    throw error
  }
}

async function firstOutput(child: ChildProcess & { stdout: Readable }): Promise<string> {
  const output = once(child.stdout, 'data').then(([text]) => String(text).trim())
  const text = await Promise.race([output, once(child, 'exit').then(() => undefined)])
  if (text === undefined) throw new Error(`${child.spawnfile} ended before it was ready`)
  return text
}
