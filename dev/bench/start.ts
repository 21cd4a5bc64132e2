/**
 * Measures how long the built program takes from its start to a usable list of 10,000 notes, without anything else that
 * `npm run bench` looks at.
 *
 *   npx node dev/bench/start.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'
import { measureStarts } from './window_goals.ts'

const STARTS = 9

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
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
