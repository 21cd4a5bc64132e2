import { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { LOG_FILE_BYTES, fileLogSink } from './log.ts'

let folder = ''
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'log-'))))
afterEach(() => rmSync(folder, { recursive: true }))

const openLogs = () => {
  const file = (name: string) => ({ file: join(folder, 'log', name) })
  return fileLogSink({ default: file('note.log'), network: file('network.log'), trace: file('trace.log') })
}
const read = (name: string) => readFileSync(join(folder, 'log', name), 'utf8')

test('each category writes to its own file only, with time, level and category, and without secrets', () => {
  const log = openLogs()
  log('default', 'info', 'started')
  log('network', 'error', 'POST https://cloud/x?userToken=hushed')
  log('trace', 'info', 'body {"pwd":"hushed"}')
  log('somewhere else', 'warn', 'odd')
  const line = /^\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3}\] /
  expect(
    read('note.log')
      .split('\n')
      .map((text) => text.replace(line, '')),
  ).toEqual(['[info] [default] started', '[warn] [default] odd', ''])
  expect(read('network.log').replace(line, '')).toBe('[error] [network] POST https://cloud/x?userToken=***\n')
  expect(read('trace.log').replace(line, '')).toBe('[info] [trace] body {"pwd":"***"}\n')
})

test('a full file becomes the one backup, and no line is lost at the change', () => {
  const log = openLogs()
  const count = 9000
  for (let index = 0; index < count; index++) log('trace', 'info', `line ${index} ${'x y '.repeat(200)}`)
  expect(readdirSync(join(folder, 'log')).toSorted()).toEqual(['trace.1.log', 'trace.log'])
  expect(statSync(join(folder, 'log', 'trace.1.log')).size).toBeGreaterThan(LOG_FILE_BYTES - 2000)
  expect(statSync(join(folder, 'log', 'trace.1.log')).size).toBeLessThanOrEqual(LOG_FILE_BYTES)
  const numbers = [...`${read('trace.1.log')}${read('trace.log')}`.matchAll(/line (\d+)/g)].map(([, n]) => Number(n))
  expect(numbers).toEqual(Array.from({ length: numbers.length }, (_, index) => count - numbers.length + index))
})

test('a full file that cannot be renamed just then takes the next lines, too', () => {
  const log = openLogs()
  mkdirSync(join(folder, 'log', 'note.1.log'))
  log('default', 'info', 'x'.repeat(LOG_FILE_BYTES))
  log('default', 'info', 'the last words')
  expect(read('note.log')).toContain('the last words')
})
