/**
 * Measures what people feel on a large account, beside the goals:
 *
 *   npm run bench                 10,000 notes of all kinds, and the rest in proportion; about six minutes
 *   npm run bench -- --short      a tenth of it, in one minute
 *
 * The other files here look at one subject more closely.
 */
import { parseArgs } from 'node:util'
import { buildStale } from '../../scripts/build_stale.ts'
import { SyncDevice } from '../../src/core/testing/sync_device.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { startCloud } from '../cloud/cloud.ts'
import { measureCore } from './core_goals.ts'
import { GoalTable } from './goal_table.ts'
import { measureKills } from './kills.ts'
import { measureMirror } from './mirror.ts'
import { measureWindow } from './window_goals.ts'

const { values } = parseArgs({ options: { short: { type: 'boolean', default: false } } })
const size = values.short
  ? { notes: 1000, folders: 50, schedules: 300, things: 200, books: 50 }
  : { notes: 10_000, folders: 500, schedules: 3000, things: 2000, books: 500 }

await buildStale()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const table = new GoalTable()
try {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await cloud.control.seedLarge({ userId, ...size })
  cloud.control.fault({ path: '', delay: 20, count: Infinity })
  await table.calibrate()
  const device = await SyncDevice.open(cloud, userId, program.folders.appData)
  try {
    await measureCore(table, device, size.notes)
    await device.core.stop()
    await table.calibrate()
    const session = cloud.control.logIn({ userId })
    await measureWindow(table, program, { login: cloud.accounts.loginAnswer(session), session }, values.short ? 3 : 5)
    await table.calibrate()
    await measureMirror(table, values.short ? 10 : 60)
    await device.crash()
    await measureKills(table, device, values.short ? 10 : 30)
  } finally {
    await device.core.stop()
  }
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
