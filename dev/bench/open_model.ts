/** Measures the API for outside tools on a large account: `npx node dev/bench/open_model.ts [NOTES]`. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { OpenModelNoteItem } from '../../src/base/open_model_routes.ts'
import { type CoreProcess, startCore } from '../../src/core/testing/core_process.ts'
import { OutsideTool } from '../../src/core/testing/outside_tool.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { Random } from './random.ts'
import { median } from './reference.ts'
import { WaitWatch } from './wait_watch.ts'

const appData = await mkdtemp(join(tmpdir(), 'bench-open-model-'))
await makeDataFolder({ appData, notes: Number(process.argv[2] ?? 10_000) })
const table = new GoalTable()
const random = new Random(3)
let core = await startCore({ appData })
const tool = new OutsideTool(() => core.port)
const search = (keyword: string) => tool.ask<OpenModelNoteItem[]>('/open-model-note/search', { keyword })
try {
  const ids = (await core.call('/list/list')).data?.map((note) => note.noteId) ?? []
  const plainRename = await medianOf(() => rename(core, random.pick(ids)))
  await core.stop()
  core = await startCore({ appData, isOpenModelOn: true })
  await fillIndex(ids)

  await table.calibrate()
  const watch = new WaitWatch(core.port)
  table.add('a search with few hits', await medianOf(() => search(String(1000 + random.below(9000)))), 50)
  table.add('a search that most notes match', await medianOf(() => search('合同里的两处修改')), 1000)
  table.add(
    'a rename, slower for the index by',
    (await medianOf(() => rename(core, random.pick(ids)))) - plainRename,
    20,
  )
  const speech = Array.from({ length: 200_000 }, () => String.fromCodePoint(0x4e00 + random.below(2000))).join('')
  table.add('200,000 characters, saved until found', await timed(() => saveAndFind(speech, 'longspeech')), 3000)
  table.add('a usual note, saved until found', await medianOf(() => saveAndFind('', `w${random.below(1e9)}`)), 1000)
  table.add('longest time that the core answered nobody', await watch.longest(), 100)
  await watch.stop()
} finally {
  await core.stop()
  await rm(appData, { recursive: true, force: true })
}
table.print()

/** Only a note that changes enters the index, 40 of them a second. */
async function fillIndex(ids: readonly string[]): Promise<void> {
  for (let start = 0; start < ids.length; start += 200)
    await Promise.all(ids.slice(start, start + 200).map((noteId) => core.call('/list/cancelTop', { noteId })))
  await saveAndFind('', 'lastofall')
}

async function saveAndFind(text: string, word: string): Promise<void> {
  const contentText = `${'开头的话。'.repeat(30)}${text} ${word}`
  await core.call('/note/createNote', { noteName: '新笔记', html: `<p>${contentText}</p>`, contentText })
  while (!(await search(word)).length) await delay(20)
}

function rename(one: CoreProcess, noteId: string): Promise<unknown> {
  return one.call('/list/renameNote', { noteId, noteName: `改名 ${random.below(1e6)}` })
}

async function medianOf(work: () => Promise<unknown>): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < 15; run++) times.push(await timed(work))
  return median(times)
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}
