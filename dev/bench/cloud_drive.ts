/**
 * The cloud drive in the running program: the core's memory while 100 MB go up and come back, and a queue of 9,999
 * downloads.
 *
 *   npx node dev/bench/cloud_drive.ts
 */
import { randomBytes } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

/**
 * The queue test waits for more than 90% of this number, so 9,000 waiting entries are enough.
 */
const FILES = 9999

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
/**
 * A falsy answer, such as 0 or an empty string, becomes undefined and counts as not yet. That is
 * why a condition may simply return a length.
 */
const wait = (what: string, isSo: () => unknown) => until(START_MS, what, async () => (await isSo()) || undefined)
const inMain = (code: string) => program.evaluate('main', code)
try {
  program.start()
  await signIn(program, cloud, userId)
  // The listener is set before the window opens, so that its first count isn't missed. `??` keeps
  // the last count when a message carries none, and still takes a 0.
  await inMain(`shell.on('notify_cloud', (_, { data }) => (globalThis.pending = data?.download ?? globalThis.pending))
    globalThis.tell = (command) => shell.send('notify_trans_list', ['msg', command])
    shell.send('new_window', { name: 'transfer-list', type: 1 })`)
  const core = program.processes().find(({ command }) => command.includes('core/index'))?.pid
  // The kernel gives these fields in kB, so 204800 becomes 200 MB. A field that isn't there gives
  // NaN.
  const memoryMb = (field: string) =>
    Number(new RegExp(`${field}:\\s*(\\d+)`).exec(readFileSync(`/proc/${core}/status`, 'utf8'))?.[1]) / 1024
  const { temp } = program.folders
  const entries = () => cloud.store.table<{ url: string }>('drive').all(userId)
  // The link is asked for once and shared by the whole batch. Only the ids and names differ:
  // 'page' runs from page0 to page9998.
  const download = (url: string, count: number, name: string) =>
    inMain(`api.getDowloadUrl('${userId}', 'attachment', '${url}').then(({ data }) => {
      for (let i = 0; i < ${count}; i++) {
        const list = JSON.stringify({ fileId: '${name}' + i, fileName: '${name}' + i + '.pdf', url: '${url}' })
        tell({ action: 'addDownload', type: 'ebook', filepath: '${temp}', list, downloadUrl: data.data.url[0] })
      }
    })`)

  await table.calibrate()
  writeFileSync(join(temp, 'large.pdf'), randomBytes(100_000_000))
  // Before the list has reported, `pending` is undefined, which the strict comparison turns down.
  // Only a reported 0 goes through.
  await wait('no transfer list', async () => (await inMain('globalThis.pending')) === 0)
  writeFileSync(`/proc/${core}/clear_refs`, '5') // the peak counts from now
  const before = memoryMb('VmRSS')
  await inMain(`tell({ action: 'add', type: 'file', filePaths: ['${temp}/large.pdf'] })`)
  await wait('no upload', () => entries().length)
  await download(entries()[0]?.url ?? '', 1, 'back')
  await wait('no download', () => existsSync(join(temp, 'back0.pdf')))
  table.add('MB that the core needs for 100 MB up and down', memoryMb('VmHWM') - before, 50, '')

  // One tiny object stands behind all the queued entries, so the figures show the cost of the
  // queue and not of moving data.
  await cloud.objects.put(userId, 'attachment', 'small.pdf', 'small')
  const start = performance.now()
  await download('attachment/small.pdf', FILES, 'page')
  // Some downloads may be done before the last is queued, so the full number might never show. An
  // undefined count becomes NaN, which compares as false and keeps the wait going.
  await wait('no queue', async () => Number(await inMain('globalThis.pending')) > FILES * 0.9)
  console.log(`${FILES} downloads queued in ${(performance.now() - start).toFixed(0)} ms`)
  // The awaited promise lets pending microtasks run after the click, and reading the rectangle
  // forces the layout. Both are in the time, painting isn't.
  const tabMs = await program.evaluate(
    'transfer-list',
    `(async () => {
      const start = performance.now()
      document.querySelectorAll('[role=tab]')[1].click()
      await Promise.resolve()
      document.body.getBoundingClientRect()
      return Math.round(performance.now() - start)
    })()`,
  )
  table.add(`the tab of ${FILES} downloads`, Number(tabMs), 100)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
