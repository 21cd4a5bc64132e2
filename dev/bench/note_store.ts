/**
 * Measures the core on 10,000 notes in 500 folders: start, list, single changes, and how long it keeps others waiting.
 *
 *   npx node dev/bench/note_store.ts
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { cutShort } from '../../src/core/testing/disk_faults.ts'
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

async function measure(core: CoreProcess): Promise<void> {
  const random = new Random(7)
  const noteId = () => `n${String(random.below(10_000)).padStart(7, '0')}`
  const watch = new WaitWatch(core.port)
  const run = async (name: string, runs: number, job: () => Promise<unknown>) => {
    const times: number[] = []
    for (let turn = 0; turn < runs; turn++) {
      const start = performance.now()
      await job()
      times.push(performance.now() - start)
    }
    report(name, times, await watch.longest())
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
