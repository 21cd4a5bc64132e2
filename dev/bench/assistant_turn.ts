/** Turns through a real core and agent server, with a model that answers at once. `npx node dev/bench/assistant_turn.ts` */
import { randomBytes } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { AssistantHome } from '../../src/core/testing/assistant_home.ts'
import { ChatStream } from '../../src/core/testing/chat_client.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { type ScriptStep, script } from '../model/scripted_model.ts'
import { GoalTable } from './goal_table.ts'
import { median } from './reference.ts'
import { WaitWatch } from './wait_watch.ts'

/**
 * Plays turns against one core with a scripted model: a cold one, warm ones in the same session, a
 * long answer beside five others, and prompts without and with large files. The cold turn has to
 * come first, since it starts what the warm ones reuse. The watch is read just before each heavy
 * load, with the result dropped, and again after it, so that the second reading is about that
 * load.
 */
const WARM_ROUNDS = 15

const home = await AssistantHome.create()
const core = await startCore({ appData: home.appData, env: home.env })
const watch = new WaitWatch(core.port)
const table = new GoalTable()
try {
  await table.calibrate()
  const cold = await play({ say: '你好' })
  table.add('first words, cold', cold.firstWords, 5000)
  const warm = []
  for (let round = 0; round < WARM_ROUNDS; round++) warm.push(await play({ say: '你好' }, cold.sessionId))
  table.add('first words, warm', median(warm.map(({ firstWords }) => firstWords)), 300)
  table.add('from the model to the page', median(warm.map(({ transit }) => transit)), 50)

  await watch.longest()
  const start = performance.now()
  // These five are already under way when the long turn is sent, as `play` runs up to its first
  // wait as soon as it is called.
  const others = Array.from({ length: 5 }, () => play({ think: 'abcd'.repeat(200), say: 'efgh', repeat: 2000 }))
  const [long] = await Promise.all([play({ say: 'abcd', repeat: 50_000 }), ...others])
  // A lost piece would make the answer shorter than 200,000 characters, and a time for half an
  // answer would mean nothing.
  if (long.text !== 'abcd'.repeat(50_000)) throw new Error('the long answer is not whole')
  console.log(`50,000 pieces beside five turns: ${(performance.now() - start).toFixed(0)} ms`)
  table.add('longest wait for the core meanwhile', await watch.longest(), 100)

  const path = join(home.cwd, 'large.bin')
  await writeFile(path, randomBytes(50 << 20))
  // A result without timing becomes NaN and not 0, which would pass for a very fast prompt.
  const promptMs = async (attachments: { path: string }[]) =>
    (await new ChatStream(core, { userMessage: '你好', sessionId: cold.sessionId, attachments }).result()).timing
      ?.promptMs ?? Number.NaN
  const prompts = []
  for (let round = 0; round < WARM_ROUNDS; round++) prompts.push(await promptMs([]))
  table.add('the prompt is ready', median(prompts), 50)
  await watch.longest()
  // The ten attachments all name the one file on the disk, so 500 MB are copied though only 50
  // were written.
  console.log(`ten files of 50 MB are copied in ${await promptMs(Array.from({ length: 10 }, () => ({ path })))} ms`)
  table.add('longest wait for the core while they are copied', await watch.longest(), 100)
} finally {
  // The watch goes first, since it works on the port of the core that stops next.
  await watch.stop()
  await core.stop()
  await home.remove()
}
table.print()

async function play(step: ScriptStep, sessionId?: string) {
  const start = performance.now()
  const turn = new ChatStream(core, { userMessage: script(step), sessionId })
  let firstPieceAt = 0
  // Other events assign 0, which leaves the field open for the first delta; once that has set a
  // time, `||=` changes nothing more.
  turn.onFrame = ({ event }) => void (firstPieceAt ||= event === 'delta' ? performance.now() : 0)
  const result = await turn.result()
  if (!result.ok) throw new Error(result.error)
  // The model's latest call is this turn's own only while no other turn runs, so `transit` is used
  // from the warm rounds alone, not from the parallel ones.
  const transit = firstPieceAt - (home.model.calls.at(-1)?.receivedAt ?? 0)
  return { firstWords: firstPieceAt - start, transit, text: turn.text, sessionId: result.sessionId }
}
