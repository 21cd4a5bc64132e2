/**
 * Measures how soon an answer is in WeChat once the model has ended it.
 *
 *   npx node dev/bench/assistant_wechat.ts
 */
import { setTimeout as delay } from 'node:timers/promises'
import { buildStale } from '../../scripts/build_stale.ts'
import { AssistantHome } from '../../src/core/testing/assistant_home.ts'
import { callAssistant } from '../../src/core/testing/chat_client.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { startCloud } from '../cloud/cloud.ts'
import { script } from '../model/scripted_model.ts'
import { GoalTable } from './goal_table.ts'

/**
 * Starts a cloud and a core that is signed in to it, links WeChat through a code that the cloud
 * scans, and then writes messages one at a time. Each round waits until the model has closed its
 * answer, and from there times the arrival of a WeChat message in the cloud's records.
 */
const ROUNDS = 10
const median = (values: readonly number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1] ?? NaN

await buildStale(['processes'])
const cloud = await startCloud()
const { control } = cloud
const home = await AssistantHome.create()
const { userId } = control.createAccount({ mobile: '13800000001', password: 'secret1' })
const session = control.logIn({ userId })
const core = await startCore({ userId, session, cloud: cloud.url, appData: home.appData, env: home.env })
const table = new GoalTable()
try {
  await table.calibrate()
  const code = await callAssistant(core, 'POST /wechat/runtime/create-qrcode', { body: {} })
  // The scan belongs between the two requests: the code must exist first, and the check then finds
  // it scanned.
  control.scanWechatCode()
  const qrcode = code.success ? code.data.qrcode : ''
  await callAssistant(core, 'POST /wechat/runtime/check-qrcode', { body: { qrcode } })
  const waits = []
  // the first message starts the agent server
  for (let round = 0; round <= ROUNDS; round++) {
    // Both counts are taken before the message is written; taken later, they could include its
    // results, and the loops below would wait forever.
    const [calls, sent] = [home.model.calls.length, control.wechatMessages().length]
    control.writeFromWechat({ text: `第 ${round} 条 ${script({ say: '好', repeat: 50 })}` })
    // The first condition waits for this round's call to appear, the second for its answer to end.
    // Without the first, the closed call of the round before would pass at once.
    while (home.model.calls.length === calls || home.model.calls.at(-1)?.isOpen) await delay(1)
    const end = performance.now()
    while (control.wechatMessages().length === sent) await delay(1)
    waits.push(performance.now() - end)
  }
  table.add("from an answer's end to WeChat", median(waits.slice(1)), 300)
} finally {
  core.child.kill('SIGTERM')
  // The core must be gone before its home is removed, or it could still write there.
  await core.exited
  await Promise.all([home.remove(), cloud.close()])
}
table.print()
