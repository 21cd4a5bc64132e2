import { once } from 'node:events'
import { createRequire } from 'node:module'
import { Worker } from 'node:worker_threads'
import type { X11 } from 'x11'

interface GuardData {
  /** Where the package `x11` lies. */
  readonly x11: string
  readonly display: string | undefined
  /** Whether a window is expected, and the number of a window of the same program. */
  readonly expected: Int32Array
  /** The window that new ones are put into. */
  readonly hiddenPlace: number
}

const [IS_EXPECTED, SIBLING] = [0, 1]

/**
 * Puts a new window out of sight in the 25 ms between its birth and its appearance: there neither the window manager
 * nor the browser can give it the keyboard. A thread does it, because the main one may be busy just then, and the new
 * window would take a key from what the user types.
 */
export class FocusGuard {
  private readonly worker: Worker
  private readonly expected: Int32Array

  static async start(display: string | undefined, hiddenPlace: number): Promise<FocusGuard> {
    const expected = new Int32Array(new SharedArrayBuffer(8))
    const workerData: GuardData = { x11: createRequire(import.meta.url).resolve('x11'), display, expected, hiddenPlace }
    const worker = new Worker(`(${String(guardFocus)})(require, require('node:worker_threads'))`, {
      eval: true,
      workerData,
    })
    await once(worker, 'message')
    worker.unref()
    return new FocusGuard(worker, expected)
  }

  private constructor(worker: Worker, expected: Int32Array) {
    this.worker = worker
    this.expected = expected
  }

  expect(sibling: number): void {
    Atomics.store(this.expected, SIBLING, sibling)
    Atomics.store(this.expected, IS_EXPECTED, 1)
  }

  end(): void {
    Atomics.store(this.expected, IS_EXPECTED, 0)
  }

  close(): void {
    void this.worker.terminate()
  }
}

/** Runs in the thread as text: it uses nothing from outside its own body. */
function guardFocus(load: NodeJS.Require, threads: typeof import('node:worker_threads')): void {
  const { x11: place, display, expected, hiddenPlace } = threads.workerData as GuardData
  const x11 = load(place) as X11
  const substructure = 0x80000
  x11
    .createClient({ ...(display && { display }) }, (error, ready) => {
      if (error) throw new Error('No connection to the display', { cause: error })
      const { client, screen } = ready
      client.ChangeWindowAttributes(screen[0]?.root ?? 0, { eventMask: substructure })
      client.on('event', ({ name, wid, overrideRedirect }) => {
        const isOurs = (wid ^ Atomics.load(expected, 1)) >>> 21 === 0
        if (name !== 'CreateNotify' || !Atomics.load(expected, 0) || overrideRedirect || !isOurs) return
        client.ChangeWindowAttributes(wid, { overrideRedirect: true })
        client.ReparentWindow(wid, hiddenPlace, 0, 0)
      })
      threads.parentPort?.postMessage('ready')
    })
    .on('error', () => {}) // about windows that have just closed
}
