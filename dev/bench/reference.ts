import { createHash } from 'node:crypto'
import { mkdtemp, open, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const RECORDS = 20_000
const RUNS = 5

/**
 * How long this machine needs just now, in milliseconds, for work of the program's kind that never changes: text, a
 * digest, and a file that is safely on the disk. Figures divided by it can be compared between machines.
 */
export async function measureReference(): Promise<number> {
  const folder = await mkdtemp(join(tmpdir(), 'reference-'))
  const records = Array.from({ length: RECORDS }, (_none, id) => ({
    id,
    name: `记录 ${id}`,
    text: '一行文字。'.repeat(20),
  }))
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    const start = performance.now()
    const text = JSON.stringify(records)
    createHash('sha256').update(text).digest('hex')
    const file = await open(join(folder, 'records.json'), 'w')
    await file.writeFile(text)
    await file.sync()
    await file.close()
    JSON.parse(await readFile(join(folder, 'records.json'), 'utf8'))
    times.push(performance.now() - start)
  }
  await rm(folder, { recursive: true })
  return median(times)
}

export function median(times: readonly number[]): number {
  return times.toSorted((a, b) => a - b)[times.length >> 1] ?? 0
}
