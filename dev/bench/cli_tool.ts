/** Measures `strivo-cli`, also while its daemon fetches a large account: `npx node dev/bench/cli_tool.ts [NOTES]`. */
import type { SyncStatus } from '../../src/base/model/sync_status.ts'
import { CliTool } from '../../src/core/testing/cli_tool.ts'
import { startCloud } from '../cloud/cloud.ts'
import { GoalTable } from './goal_table.ts'
import { median } from './reference.ts'

/**
 * Times whole runs of the tool against a local cloud: simple options, a password login, commands
 * during the first sync, and commands once the daemon is idle. The steps build on each other, as
 * the login starts the daemon whose sync the loop then watches. Every run goes through `timed`,
 * which throws on a failing exit code, so a quick failure never counts as a quick command.
 */
const RUNS = 15
const notes = Number(process.argv[2] ?? 10_000)
const account = { mobile: '13800000001', password: 'secret1' }

const cloud = await startCloud()
const tool = new CliTool(cloud.url)
const table = new GoalTable()
try {
  await tool.run('--help') // builds what is stale
  await table.calibrate()
  table.add('--help', await medianOf('--help'), 300)
  table.add('--login-status', await medianOf('--login-status'), 300)

  const { userId } = cloud.control.createAccount(account)
  // the daemon's first sync fetches everything, and its row counts notes
  await cloud.control.seedLarge({ userId, notes, schedules: 0, things: 0, books: 0 })
  // `Infinity` keeps the delay on to the end; the two rows above were measured without it.
  cloud.control.fault({ path: '', delay: 20, count: Infinity })
  await table.calibrate()
  table.add(
    'a password login, until the daemon runs',
    await timed('--username', account.mobile, '--password', account.password),
    3000,
  )
  const [times, waits]: [number[], number[]] = [[], []]
  // The sync's length decides how many samples there are. The account must be large enough that
  // the sync outlasts the login, or both lists stay empty.
  while ((await syncStatus()).running) {
    times.push(await timed())
    const start = performance.now()
    // Sent straight to the daemon, without starting the tool, so `waits` holds the daemon's own
    // share of a command's time.
    await tool.send('{"args":[]}\n')
    waits.push(performance.now() - start)
  }
  const { lastSyncStartedAt, lastSyncCompletedAt, lastSyncSucceeded } = await syncStatus()
  // The loop also ends when a sync fails, and its speed would then be worthless.
  if (!lastSyncSucceeded) throw new Error('the first sync failed')
  // The two times are in milliseconds: 10,000 notes in 50,000 ms make 200 notes/s. Here more is
  // better, unlike in the other rows.
  table.add('first sync', notes / ((lastSyncCompletedAt - lastSyncStartedAt) / 1000), 120, 'notes/s')
  table.add(`the median of ${times.length} commands meanwhile`, median(times), 500)
  table.add('the longest of them', Math.max(...times), 500)
  table.add('the longest time that the daemon itself took', Math.max(...waits), 100)
  await table.calibrate()
  // Without arguments this is the same command as in the loop, so the two rows can be compared.
  table.add('a command to an idle daemon', await medianOf(), 500)
} finally {
  await tool.remove()
  await cloud.close()
}
table.print()

async function medianOf(...args: readonly string[]): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) times.push(await timed(...args))
  return median(times)
}

async function timed(...args: readonly string[]): Promise<number> {
  const start = performance.now()
  const { code, err } = await tool.run(...args)
  if (code !== 0) throw new Error(`strivo-cli ${args[0] ?? ''}: ${err}`)
  return performance.now() - start
}

async function syncStatus(): Promise<SyncStatus> {
  const response = await fetch(`http://127.0.0.1:${tool.port}/sync/status`)
  return ((await response.json()) as { data: SyncStatus }).data
}
