/**
 * Takes random walks with many seeds: `npx node dev/bench/walks.ts KIND FIRST COUNT [OPTION …]`. KIND is `sync` for
 * notes, `planner` for calendar, to-dos and bookshelf, `series` for a weekly meeting, `offline` for one that is changed
 * without a network, `events` for changes of one event in several time zones, or `fields` for what calls that fail may
 * take back. The options stand in `random_walk.ts`.
 */
import { writeFile } from 'node:fs/promises'
import { runEventChanges } from '../../src/core/testing/random_event_changes.ts'
import { runOfflineSeries } from '../../src/core/testing/random_offline_series.ts'
import { runRandomFields } from '../../src/core/testing/random_fields.ts'
import { runRandomPlanner } from '../../src/core/testing/random_planner.ts'
import { runRandomSeries } from '../../src/core/testing/random_series.ts'
import { runRandomSync } from '../../src/core/testing/random_sync.ts'
import type { WalkOption } from '../../src/core/testing/random_walk.ts'

const [kind = 'sync', first = 1, count = 10, ...options] = process.argv.slice(2)
const run = {
  sync: runRandomSync,
  planner: runRandomPlanner,
  series: runRandomSeries,
  offline: runOfflineSeries,
  fields: runRandomFields,
  events: runEventChanges,
}[kind]
if (!run) throw new Error(`no such walk: ${kind}`)
const seeds = Array.from({ length: Number(count) }, (_, place) => Number(first) + place)
let failures = 0
const work = async () => {
  for (let seed = seeds.shift(); seed !== undefined; seed = seeds.shift()) {
    try {
      const { faults, isSettled, shown, story } = await run(seed, options as WalkOption[])
      if (isSettled && !faults.length) continue
      failures += 1
      await writeFile(`/tmp/${kind}-${seed}.txt`, `${story.join('\n')}\n${JSON.stringify(shown, null, 1)}`)
      console.log(`seed ${seed}: settled=${isSettled} ${faults.join('; ')}`)
    } catch (error) {
      failures += 1
      console.log(`seed ${seed}:`, error)
    }
  }
}
// these two change the time zone of the process
await Promise.all(kind === 'offline' || kind === 'events' ? [work()] : [work(), work(), work(), work()])
console.log(`${failures} of ${count} seeds failed`)
