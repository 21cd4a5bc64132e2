import { appendFile, cp, mkdtemp, readFile, readdir, truncate, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { Random } from '../../../../dev/bench/random.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'
import { ChangeJournal, FileMark } from './change_journal.ts'
import { mergeJournals } from './journaled_file.ts'
import type { RecordKind } from './record_changes.ts'
import { openRecordFile } from './record_file.ts'

interface Row {
  readonly id: number
  readonly text: string
  readonly isTop?: boolean
  readonly localActionV2?: number
}

const NAME = 'rows.json'
const kind = { idOf: (row: Row) => String(row.id) }
const open = (folder: string, more: Partial<RecordKind<Row>> = {}) =>
  openRecordFile<Row>(join(folder, NAME), { list: [], version: 3 }, { ...kind, ...more })
const textOf = (list: readonly Row[]) => JSON.stringify({ list, version: 3 }, null, 2)

let root = ''
let copies = 0
beforeEach(async () => {
  root = await mkdtemp(join(tmpdir(), 'record-file-'))
  return async () => {
    await mergeJournals()
    await removeFolder(root)
  }
})

/** What a kill would leave just now, in a folder of its own. */
async function killed(folder: string): Promise<string> {
  const copy = join(root, `copy-${(copies += 1)}`)
  await cp(folder, copy, { recursive: true })
  return copy
}

test('after a kill at any moment the list is what was last answered, and a merged file is its plain JSON text', async () => {
  let folder = await killed(await mkdtemp(join(root, 'first-')))
  const random = new Random(5)
  let id = 0
  const row = (): Row => ({ id: (id += 1), text: '会议 "}"\n'.repeat(random.below(30)) })
  let { file } = await open(folder)
  let rows: Row[] = []
  const add = (count: number) => {
    const added = Array.from({ length: count }, row)
    rows.push(...added)
    return file.mergeAndAppend(() => undefined, added)
  }
  const change = () => {
    const place = random.below(rows.length)
    const { text } = row()
    rows = rows.with(place, { id: rows[place]?.id ?? 0, text })
    return file.merge(place, { text })
  }
  const steps = [
    () => add(1 + random.below(100)),
    () => add(1),
    change,
    change,
    () => Promise.all([change(), add(2), change()]),
    () => {
      const rest = random.below(40)
      rows = rows.filter((one) => one.id % 40 !== rest)
      return file.remove((one) => one.id % 40 === rest)
    },
    () => {
      rows = rows.toReversed()
      return file.replaceAll(file.list.toReversed())
    },
    async () => {
      folder = await killed(folder)
      ;({ file } = await open(folder))
    },
    async () => {
      await mergeJournals()
      expect(await readdir(folder)).toEqual([NAME])
      expect(await readFile(join(folder, NAME), 'utf8')).toBe(textOf(rows))
    },
  ]
  await add(600)
  for (let step = 0; step < 30; step++) {
    await random.pick(steps)()
    expect((await open(await killed(folder))).file.list).toEqual(rows)
  }
})

const long = '会议'.repeat(200)
const rows = (...ids: number[]): Row[] => ids.map((id) => ({ id, text: `${id} ${long}` }))
const hundred = rows(...Array.from({ length: 100 }, (_, place) => place))
const topped = { ...rows(1)[0], id: 1, text: '新', isTop: true }
const added = { id: 100, text: `100 ${long}`, localActionV2: 4 }
/** Row 1 is changed twice, 2 removed, 100 added. */
const changed = [...hundred.filter(({ id }) => id !== 2).with(1, topped), added]

test('a change stays when another program has given its record a new id meanwhile', async () => {
  const path = join(root, NAME)
  await writeFile(path, textOf(hundred))
  const { file } = await open(root)
  await file.merge(1, { text: '新' })
  const others = hundred.with(1, { ...rows(1)[0], id: 200, text: '旧' })
  await writeFile(path, textOf(others))
  const next = await open(root, { mayHaveNewId: ({ id }) => id === 1 })
  expect(next.file.list).toEqual([...others, { id: 1, text: '新' }])
})

test.each<[string, (path: string, journal: string) => Promise<unknown>, readonly Row[]]>([
  ['whole', async () => undefined, changed],
  ['doubled', async (_path, journal) => appendFile(journal, await readFile(journal)), changed],
  ['cut to nothing', async (_path, journal) => truncate(journal, 0), hundred],
  [
    'cut in its last line',
    async (_path, journal) => truncate(journal, (await readFile(journal)).length - 9),
    changed.slice(0, -1),
  ],
  [
    'damaged in the middle',
    async (_path, journal) => {
      const lines = (await readFile(journal, 'utf8')).split('\n')
      await writeFile(journal, lines.with(1, '00000000 damaged').join('\n'))
    },
    changed,
  ],
  [
    'older than its file, which a crash has kept from taking it away',
    async (path) => {
      const merged = textOf(rows(7))
      const mark = new FileMark()
      mark.add(merged)
      await (await ChangeJournal.of(path)).mergedInto(mark)
      await writeFile(path, merged)
    },
    rows(7),
  ],
  [
    'unknown to the program that has changed the file since',
    async (path) => {
      const others = hundred.filter(({ id }) => id !== 3).with(1, { ...rows(1)[0], id: 1, text: '别处' })
      await writeFile(path, textOf([...others, ...rows(200)]))
    },
    [...changed.filter(({ id }) => id < 100 && id !== 3).with(1, { ...topped, text: '别处' }), ...rows(200), added],
  ],
  [
    'unknown to the program that has fetched the new record from the cloud',
    async (path) => writeFile(path, textOf([...hundred, { id: 100, text: '改名之前' }])),
    changed,
  ],
  ['beside a file that was cut short', async (path) => truncate(path, 2000), [...rows(0), topped, added]],
])('a journal that is %s: what it still has counts, and nothing comes back', async (name, damage, expected) => {
  const path = join(root, NAME)
  await writeFile(path, textOf(hundred))
  const { file } = await open(root)
  await file.merge(1, { text: '新' })
  await file.merge(1, { isTop: true })
  await file.remove(({ id }) => id === 2)
  await file.append(added)
  expect(await readFile(path, 'utf8')).toBe(textOf(hundred))

  await damage(path, `${path}.journal`)
  const next = await open(root)
  expect(next.file.list).toEqual(expected)
  // Then the notes' own folders and the cloud are asked as well.
  expect(next.found).toBe(/file.*cut/.test(name) ? 'damaged' : /cut|damaged/.test(name) ? 'incomplete' : 'records')
  await mergeJournals()
  expect(await readFile(path, 'utf8')).toBe(textOf(next.file.list))
  expect((await readdir(root)).filter((name) => name.endsWith('.journal'))).toEqual([])
})
