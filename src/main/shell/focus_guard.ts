import { once } from 'node:events'
import { createRequire } from 'node:module'
import { Worker } from 'node:worker_threads'
import type { X11 } from 'x11'

interface GuardData {
  /** Where the package `x11` lies. */
  readonly x11: string
  readonly display: string | undefined
  /** Whether a window is expected, the number of a window of the same program, and the browser's process id. */
  readonly expected: Int32Array
  /** The window that new ones are put into. */
  readonly hiddenPlace: number
  /** The atom `_NET_WM_PID`. */
  readonly pidAtom: number
}

const [IS_EXPECTED, SIBLING, BROWSER_PID] = [0, 1, 2]

/**
 * Puts a new window out of sight in the 25 ms between its creation and its mapping: there neither the window manager
 * nor the browser can give it the keyboard. A thread does it, because the main one may be busy just then, and the new
 * window would take a key from what the user types.
 */
export class FocusGuard {
  private readonly worker: Worker
  private readonly expected: Int32Array

  static async start(display: string | undefined, hiddenPlace: number, pidAtom: number): Promise<FocusGuard> {
    const expected = new Int32Array(new SharedArrayBuffer(12))
    const workerData: GuardData = {
      x11: createRequire(import.meta.url).resolve('x11'),
      display,
      expected,
      hiddenPlace,
      pidAtom,
    }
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

  /** The browser's first windows have no sibling: they are known by the process id that they name before they appear. */
  expectFirst(browserPid: number): void {
    Atomics.store(this.expected, BROWSER_PID, browserPid)
  }

  end(): void {
    Atomics.store(this.expected, BROWSER_PID, 0)
    Atomics.store(this.expected, IS_EXPECTED, 0)
  }

  close(): void {
    void this.worker.terminate()
  }
}

/** Runs in the thread as text: it uses nothing from outside its own body. */
function guardFocus(load: NodeJS.Require, threads: typeof import('node:worker_threads')): void {
  const { x11: place, display, expected, hiddenPlace, pidAtom } = threads.workerData as GuardData
  const x11 = load(place) as X11
  const [substructure, propertyChange] = [0x80000, 0x400000]
  x11
    .createClient({ ...(display && { display }) }, (error, ready) => {
      if (error) throw new Error('No connection to the display', { cause: error })
      const { client, screen } = ready
      client.ChangeWindowAttributes(screen[0]?.root ?? 0, { eventMask: substructure })
      const hide = (window: number) => {
        client.ChangeWindowAttributes(window, { overrideRedirect: true })
        client.ReparentWindow(window, hiddenPlace, 0, 0)
      }
      const hideIfFirst = (window: number) =>
        client.GetProperty(0, window, pidAtom, 0, 0, 1, (failure, value) => {
          const pid = failure || value.data.length < 4 ? 0 : value.data.readUInt32LE(0)
          if (pid && pid === Atomics.load(expected, 2)) hide(window)
        })
      client.on('event', ({ name, wid, atom, overrideRedirect }) => {
        if (name === 'PropertyNotify' && atom === pidAtom) hideIfFirst(wid)
        if (name !== 'CreateNotify' || overrideRedirect) return
        if (Atomics.load(expected, 2)) {
          client.ChangeWindowAttributes(wid, { eventMask: propertyChange })
          hideIfFirst(wid)
        } else if (Atomics.load(expected, 0) && (wid ^ Atomics.load(expected, 1)) >>> 21 === 0) hide(wid)
      })
      threads.parentPort?.postMessage('ready')
    })
    .on('error', () => {}) // about windows that have just closed
}
