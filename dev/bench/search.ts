/** Measures the keyword search over a large account: `npx node dev/bench/search.ts [NOTES]`. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { SearchResultPage } from '../../src/base/core_events.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { makeDataFolder } from './make_data_folder.ts'

/**
 * Without an argument 10,000 notes are made; the argument is taken as a number and not checked.
 */
const notes = Number(process.argv[2] ?? 10_000)
const appData = await mkdtemp(join(tmpdir(), 'bench-search-'))
await makeDataFolder({ appData, notes })
const core = await startCore({ appData })
// as the main window does at its start; the search goes through the notes in the same order
await core.call('/list/list', { orderType: 1, ascType: 1 })
// The events are emptied in place before each keyword, so those of the search before are gone when
// the next one starts.
for (const keyword of ['采购', '第三章 要点', '没有这样的词 2026']) {
  core.events.length = 0
  const start = performance.now()
  let [first, hits, slowest] = [0, 0, 0]
  let isOver = false
  core.send('start_search', { keyword })
  // Runs beside the loop below on the same thread, asking for the status with 5 ms between an
  // answer and the next request. The longest of these waits shows how much the search holds up
  // other work. It stops only when `isOver` is set.
  const watch = (async () => {
    while (!isOver) {
      const asked = performance.now()
      await core.requestUnsigned('/sync/status')
      slowest = Math.max(slowest, performance.now() - asked)
      await new Promise((next) => setTimeout(next, 5))
    }
  })()
  // The search goes on page by page: the next one is asked for only after the last has been
  // counted. A page with `isStart` tells the end in `end`, the others in `endFlag`.
  while (!isOver) {
    const page: SearchResultPage = await core.waitFor('search_note_result')
    core.events.length = 0
    first ||= performance.now() - start
    hits += page.data.length
    isOver = page.isStart ? page.end : page.endFlag === 31
    if (!isOver) core.send('search_next')
  }
  // Taken before the watch is awaited, so that its last request and pause do not count as search
  // time.
  const whole = performance.now() - start
  await watch
  console.log(
    `${keyword}: ${hits} hits, first answer ${first.toFixed(0)} ms, whole search ${(whole / 1000).toFixed(1)} s,`,
    `other requests after at most ${slowest.toFixed(0)} ms`,
  )
}
await core.stop()
await rm(appData, { recursive: true, force: true })
