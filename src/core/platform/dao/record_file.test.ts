import { mkdtemp, readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { Random } from '../../../../dev/bench/random.ts'
import { openRecordFile } from './record_file.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

interface Row {
  readonly id: number
  readonly text: string
}

test('the file is the plain JSON text of the list, wherever its records lie in memory', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'record-file-'))
  try {
    const path = join(folder, 'rows.json')
    const random = new Random(5)
    let id = 0
    const row = (): Row => ({ id: (id += 1), text: '会议 "}"\n'.repeat(random.below(200)) })
    let { file } = await openRecordFile<Row>(path, { list: [], version: 3 })
    let rows: Row[] = []
    const add = (count: number) => {
      const added = Array.from({ length: count }, row)
      rows.push(...added)
      return file.mergeAndAppend(() => undefined, added)
    }
    const steps = [
      () => add(1 + random.below(300)),
      () => {
        const place = random.below(rows.length)
        const { text } = row()
        rows = rows.with(place, { id: rows[place]?.id ?? 0, text })
        return file.merge(place, { text })
      },
      () => {
        const rest = random.below(40)
        rows = rows.filter((one) => one.id % 40 !== rest)
        return file.remove((one) => one.id % 40 === rest)
      },
      async () => {
        ;({ file } = await openRecordFile<Row>(path, { list: [] }))
      },
    ]
    await add(600)
    for (let step = 0; step < 25; step++) {
      await random.pick(steps)()
      expect(await readFile(path, 'utf8')).toBe(JSON.stringify({ list: rows, version: 3 }, null, 2))
    }
  } finally {
    await removeFolder(folder)
  }
})
