import { connect } from 'node:net'

const REACHABLE_MS = 500

/** Whether a process listens on this socket or pipe. One that does not answer in time may be busy, and counts. */
export function isReachable(endpoint: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(endpoint)
    socket.setTimeout(REACHABLE_MS)
    const end = (is: boolean) => {
      socket.destroy()
      resolve(is)
    }
    socket.on('connect', () => end(true))
    socket.on('timeout', () => end(true))
    socket.on('error', () => end(false))
  })
}
