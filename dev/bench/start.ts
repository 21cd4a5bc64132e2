/**
 * Measures how long the built program takes from its start to a usable list of 10,000 notes, without anything else that
 * `npm run bench` looks at.
 *
 *   npx node dev/bench/start.ts
 */
import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { startCloud } from '../cloud/cloud.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { measureStarts } from './window_goals.ts'

const STARTS = 9

await buildStale()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const table = new GoalTable()
try {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await makeDataFolder({ appData: program.folders.appData, userId })
  program.setVariable('STRIVO_SELFTEST', '1')
  program.start()
  await signIn(program, cloud, userId)
  await cloud.close() // an empty one would take the folders away
  await table.calibrate()
  await measureStarts(table, program, STARTS)
} finally {
  await program.remove()
}
table.print()
