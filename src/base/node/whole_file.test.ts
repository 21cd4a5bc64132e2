import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmod, mkdir, mkdtemp, readFile, readdir, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { beforeEach, expect, test } from 'vitest'
import { windowsLacks } from '../../../dev/testing/windows_lacks.ts'
import { readStored, readWholeFile, writeWholeFile } from './whole_file.ts'

let folder = ''
let path = ''
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'whole-file-'))
  path = join(folder, 'db.json')
  return () => rm(folder, { recursive: true, force: true })
})

test('joins the writes that wait, and answers each after the write that holds its change', async () => {
  const list: number[] = []
  let writes = 0
  const save = async (value: number) => {
    list.push(value)
    await writeWholeFile(path, () => {
      writes += 1
      return JSON.stringify(list)
    })
    expect(JSON.parse(await readFile(path, 'utf8'))).toContain(value)
  }
  await Promise.all(Array.from({ length: 50 }, (_item, index) => save(index)))
  expect(list).toHaveLength(50)
  expect(writes).toBe(2)
  expect(await readdir(folder)).toEqual(['db.json'])
})

test('a text cut into blocks keeps characters of two units whole', async () => {
  const text = `${'记'.repeat(1024 * 1024 - 1)}😀${'x'.repeat(10)}`
  await writeWholeFile(path, text)
  expect((await readFile(path, 'utf8')) === text).toBe(true)
})

test('a failed write reaches every caller that waits for it, leaves the old file, and the next one works', async () => {
  await writeWholeFile(path, 'old')
  const failing = () => {
    throw new Error('disk full')
  }
  const first = writeWholeFile(path, 'first')
  const outcomes = await Promise.allSettled([first, writeWholeFile(path, 'second'), writeWholeFile(path, failing)])
  expect(outcomes.map((outcome) => outcome.status)).toEqual(['fulfilled', 'rejected', 'rejected'])
  expect(await readFile(path, 'utf8')).toBe('first')
  await writeWholeFile(path, 'later')
  expect(await readFile(path, 'utf8')).toBe('later')
})

test('a damaged file is set aside with its content; one that cannot be read stays in place', async () => {
  const parse = (bytes: Buffer): unknown => JSON.parse(bytes.toString('utf8'))
  expect(await readStored(path, parse)).toEqual({ kind: 'missing' })
  await writeFile(path, '{"list": [1,')
  const stored = await readStored(path, parse)
  expect(stored.kind).toBe('damaged')
  expect(await readWholeFile(path)).toBeUndefined()
  expect(stored.kind === 'damaged' && (await readFile(stored.setAsidePath, 'utf8'))).toBe('{"list": [1,')

  await mkdir(path) // reading a folder fails, whoever runs the test
  await expect(readStored(path, parse)).rejects.toThrow(/EISDIR/)
  expect((await stat(path)).isDirectory()).toBe(true)
})

test('a secret file has its permissions from the first byte, also over a leftover', async () => {
  await writeFile(`${path}.tmp`, 'left by a crash')
  await chmod(`${path}.tmp`, 0o644)
  await writeWholeFile(path, 'secret', { mode: 0o600 })
  expect((await stat(path)).mode & 0o777).toBe(windowsLacks('permissions') ? 0o666 : 0o600)
})

test('a process killed at any moment leaves a whole file', async () => {
  const module = new URL('./whole_file.ts', import.meta.url).href
  const script = `
    import { writeWholeFile } from ${JSON.stringify(module)}
    for (let round = 1; ; round++) {
      await writeWholeFile(${JSON.stringify(path)}, JSON.stringify({ round, list: Array(200_000).fill(round) }))
      if (round === 1) console.log('written')
    }`
  for (const waitMs of [3, 11, 17, 29, 41]) {
    const child = spawn(process.execPath, ['--input-type=module', '-e', script])
    await once(child.stdout, 'data')
    await delay(waitMs)
    child.kill('SIGKILL')
    await once(child, 'exit')
    const { round, list } = JSON.parse(await readFile(path, 'utf8')) as { round: number; list: number[] }
    expect(list.every((item) => item === round)).toBe(true)
  }
  await writeWholeFile(path, 'next')
  expect(await readdir(folder)).toEqual(['db.json'])
})
