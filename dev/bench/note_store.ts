/**
 * Measures the core on 10,000 notes in 500 folders: saves and what they write, start, list, and how long it keeps others
 * waiting.
 *
 *   npx node dev/bench/note_store.ts
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { limitConcurrency } from '../../src/base/async.ts'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { cutShort } from '../../src/core/testing/disk_faults.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { Random } from './random.ts'
import { WaitWatch } from './wait_watch.ts'

const appData = await mkdtemp(join(tmpdir(), 'bench-'))
try {
  await makeDataFolder({ appData })
  const started = performance.now()
  const core = await startCore({ appData })
  report('start until it answers', [performance.now() - started])
  try {
    await measureSaves(core)
    await measure(core)
  } finally {
    await core.stop()
  }
  await cutShort(core, 'db.json', 0.5)
  const restarted = performance.now()
  const recovered = await startCore({ appData })
  report('start, list cut in half', [performance.now() - restarted])
  await recovered.stop()
} finally {
  await rm(appData, { recursive: true, force: true })
}

/** With many saves in a row, as somebody makes who types for an hour. */
async function measureSaves(core: CoreProcess): Promise<void> {
  const table = new GoalTable()
  await table.calibrate()
  const random = new Random(3)
  const create = () => core.call('/note/createNote', { html: '<p>新</p>', contentText: '新' })
  const setTop = () => core.call('/list/setTop', { noteId: noteIdOf(random) })
  const written = await bytesWritten(core)
  const [properties, notes] = [await timesOf(100, setTop), await timesOf(100, create)]
  table.add('one changed property', medianOf(properties), 10)
  table.add('a new note', medianOf(notes), 10)
  table.add('written to disk for a save', ((await bytesWritten(core)) - written) / 200 / 1000, 100, 'KB')
  await limitConcurrency(Array.from({ length: 8800 }), 64, create)
  table.add('the 9,000th new note in a row', medianOf(await timesOf(100, create)), 10)
  table.print()
}

function noteIdOf(random: Random): string {
  return `n${String(random.below(10_000)).padStart(7, '0')}`
}

function medianOf(times: readonly number[]): number {
  return times.toSorted((a, b) => a - b)[times.length >> 1] ?? NaN
}

async function timesOf(runs: number, job: () => Promise<unknown>): Promise<number[]> {
  const times: number[] = []
  for (let turn = 0; turn < runs; turn++) {
    const start = performance.now()
    await job()
    times.push(performance.now() - start)
  }
  return times
}

async function bytesWritten({ child }: CoreProcess): Promise<number> {
  return Number(/^wchar: (\d+)/m.exec(await readFile(`/proc/${child.pid}/io`, 'utf8'))?.[1])
}

async function measure(core: CoreProcess): Promise<void> {
  const random = new Random(7)
  const noteId = () => noteIdOf(random)
  const watch = new WaitWatch(core.port)
  const run = async (name: string, runs: number, job: () => Promise<unknown>) => {
    report(name, await timesOf(runs, job), await watch.longest())
  }
  await run('whole list', 10, () => core.request('/list/list').then((answer) => answer.arrayBuffer()))
  await run('folders with counts', 20, () => core.call('/dir/list'))
  await run('notes of a folder', 20, () => core.call('/list/listInDirById', { dirId: `d${random.below(500)}` }))
  await run('one property', 40, () => core.call('/list/setTop', { noteId: noteId() }))
  await run('text saved', 40, () =>
    core.call('/note/saveRichNote', { noteId: noteId(), html: '<p>改过了</p>', contentText: '改过了' }),
  )
  await run('20 changes at once', 10, () =>
    Promise.all(Array.from({ length: 20 }, () => core.call('/list/setTop', { noteId: noteId() }))),
  )
  await watch.stop()
}

function report(name: string, times: number[], wait?: number): void {
  const sorted = times.toSorted((a, b) => a - b)
  const ms = (value = 0) => `${value.toFixed(0).padStart(5)} ms`
  const others = wait === undefined ? '' : `   others waited up to ${ms(wait)}`
  console.log(`${name.padEnd(24)} median ${ms(sorted[sorted.length >> 1])}   worst ${ms(sorted.at(-1))}${others}`)
}
