/** Turns through a real core and agent server, with a model that answers at once. `npx node dev/bench/assistant_turn.ts` */
import { randomBytes } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { loadavg } from 'node:os'
import { join } from 'node:path'
import { AssistantHome } from '../../src/core/testing/assistant_home.ts'
import { ChatStream } from '../../src/core/testing/chat_client.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { type ScriptStep, script } from '../model/scripted_model.ts'
import { WaitWatch } from './wait_watch.ts'

const WARM_ROUNDS = 15

const home = await AssistantHome.create()
const core = await startCore({ appData: home.appData, env: home.env })
const watch = new WaitWatch(core.port)
try {
  const cold = await play({ say: '你好' })
  console.log(`first words, cold (goal: 5000 ms): ${cold.firstWords.toFixed(0)} ms`)
  const warm = []
  for (let round = 0; round < WARM_ROUNDS; round++) warm.push(await play({ say: '你好' }, cold.sessionId))
  console.log(`first words, warm (goal: 300 ms): ${median(warm.map(({ firstWords }) => firstWords))} ms`)
  console.log(`from the model to the page (goal: 50 ms): ${median(warm.map(({ transit }) => transit))} ms`)

  await watch.longest()
  const start = performance.now()
  const others = Array.from({ length: 5 }, () => play({ think: 'abcd'.repeat(200), say: 'efgh', repeat: 2000 }))
  const [long] = await Promise.all([play({ say: 'abcd', repeat: 50_000 }), ...others])
  if (long.text !== 'abcd'.repeat(50_000)) throw new Error('the long answer is not whole')
  console.log(`50,000 pieces beside five turns: ${(performance.now() - start).toFixed(0)} ms`)
  console.log(`the core's longest wait meanwhile (goal: 100 ms): ${(await watch.longest()).toFixed(0)} ms`)

  const path = join(home.cwd, 'large.bin')
  await writeFile(path, randomBytes(50 << 20))
  const promptMs = async (attachments: { path: string }[]) =>
    (await new ChatStream(core, { userMessage: '你好', sessionId: cold.sessionId, attachments }).result()).timing
      ?.promptMs ?? Number.NaN
  const prompts = []
  for (let round = 0; round < WARM_ROUNDS; round++) prompts.push(await promptMs([]))
  console.log(`the prompt is ready after (goal: 50 ms): ${median(prompts)} ms`)
  await watch.longest()
  console.log(`ten files of 50 MB are copied in ${await promptMs(Array.from({ length: 10 }, () => ({ path })))} ms`)
  console.log(`the core's longest wait meanwhile (goal: 100 ms): ${(await watch.longest()).toFixed(0)} ms`)
  console.log(`load average ${loadavg()[0]?.toFixed(1)}`)
} finally {
  await watch.stop()
  await core.stop()
  await home.remove()
}

async function play(step: ScriptStep, sessionId?: string) {
  const start = performance.now()
  const turn = new ChatStream(core, { userMessage: script(step), sessionId })
  let firstPieceAt = 0
  turn.onFrame = ({ event }) => void (firstPieceAt ||= event === 'delta' ? performance.now() : 0)
  const result = await turn.result()
  if (!result.ok) throw new Error(result.error)
  const transit = firstPieceAt - (home.model.calls.at(-1)?.receivedAt ?? 0)
  return { firstWords: firstPieceAt - start, transit, text: turn.text, sessionId: result.sessionId }
}

function median(times: number[]): string | undefined {
  return times.toSorted((a, b) => a - b)[times.length >> 1]?.toFixed(0)
}
