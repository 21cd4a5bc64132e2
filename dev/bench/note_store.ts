/**
 * Measures the core on 10,000 notes in 500 folders: start, list, single changes, and how long it keeps others waiting.
 *
 *   npx node dev/bench/note_store.ts
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { Random } from './random.ts'

const PING_MS = 5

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
} finally {
  await rm(appData, { recursive: true, force: true })
}

async function measure(core: CoreProcess): Promise<void> {
  const random = new Random(7)
  const noteId = () => `n${String(random.below(10_000)).padStart(7, '0')}`
  await whilePinging(core, 'whole list', 10, () => core.request('/list/list').then((answer) => answer.arrayBuffer()))
  await whilePinging(core, 'folders with counts', 20, () => core.call('/dir/list'))
  await whilePinging(core, 'notes of a folder', 20, () =>
    core.call('/list/listInDirById', { dirId: `d${random.below(500)}` }),
  )
  await whilePinging(core, 'one property', 40, () => core.call('/list/setTop', { noteId: noteId() }))
  await whilePinging(core, 'text saved', 40, () =>
    core.call('/note/saveRichNote', { noteId: noteId(), html: '<p>改过了</p>', contentText: '改过了' }),
  )
  await whilePinging(core, '20 changes at once', 10, () =>
    Promise.all(Array.from({ length: 20 }, () => core.call('/list/setTop', { noteId: noteId() }))),
  )
}

/** Runs the job one after the other, while small requests ask whether the core still answers. */
async function whilePinging(core: CoreProcess, name: string, runs: number, job: () => Promise<unknown>): Promise<void> {
  const waits: number[] = []
  const over = new AbortController()
  const pinging = (async () => {
    while (!over.signal.aborted) {
      const start = performance.now()
      // oxlint-disable-next-line no-await-in-loop
      await core.call('/note/getRealId', { noteId: 'x' })
      waits.push(performance.now() - start)
      // oxlint-disable-next-line no-await-in-loop
      await delay(PING_MS)
    }
  })()
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    const start = performance.now()
    // oxlint-disable-next-line no-await-in-loop
    await job()
    times.push(performance.now() - start)
  }
  over.abort()
  await pinging
  report(name, times, waits)
}

function report(name: string, times: number[], waits: number[] = []): void {
  const sorted = times.toSorted((a, b) => a - b)
  const ms = (value = 0) => `${value.toFixed(0).padStart(5)} ms`
  const others = waits.length ? `   others waited up to ${ms(Math.max(...waits))}` : ''
  console.log(`${name.padEnd(24)} median ${ms(sorted[sorted.length >> 1])}   worst ${ms(sorted.at(-1))}${others}`)
}
