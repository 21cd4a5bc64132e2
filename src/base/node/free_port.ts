import { createServer } from 'node:net'

const PORTS_TRIED = 101
const HIGHEST_PORT = 65_535

export async function freePort(first: number): Promise<number> {
  const last = Math.min(first + PORTS_TRIED - 1, HIGHEST_PORT)
  for (let port = first; port <= last; port++) {
    if (await isFree(port)) return port
  }
  throw new Error(`no free port from ${first} to ${last}`)
}

function isFree(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const probe = createServer()
    probe.once('error', () => resolve(false))
    probe.listen(port, '127.0.0.1', () => probe.close(() => resolve(true)))
  })
}
