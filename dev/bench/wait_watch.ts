/** Asks a core for its state without a pause, from a thread of its own: the thread of the benchmark is busy itself. */
import { once } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'
import { Worker, isMainThread, parentPort, workerData } from 'node:worker_threads'

const PING_MS = 5

export class WaitWatch {
  private readonly worker: Worker

  constructor(port: number) {
    this.worker = new Worker(new URL(import.meta.url), { workerData: `http://127.0.0.1:${port}/sync/status` })
  }

  /** The longest time in milliseconds that an answer took since the last call. */
  async longest(): Promise<number> {
    this.worker.postMessage('longest')
    const [wait] = (await once(this.worker, 'message')) as [number]
    return wait
  }

  async stop(): Promise<void> {
    await this.worker.terminate()
  }
}

if (!isMainThread && typeof workerData === 'string') await watch(workerData)

async function watch(address: string): Promise<void> {
  let longest = 0
  parentPort?.on('message', () => {
    parentPort?.postMessage(longest)
    longest = 0
  })
  const ask = async () => (await fetch(address)).arrayBuffer()
  // the first request loads what requests need here
  await ask()
  for (;;) {
    const asked = performance.now()
    await ask()
    longest = Math.max(longest, performance.now() - asked)
    await delay(PING_MS)
  }
}
