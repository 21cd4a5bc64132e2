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

/** Without a parent, or after it has gone, the message is dropped. */
export function sendToParent(pipe: ParentPipe | undefined, envelope: IpcEnvelope): void {
  if (!pipe?.send || pipe.connected === false) return
  pipe.send(JSON.stringify(envelope), undefined, undefined, (error) => {
    if (error) console.error(error)
  })
}
