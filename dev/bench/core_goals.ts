/*
 * Puts one core through its work phase by phase: first sync, single events, the whole list, small
 * changes, small syncs, search and Word export. Each phase adds its figures to the caller's table,
 * while a watch on the core's port tells how long others had to wait. The phases build on each
 * other: the list can only be read once the first sync has brought the notes, and the later edits
 * pick from that list. The longest wait of all the phases becomes the last row.
 */
import type { SearchResultPage } from '../../src/base/core_events.ts'
import type { SyncDevice } from '../../src/core/testing/sync_device.ts'
import type { GoalTable } from './goal_table.ts'
import { Random } from './random.ts'
import { median } from './reference.ts'
import { WaitWatch } from './wait_watch.ts'
import { measureWordExport } from './word_export.ts'

const CHANGES = 20
const KEYWORD = '合同'

/** Measures the core alone: sync, changes, search, and how long it keeps others waiting meanwhile. */
export async function measureCore(table: GoalTable, device: SyncDevice, notes: number): Promise<void> {
  const watch = new WaitWatch(device.core.port)
  const waits: [string, number][] = []
  const waitsOf = async (phase: string) => waits.push([phase, await watch.longest()])

  const first = await timed(() => device.sync())
  // A rate, so the goal is a minimum: 6,000 notes in 40,000 ms are 150 notes/s, above the 120
  // wanted.
  table.add('first sync, 20 ms a cloud answer', notes / (first / 1000), 120, 'notes/s')
  await waitsOf('first sync')
  for (const event of ['calendar', 'things', 'book']) {
    await device.sync({ event })
    await waitsOf(event)
  }

  await table.calibrate()
  const all = await device.ask('/list/list')
  await waitsOf('the whole list')
  // The fixed seed makes runs over the same list pick the same notes, which keeps them comparable.
  const random = new Random(7)
  const changes: number[] = []
  for (let run = 0; run < CHANGES; run++) {
    const { noteId } = random.pick(all)
    // the flag goes again, since flagged notes stand first in the list
    for (const route of ['/list/setTop', '/list/cancelTop'] as const)
      changes.push(await timed(() => device.ask(route, { noteId })))
  }
  table.add("one change of a note's property answered", median(changes), 10)
  await waitsOf('changes')

  const syncs: number[] = []
  for (let run = 0; run < 5; run++) {
    // The renaming stays outside the timer. It only gives the following sync one edit to send.
    await device.ask('/list/renameNote', { noteId: random.pick(all).noteId, noteName: `改名 ${run}` })
    syncs.push(await timed(() => device.sync()))
  }
  table.add('sync after one edit', median(syncs), 200)
  await waitsOf('small syncs')

  const searches = []
  for (let run = 0; run < 3; run++) searches.push(await search(device))
  table.add('first search hits', median(searches.map(({ hits }) => hits)), 20)
  table.add('whole search', median(searches.map(({ whole }) => whole)), 1000)
  await waitsOf('search')

  await table.calibrate()
  await measureWordExport(table, device)
  await waitsOf('Word export')
  await watch.stop()
  console.log(`others waited up to: ${waits.map(([phase, wait]) => `${phase} ${wait.toFixed(0)} ms`).join(', ')}`)
  table.add('longest time that the core answered nobody', Math.max(...waits.map(([, wait]) => wait)), 100)
}

/**
 * Asks for page after page until the search is over. `hits` is the time to the first page that has
 * any result, and stays 0 if none has.
 */
async function search({ core }: SyncDevice): Promise<{ hits: number; whole: number }> {
  core.events.length = 0
  const start = performance.now()
  core.send('start_search', { keyword: KEYWORD })
  for (let hits = 0; ;) {
    const page: SearchResultPage = await core.waitFor('search_note_result')
    // Emptied before the next page is asked for: later, it could throw away the new answer, and
    // without it the old page would still be there to be found.
    core.events.length = 0
    if (page.data.length) hits ||= performance.now() - start
    // A page with `isStart` tells the end by `end`, the others by `endFlag`.
    if (page.isStart ? page.end : page.endFlag === 31) return { hits, whole: performance.now() - start }
    core.send('search_next')
  }
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}
