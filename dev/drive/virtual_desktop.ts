import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Readable } from 'node:stream'

export interface VirtualDesktop {
  /** The value for `DISPLAY`, such as ":3". */
  readonly display: string
  close(): void
}

/** An X server on a free display number, with a window manager that is ready for windows. */
export async function startVirtualDesktop(size?: string): Promise<VirtualDesktop> {
  const server = await startVirtualDisplay(size)
  try {
    const manager = await startWindowManager(server.display)
    return { display: server.display, close: () => [manager, server].forEach((one) => one.close()) }
  } catch (error) {
    server.close()
    throw error
  }
}

export async function startVirtualDisplay(size = '1600x1000'): Promise<VirtualDesktop> {
  // Without -noreset the server starts anew, and refuses clients, whenever its last client has left. -r repeats no key,
  // since a busy computer releases some so late that letters would be doubled.
  const options = ['-nolisten', 'tcp', '-noreset', '-r']
  const server = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', `${size}x24`, ...options], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  return { display: `:${await firstOutput(server)}`, close: () => void server.kill() }
}

export async function startWindowManager(display: string): Promise<Pick<VirtualDesktop, 'close'>> {
  const manager = spawn('openbox', ['--startup', 'echo ready'], {
    env: { ...process.env, DISPLAY: display },
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  await firstOutput(manager)
  return { close: () => void manager.kill() }
}

async function firstOutput(child: ChildProcess & { stdout: Readable }): Promise<string> {
  const output = once(child.stdout, 'data').then(([text]) => String(text).trim())
  const text = await Promise.race([output, once(child, 'exit').then(() => undefined)])
  if (text === undefined) throw new Error(`${child.spawnfile} ended before it was ready`)
  return text
}
