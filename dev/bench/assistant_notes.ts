/** What a long note costs the core, beside the same text as a plain answer. Linux. `npx node dev/bench/assistant_notes.ts` */
import { readFileSync } from 'node:fs'
import { loadavg } from 'node:os'
import { AssistantHome } from '../../src/core/testing/assistant_home.ts'
import { ChatStream } from '../../src/core/testing/chat_client.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { type ScriptStep, script } from '../model/scripted_model.ts'

const ROUNDS = 5
const MS_PER_TICK = 10
const SKILL = { tool: 'skill', args: { name: 'strivo-compose' } }
/** 80,000 characters in 20,000 pieces. */
const TEXT = { say: `# 桥\n${'一段没有换行的正文。'.repeat(39)}……\n\n\n`, repeat: 200, pieceLength: 4 }

const home = await AssistantHome.create()
const core = await startCore({ appData: home.appData, env: home.env })
try {
  await workFor(SKILL, TEXT)
  for (const [kind, steps] of Object.entries({ 'a plain answer': [TEXT], 'a note': [SKILL, TEXT] })) {
    const costs = []
    for (let round = 0; round < ROUNDS; round++) costs.push(await workFor(...steps))
    console.log(`the core's work for ${kind} (goal: 1000 ms): ${costs.toSorted((a, b) => a - b)[ROUNDS >> 1]} ms`)
  }
  console.log(`load average ${loadavg()[0]?.toFixed(1)}`)
} finally {
  await core.stop()
  await home.remove()
}

/** The processor's time in ms, of all that the core does for the turn. */
async function workFor(...steps: ScriptStep[]): Promise<number> {
  const before = coreTime()
  const { ok, reply = '' } = await new ChatStream(core, { userMessage: script(...steps) }).result()
  if (!ok || reply.length < 79_000) throw new Error('the answer is not whole')
  return coreTime() - before
}

function coreTime(): number {
  const [, fields = ''] = readFileSync(`/proc/${core.child.pid}/stat`, 'utf8').split(') ')
  const [user = 0, system = 0] = fields.split(' ').slice(11, 13).map(Number)
  return (user + system) * MS_PER_TICK
}
