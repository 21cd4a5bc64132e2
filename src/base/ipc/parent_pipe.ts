import type { IpcEnvelope } from './envelope.ts'

/** The message pipe of a child process to its parent, as Node's `process` offers it. */
export interface ParentPipe {
  send?:
    | ((message: string, handle: undefined, options: undefined, done: (error: Error | null) => void) => unknown)
    | undefined
  readonly connected?: boolean
  on(event: 'message', listener: (message: unknown) => void): unknown
}

export function parentPipe(): ParentPipe | undefined {
  return (globalThis as { process?: ParentPipe }).process
}

/**
 * Without a parent, or after it has gone, the message is dropped. `done` is called once the message has left, or could
 * not; a process that wants to end waits for it.
 */
export function sendToParent(pipe: ParentPipe | undefined, envelope: IpcEnvelope, done?: () => void): void {
  if (!pipe?.send || pipe.connected === false) {
    done?.()
    return
  }
  pipe.send(JSON.stringify(envelope), undefined, undefined, (error) => {
    if (error) console.error(error)
    done?.()
  })
}
