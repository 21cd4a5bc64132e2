import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { delay } from '../../../base/async.ts'
import { isReachable } from '../../../base/node/is_reachable.ts'
import { LOG_ERR } from '../logging/core_log.ts'

const WAIT_MS = 10_000
const LOOK_MS = 20

/**
 * Holds the user's data folder until this process ends. When a program was killed, its core still needs a moment to
 * end, and sends and stores notes meanwhile. A core that opened the lists before that would show notes twice, and write
 * over what the other one has stored.
 */
export async function holdDataFolder(folder: string): Promise<void> {
  const name = endpointOf(folder)
  for (const end = Date.now() + WAIT_MS; Date.now() < end; await delay(LOOK_MS)) {
    if (await takeName(name)) return
    // a socket file outlives a killed process
    if (name.endsWith('.sock') && !(await isReachable(name))) rmSync(name, { force: true })
  }
  LOG_ERR('[core] an earlier core does not end')
}

/** A name that vanishes with its owner (Linux, Windows); elsewhere a file. */
function endpointOf(folder: string): string {
  const name = `strivo-core-${createHash('sha256').update(folder).digest('hex').slice(0, 24)}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  return process.platform === 'linux' ? `\0${name}` : join(tmpdir(), `${name}.sock`)
}

/** False while another process has it. */
function takeName(name: string): Promise<boolean> {
  const server = createServer((socket) => socket.destroy())
  return new Promise((resolve) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code !== 'EADDRINUSE') LOG_ERR('[core] the data folder cannot be held', error)
      resolve(error.code !== 'EADDRINUSE')
    })
    server.listen(name, () => {
      server.unref()
      resolve(true)
    })
  })
}
