/**
 * Runs the random calendar, to-dos and bookshelf with many seeds: `npx node dev/bench/planner_seeds.ts FIRST COUNT [damage]`.
 * With `series` it is the weekly meeting that two computers change.
 */
import { writeFile } from 'node:fs/promises'
import { runRandomPlanner } from '../../src/core/testing/random_planner.ts'
import { runRandomSeries } from '../../src/core/testing/random_series.ts'

const [first = 1, count = 10] = process.argv.slice(2, 4).map(Number)
const seeds = Array.from({ length: count }, (_, place) => first + place)
let failures = 0
const work = async () => {
  for (let seed = seeds.shift(); seed !== undefined; seed = seeds.shift()) {
    try {
      const { faults, isSettled, shown, story } = process.argv.includes('series')
        ? await runRandomSeries(seed)
        : await runRandomPlanner(seed, { hasDamage: process.argv.includes('damage') })
      if (isSettled && !faults.length) continue
      failures += 1
      await writeFile(`/tmp/planner-${seed}.txt`, `${story.join('\n')}\n${JSON.stringify(shown, null, 1)}`)
      console.log(`seed ${seed}: settled=${isSettled} ${faults.join('; ')}`)
    } catch (error) {
      failures += 1
      console.log(`seed ${seed}:`, error)
    }
  }
}
await Promise.all([work(), work(), work(), work()])
console.log(`${failures} of ${count} seeds failed`)
