/**
 * Measures the first sync of a large account at 20 ms a cloud answer, and what later runs cost:
 * `npx node dev/bench/first_sync.ts NOTES FOLDERS`.
 */
import { readFile } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'
import type { SyncRequest } from '../../src/base/core_events.ts'
import { SyncDevice } from '../../src/core/testing/sync_device.ts'
import { startCloud } from '../cloud/cloud.ts'

/**
 * The defaults stand in only for arguments that are left out: `2000` alone means 2,000 notes in
 * 300 folders.
 */
const [notes = 5000, folders = 300] = process.argv.slice(2).map(Number)
const MB = 1e6
/** The engine gives memory back when it has had nothing to do for some ten seconds. */
const REST_MS = 25_000

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
await cloud.control.seedLarge({ userId, notes, folders, schedules: 0, things: 0, books: 0 })
// Set after the seeding, and without an end, so that it holds for all the runs below.
cloud.control.fault({ path: '', delay: 20, count: Infinity })
const device = await SyncDevice.open(cloud, userId)
// The order of the runs matters, since each starts from what the one before has left. Only the
// first finds an empty device.
await measure('first sync')
await delay(REST_MS)
console.log(`left alone since: ${((await residentBytes(device.core.child.pid)) / MB).toFixed(0)} MB memory`)
await measure('nothing changed')
const [note] = await device.notes()
if (note) await device.ask('/list/renameNote', { noteId: note.noteId, noteName: '改名' })
await measure('one edit')
await measure('forced run', { args: [true] })
await device.close()
await cloud.close()

/**
 * Syncs once and meanwhile keeps asking the core for its status, which shows how long others wait.
 * The memory is the highest of the samples, so a short peak between two of them can be missed.
 */
async function measure(name: string, request: Partial<SyncRequest> = {}): Promise<void> {
  const { pid } = device.core.child
  // The counter runs from the start of the process, so only the difference belongs to this run.
  const written = await bytesWritten(pid)
  cloud.control.clearRequests()
  const start = performance.now()
  let isOver = false
  // Not awaited here, as the loop below has to run beside it; `isOver` ends that loop.
  const run = device.sync(request).finally(() => (isOver = true))
  const waits: number[] = []
  let memory = 0
  while (!isOver) {
    const asked = performance.now()
    await device.status()
    waits.push(performance.now() - asked)
    memory = Math.max(memory, await residentBytes(pid))
    await delay(20)
  }
  const { lastSyncSucceeded } = await run
  const seconds = (performance.now() - start) / 1000
  // Longest first: of 250 waits, index 0 is the worst, and floor(2.5) = 2 is the one that about
  // 99% don't exceed.
  const longest = waits.toSorted((a, b) => b - a)
  console.log(
    `${name}: ${lastSyncSucceeded ? 'ok' : 'FAILED'}, ${seconds.toFixed(1)} s (${(notes / seconds).toFixed(0)} notes/s),`,
    `${cloud.control.requests().length} requests, ${(memory / MB).toFixed(0)} MB memory,`,
    `status after at most ${longest[0]?.toFixed(0)} ms (99%: ${longest[Math.floor(waits.length / 100)]?.toFixed(0)} ms),`,
    `${(((await bytesWritten(pid)) - written) / MB).toFixed(1)} MB written`,
  )
}

/**
 * `wchar` counts what was handed to write calls, pipes included, and not just what reached the
 * disk.
 */
async function bytesWritten(pid: number | undefined): Promise<number> {
  return Number(/^wchar: (\d+)/m.exec(await readFile(`/proc/${pid}/io`, 'utf8'))?.[1])
}

/**
 * The kernel gives kB: 150000 becomes 153.6 million bytes.
 */
async function residentBytes(pid: number | undefined): Promise<number> {
  return Number(/^VmRSS:\s+(\d+)/m.exec(await readFile(`/proc/${pid}/status`, 'utf8'))?.[1]) * 1024
}
