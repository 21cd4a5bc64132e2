/**
 * Measures the first sync of a full calendar, to-do list and bookshelf at 20 ms a cloud answer, what later runs cost,
 * and how fast a day and a month are answered: `npx node dev/bench/planner_sync.ts`.
 */
import { addDays, localDay } from '../../src/base/utils/local_days.ts'
import { SyncDevice } from '../../src/core/testing/sync_device.ts'
import { startCloud } from '../cloud/cloud.ts'
import { WaitWatch } from './wait_watch.ts'

const NOTES_PER_BOOK = 20
const RUNS = 21

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
await cloud.control.seedLarge({ userId, notes: 0, folders: 0, schedules: 3000, things: 2000, books: 500 })
const books = cloud.control.state({ userId })['books'] as { cloudId: string }[]
cloud.store.writeInThePast(2 * books.length * NOTES_PER_BOOK, () => {
  for (const { cloudId } of books) for (let place = 0; place < NOTES_PER_BOOK; place++) addNote(cloudId, place)
})
cloud.control.fault({ path: '', delay: 20, count: Infinity })
const device = await SyncDevice.open(cloud, userId)
const watch = new WaitWatch(device.core.port)
for (const event of ['calendar', 'things', 'book']) await measureRun(`first ${event}`, event)
for (const event of ['calendar', 'things', 'book']) await measureRun(`next ${event}`, event)

const today = new Date()
const startDay = new Date(today.getFullYear(), today.getMonth(), 1).getTime()
await measure('a day', () => device.ask('/schedule/dayAllSchedule', { day: localDay(today) }))
await measure('a month', () =>
  device.ask('/schedule/getScheduleAllByRange', { startDay, endDay: +addDays(startDay, 31) }),
)
await measure('marked days', () => device.ask('/schedule/getScheduleDate'))
await measure("a day's to-dos", () => device.ask('/things/getTheDayAll', { day: localDay(today) }))
await measure('all books', () => device.ask('/book/listV2'))
await measure('one event more', (run) =>
  device.ask('/schedule/createSchedule', { uuid: `new ${run}`, title: '新', startDay, endDay: startDay }),
)
await measure('one to-do done', async () => {
  const [thing] = await device.ask('/things/todayList')
  if (thing) await device.ask('/things/setIsDone', { id: thing.id })
})
await watch.stop()
await device.close()
await cloud.close()

function addNote(bookCloudId: string, place: number): void {
  const privateData = { readPage: place, page: 1, totalPage: 0, ulImagePath: [], marker: '南方之嘉木也'.repeat(20) }
  const readNoteInfo = JSON.stringify({ updateTime: Date.now(), privateData })
  const note = { bookCloudId, noteType: 0, status: 0, cloudFileUrls: [], content: JSON.stringify({ readNoteInfo }) }
  cloud.shelf.saveNote(userId, { ...note, noteCloudId: `${bookCloudId}-${place}` })
}

async function measureRun(name: string, event: string): Promise<void> {
  const start = performance.now()
  const { lastSyncSucceeded } = await device.sync({ event })
  const longest = await watch.longest()
  const seconds = ((performance.now() - start) / 1000).toFixed(1)
  console.log(
    `${name}: ${lastSyncSucceeded ? 'ok' : 'FAILED'}, ${seconds} s, status after at most ${longest.toFixed(0)} ms`,
  )
}

async function measure(name: string, ask: (run: number) => Promise<unknown>): Promise<void> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    const start = performance.now()
    await ask(run)
    times.push(performance.now() - start)
  }
  const sorted = times.toSorted((a, b) => a - b)
  console.log(`${name}: ${sorted[RUNS >> 1]?.toFixed(1)} ms, at most ${sorted.at(-1)?.toFixed(1)} ms`)
}
