/**
 * Measures what people feel on a large account, beside the goals:
 *
 *   npm run bench                 10,000 notes of all kinds, and the rest in proportion; then every subject
 *   npm run bench -- --short      a tenth of the account, without the subjects, in one minute
 *   npm run bench -- --subjects   only what subjects.ts lists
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
import { measureSubjects } from './subjects.ts'
import { measureWindow } from './window_goals.ts'

const { values } = parseArgs({
  options: { short: { type: 'boolean', default: false }, subjects: { type: 'boolean', default: false } },
})
const table = new GoalTable()

await buildStale()
if (!values.subjects) await measureAccount(values.short)
if (!values.short) await measureSubjects(table)
table.print()

async function measureAccount(isShort: boolean): Promise<void> {
  const size = isShort
    ? { notes: 1000, folders: 50, schedules: 300, things: 200, books: 50 }
    : { notes: 10_000, folders: 500, schedules: 3000, things: 2000, books: 500 }
  const cloud = await startCloud()
  const program = new ProgramProcess(cloud.url)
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
      await measureWindow(table, program, { login: cloud.accounts.loginAnswer(session), session }, isShort ? 3 : 5)
      await table.calibrate()
      await measureMirror(table, isShort ? 10 : 60)
      await device.crash()
      await measureKills(table, device, isShort ? 10 : 30)
    } finally {
      await device.core.stop()
    }
  } finally {
    await program.remove()
    await cloud.close()
  }
}
