/**
 * Measures the whole program with a saved session and 10,000 notes: from its start to a main window that shows and
 * gets the notes of a folder from the core.
 *
 *   npx node dev/bench/program_start.ts
 */
import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { startCloud } from '../cloud/cloud.ts'
import { makeDataFolder } from './make_data_folder.ts'

const RUNS = 7
const FIRST_ROWS = `(async () => {
  const request = { method: 'POST', path: '/list/listInDirById', body: 'dirId=0' }
  const headers = { ...await shell.signCoreRequest(request), 'Content-Type': 'application/x-www-form-urlencoded' }
  return (await fetch('http://127.0.0.1:' + shell.port() + request.path, { ...request, headers })).json()
})()`

await buildStale()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
program.writeFile('offline_info', JSON.stringify(cloud.control.logIn({ userId })))
await makeDataFolder({ appData: program.folders.appData, userId })
const times: number[] = []
for (let run = 0; run < RUNS; run++) {
  const started = performance.now()
  program.start()
  // oxlint-disable no-await-in-loop -- one start after the other
  while (!(await program.windows()).includes('main')) continue
  await program.evaluate('main', FIRST_ROWS)
  times.push(Math.round(performance.now() - started))
  program.stop()
  await program.exited()
}
console.log(`start to a usable main window: ${times.toSorted((a, b) => a - b)[RUNS >> 1]} ms (${times.join(', ')})`)
await program.remove()
await cloud.close()
