/** Measures the API for outside tools on a large account: `npx node dev/bench/open_model.ts [NOTES]`. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { delay, limitConcurrency } from '../../src/base/async.ts'
import type { OpenModelNoteItem } from '../../src/base/open_model_routes.ts'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { fillNoteIndex } from '../../src/core/testing/full_note_index.ts'
import { OutsideTool } from '../../src/core/testing/outside_tool.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { Random } from './random.ts'
import { median } from './reference.ts'
import { WaitWatch } from './wait_watch.ts'

const RUNS = 21
const CALENDAR_ITEMS = 5000

const appData = await mkdtemp(join(tmpdir(), 'bench-open-model-'))
const notes = Number(process.argv[2] ?? 10_000)
const [data] = await Promise.all([makeDataFolder({ appData, notes }), makeDataFolder({ appData, notes, userId: 'u2' })])
/** The same notes without an index, to compare with at the same moment. */
const plain = await startCore({ appData, userId: 'u2' })
const records = (await plain.call('/list/list')).data ?? []
await fillNoteIndex(data, records)
const core = await startCore({ appData, isOpenModelOn: true })
const tool = new OutsideTool(() => core.port)
const search = (keyword: string) => tool.ask<OpenModelNoteItem[]>('/open-model-note/search', { keyword })
const [table, random] = [new GoalTable(), new Random(3)]
try {
  await fillCalendar()
  await saveAndFind('', 'firstword')
  await table.calibrate()
  const [watch, plainWatch] = [new WaitWatch(core.port), new WaitWatch(plain.port)]
  await measureIndex()
  table.add('longest time that the core answered nobody', await watch.longest(), 100)
  table.add('the same for the core without an index', await plainWatch.longest(), 100)
  await measureChanges()
  table.add('the same during these two', await watch.longest(), 100)
  await Promise.all([watch.stop(), plainWatch.stop()])
} finally {
  await Promise.all([core.stop(), plain.stop()])
  await rm(appData, { recursive: true, force: true })
}
table.print()

async function measureIndex(): Promise<void> {
  table.add('a search with few hits', await medianOf(() => search(String(1000 + random.below(9000)))), 50)
  table.add('a search that most notes match', await medianOf(() => search('合同里的两处修改')), 1000)
  const renames = new Map([core, plain].map((one): [CoreProcess, number[]] => [one, []]))
  // In random order: a write also waits for the disk work that the one before it has left.
  for (let run = 0; run < 4 * RUNS; run++) {
    const one = random.pick([core, plain])
    renames.get(one)?.push(await timed(() => rename(one)))
  }
  const [withIndex = 0, without = 0] = [...renames.values()].map(median)
  table.add(`a rename of ${without.toFixed(0)} ms, slower for the index by`, withIndex - without, 20)
  table.add('a usual note, saved until found', await medianOf(() => saveAndFind('', `w${random.below(1e9)}`)), 1000)
  // Four hours of talk, in which hardly any three characters come twice.
  const speech = Array.from({ length: 60_000 }, () => String.fromCodePoint(0x4e00 + random.below(2000))).join('')
  table.add('60,000 characters, saved until found', await timed(() => saveAndFind(speech, 'longspeech')), 1000)
}

async function measureChanges(): Promise<void> {
  const month = { startDay: '2030-05-01', endDay: '2030-05-31' }
  table.add('a month of the calendar', await medianOf(() => tool.ask('/open-model-schedule/overview', month)), 100)
  const id = records.slice(0, 500).map((note) => note.noteId)
  table.add('500 notes deleted at once', await timed(() => tool.ask('/open-model-note/file/delete', { id })), 1000)
}

/** Events and to-dos over a year, through the pages' routes, which push nothing. */
function fillCalendar(): Promise<void> {
  return limitConcurrency(Array(CALENDAR_ITEMS).keys(), 100, (place) => {
    const [title, start] = [`事 ${place}`, new Date(2030, 0, 1 + random.below(365), 9).getTime()]
    if (place % 5 < 2) return core.call('/things/add', { title, localId: '0', expireTime: start })
    const times = { startTime: start, startDay: start, endTime: start + 3e6, endDay: start }
    return core.call('/schedule/createSchedule', { id: place, uuid: String(place), title, ...times })
  })
}

async function saveAndFind(text: string, word: string): Promise<void> {
  const contentText = `${'开头的话。'.repeat(30)}${text} ${word}`
  await core.call('/note/createNote', { noteName: '新笔记', html: `<p>${contentText}</p>`, contentText })
  while (!(await search(word)).length) await delay(20)
}

function rename(one: CoreProcess): Promise<unknown> {
  return one.call('/list/renameNote', { noteId: random.pick(records).noteId, noteName: `改名 ${random.below(1e6)}` })
}

async function medianOf(work: () => Promise<unknown>): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) times.push(await timed(work))
  return median(times)
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}
