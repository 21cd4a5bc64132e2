/** The agent server with 300 skills: its start, a reuse (goal: 50 ms), a turn and its end. `npx node dev/bench/agent_server.ts` */
import { loadavg } from 'node:os'
import { openAgentHarness, runScriptedTurn } from '../../src/core/testing/agent_harness.ts'

/**
 * Writes 300 skills into the harness's home, then times the runtime's first start, its reuse, a
 * scripted turn and its disposal. The order matters: each step works on the runtime that the step
 * before it left running, and the harness is closed even when one throws.
 */
const SKILLS = 300
const harness = await openAgentHarness()
const { bootstrap, home } = harness
try {
  for (let skill = 0; skill < SKILLS; skill++) await home.writeSkill(`skill-${skill}`)
  await measure('first start', 1, () => bootstrap.ensureRuntime())
  await measure(`reuse with ${SKILLS} skills`, 31, () => bootstrap.ensureRuntime())
  const runtime = await bootstrap.ensureRuntime()
  await measure('a scripted turn', 5, () => runScriptedTurn(runtime, []))
  await measure('stop', 1, () => bootstrap.disposeRuntime())
  console.log(`load average ${loadavg()[0]?.toFixed(1)}`)
} finally {
  await harness.close()
}

async function measure(name: string, rounds: number, work: () => Promise<unknown>): Promise<void> {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  times.sort((a, b) => a - b)
  // `rounds >> 1` is the middle of the sorted times: index 15 of 31, or 0 of 1, where median and
  // best are the same number.
  console.log(`${name}: median ${times[rounds >> 1]?.toFixed(0)} ms, best ${times[0]?.toFixed(0)} ms`)
}
