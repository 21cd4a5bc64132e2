import { randomInt } from 'node:crypto'
import { connect, createServer } from 'node:net'
import { type PortRange, appFolders } from '../../../../../base/node/app_folders.ts'

export const OPENCODE_SERVER_HOST = '127.0.0.1'
const PORT_PROBE_TIMEOUT_MS = 1000

/** A port that is free now; another program may still take it before the server does. */
export async function chooseServerPort(used: ReadonlySet<number>, range: PortRange = appFolders().agentPorts) {
  const size = range.last - range.first + 1
  const offset = randomInt(size)
  for (let step = 0; step < size; step++) {
    const port = range.first + ((offset + step) % size)
    if (!used.has(port) && (await isPortFree(port))) return port
  }
  throw new Error(`没有可用的 OpenCode 本地端口（${range.first}-${range.last}）`)
}

export function isListening(address: string): Promise<boolean> {
  const url = URL.parse(address)
  if (!url || !Number(url.port)) return Promise.resolve(false)
  return new Promise((resolve) => {
    const socket = connect({ host: url.hostname, port: Number(url.port), timeout: PORT_PROBE_TIMEOUT_MS })
    const answer = (isUp: boolean) => () => {
      socket.destroy()
      resolve(isUp)
    }
    socket.on('connect', answer(true)).on('timeout', answer(false)).on('error', answer(false))
  })
}

function isPortFree(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const listener = createServer().unref()
    listener.on('error', () => resolve(false))
    listener.listen(port, OPENCODE_SERVER_HOST, () => listener.close(() => resolve(true)))
  })
}
