/** Runs the random sync with many seeds: `npx node dev/bench/sync_seeds.ts FIRST COUNT [maps] [twins] [damage] [queues]`. */
import { writeFile } from 'node:fs/promises'
import { runRandomSync } from '../../src/core/testing/random_sync.ts'

/**
 * Both numbers have to stand before any option: `7 3 maps` runs seeds 7, 8 and 9. The defaults
 * apply only to arguments left out, so a word in a number's place becomes NaN.
 */
const [first = 1, count = 10] = process.argv.slice(2, 4).map(Number)
const has = (option: string) => process.argv.includes(option)
const options = {
  hasMaps: has('maps'),
  hasTwins: has('twins'),
  hasDamage: has('damage'),
  hasQueues: has('queues'),
}
const seeds = Array.from({ length: count }, (_, place) => first + place)
let failures = 0
/**
 * Four of these share one queue. `shift` takes a seed without a pause in between, so no seed runs
 * twice. A run that throws counts as a failure and the worker goes on with the next seed.
 */
const work = async () => {
  for (let seed = seeds.shift(); seed !== undefined; seed = seeds.shift()) {
    try {
      const { lost, takenBack, isSettled, shown, story } = await runRandomSync(seed, options)
      if (isSettled && !lost.length && !takenBack.length) continue
      failures += 1
      // The whole story goes to a file; the console gets it only when a single seed was asked for.
      await writeFile(`/tmp/seed-${seed}.txt`, `${story.join('\n')}\n${JSON.stringify(shown, null, 1)}`)
      console.log(`seed ${seed}: settled=${isSettled} lost=${lost.join(' ')} taken back=${takenBack.join(', ')}`)
      if (count === 1) console.log(story.join('\n'), JSON.stringify(shown, null, 1))
    } catch (error) {
      failures += 1
      console.log(`seed ${seed}:`, error)
    }
  }
}
await Promise.all([work(), work(), work(), work()])
console.log(`${failures} of ${count} seeds failed`)
